#pragma once
#include "shared/battle/buildings/site/CellArea.h"

// The cells, corners and hash squares that a building or wall takes.

namespace zarn::inline battle {

struct BattleCellBasic;
struct Building;
struct Dynamic;

namespace BuildingAct {

void addToHash(Battle& battle, Building& bu);
void eraseFromHash(Battle& battle, Building& bu);
/// The corners of what shots hit, in logic units.
Array<Ref<Coordinate>> MakeCollider(const BuildingType& buType, int x, int y);

/// The corners between the cells of an area.
CellArea getBuildingCrossesArea(const Battle& battle, int x, int y, int w, int h);
/// Gives the cells, or with `cross` the corners, to the object, and cuts the paths that lead through them.
void OccupyArea(Battle& battle, Dynamic& obj, const CellArea& area, bool cross);
void clearBuildingFromMap(Battle& battle, Building& bu);
/// Frees the cells and corners of the object `id`.
void clearAreaFromMap(Battle& battle, int id, const CellArea& cellsArea, const CellArea& crossesArea);
/// Frees a corner unless something solid is left around it.
void tryCleanCrossOnBuWallGoldMineErase(Battle& battle, int id, int x, int y);
/// Gives a freed corner to the unit that has reserved it.
void trySetPeasantDynamicOnBuCrossAfterClean(Battle& battle, BattleCellBasic& corner);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
