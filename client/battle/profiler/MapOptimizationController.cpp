#include "client/battle/profiler/MapOptimizationController.h"

#include "client/battle/map/BattleMap3DUtils.h"
#include "platform/render/Renderer.h"

namespace zarn::view {
namespace {

void SetActive(const std::vector<Live<SceneObject>>& objects, bool isActive) {
    for (const Live<SceneObject>& object : objects) {
        if (object) object->SetActive(isActive);
    }
}

}  // namespace

MapOptimizationController::MapOptimizationController(BattlefieldCamera& camera, const SceneObject& map) {
    // What is hidden now, such as the stump of a standing tree, must not come up with its cell.
    for (const Renderer* renderer : map.GetComponentsInChildren<Renderer>()) {
        SceneObject& object = renderer->Object();
        if (object.Name.contains("land")) continue;
        const Point2I cell = BattleMap3DUtils::CellUnderPoint(object.GetTransform().Position());
        m_renderers[{cell.X, cell.Y}].push_back(&object);
        object.SetActive(false);
    }
    OnTransformChanged({}, camera.VisibleCellRect());
    m_following = camera.OnTransformChanged.Subscribe(
        [this](RectI oldRect, RectI newRect) { OnTransformChanged(oldRect, newRect); });
}

MapOptimizationController::~MapOptimizationController() {
    for (const auto& [cell, objects] : m_renderers) SetActive(objects, true);
}

void MapOptimizationController::OnTransformChanged(RectI oldRect, RectI newRect) const {
    Show(oldRect, newRect, false);
    Show(newRect, oldRect, true);
}

void MapOptimizationController::Show(RectI cells, RectI except, bool isShown) const {
    for (int y = cells.YMin(); y < cells.YMax(); ++y) {
        for (int x = cells.XMin(); x < cells.XMax(); ++x) {
            const auto found = m_renderers.find({x, y});
            if (found != m_renderers.end() && !except.Contains(Point2I(x, y)))
                SetActive(found->second, isShown);
        }
    }
}

}  // namespace zarn::view
