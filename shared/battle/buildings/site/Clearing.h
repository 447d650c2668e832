#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

// Units in the way of a new building. They are collected first: in `units` those that stand there, in `jumps`
// those that are about to step there.

namespace zarn::inline battle {

struct Battle;
struct BattleCell;
struct BuildingType;
struct Unit;

namespace BuildingAct {

/// Collects from a cell, or with `isCell` false from its corner. False when something else takes the cell.
bool checkCellForUnit(Battle& battle, const BattleCell& cell, List<Ref<Unit>>& units, List<Ref<Unit>>& jumps,
                      bool isCell);
void checkCrosscellsForUnits(Battle& battle, int x, int y, const BuildingType& buType, List<Ref<Unit>>& units,
                             List<Ref<Unit>>& jumps);
/// Collects the workers that walk through others and take no cell. The bounds belong to the area.
void checkCellsForMineralPeasants(Battle& battle, int xFrom, int xTo, int yFrom, int yTo,
                                  List<Ref<Unit>>& units);
/// Moves them away once the building stands.
void clearUnitsAfterBuSet(Battle& battle, int x, int y, const BuildingType& buType,
                          const List<Ref<Unit>>& units, const List<Ref<Unit>>& jumps);
bool unitUnderBuilding(const Unit& un, int x, int y, const BuildingType& buType, bool next);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
