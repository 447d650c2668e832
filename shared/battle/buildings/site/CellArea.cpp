#include "shared/battle/buildings/site/CellArea.h"

#include "shared/battle/buildings/BuildingPlan.h"
#include "shared/battle/map/Bearings.h"
#include "shared/battle/map/Coordinate.h"
#include "shared/battle/map/Geometry.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/workers/GoldMine.h"

namespace zarn::inline battle {

CellArea CellArea::of(const BuildingType& type, int x, int y) { return {x, y, type.W, type.H}; }

CellArea CellArea::of(const BuildingPlan& building) { return of(*building.BuType, building.X, building.Y); }

CellArea CellArea::of(const GoldMine& mine) { return {mine.X, mine.Y, mine.W, mine.H}; }

int CellArea::distanceTo(const Battle& battle, int x, int y) const {
    const Coordinate nearest = nearestTo(x, y);
    return CheckAndCalc::calcDistance(battle, x - nearest.X, y - nearest.Y);
}

}  // namespace zarn::inline battle
