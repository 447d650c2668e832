#include "client/battle/combat/BattleFightDetector.h"

#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

bool HasFoughtWithin(const IEntityLivingWeaponOwner& entity, int ticks) {
    // Tick 0 stands for never.
    const auto isRecent = [ticks](int tick) {
        return tick > 0 && ClientBattleContext::CurrentTick() - tick < ticks;
    };
    return isRecent(entity.LastDamageTick()) ||
           std::ranges::any_of(entity.Weapons(), [&](const AbstractClientWeapon* weapon) {
               return weapon && isRecent(weapon->LastShootTick);
           });
}

bool BattleFightDetector::IsSingleUnitInBattle(ClientUnit& unit) const {
    return IsUnitGroupInBattle(std::array{&unit});
}

bool BattleFightDetector::IsUnitGroupInBattle(std::span<ClientUnit* const> units) const {
    std::vector<const ClientUnit*> activeUnits;
    for (const auto& [id, side] : Entities().Sides) {
        std::ranges::copy_if(side->Units(), std::back_inserter(activeUnits), [this](const ClientUnit* unit) {
            return HasFoughtWithin(*unit, BattleValidityInTicks);
        });
    }
    return std::ranges::any_of(units,
                               [&](const ClientUnit* unit) { return IsFightAround(*unit, activeUnits); });
}

bool BattleFightDetector::IsFightAround(const ClientUnit& unit,
                                        std::span<const ClientUnit* const> activeUnits) const {
    std::map<int, int> byAlliance;
    int total = 0, own = 0;
    for (const ClientUnit* active : activeUnits) {
        if (Point2I::DistanceSqr(active->Cell(), unit.Cell()) >= BattleRadius * BattleRadius) continue;
        ++total;
        ++byAlliance[active->Side().Alliance.Id];
        own += BattleEntityUtils::IsOwnSide(active->Side());
    }
    const auto fighting = std::ranges::count_if(
        byAlliance, [this](const auto& alliance) { return alliance.second >= ThresholdAllianceUnitsCount; });
    return own >= ThresholdOwnUnitsCount && total >= ThresholdTotalUnitsCount && fighting >= 2;
}

}  // namespace zarn::view
