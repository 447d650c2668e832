#include "shared/protocol/account/AccountProgress.h"

#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn {

RECORD(AccountQuests, PlayerMessages, "com.holmvik.zarn.entities.account", 8007,
       {
           FIELD(1, PrizeScaleById),
           FIELD(2, QuestGroupsById),
           FIELD(3, PrizeScaleRewards),
           FIELD(4, AccountMainScreenQuestsById),
           FIELD(5, AccountUpgradeQuestsById),
           TEXT("AccountQuests{questGroupsById=<QuestGroupsById>, "
                "prizeScaleById.size=<PrizeScaleById:size>, "
                "prizeScaleRewards.size=<PrizeScaleRewards:size>, "
                "accountMainScreenQuestsById=<AccountMainScreenQuestsById>, "
                "accountUpgradeQuestsById=<AccountUpgradeQuestsById>}"),
       })

RECORD(AccountMissions, PlayerMessages, "com.holmvik.zarn.entities.account", 8006,
       {
           FIELD(1, PveMissionsResult),
           FIELD(2, PveMissionsPointsResult),
           TEXT("AccountPveMissions{pveMissionsResult=<PveMissionsResult>, "
                "pveMissionsPointsResult=<PveMissionsPointsResult>}"),
       })

RECORD(AccountTutorial, PlayerMessages, "com.holmvik.zarn.entities.account", 8046,
       {
           FIELD(1, Chains),
           TEXT("AccountTutorial{chains=<Chains>}"),
       })

RECORD(AccountEntrance14, PlayerMessages, "com.holmvik.zarn.entities.account", 8042,
       {
           FIELD(1, Day),
           FIELD(2, EntranceEnum),
           FIELD(3, LeagueNumber),
           FIELD(4, RewardTaken),
           FIELD(5, DarkLeagueNumber),
           FIELD(6, ScaleId),
           TEXT("AccountEntrance14{entranceEnum=<EntranceEnum:enum>, day=<Day>, "
                "rewardTaken=<RewardTaken>, leagueNumber=<LeagueNumber>, "
                "leagueNumberDark=<DarkLeagueNumber>, scaleId=<ScaleId>}"),
       })

RECORD(AccountEntrance30, PlayerMessages, "com.holmvik.zarn.entities.account", 8043,
       {
           FIELD(1, BoxesTaken),
           FIELD(2, Day),
           FIELD(3, EntranceEnum),
           FIELD(4, ItemBought),
           FIELD(5, ItemTaken),
           FIELD(6, LeagueNumber),
           FIELD(7, Date),
           FIELD(8, PurchaseItemPrice),
           FIELD(9, DarkLeagueNumber),
           FIELD(10, ScaleId),
           TEXT("AccountEntrance30{entranceEnum=<EntranceEnum:enum>, day=<Day>, "
                "leagueNumber=<LeagueNumber>, leagueNumberDark=<DarkLeagueNumber>, "
                "itemTaken=<ItemTaken>, itemBought=<ItemBought>, boxesTaken=<BoxesTaken>, "
                "date=<Date>, purchaseItemPrice=<PurchaseItemPrice>, scaleId=<ScaleId>}"),
       })

RECORD(AccountEntrance, PlayerMessages, "com.holmvik.zarn.entities.account", 8044,
       {
           FIELD(1, AccountEntrance14),
           FIELD(2, AccountEntrance30),
           FIELD(3, UpdateDate),
           TEXT("AccountEntrance{accountEntrance14=<AccountEntrance14>, "
                "accountEntrance30=<AccountEntrance30>, updateDate=<UpdateDate>}"),
       })

RECORD(AccountSales, PlayerMessages, "com.holmvik.zarn.entities.account", 8008,
       {
           FIELD(1, Dailies),
           FIELD(2, DailyDt),
           TEXT("AccountSales{dailyDt=<DailyDt>, dailies.size=<Dailies:size>}"),
       })

}  // namespace zarn
