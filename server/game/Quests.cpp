#include "server/game/Quests.h"

#include "server/content/QuestConditions.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn::server {

void AdvanceQuests(GameServer& server, int accountId, const Deed& deed) {
    // What reads the content has to know of it, or refuses the quests.
    if (!IsDeed(deed.What)) throw ArgumentException(fmt::format("{} is missing among the deeds", deed.What));
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnDeed) feature.OnDeed(server, accountId, deed);
    }
}

void TellAllQuests(GameServer& server, int accountId) {
    const AccountQuests& quests = *server.Accounts.Get(accountId).Quests;
    const auto news = New<OpenQuestsAndOffersNotification>();
    news->QuestGroupsById = quests.QuestGroupsById;
    news->MainScreenQuestsById = quests.AccountMainScreenQuestsById;
    news->AccountUpgradeQuestsById = quests.AccountUpgradeQuestsById;
    news->PrizeScaleById = quests.PrizeScaleById;
    news->PrizeScaleRewards = quests.PrizeScaleRewards;
    news->Sales = server.Accounts.Get(accountId).Sales;
    server.Tell(accountId, news);
}

}  // namespace zarn::server
