#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

// Units in the way of a new building are collected first, and moved once it stands.

namespace zarn::inline battle {

struct Battle;
struct BattleCell;
struct BattleSide;
struct BuildingType;
struct Corpse;
struct Unit;

struct UnitsInTheWay {
    List<Ref<Unit>> Units;      // stand there
    List<Ref<Unit>> Jumps;      // are about to step there
    List<Ref<Corpse>> Claimed;  // lie there for a necromancer
};

namespace BuildingAct {

/// Collects from a cell, or with `isCell` false from its corner. False when something else takes the cell.
bool checkCellForUnit(Battle& battle, const BattleCell& cell, UnitsInTheWay& found, bool isCell);
/// As checkCellForUnit, for all cells of a building, up to the first that is taken.
bool CheckCellsForUnits(Battle& battle, int x, int y, const BuildingType& buType, UnitsInTheWay& found);
void checkCrosscellsForUnits(Battle& battle, int x, int y, const BuildingType& buType, UnitsInTheWay& found);
/// Collects the workers that walk through others and take no cell. The bounds belong to the area.
void checkCellsForMineralPeasants(Battle& battle, int xFrom, int xTo, int yFrom, int yTo,
                                  UnitsInTheWay& found);
/// All of the above. False when a cell is taken by something that cannot leave.
bool CollectUnitsInTheWay(Battle& battle, int x, int y, const BuildingType& buType, UnitsInTheWay& found);
/// A turret pushes only friends aside; false when the cell takes none.
bool CheckCellForTurret(const BattleSide& side, const BattleCell& cell, UnitsInTheWay& found);

void clearUnitsAfterBuSet(Battle& battle, int x, int y, const BuildingType& buType,
                          const UnitsInTheWay& found);
bool unitUnderBuilding(const Unit& un, int x, int y, const BuildingType& buType, bool next);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
