#pragma once
#include <map>
#include <vector>

#include "client/battle/camera/BattlefieldCamera.h"

namespace zarn::view {

/// While it lives, of what stands on the map only that on the cells in view is shown. Objects with "land" in
/// their names are the ground itself, and always there.
class MapOptimizationController {
 public:
    MapOptimizationController(BattlefieldCamera& camera, const SceneObject& map);
    ~MapOptimizationController();

 private:
    void OnTransformChanged(RectI oldRect, RectI newRect) const;
    void Show(RectI cells, RectI except, bool isShown) const;

    std::map<std::pair<int, int>, std::vector<Live<SceneObject>>> m_renderers;  // by column and row
    Subscription m_following;
};

}  // namespace zarn::view
