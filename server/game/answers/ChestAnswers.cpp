#include "server/game/Adverts.h"
#include "server/game/Chests.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::server {
namespace {

const AnswerTo<ChestRewardInfoRequest> kChestContents([](Player& player, ChestRewardInfoRequest& request) {
    const auto chest = player.Server.Rules.Find<ChestType>(request.ChestId);
    if (!chest) return Refusal<ChestRewardInfoAnswer>(ChestRewardInfoAnswer::STATUS_ERROR);
    const Account& account = player.Server.Accounts.Get(player.AccountId);
    const auto answer = New<ChestRewardInfoAnswer>(List<Ref<ChestItem>>{Present});
    for (const Ref<ChestItem>& line : LinesOfChest(player.Server, account, *chest)) {
        if (line->AdsSource == AdsSourceEnum::NONE) answer->ChestItems.Add(line);
    }
    return answer;
});

/// Whoever watches an advert over an open chest gets more out of it, once for each kind. The chest has it
/// from then on, so it is there when a restarted client opens the chest again.
bool AddToOpenChest(Player& player, AdsType advert) {
    PendingReward* const shown = ShownReward(player);
    const auto chest = shown ? boost::dynamic_pointer_cast<ChestRewardNotification>(shown->Content) : nullptr;
    const Ref<ProductItem> more = chest ? chest->AdsItemsByType.GetOr(advert, nullptr) : nullptr;
    if (!more) return false;
    chest->AdsItemsByType.Remove(advert);
    // What it brings is more than it shows here: talents have their own part.
    for (Ref<Products>* const products : {&chest->Products, &shown->Brings}) {
        *products = New<Products>((*products)->ProductItems);
        (*products)->ProductItems.Add(more);
    }
    return true;
}

const Advert kMoreCards(AdsType::CHEST_CARDS,
                        [](Player& player, int) { return AddToOpenChest(player, AdsType::CHEST_CARDS); });
const Advert kMoreCrowns(AdsType::CHEST_GOLD,
                         [](Player& player, int) { return AddToOpenChest(player, AdsType::CHEST_GOLD); });

}  // namespace
}  // namespace zarn::server
