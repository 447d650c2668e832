/*
 * Turns arena points into prizes and offers adverts that bring more points. A grant of points or a
 * new day first renews the prize scale and then hands out each step that the purse now reaches.
 * The steps' states in the account record what has been given, so a prize comes once per scale.
 */
#include "server/game/Adverts.h"
#include "server/game/GameServer.h"
#include "server/game/PrizeScales.h"
#include "server/game/Rewards.h"
#include "server/game/Sums.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

// The prizes of the arena, for each army its own. A battle brings points, and enough points bring a prize,
// without anybody asking for it.

namespace zarn::server {
namespace {

// Compares the purse with each step and takes no points away, so one grant can bring several
// prizes. The scale is const, but its steps are changed through their references, so the caller
// must be at liberty to edit the account.
void ReachPrizes(GameServer& server, int accountId, const AccountPrizeScale& scale) {
    const int points = server.PurseOf(accountId).Amount(ArenaPointsOf(scale.ScaleType->Faction));
    const auto news = New<SetAccountQuests>();
    for (const Ref<AccountPrizeStep>& step : scale.Quests) {
        const PrizeStepType& rule = *step->PrizeStep;
        if (step->State == QuestStateEnum::STATE_REWARD_TAKEN || points < rule.ConditionAmount) continue;
        step->Amount = rule.ConditionAmount;
        step->State = QuestStateEnum::STATE_REWARD_TAKEN;
        // The message gets its own copy of the step as it is now.
        news->AccountPrizeSteps.Add(New<AccountPrizeStep>(*step));
        PromiseProducts(server, accountId, *rule.ProductsReward, ReactiveRewardTypes::COMMAND_REWARD,
                        fmt::format("arena/{}/{}", rule.Id, server.Calendar.Now().Ticks));
    }
    if (news->AccountPrizeSteps.IsEmpty()) return;
    server.Tell(accountId, news);
    // The adverts below depend on this scale through PointsAreUselessUntil, and its steps have
    // just changed.
    TellAdverts(server, accountId);
}

/// Points that come after the end of the old prizes count for the new ones, also where the client has not yet
/// asked for those.
void ReachPrizesAfterGrant(GameServer& server, int accountId, const Products& products) {
    const auto& scales = server.Accounts.Edit(accountId).Quests->PrizeScaleById;
    for (const auto& rule : server.Rules.All<PrizeScaleType>()) {
        const int points = AmountIn(products, ArenaPointsOf(rule->Faction));
        // Passes over other kinds of scales, armies for which the grant had no points, and scales
        // the account does not have yet.
        if (rule->Type != PrizeScaleTypeEnum::ARENA || points == 0 || !scales.Find(rule->Id)) continue;
        // Renewal comes first, or the points would count for a scale that is over. It is told how
        // many are new: with 20 left from the day before and 50 granted, 50 remain.
        RenewArenaPrizes(server, accountId, *rule, points);
        ReachPrizes(server, accountId, *scales[rule->Id]);
    }
}

const Feature kArena({
    .Packs = {FeaturePackEffectEnum::ArenaLight, FeaturePackEffectEnum::ArenaDark},
    .OnNewDay =
        [](GameServer& server, Account& account) {
            // The scale is dereferenced after the renewal, which must have put it into the account
            // by then.
            for (const auto& rule : server.Rules.All<PrizeScaleType>()) {
                RenewArenaPrizes(server, account.Id, *rule);
                // One may take fewer points than it did.
                if (rule->Type == PrizeScaleTypeEnum::ARENA)
                    ReachPrizes(server, account.Id, *account.Quests->PrizeScaleById[rule->Id]);
            }
        },
    .OnGrant = &ReachPrizesAfterGrant,
});

Advert MorePoints(AdsType type, FactionEnum faction) {
    return Advert(
        type,
        [=](Player& player, int) {
            // The pause is set before the grant, because a grant can lead through ReachPrizes to
            // TellAdverts, which should find it in place.
            PauseAdvert(player, type);
            return player.Purse().Grant(
                ArenaPointsOf(faction), AmountFor(player.Server, type),
                fmt::format("advert/{}/{}", static_cast<int>(type), player.Server.Calendar.Now().Ticks));
        },
        [=](const Account& account) {
            return PointsAreUselessUntil(account, PrizeScaleTypeEnum::ARENA, faction);
        });
}
const Advert kMoreLightPoints = MorePoints(AdsType::ARENA_POINTS_LIGHT, FactionEnum::LIGHT);
const Advert kMoreDarkPoints = MorePoints(AdsType::ARENA_POINTS_DARK, FactionEnum::DARK);

}  // namespace
}  // namespace zarn::server
