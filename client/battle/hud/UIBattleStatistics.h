#pragma once

#include "core/parameters/ParamsPairList.h"
#include "platform/values/Enum.h"

namespace zarn::view {

ENUM(UIBattleStatisticsEnum, TouchCount, UIAttackAreaButton, UIAttackAreaTap, UIDeliverResourses,
     UIDestroyBuilding, UIDestroyBuildingConfirm, UIGlobalOrderUnit, UIGlobalRallyPointButton,
     UIGlobalRallyPointTap, UIGroup1Add, UIGroup1Select, UIGroup1Save, UIGroup1Center, UIGroup2Add,
     UIGroup2Select, UIGroup2Save, UIGroup2Center, UIGroup3Add, UIGroup3Select, UIGroup3Save, UIGroup3Center,
     UIGroup4Add, UIGroup4Select, UIGroup4Save, UIGroup4Center, UIHeroCenter, UIHeroOrderButton,
     UIHeroSelectButton, UIHeroUseAbilityButton, UIHoldPosition, UIHintLongTap, UIMinimapTap, UIMoveDoubleTap,
     UIMoveSingleTap, UIMenuTap, UICancelOrderBuilding, UICancelOrderGlobal, UIPatrolButton, UIPatrolTap,
     UIRallyPointButton, UIRallyPointTap, UIArenaAssemblyPointButton, UIArenaAssemblyPointTap,
     UIRepairBuilding, UIRepairUnit, UIResourcesTap, UISelectAll, UISelectBottom, UISelectDoubleTap,
     UISelectDoubleTapUnit, UISelectLongTap, UISelectLongTapTwoFingers, UISelectSingleTap, UISelectTapDrag,
     UIStopCommand, UITransportLoad, UITransportUnload, UIUpgradeBuilding, UIRepairBuildingCancel,
     UIRepairUnitCancel)

/// How often the player has used each control, for the report after the battle.
class UIBattleStatistics {
 public:
    void Increment(UIBattleStatisticsEnum what) { ++m_statistics.at(std::to_underlying(what)); }
    int Get(UIBattleStatisticsEnum what) const { return m_statistics.at(std::to_underlying(what)); }
    ParamsPairList GetAllCurrentStatistics() const;

 private:
    std::array<int, std::to_underlying(UIBattleStatisticsEnum::UIRepairUnitCancel) + 1> m_statistics{};
};

/// Counts it for the battle that is shown.
void CountUse(UIBattleStatisticsEnum what);

}  // namespace zarn::view
