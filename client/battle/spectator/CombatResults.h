#pragma once

#include <map>

#include "client/battle/spectator/SpectatorModel.h"
#include "platform/values/Containers.h"

namespace zarn::inline battle {
struct ScrollType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

struct CombatResultSide {
    int FoodLost = 0, GoldLost = 0, LumberLost = 0, ManaUsed = 0;
    Map<const UnitType*, int> UnitsLost;
    Map<const ScrollType*, int> ScrollsUsed;
};

/// By the id of the side.
using CombatResult = std::map<int, CombatResultSide>;

/// What the combat that is going on has cost each side. A death begins one, and it is over when nothing has
/// happened for a while. A scroll that is used before counts too.
class SpectatorCombatResults {
 public:
    explicit SpectatorCombatResults(const SpectatorModel& model, SpectatorParams params);

    const std::optional<CombatResult>& CurrentCombatResult() const { return m_current; }

    // Sides that the model does not have count for nothing.
    void OnUnitDied(int sideId, const UnitType& type, int tick);
    void OnUnitDamaged(int sideId, int tick);
    void OnScrollActivated(int sideId, const ScrollType& scroll, int tick);
    void OnTick(int tick);

 private:
    void Prolong(int untilTick);

    const SpectatorParams m_params;
    CombatResult m_empty;
    std::optional<CombatResult> m_current;
    std::optional<int> m_combatResetTick;
};

}  // namespace zarn::view
