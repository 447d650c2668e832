#pragma once
#include "shared/battle/map/Coordinate.h"

// The cells, corners and hash squares that a building takes.

namespace zarn::inline battle {

struct Battle;
struct BattleCellBasic;
struct Building;

namespace BuildingAct {

void addToHash(Battle& battle, Building& bu);
void eraseFromHash(Battle& battle, Building& bu);

/// The corners between the cells of an area; xTo and yTo lie just beyond them.
Rectangle getBuildingCrossesArea(const Battle& battle, int x, int y, int w, int h);
void clearBuildingFromMap(Battle& battle, Building& bu);
/// Frees the cells and corners of the object `id`; xTo and yTo lie just beyond the areas.
void clearAreaFromMap(Battle& battle, int id, const Rectangle& cellsArea, const Rectangle& crossesArea);
/// Frees a corner unless something solid is left around it.
void tryCleanCrossOnBuWallGoldMineErase(Battle& battle, int id, int x, int y);
/// Gives a freed corner to the unit that has reserved it.
void trySetPeasantDynamicOnBuCrossAfterClean(Battle& battle, BattleCellBasic& corner);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
