#include "client/battle/map/ClientTree.h"

#include "client/art/Models.h"
#include "client/battle/effects/RendererEffects.h"
#include "client/battle/entities/BattleEntities.h"
#include "platform/motion/TransformTweens.h"
#include "platform/motion/Tweens.h"
#include "platform/physics/Collider.h"

namespace zarn::view {

using namespace std::chrono_literals;

void ClientTree::OnCreated() {
    m_rendererEffects = &Required<view::RendererEffects>();
    m_collider = Object().GetComponent<Collider>();
    m_size = m_collider->WorldBounds().Size();
}

void ClientTree::Initiate(int treeId, Point2I cell, int lumber) {
    SetId(treeId);
    m_cell = cell;
    m_lumber = lumber;
    m_isVisible = false;
    m_collider->SetEnabled(false);
    ShowStump(false);
    Entities().Trees.Add(*this);
    Entities().Map.Cell(cell).EnterTree(*this);
}

void ClientTree::SetVisible(bool visible) {
    if (std::exchange(m_isVisible, visible) == visible) return;
    m_collider->SetEnabled(visible);
    SafeRaise(VisibleChanged, visible);
}

void ClientTree::Blink() { RendererEffects().PlayOrRestartTreeHighlightEffect(m_highlightEffect); }

void ClientTree::Hit() {
    if (!m_isVisible) return;
    Tweens::Current().RewindAll(TargetOf(GetTransform()));
    PunchScale(GetTransform(), {0.1f, -0.1f, 0.1f}, 500ms, 15, 0.25f);
}

void ClientTree::CutDown() {
    ClientBattleCell& cell = Entities().Map.Cell(m_cell);
    if (cell.IsClear()) return ShowStump(true);
    m_waitForSight = cell.FoggyStateChanged.Subscribe([this](BattleCellFoggyState state) {
        if (state == BattleCellFoggyState::Clear) ShowStump(true);
    });
}

void ClientTree::ForcedReset() {
    IncreaseVersion();
    m_waitForSight.Dispose();
}

void ClientTree::ShowStump(bool isCut) {
    art::FindJoint(Object(), "Crown")->Object().SetActive(!isCut);
    art::FindJoint(Object(), "Stump")->Object().SetActive(isCut);
    if (isCut) m_collider->SetEnabled(false);
}

}  // namespace zarn::view
