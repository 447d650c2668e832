#pragma once
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

/// Made-up quests and prizes, to look at the screens of the battle pass without a server. Each call makes new
/// records.
namespace zarn::AccountQuestGenerator {

QuestStateEnum GetQuestState(int currentAmount, int conditionAmount, bool isRewardTaken);
QuestEventEnum GetQuestEventEnum(QuestGroupEnum questGroup);

/// Without items: points for the battle pass, and crowns.
Ref<Products> CreateDefaultRewards(List<Ref<ProductItem>> rewards = {});

struct DailyQuest {
    QuestConditionEnum ConditionType{};
    int ConditionAmount = 1, CurrentAmount = 0, AdsAmount = 0;
    Text Name, Description;
    List<Ref<ProductItem>> Rewards = {};
    bool IsRewardTaken = false;
    QuestGroupEnum QuestGroup = QuestGroupEnum::DAILY;
};
Ref<AccountQuest> CreateDailyAccountQuest(const DailyQuest& wish);

/// A season with the four steps of GetQuests.
Map<int, Ref<AccountPrizeScale>> CreateDefaultPrizeScales();
List<Ref<AccountPrizeStep>> GetQuests();
/// With that season, and without quests.
Ref<AccountQuests> CreateDefaultAccountQuests();

}  // namespace zarn::AccountQuestGenerator
