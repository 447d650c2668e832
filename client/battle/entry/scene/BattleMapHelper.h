// Ready, but the game does not use it yet.
#pragma once
#include <cmath>

#include "client/battle/logic/BattleViews.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/geometry/Points.h"
#include "platform/math/Math.h"

namespace zarn::view {

/// What the player sees of the map. Nothing outside it is seen.
class BattleMapHelper {
 public:
    /// Neither fogged nor dark.
    static bool IsVisibleCell(Point2I cell) { return Lacks(cell, kFog | kDark); }
    static bool IsCameraVisibleCell(Point2I cell) { return Lacks(cell, kCameraInvisible); }
    static bool PositionIsOnVisibleCell(Vector3 position) {
        return IsVisibleCell(
            {static_cast<int>(std::floor(position.x)), static_cast<int>(std::floor(position.z))});
    }

 private:
    static constexpr int kFog = 64, kDark = 128, kCameraInvisible = 0x4000;

    static bool Lacks(Point2I cell, int bits) {
        return (ClientBattleContext::Views().CellMask(cell.X, cell.Y).value_or(bits) & bits) == 0;
    }
};

}  // namespace zarn::view
