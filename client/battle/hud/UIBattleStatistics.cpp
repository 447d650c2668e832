#include "client/battle/hud/UIBattleStatistics.h"

#include "client/battle/hud/UIBattle.h"

namespace zarn::view {

ParamsPairList UIBattleStatistics::GetAllCurrentStatistics() const {
    ParamsPairList all;
    for (int index = 0; const int count : m_statistics)
        all.Add(EnumText(UIBattleStatisticsEnum{index++}), count);
    return all;
}

void CountUse(UIBattleStatisticsEnum what) { Hud().Statistics.Increment(what); }

}  // namespace zarn::view
