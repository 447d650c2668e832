/*
 * Builds quest records by hand, with fixed ids and amounts. CreateDefaultAccountQuests is the
 * outermost call: it takes the season from CreateDefaultPrizeScales, which takes its steps from
 * GetQuests, which makes both halves of each step with CreateStep. Daily quests are made apart
 * from this, from a DailyQuest whose amounts decide the state.
 */
#include "client/meta/pass/testing/AccountQuestGenerator.h"

#include "shared/protocol/economy/Currency.h"
#include "shared/wire/records/ProxyEntity.h"
#include "shared/wire/types/EntityTypes.h"

namespace zarn::AccountQuestGenerator {
namespace {

// The steps, the type of the scale and the key in the map share this id, so that they refer to one
// another.
constexpr int kScaleId = 202;

Ref<ProductItem> Money(int currencyId, int amount) {
    return New<ProductItem>(ProductItemTypeEnum::CURRENCY, currencyId, amount);
}

// Serves for the condition of a step as well as for its reward; the two differ only in
// conditionAmount. The same chest is in both, and ItemsOf reads the one in the reward.
Ref<PrizeStepType> CreateStep(int conditionAmount) {
    const auto step = New<PrizeStepType>();
    step->Id = 10501;
    step->ScaleId = kScaleId;
    step->QuestEventEnum = QuestEventEnum::BP_SCALE_STATIC_1;
    step->ConditionType = QuestConditionEnum::GET_CURRENCY;
    step->ConditionParam = Currency::ID_BATTLE_PASS_POINT;
    step->ConditionAmount = conditionAmount;
    step->Reward.Clear();
    step->Name = "34901";
    step->ProductsReward = New<Products>(List{New<ProductItem>(ProductItemTypeEnum::CHEST, 1140007, 1)});
    return step;
}

}  // namespace

// Reaching the amount exactly is enough: 5 of 5 is complete, or taken if isRewardTaken is set.
// With 4 of 5 the quest is in progress, even if isRewardTaken is set.
QuestStateEnum GetQuestState(int currentAmount, int conditionAmount, bool isRewardTaken) {
    if (currentAmount < conditionAmount) return QuestStateEnum::STATE_IN_PROGRESS;
    return isRewardTaken ? QuestStateEnum::STATE_REWARD_TAKEN : QuestStateEnum::STATE_COMPLETE;
}

// A group other than WEEKLY and ROTATION counts as daily.
QuestEventEnum GetQuestEventEnum(QuestGroupEnum questGroup) {
    if (questGroup == QuestGroupEnum::WEEKLY) return QuestEventEnum::WEEKLY;
    return questGroup == QuestGroupEnum::ROTATION ? QuestEventEnum::ERRANDS : QuestEventEnum::DAILY;
}

// The default items stand in only for an empty list; given items are not added to.
Ref<Products> CreateDefaultRewards(List<Ref<ProductItem>> rewards) {
    if (rewards.IsEmpty())
        rewards = {Money(Currency::ID_BATTLE_PASS_POINT, 25), Money(Currency::ID_SOFT, 60)};
    return New<Products>(std::move(rewards));
}

// The type holds what is asked and what is paid, the quest how far the player is. CurrentAmount is
// stored as given, even above ConditionAmount.
Ref<AccountQuest> CreateDailyAccountQuest(const DailyQuest& wish) {
    const auto type = New<QuestType>();
    type->Id = 8;
    type->Type = QuestTypeEnum::BATTLE;
    type->Prob = 100;
    type->QuestGroup = static_cast<int>(wish.QuestGroup);
    type->Faction = FactionEnum::LIGHT;
    type->LeagueProxy = New<ProxyEntity>(int{EntityTypesCommonUtils::LEAGUE}, 2);
    type->RequiredType = RequiredTypeEnum::NONE;
    type->QuestEventEnum = GetQuestEventEnum(wish.QuestGroup);
    type->ConditionType = wish.ConditionType;
    type->ConditionAmount = wish.ConditionAmount;
    type->ConditionAmountForAds = wish.AdsAmount;
    type->Reward.Clear();
    type->Name = wish.Name;
    type->Description = wish.Description;
    type->ProductsReward = CreateDefaultRewards(wish.Rewards);
    type->BattleType = QuestBaseType::BATTLE_TYPE_PVP_ALL;

    const auto quest = New<AccountQuest>();
    quest->Quest = type;
    quest->Amount = wish.CurrentAmount;
    quest->State = GetQuestState(wish.CurrentAmount, wish.ConditionAmount, wish.IsRewardTaken);
    return quest;
}

List<Ref<AccountPrizeStep>> GetQuests() {
    List<Ref<AccountPrizeStep>> steps{Present};
    // Each pair gives the amounts for the condition and for the reward: the second step has 10 in
    // PrizeStep and 15 in PrizeReward.
    for (const auto& [condition, reward] : {std::pair(0, 0), {10, 15}, {20, 0}, {25, 30}}) {
        const Ref<AccountPrizeStep> step = steps.Add(New<AccountPrizeStep>());
        step->PrizeStep = CreateStep(condition);
        step->PrizeReward = CreateStep(reward);
        // All four are complete whatever their amounts, so each of them waits to be collected.
        step->State = QuestStateEnum::STATE_COMPLETE;
        step->LeagueLightId = 1;
        step->LeagueDarkId = 1001;
    }
    return steps;
}

Map<int, Ref<AccountPrizeScale>> CreateDefaultPrizeScales() {
    const auto type = New<PrizeScaleType>();
    type->Id = kScaleId;
    type->Type = PrizeScaleTypeEnum::BATTLEPASS;
    type->PointsTypeProxy =
        New<ProxyEntity>(int{EntityTypesCommonUtils::CURRENCY}, int{Currency::ID_BATTLE_PASS_POINT});
    // This is the start of 1970, so the season has begun by any present clock. The scale below
    // takes the same date.
    type->StartDate = DateTime::FromUnixMilliseconds(0);
    type->RefreshInterval = 30;
    type->LeagueId = 1;
    type->FeatureToggle = 64;
    type->Name = "34802";
    type->Description = "34809";

    const auto scale = New<AccountPrizeScale>();
    scale->ScaleType = type;
    scale->Quests = GetQuests();
    scale->Stage = 1;
    scale->StartDate = type->StartDate;
    return {{kScaleId, scale}};
}

Ref<AccountQuests> CreateDefaultAccountQuests() {
    const auto quests = New<AccountQuests>();
    quests->QuestGroupsById.Clear();
    // The season is the only content; the other collections are emptied, so screens find no quests
    // in them.
    quests->PrizeScaleById = CreateDefaultPrizeScales();
    quests->PrizeScaleRewards.Clear();
    quests->AccountMainScreenQuestsById.Clear();
    quests->AccountUpgradeQuestsById.Clear();
    return quests;
}

}  // namespace zarn::AccountQuestGenerator
