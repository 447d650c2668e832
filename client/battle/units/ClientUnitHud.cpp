#include "client/battle/units/ClientUnitHud.h"

#include "client/battle/entities/Neighbours.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/time/TimeUtils.h"

namespace zarn::view {

void ClientUnitHud::ShowHealthBar() {
    m_showHealthBarToTime = TimeUtils::GetMilliTicks() + SHOW_HEALTH_BAR_DURATION;
}

void ClientUnitHud::Reset() {
    m_indicators = ClientUnitIndicators::None;
    HideHealthBar();
    ShowContext(false);
}

void ClientUnitHud::Destroy() {
    Reset();
    AbstractUnitComponent::Destroy();
}

void ClientUnitHud::ToTransfer(ClientBattleSide& toSide) {
    if (m_hasContext) WorldContexts().Recolor(*m_owner, toSide);
}

void ClientUnitHud::OnUpdate() {
    const ClientUnitIndicators indicators = CalculateIndicators();
    if (std::exchange(m_indicators, indicators) == indicators) return;
    SafeRaise(OnIndicatorsUpdated);
    ShowContext(indicators > ClientUnitIndicators::Selected);
}

ClientUnitIndicators ClientUnitHud::CalculateIndicators() const {
    using enum ClientUnitIndicators;
    if (!m_owner || !m_owner->IsExists()) return None;
    const ClientUnit& unit = *m_owner;
    if (HasFlag(unit.States(), ClientUnitStates::PreDead) || unit.IsDead() || !unit.IsVisible()) return None;

    StateFlags<ClientUnitIndicators> shown;
    if (unit.IsSelected()) {
        shown.Set(Selected | HealthBar);
        shown.Set(EnergyBar, ClientUnitHelper::IsEnergyBarIndicatorRequired(unit));
        shown.Set(GroupIcon, unit.Group() != nullptr);
    } else {
        shown.Set(HealthBar, m_showHealthBarToTime > 0 && TimeUtils::GetMilliTicks() < m_showHealthBarToTime);
    }
    shown.Set(BonusHealthBar, unit.DamageConsumerHealth() > 0 || unit.BonusHealth() > 0);
    shown.Set(TaskIcon, unit.TaskType() != ClientUnitTaskType::None);
    shown.Set(HideIcon, unit.IsFogHidden() && ClientUnitHelper::IsHideIndicatorRequired(unit));
    shown.Set(BuffIcon, Buffs().HasBuffs(unit));
    return shown.Value();
}

void ClientUnitHud::ShowContext(bool shown) {
    if (std::exchange(m_hasContext, shown) == shown) return;
    shown ? WorldContexts().ShowContext(*m_owner) : WorldContexts().HideContext(*m_owner);
}

}  // namespace zarn::view
