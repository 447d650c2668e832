#pragma once

// Ground units keep out of each other's way by reserving places for spans of ticks; -1 as the last tick means
// without end. The newer reservation wins: it cuts the paths of those that it overlaps.

namespace zarn::inline battle {

struct Battle;
struct BattleCellBasic;
struct Dynamic;
struct Unit;

namespace PathAct {

// One place

/// With `rememberCutUnits` the units whose paths it cuts are left in Path::ObstacleUnits.
void occupyCell(Battle& battle, Dynamic& holder, BattleCellBasic& place, int tickFrom, int tickTo,
                bool rememberCutUnits);
/// Releases the holder's reservation that begins at `tickFrom`. For -1 it releases those that end by
/// `tickTo`, and all when that is -1 too.
void cleanCell(Battle& battle, const Dynamic& holder, BattleCellBasic& place, int tickFrom, int tickTo);
/// Cuts every path that leads through the place: something is put there for good.
void cleanCellTotally(Battle& battle, BattleCellBasic& place);
/// Keeps the place of a waiting unit for one more tick, in which it thinks again.
void extendCellOccupation(Battle& battle, Unit& un, BattleCellBasic& place);

// A place with the skirt around it

/// `place` is the cell (x, y) or its crosscell.
void occupyCellSkirted(Battle& battle, Unit& un, int x, int y, int tickFrom, int tickTo,
                       BattleCellBasic& place, bool skirted, bool rememberCutUnits);
void cleanCellSkirted(Battle& battle, const Unit& un, bool isCrosscell, bool skirted, int xPos, int yPos);
/// cleanCell for the unit's skirt, in all that it covers around (x, y).
void CleanSkirtCells(Battle& battle, const Unit& un, int x, int y, int tickFrom, int tickTo);

// A unit's path

/// Reserves the unit's place and its path.
void occupyPath(Battle& battle, Unit& un);
/// Gives the path up. The unit keeps its own place until `occupyTick`; not at all for 0.
void cleanPath(Battle& battle, Unit& un, int occupyTick);
/// Ends the path before the place that the unit would enter in that tick.
void cutPath(Battle& battle, Unit& un, int tick);
/// Ends it behind the step that is under way.
void cutPathFromNextStep(Battle& battle, Unit& un);

}  // namespace PathAct
}  // namespace zarn::inline battle
