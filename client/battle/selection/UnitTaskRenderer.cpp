#include "client/battle/selection/UnitTaskRenderer.h"

#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/selection/GroundMarks.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/render/Lines.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {

void UnitTaskRenderer::SetTarget(ClientEntity* target) {
    m_target.reset();
    if (target) m_target = target->EntityReference();
}

void UnitTaskRenderer::OnLateUpdate() {
    const bool isVisible = FollowTarget();
    if (!isVisible && !m_line) return;
    const float step = kEndAlpha * FrameLoop::Current().Delta().count() / kFadeTime;
    m_currentAlpha = std::clamp(m_currentAlpha + (isVisible ? step : -step), 0.0f, kEndAlpha);
    m_currentAlpha > 0 ? ShowMarks() : DestroyMarks();
}

/// Says whether there is one, and far enough.
bool UnitTaskRenderer::FollowTarget() {
    if (!m_target) return false;
    const ClientUnit& unit = *Object().GetComponent<ClientUnit>();
    const ClientEntity* const target = m_target->TryGetEntity();
    if (!target || !unit.IsExists() || unit.IsDead() || unit.IsSlotIn()) {
        m_target.reset();
        return false;
    }
    m_targetPoint = GroundMarks::Laid(target->Position());
    return glm::distance(unit.Position(), m_targetPoint) > kMinDistance;
}

void UnitTaskRenderer::ShowMarks() {
    const Color color = ColorOf(Mark::Task).WithAlpha(m_currentAlpha);
    const Vector3 ends[] = {GetTransform().Position(), m_targetPoint};
    if (!m_line) m_line = &GroundMarks::MakeLine(ClientBattleContext::Screen->SelectionNode(), color);
    m_line->StartColor = m_line->EndColor = color;
    GroundMarks::Lay(*m_line, ends[0], ends[1]);
    Transform& rings = m_line->GetTransform();
    for (int i = 0; i < std::ssize(ends); ++i) {
        if (i == rings.ChildCount()) GroundMarks::MakeRing(rings, color);
        rings.Child(i).SetPosition(GroundMarks::Laid(ends[i]));
        GroundMarks::Paint(rings.Child(i).Object(), color);
    }
}

void UnitTaskRenderer::DestroyMarks() {
    if (m_line) m_line->Object().Destroy();
    m_line.Reset();
    m_currentAlpha = 0;
}

void UnitTaskRenderer::OnDisabled() {
    m_target.reset();
    DestroyMarks();
}

}  // namespace zarn::view
