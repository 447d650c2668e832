/*
 * Ties the battle pass and its quests to the game server through constants that hold handlers:
 * hooks for a new day, a battle outcome, a grant and a deed, then answers to client requests,
 * cheats and adverts. Most handlers build a short-lived BattlePass for one account, change the
 * account through it and end with Tell or Announce. Nothing is kept here between calls. Both
 * adverts and the grant hook share one date that says how long further points are of no use.
 */
#include "server/battle/Outcome.h"
#include "server/game/Adverts.h"
#include "server/game/BattlePass.h"
#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "server/game/PrizeScales.h"
#include "server/game/Quests.h"
#include "server/game/Sums.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::server {
namespace {

// A date later than now means that further points do nothing until then; callers compare it with
// the calendar.
DateTime PassPointsAreUselessUntil(const Account& account) {
    return PointsAreUselessUntil(account, PrizeScaleTypeEnum::BATTLEPASS, FactionEnum::NONE);
}

void ReachStepsAfterGrant(GameServer& server, int accountId, const Products& products) {
    const bool hasGoldTrack = AmountIn(products, BattlePass::kGoldTrack) > 0;
    // Most grants concern neither points nor the gold track, and they leave before a pass is
    // built.
    if (!hasGoldTrack && AmountIn(products, BattlePass::kPoints) == 0) return;
    BattlePass pass(server, accountId);
    // The season is renewed first, so that the track is opened and the steps are reached in the
    // season that holds after the renewal.
    pass.RenewSeason(products);
    if (hasGoldTrack) pass.OpenGoldTrack();
    pass.ReachSteps();
    pass.Tell();
    // The account is read again here, after the pass has changed it: this very grant may have
    // reached the last step, and then the adverts have to hear of it.
    if (PassPointsAreUselessUntil(server.Accounts.Get(accountId)) > server.Calendar.Now())
        TellAdverts(server, accountId);
}

const Feature kBattlePass({
    .Packs = {FeaturePackEffectEnum::QuestInBP, FeaturePackEffectEnum::Errands,
              FeaturePackEffectEnum::BuyBPPoints, FeaturePackEffectEnum::BuyBPPremium},
    .OnNewDay =
        [](GameServer& server, Account& account) {
            BattlePass pass(server, account.Id);
            pass.CountAnew();
            // The loops go by the rules and not by what the account holds, so a scale or group
            // that is new to the rules gets its turn too.
            for (const auto& scale : server.Rules.All<PrizeScaleType>()) pass.Renew(*scale);
            for (const auto& group : server.Rules.All<QuestGroupType>()) pass.Renew(*group);
            pass.Announce();
        },
    .OnOutcome =
        [](GameServer& server, const Outcome& outcome) {
            BattlePass pass(server, outcome.AccountId);
            pass.SetAmounts(outcome);
            pass.Tell();
        },
    .OnGrant = &ReachStepsAfterGrant,
    .OnDeed =
        [](GameServer& server, int accountId, const Deed& deed) {
            BattlePass pass(server, accountId);
            pass.Advance(deed);
            pass.Tell();
        },
});

const AnswerTo<RefreshQuestRequest> kRefreshQuests([](Player& player, RefreshQuestRequest& request) {
    BattlePass pass(player.Server, player.AccountId);
    const AccountQuests& quests = *player.Account().Quests;
    const auto answer = New<RefreshQuestAnswer>();
    answer->PrizeScaleRewards = quests.PrizeScaleRewards;
    answer->PrizeScaleById.Clear();  // the client drops what it has asked for and does not find here
    // Each entry is looked up after Renew, so the answer carries the renewed state. An id without
    // a rule renews nothing and is answered only if the account still holds it.
    for (const int id : request.PrizeScaleId) {
        const auto rule = player.Server.Rules.Find<PrizeScaleType>(id);
        if (rule) pass.Renew(*rule);
        if (rule) RenewArenaPrizes(player.Server, player.AccountId, *rule);
        if (const auto* const scale = quests.PrizeScaleById.Find(id)) answer->PrizeScaleById.Set(id, *scale);
    }
    for (const int id : request.QuestGroupId) {
        const auto rule = player.Server.Rules.Find<QuestGroupType>(id);
        if (rule) pass.Renew(*rule);
        if (const auto* const group = quests.QuestGroupsById.Find(id))
            answer->QuestGroupsById.Set(id, *group);
    }
    pass.Announce();
    return answer;
});

const AnswerTo<QuestRewardRequest> kTakeQuestReward([](Player& player, QuestRewardRequest& request) {
    BattlePass pass(player.Server, player.AccountId);
    if (!pass.Take(request.QuestId, request.RewardPos, BattlePass::Shown::First))
        return Refusal<QuestRewardAnswer>(QuestRewardAnswer::STATUS_ERROR);
    pass.Tell();
    return New<QuestRewardAnswer>();
});

/// All of them or none: what is refused leaves nothing behind.
const AnswerTo<QuestAllRewardRequest> kTakeQuestRewards([](Player& player, QuestAllRewardRequest& request) {
    BattlePass pass(player.Server, player.AccountId);
    // It throws where the single request returns a refusal, because earlier ids may already be
    // taken by then. If Free1 and Free2 went through and Free4 is refused, both have to be undone.
    const auto take = [&pass](int id, int choice, BattlePass::Shown shown) {
        if (!pass.Take(id, choice, shown))
            throw ArgumentException(fmt::format("There is no reward {} to take", id));
    };
    // These ids come without a choice, so position 0 is taken; the requested rewards below name
    // their own position.
    for (const int id : request.QuestIds) take(id, 0, BattlePass::Shown::Nothing);
    for (const auto& reward : request.RequestedRewards)
        take(reward->QuestId, reward->RewardPos, BattlePass::Shown::All);
    pass.Tell();
    return New<QuestAllRewardAnswer>();
});

const Cheat kEndScale("setRemainingMinutesToScalesByScaleId",
                      [](Player& player, const CheatParameters& wish) {
                          BattlePass pass(player.Server, player.AccountId);
                          if (!pass.EndIn(wish.Number("scaleId", 1, Cheat::kAnyId), wish.Time()))
                              throw ArgumentException("The player has no such scale");
                          return "";
                      });
const Cheat kComplete("completeQuest", [](Player& player, const CheatParameters& wish) {
    BattlePass pass(player.Server, player.AccountId);
    const int id = wish.Number("questId", 1, Cheat::kAnyId);
    // The arena is asked only if the pass does not know the id; the cheat fails when neither does.
    if (!pass.Complete(id) && !ReachArenaPrize(player, id))
        throw ArgumentException("The player has no such quest to complete");
    pass.Tell();
    return "";
});

/// As long as they bring nothing but points.
DateTime ErrandsAreUselessUntil(const Account& account) {
    const auto isPoints = [](const Ref<ProductItem>& item) {
        return item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == BattlePass::kPoints;
    };
    // One errand that brings anything besides points makes errands worth watching for, and the
    // empty date says so. An errand with no products at all does not count as such. Without a
    // worthwhile errand the date of the points decides.
    for (const auto& [id, group] : account.Quests->QuestGroupsById) {
        if (group->QuestGroup->Type != QuestGroupEnum::ROTATION) continue;
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (!std::ranges::all_of(quest->Quest->ProductsReward->ProductItems, isPoints)) return {};
        }
    }
    return PassPointsAreUselessUntil(account);
}

const Advert kMorePassPoints(
    AdsType::BATTLE_PASS_POINTS,
    [](Player& player, int) {
        PauseAdvert(player, AdsType::BATTLE_PASS_POINTS);
        // The ticks in the text give viewings at different times different names.
        return player.Purse().Grant(BattlePass::kPoints,
                                    AmountFor(player.Server, AdsType::BATTLE_PASS_POINTS),
                                    fmt::format("advert/{}", player.Server.Calendar.Now().Ticks));
    },
    &PassPointsAreUselessUntil);
const Advert kFurtherQuest(
    AdsType::QUEST,
    [](Player& player, int questId) {
        BattlePass pass(player.Server, player.AccountId);
        // A quest that cannot be helped is refused before the pause, so a failed attempt does not
        // use up the advert.
        if (!pass.AdvanceByAdvert(questId)) return false;
        PauseAdvert(player, AdsType::QUEST);
        pass.Tell();
        return true;
    },
    &ErrandsAreUselessUntil);

}  // namespace
}  // namespace zarn::server
