#include "client/battle/spectator/CombatResults.h"

#include "client/app/utils/EntityUtils.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {

namespace {

/// Nobody has paid for a skeleton.
int CalculateUnitGoldPrice(const UnitType& type) {
    return EntityUtils::NormalizePrototypeId(type.Id) == UnitType::SCELETON_ID ? 0 : type.Gold;
}

template <class Type>
void Count(Map<const Type*, int>& counts, const Type& type) {
    counts.Set(&type, counts.GetOr(&type, 0) + 1);
}

}  // namespace

SpectatorCombatResults::SpectatorCombatResults(const SpectatorModel& model, SpectatorParams params)
    : m_params(params) {
    for (const SpectatorAllianceModel& alliance : model.Alliances) {
        for (const SpectatorSideModel& side : alliance.Sides) m_empty[side.SideId] = {};
    }
}

void SpectatorCombatResults::OnUnitDied(int sideId, const UnitType& type, int tick) {
    if (!m_empty.contains(sideId)) return;
    if (!m_current) m_current = m_empty;
    CombatResultSide& side = m_current->at(sideId);
    side.FoodLost += type.Food;
    side.GoldLost += CalculateUnitGoldPrice(type);
    side.LumberLost += type.Lumber;
    Count(side.UnitsLost, type);
    m_combatResetTick =
        std::max(m_combatResetTick.value_or(0), tick + m_params.UnitDiedCombatProlongationTicks);
}

void SpectatorCombatResults::OnUnitDamaged(int sideId, int tick) {
    if (m_empty.contains(sideId)) Prolong(tick + m_params.UnitDamagedCombatProlongationTicks);
}

void SpectatorCombatResults::OnScrollActivated(int sideId, const ScrollType& scroll, int tick) {
    if (!m_current) m_current = m_empty;
    if (!m_empty.contains(sideId)) return;
    CombatResultSide& side = m_current->at(sideId);
    side.ManaUsed += scroll.ManaCost;
    Count(side.ScrollsUsed, scroll);
    Prolong(tick + m_params.ScrollUsedCombatProlongationTicks);
}

void SpectatorCombatResults::Prolong(int untilTick) {
    if (m_combatResetTick) m_combatResetTick = std::max(*m_combatResetTick, untilTick);
}

void SpectatorCombatResults::OnTick(int tick) {
    if (!m_combatResetTick || tick < *m_combatResetTick) return;
    m_combatResetTick.reset();
    m_current.reset();
}

}  // namespace zarn::view
