#include "server/game/PrizeScales.h"

#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {

Ref<AccountPrizeScale> BeginScale(const Content& rules, const PrizeScaleType& rule, DateTime start) {
    const auto scale = New<AccountPrizeScale>();
    scale->ScaleType = rules.Find<PrizeScaleType>(rule.Id);
    scale->StartDate = start;
    std::vector<Ref<PrizeStepType>> steps = rules.All<PrizeStepType>();
    std::erase_if(steps, [&](const Ref<PrizeStepType>& step) { return step->ScaleId != rule.Id; });
    std::ranges::sort(steps, {},
                      [](const auto& step) { return std::pair(step->Premium, step->ConditionAmount); });
    for (const Ref<PrizeStepType>& step : steps) {
        const auto& mine = scale->Quests.Add(New<AccountPrizeStep>());
        mine->PrizeStep = mine->PrizeReward = step;
    }
    return scale;
}

int ArenaPointsOf(FactionEnum faction) {
    return faction == FactionEnum::DARK ? Currency::ID_ARENA_POINTS_DARK : Currency::ID_ARENA_POINTS_LIGHT;
}

void RenewArenaPrizes(GameServer& server, int accountId, const PrizeScaleType& rule, int newPoints) {
    if (rule.Type != PrizeScaleTypeEnum::ARENA) return;
    auto& scales = server.Accounts.Edit(accountId).Quests->PrizeScaleById;
    const Ref<AccountPrizeScale>* const old = scales.Find(rule.Id);
    if (old) server.Calendar.CorrectStart((*old)->StartDate);
    const DateTime end = old ? (*old)->StartDate + rule.RefreshInterval * Calendar::kDay : DateTime();
    if (server.Calendar.Now() < end) return;
    Purse purse = server.PurseOf(accountId);
    const int currency = ArenaPointsOf(rule.Faction);
    purse.Pay(currency, purse.Amount(currency) - newPoints, "new prizes");
    scales.Set(rule.Id, BeginScale(server.Rules, rule,
                                   std::max(end, server.Calendar.BeginningOf(rule.RefreshInterval))));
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
