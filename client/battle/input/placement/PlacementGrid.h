#pragma once
#include "client/battle/input/placement/DeployRules.h"
#include "platform/scene/SceneObject.h"

namespace zarn::view {

/// Tiles on the cells while a building is placed: under the buildings in view, and in a disc around the new
/// one, where they say which cells are free and which of its own are not.
class PlacementGrid {
 public:
    static constexpr int EMPTY_CELLS_RADIUS = 4;

    explicit PlacementGrid(Transform& parent);
    PlacementGrid(const PlacementGrid&) = delete;
    ~PlacementGrid();

    void Draw(const DeployRules& rules, Point2I place);

 private:
    Live<SceneObject> m_static, m_dynamic;
};

}  // namespace zarn::view
