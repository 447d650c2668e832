#pragma once

#include <span>

namespace zarn::view {

class ClientUnit;
class IEntityLivingWeaponOwner;

/// Whether it was hit, or one of its weapons fired, fewer than so many ticks ago.
bool HasFoughtWithin(const IEntityLivingWeaponOwner& entity, int ticks);

/// Whether the player's troops are in the middle of a fight there: enough of them, and of some other
/// alliance, have lately shot or been hit.
struct BattleFightDetector {
    int BattleRadius = 12;  // cells
    int ThresholdTotalUnitsCount = 10, ThresholdAllianceUnitsCount = 2, ThresholdOwnUnitsCount = 5;
    int BattleValidityInTicks = 30;

    bool IsSingleUnitInBattle(ClientUnit& unit) const;
    /// Any of them.
    bool IsUnitGroupInBattle(std::span<ClientUnit* const> units) const;

 private:
    bool IsFightAround(const ClientUnit& unit, std::span<const ClientUnit* const> activeUnits) const;
};

}  // namespace zarn::view
