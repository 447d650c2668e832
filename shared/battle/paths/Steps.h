#pragma once
#include "shared/battle/map/Coordinate.h"

// One step from a place to the next: its direction, its duration, and how a unit begins it.

namespace zarn::inline battle {

struct Battle;
struct BattleCellBasic;
struct Unit;
struct UnitStateType;

namespace PathAct {

// Directions and times. The step is (dx, dy) cells; an offset is in logic units from the first cell's middle.

/// The step to the next cell in a direction, by the battle's table.
Coordinate getDirectionStep(const Battle& battle, int direction);
/// The direction, 0 to 7, between two neighbouring places.
int getCellSwitchOrient(const Grid<std::int8_t>& miscData, int dx, int dy, bool crossFrom, bool crossTo);
/// In degrees, as the unit would walk it.
int getStepOrient(const Unit& un, const Grid<std::int8_t>& miscData, int dx, int dy, bool crossFrom,
                  bool crossTo);
int calcStepOrient(const Grid<std::int8_t>& miscData, int dx, int dy, int cellDxFrom, int cellDyFrom,
                   bool crossTo);
/// Of a step in one of the eight directions. From a cell to a crosscell or back it is half a step.
int getStepTicks(const Battle& battle, int direction, int speed, bool changesLayer = false);
int calcStepDuration(const Battle& battle, int dx, int dy, int cellDxFrom, int cellDyFrom, bool crossTo,
                     int speed);
int calcRotateDuration(const Battle& battle, const Unit& un, int dOrient);

// Setting off

/// What checkNextCellAndDummy finds.
enum NextCell : std::int8_t {
    kStepBegun = 0,
    kCellTaken = 1,
    kGroundClosed = 2,
    kNoRoomForSkirt = 3,
    kNearEnough = 4
};

/// Claims the next place of the path for the unit and begins the step, if that is still possible and needed.
NextCell checkNextCellAndDummy(Battle& battle, Unit& un);
/// Begins the step to the next place of the path, `cell` at (x, y).
void prepareUnitForWalkingToNextCell(Battle& battle, Unit& un, const UnitStateType& unState, int x, int y,
                                     const BattleCellBasic& cell);
void adjustSpeedInForest(Battle& battle, Unit& un, const UnitStateType& unState, const BattleCellBasic& cell);
/// Sets the length and the duration of the step.
void processFastResponse(const Battle& battle, Unit& un);
void setNextStepParamsFastResponse(const Battle& battle, Unit& un, bool cross);
void setSlipXYTo(Unit& un, int x, int y, bool cross);

}  // namespace PathAct

namespace UnitAct {

/// Gives up the claim on the next place.
void cancelDummy(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
