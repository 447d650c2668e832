#pragma once
#include "shared/battle/combat/Surroundings.h"
#include "shared/battle/combat/weapons/PointTargets.h"
#include "shared/battle/map/Dummy.h"

namespace zarn::inline battle {

/// A spell that is aimed beside the map lands on its edge.
inline LogicPoint NearestOnMap(const BattleMap& map, LogicPoint point) {
    const auto limit = [](int logic, int cells) {
        return CheckAndCalc::putInConstraints(logic, -BattleCell::WH / 2,
                                              cells * BattleCell::WH - BattleCell::WH / 2 - 1);
    };
    return {limit(point.X, map.MapW), limit(point.Y, map.MapH)};
}

inline Ref<EmptyTarget> TargetAt(Battle& battle, LogicPoint point) {
    const int x = point.CellX();
    const int y = point.CellY();
    return UnitAct::createEmptyTarget(battle, x, y, point.X - x * BattleCell::WH,
                                      point.Y - y * BattleCell::WH);
}

}  // namespace zarn::inline battle
