#include "shared/protocol/quests/AccountQuests.h"

#include "shared/protocol/quests/QuestTypes.h"

namespace zarn {

RECORD(AccountQuest, Quest, "com.holmvik.zarn.entities.quest.account", 9004,
       {
           FIELD(1, Amount),
           FIELD(2, Quest),
           FIELD(3, State),
           FIELD(4, LeagueDarkId),
           FIELD(5, LeagueLightId),
           TEXT("AccountQuest{quest=<Quest>, amount=<Amount>, state=<State:enum>, "
                "leagueLightId=<LeagueLightId>, leagueDarkId=<LeagueDarkId>}"),
       })

RECORD(AccountQuestGroup, Quest, "com.holmvik.zarn.entities.quest.account", 9005,
       {
           FIELD(1, QuestGroup),
           FIELD(2, Quests),
           FIELD(3, Stage),
           FIELD(4, StartDate),
           TEXT("AccountQuestGroup{questGroup=<QuestGroup>, quests=<Quests>, stage=<Stage>, "
                "startDate=<StartDate>}"),
       })

RECORD(AccountPrizeStep, Quest, "com.holmvik.zarn.entities.quest.account", 9003,
       {
           FIELD(1, Amount),
           FIELD(2, PrizeStep),
           FIELD(3, State),
           FIELD(4, ChoiceRewardIndex),
           FIELD(5, PrizeReward),
           FIELD(6, LeagueDarkId),
           FIELD(7, LeagueLightId),
           TEXT("AccountPrizeStep{prizeStep=<PrizeStep>, amount=<Amount>, state=<State:enum>, "
                "prizeReward=<PrizeReward>, choiceRewardIndex=<ChoiceRewardIndex>, "
                "leagueLightId=<LeagueLightId>, leagueDarkId=<LeagueDarkId>}"),
       })

RECORD(AccountPrizeScale, Quest, "com.holmvik.zarn.entities.quest.account", 9002,
       {
           FIELD(1, Quests),
           FIELD(2, ScaleType),
           FIELD(3, Stage),
           FIELD(4, StartDate),
           FIELD(5, Premium),
           TEXT("AccountPrizeScale{scaleType=<ScaleType>, quests=<Quests>, stage=<Stage>, "
                "startDate=<StartDate>, premium=<Premium>}"),
       })

RECORD(AccountMainScreenQuest, Quest, "com.holmvik.zarn.entities.quest.account", 9006,
       {
           FIELD(1, Amount),
           FIELD(2, QuestType),
           FIELD(3, State),
           TEXT("AccountMainScreenQuest{questType=<QuestType>, amount=<Amount>, state=<State:enum>}"),
       })

RECORD(AccountUpgradeQuest, Quest, "com.holmvik.zarn.entities.quest.account", 9007,
       {
           FIELD(1, Amount),
           FIELD(2, QuestType),
           FIELD(3, State),
           TEXT("AccountUpgradeQuest{questType=<QuestType>, amount=<Amount>, state=<State:enum>}"),
       })

}  // namespace zarn
