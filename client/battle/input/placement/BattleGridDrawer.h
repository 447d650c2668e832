// Ready, but the game does not use it yet.
#pragma once
#include <map>

#include "core/geometry/RectI.h"
#include "platform/scene/SceneObject.h"

namespace zarn::view {

/// Puts a marker on each cell in view that has no bit of a mask. The markers come from the battle's pool.
class BattleGridDrawer final : public Component {
 public:
    void Initialize(const SceneObject& cellTemplate, int cellMask);
    /// Unless it is forced, it does nothing while the same cells are in view.
    void UpdateDrawer(int cellMask, bool forceUpdate);
    void Clear();

 private:
    void UpdateEmptyCell(Point2I cell);
    void ResetEmptyCell(Point2I cell);

    Live<const SceneObject> m_cellTemplate;
    int m_cellMask = 0;
    std::map<std::pair<int, int>, Live<SceneObject>> m_cellsEmpty;
    RectI m_visibleRect;
    std::optional<int> m_visibleRectVersion;
};

}  // namespace zarn::view
