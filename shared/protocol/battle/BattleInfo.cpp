#include "shared/protocol/battle/BattleInfo.h"

#include "shared/battle/rules/Fraction.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

RECORD(ServerInfo, CommonCore, "com.holmvik.zarn.entities.info", 5010,
       {
           FIELD(1, DeployNumber),
           FIELD(2, ImageNumber),
           TEXT("ServerInfo{deployNumber=<DeployNumber>, imageNumber=<ImageNumber>}"),
       })

RECORD(BattlePlayerInfo, BattleMessages, "com.holmvik.zarn.entities.info", 4001,
       {
           FIELD(1, Account),
           FIELD(2, AllianceNumber),
           FIELD(3, Faction),
           FIELD(4, SideId),
           TEXT("BattlePlayerInfo{allianceNumber=<AllianceNumber>, sideId=<SideId>, "
                "faction=<Faction>, account=<Account>}"),
       })

RECORD(BattleScreenInfo, BattleMessages, "com.holmvik.zarn.entities.info", 4002,
       {
           FIELD(1, BattlePlayers),
           TEXT("BattleScreenInfo{, battlePlayers=<BattlePlayers>}"),
       })

}  // namespace zarn
