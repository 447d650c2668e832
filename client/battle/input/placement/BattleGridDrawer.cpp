#include "client/battle/input/placement/BattleGridDrawer.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/placement/DeployRules.h"
#include "core/pools/SceneObjectPoolController.h"

namespace zarn::view {

void BattleGridDrawer::Initialize(const SceneObject& cellTemplate, int cellMask) {
    Clear();
    m_cellTemplate = &cellTemplate;
    m_cellMask = cellMask;
}

void BattleGridDrawer::UpdateDrawer(int cellMask, bool forceUpdate) {
    m_cellMask = cellMask;
    const BattlefieldCamera& camera = FieldCamera();
    if (!forceUpdate && m_visibleRectVersion == camera.VisibleVersion()) return;
    m_visibleRectVersion = camera.VisibleVersion();

    const RectI before = std::exchange(m_visibleRect, camera.VisibleCellRect());
    ForEachCellOf(before, [this](Point2I cell) {
        if (!m_visibleRect.Contains(cell)) ResetEmptyCell(cell);
    });
    ForEachCellOf(m_visibleRect, [this](Point2I cell) { UpdateEmptyCell(cell); });
}

void BattleGridDrawer::Clear() {
    ForEachCellOf(std::exchange(m_visibleRect, {}), [this](Point2I cell) { ResetEmptyCell(cell); });
    m_visibleRectVersion.reset();
}

void BattleGridDrawer::UpdateEmptyCell(Point2I cell) {
    ClientBattleMap& map = Entities().Map;
    if (!map.Cell(cell).CheckByMask(m_cellMask)) return ResetEmptyCell(cell);
    Live<SceneObject>& marker = m_cellsEmpty[{cell.X, cell.Y}];
    if (marker) return;
    marker = &ClientBattleContext::PoolController->InstantiateStrictly(
        *m_cellTemplate, {&GetTransform(), map.CenterCellWorldPoint(cell)});
}

void BattleGridDrawer::ResetEmptyCell(Point2I cell) {
    const auto marker = m_cellsEmpty.extract({cell.X, cell.Y});
    if (marker && marker.mapped()) ClientBattleContext::PoolController->Destroy(*marker.mapped());
}

}  // namespace zarn::view
