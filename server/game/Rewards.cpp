#include "server/game/Rewards.h"

#include "server/content/reading/Catalog.h"
#include "server/game/Chests.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Settling.h"
#include "server/game/Sums.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::server {
namespace {

const GoesWithAccount<KeptRewards> kKeptRewards;

/// A reward whose content was asked for so often without being taken has a window that keeps failing.
constexpr int kMostTimesAsked = 3;
/// Each change writes all that wait, and everybody else waits for that.
constexpr std::size_t kMostWaiting = 100;

Ref<ReactiveRewardItem> Listed(const PendingReward& reward) {
    return New<ReactiveRewardItem>(reward.Id, New<ReactiveRewardTypes>(reward.Type, "", ""), reward.Made);
}

List<Ref<ReactiveRewardItem>> ListOf(const KeptRewards& rewards) {
    List<Ref<ReactiveRewardItem>> items{Present};
    for (const PendingReward& reward : rewards.Items) items.Add(Listed(reward));
    return items;
}

void Credit(Player& player, const PendingReward& reward) {
    if (reward.Brings) player.Purse().Grant(*reward.Brings, reward.Reason);
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnRewardTaken) feature.OnRewardTaken(player, reward);
    }
}

const AnswerTo<ReactiveRewardInfoRequest> kContent([](Player& player, ReactiveRewardInfoRequest& request) {
    const int id = request.Item ? request.Item->Id : 0;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, id, &PendingReward::Id);
    if (found == rewards.Items.end())
        return Refusal<ReactiveRewardInfoAnswer>(ConfirmationMessage::STATUS_EXCEPTION);
    ++found->TimesAsked;
    rewards.ShownId = id;
    player.Tell(found->Content);
    return New<ReactiveRewardInfoAnswer>();
});

const AnswerTo<ReactiveRewardGiveRequest> kGive([](Player& player, ReactiveRewardGiveRequest& request) {
    const int id = request.Item ? request.Item->Id : 0;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, id, &PendingReward::Id);
    // What has been given already is confirmed again.
    if (found == rewards.Items.end() && (id <= 0 || id > rewards.LastId))
        return Refusal<ReactiveRewardGiveAnswer>(ConfirmationMessage::STATUS_EXCEPTION);
    if (found != rewards.Items.end()) {
        const PendingReward reward = *found;
        rewards.Items.erase(found);
        Credit(player, reward);
    }
    const Ref<ReactiveRewardGiveAnswer> answer = New<ReactiveRewardGiveAnswer>();
    answer->NextReactiveRewardItems = ListOf(rewards);
    return answer;
});

const Feature kRewards({.OnMainScene = AnnounceRewards});

/// What its window was about may have gone from the rules. Then the player is shown only what it brings.
void ShowWithoutItsRule(PendingReward& reward) {
    if (reward.Content || !reward.Brings) return;
    reward.Type = ReactiveRewardTypes::COMMAND_REWARD;
    reward.Brings = New<Products>(Summed(*reward.Brings));
    reward.Content =
        New<CommonRewardNotification>(New<ReactiveRewardTypes>(reward.Type, "", ""), reward.Brings);
}
bool IsAboutNothing(const PendingReward& reward) {
    const auto news = boost::dynamic_pointer_cast<CommonRewardNotification>(reward.Content);
    return news ? news->Products->ProductItems.IsEmpty() : !reward.Content;
}

/// The servers have changed to the other system of leagues since.
bool HasNoWindow(const GameServer& server, const PendingReward& reward) {
    return reward.Type == (server.HasNewLeagues ? int{ReactiveRewardTypes::LEAGUE_REWARD}
                                                : int{ReactiveRewardTypes::VPR_STEP_REWARD});
}

}  // namespace

void Promise(GameServer& server, int accountId, PendingReward reward) {
    KeptRewards& rewards = server.Kept.Edit<KeptRewards>(accountId);
    reward.Id = ++rewards.LastId;
    reward.Made = server.Calendar.Now();
    rewards.Items.push_back(std::move(reward));
    Player* const player = server.PlayerOf(accountId);
    if (!player) return;
    player->TellIfThere(New<NewReactiveRewardItems>(List{Listed(rewards.Items.back())}));
    while (rewards.Items.size() > kMostWaiting) {
        const PendingReward unseen = rewards.Items.front();
        rewards.Items.erase(rewards.Items.begin());
        Credit(*player, unseen);
    }
}

void PromiseProducts(GameServer& server, int accountId, const Products& products, int type,
                     const std::string& reason) {
    const Ref<Products> brings = New<Products>();
    for (const Ref<ProductItem>& item :
         Settle(server, server.Accounts.Get(accountId), products)->ProductItems) {
        if (item->Type != ProductItemTypeEnum::CHEST) {
            brings->ProductItems.Add(item);
            continue;
        }
        for (int i = 0; i < item->Amount; ++i)
            PromiseChest(server, accountId, *server.Rules.Find<ChestType>(item->TypeId),
                         fmt::format("{}/chest{}.{}", reason, item->TypeId, i));
    }
    if (brings->ProductItems.IsEmpty()) return;
    const auto content = New<CommonRewardNotification>(New<ReactiveRewardTypes>(type, "", ""), brings);
    Promise(server, accountId, {.Type = type, .Content = content, .Brings = brings, .Reason = reason});
}

bool IsOnItsWay(GameServer& server, int accountId, const ProductItem& good) {
    const KeptRewards* const rewards = server.Kept.Find<KeptRewards>(accountId);
    return rewards && std::ranges::any_of(rewards->Items, [&](const PendingReward& reward) {
               return reward.Brings && Contains(*reward.Brings, good);
           });
}

PendingReward* ShownReward(Player& player) {
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, rewards.ShownId, &PendingReward::Id);
    return found == rewards.Items.end() ? nullptr : &*found;
}

void AnnounceRewards(Player& player) {
    if (!player.Server.Kept.Find<KeptRewards>(player.AccountId)) return;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto isHopeless = [&](const PendingReward& reward) {
        return reward.TimesAsked >= kMostTimesAsked || HasNoWindow(player.Server, reward) ||
               IsAboutNothing(reward);
    };
    for (PendingReward& reward : rewards.Items) ShowWithoutItsRule(reward);
    const auto hopeless = std::ranges::stable_partition(rewards.Items, std::not_fn(isHopeless));
    const std::vector<PendingReward> unseen(hopeless.begin(), hopeless.end());
    rewards.Items.erase(hopeless.begin(), hopeless.end());
    for (const PendingReward& reward : unseen) Credit(player, reward);
    if (!rewards.Items.empty()) player.Tell(New<NewReactiveRewardItems>(ListOf(rewards)));
}

}  // namespace zarn::server
