#include "server/content/Loadout.h"
#include "server/game/GameServer.h"
#include "server/game/Quests.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::server {
namespace {

bool MayResearch(const Account& account, const MilestoneElement& cell, const Content& rules) {
    const Ref<Milestone> milestone = rules.Find<Milestone>(cell.MilestoneId);
    const List<int>& researched = account.AccountTalents->FinishedElements;
    const auto isResearched = [&researched](int id) { return researched.Contains(id); };
    return milestone && !isResearched(cell.Id) &&
           (HasReachedMilestone(account, FactionEnum::LIGHT, *milestone) ||
            HasReachedMilestone(account, FactionEnum::DARK, *milestone)) &&
           (cell.Contrib.IsEmpty() || std::ranges::any_of(cell.Contrib, isResearched));
}

Products PriceOf(const MilestoneElement& cell) {
    Products price(List<Ref<ProductItem>>{Present});
    for (const auto& [currency, amount] : cell.CostMap)
        price.ProductItems.Add(New<ProductItem>(ProductItemTypeEnum::CURRENCY, currency->Id, amount));
    return price;
}

const Feature kTalents({
    .Packs = {FeaturePackEffectEnum::Talents},
    .Switches = {CommonFeature::TALENT_SYSTEM},
});

const AnswerTo<TalentUpgradeRequest> kResearch([](Player& player, TalentUpgradeRequest& request) {
    const Content& rules = player.Server.Rules;
    const Ref<MilestoneElement> cell = rules.Find<MilestoneElement>(request.MilestoneElementId);
    if (!cell || !MayResearch(player.Account(), *cell, rules) ||
        !player.Purse().Pay(PriceOf(*cell), fmt::format("talent/{}", cell->Id)))
        return Refusal<TalentUpgradeAnswer>(TalentUpgradeAnswer::STATUS_EXCEPTION);
    player.Account().AccountTalents->FinishedElements.Add(cell->Id);
    // Who has closed the window meanwhile misses the answer.
    const auto news = New<SetAccountTalents>();
    news->AccountTalents = player.Account().AccountTalents;
    player.Tell(news);
    AdvanceQuests(player.Server, player.AccountId, {QuestConditionEnum::LEARN_TALENT, cell->TalentTypeId});
    return New<TalentUpgradeAnswer>();
});

}  // namespace
}  // namespace zarn::server
