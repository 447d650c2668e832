#include "server/game/PrizeScales.h"

#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "server/game/Sums.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {

namespace {

bool HasPortraitOf(const PrizeStepType& step, GameServer& server, const Account& account,
                   const Products& justWon) {
    const List<Ref<AvatarElement>>& owned = account.AvailableAvatars->AvailableAvatarElements;
    return std::ranges::any_of(step.ProductsReward->ProductItems, [&](const Ref<ProductItem>& item) {
        return item->Type == ProductItemTypeEnum::AVATAR_ELEMENT &&
               (std::ranges::count(owned, item->TypeId, &AvatarElement::Id) > 0 || Contains(justWon, *item) ||
                IsOnItsWay(server, account.Id, *item));
    });
}

}  // namespace

Ref<AccountPrizeScale> BeginScale(GameServer& server, const Account& account, const PrizeScaleType& rule,
                                  DateTime start, const Products& justWon) {
    const auto scale = New<AccountPrizeScale>();
    scale->ScaleType = server.Rules.Find<PrizeScaleType>(rule.Id);
    scale->StartDate = start;
    std::vector<Ref<PrizeStepType>> steps = server.Rules.All<PrizeStepType>();
    std::erase_if(steps, [&](const Ref<PrizeStepType>& step) { return step->ScaleId != rule.Id; });
    const auto placeOf = [](const auto& step) { return std::pair(step->Premium, step->ConditionAmount); };
    std::ranges::stable_sort(steps, {}, placeOf);
    for (auto first = steps.begin(); first != steps.end();) {
        const auto end = std::ranges::upper_bound(first, steps.end(), placeOf(*first), {}, placeOf);
        const auto chosen = std::find_if(
            first, end, [&](const auto& step) { return !HasPortraitOf(*step, server, account, justWon); });
        const auto& mine = scale->Quests.Add(New<AccountPrizeStep>());
        mine->PrizeStep = mine->PrizeReward = chosen == end ? *first : *chosen;
        first = end;
    }
    return scale;
}

DateTime EndOf(const AccountPrizeScale& scale) {
    return scale.StartDate + Calendar::kDay * std::max(1, scale.ScaleType->RefreshInterval);
}

DateTime PointsAreUselessUntil(const Account& account, PrizeScaleTypeEnum type, FactionEnum faction) {
    DateTime end;
    for (const auto& [id, scale] : account.Quests->PrizeScaleById) {
        if (scale->ScaleType->Type != type || scale->ScaleType->Faction != faction) continue;
        if (std::ranges::any_of(scale->Quests, [](const Ref<AccountPrizeStep>& step) {
                return step->State == QuestStateEnum::STATE_IN_PROGRESS;
            }))
            return {};
        end = EndOf(*scale);
    }
    return end;
}

int ArenaPointsOf(FactionEnum faction) {
    return faction == FactionEnum::DARK ? Currency::ID_ARENA_POINTS_DARK : Currency::ID_ARENA_POINTS_LIGHT;
}

void RenewArenaPrizes(GameServer& server, int accountId, const PrizeScaleType& rule, int newPoints) {
    if (rule.Type != PrizeScaleTypeEnum::ARENA) return;
    auto& scales = server.Accounts.Edit(accountId).Quests->PrizeScaleById;
    const Ref<AccountPrizeScale>* const old = scales.Find(rule.Id);
    if (old) server.Calendar.CorrectStart((*old)->StartDate);
    const DateTime end = old ? EndOf(**old) : DateTime();
    if (server.Calendar.Now() < end) return;
    Purse purse = server.PurseOf(accountId);
    const int currency = ArenaPointsOf(rule.Faction);
    purse.Pay(currency, purse.Amount(currency) - newPoints, "new prizes");
    scales.Set(rule.Id, BeginScale(server, server.Accounts.Get(accountId), rule,
                                   std::max(end, server.Calendar.BeginningOf(rule.RefreshInterval)),
                                   /*justWon=*/{}));
}

bool ReachArenaPrize(Player& player, int stepId) {
    for (const auto& [id, scale] : player.Account().Quests->PrizeScaleById) {
        if (scale->ScaleType->Type != PrizeScaleTypeEnum::ARENA) continue;
        const int currency = ArenaPointsOf(scale->ScaleType->Faction);
        for (const Ref<AccountPrizeStep>& step : scale->Quests) {
            const int missing = step->PrizeStep->ConditionAmount - player.Purse().Amount(currency);
            if (step->PrizeStep->Id != stepId || missing <= 0) continue;
            GrantByCheat(player,
                         Products(List{New<ProductItem>(ProductItemTypeEnum::CURRENCY, currency, missing)}));
            return true;
        }
    }
    return false;
}

}  // namespace zarn::server
