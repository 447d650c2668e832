#include "shared/protocol/battle/Medal.h"

namespace zarn {

RECORD(Medal, Meta, "com.holmvik.zarn.entities.medal", 11003,
       {
           FIELD(1, BattlePassPoints),
           FIELD(2, Coins),
           FIELD(3, Hint),
           FIELD(4, Icon),
           FIELD(5, MedalTypeEnum),
           FIELD(6, MedalGrade),
           FIELD(7, BattlePassPointsMultiplier),
           FIELD(8, CoinsMultiplier),
           FIELD(9, BattlePassPointsMultiplierFloat),
           FIELD(10, CoinsMultiplierFloat),
           FIELD(11, ArenaPoints),
           FIELD(12, Priority),
           FIELD(13, RefreshDateWinBattlesBP),
           FIELD(14, WinsPerDayBP),
           FIELD(15, BattleRewardMultiplier),
           TEXT("Medal{medalTypeEnum=<MedalTypeEnum>, medalGrade=<MedalGrade>, priority=<Priority>, "
                "coins=<Coins>, battlePassPoints=<BattlePassPoints>, arenaPoints=<ArenaPoints>, "
                "battleRewardMultiplier=<BattleRewardMultiplier>, "
                "coinsMultiplierFloat=<CoinsMultiplierFloat>, "
                "battlePassPointsMultiplierFloat=<BattlePassPointsMultiplierFloat>, "
                "coinsMultiplier=<CoinsMultiplier>, "
                "battlePassPointsMultiplier=<BattlePassPointsMultiplier>, "
                "winsPerDayBP=<WinsPerDayBP>, refreshDateWinBattlesBP=<RefreshDateWinBattlesBP>}"),
       })

RECORD(MedalType, Meta, "com.holmvik.zarn.entities.medal", 57,
       {
           FIELD(1, Hint),
           FIELD(2, Icon),
           FIELD(4, MedalTypeEnum),
           FIELD(5, IntHint),
           FIELD(6, Priority),
           TEXT("MedalType{medalTypeEnum=<MedalTypeEnum>, icon=<Icon>, intHint=<IntHint>, "
                "priority=<Priority>} <Entity>"),
       })

}  // namespace zarn
