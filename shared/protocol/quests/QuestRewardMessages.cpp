#include "shared/protocol/quests/QuestRewardMessages.h"

namespace zarn {

RECORD(RequestedReward, PlayerMessages, "com.holmvik.zarn.entities.quest", 8051,
       {
           FIELD(1, QuestId),
           FIELD(2, RewardPos),
           TEXT("RequestedReward{questId=<QuestId>, rewardPos=<RewardPos>}"),
       })

RECORD(QuestRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1400,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, RewardPos),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestRewardRequest{questId=<QuestId>, rewardPos=<RewardPos>} <Message>"),
       })

RECORD(QuestRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1401,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(QuestRewardRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestRewardAnswer{} <ConfirmationMessage>"),
       })

RECORD(QuestAllRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1405,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestIds),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, RequestedRewards),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestAllRewardRequest{questIds=<QuestIds>, requestedRewards=<RequestedRewards>} "
                "<Message>"),
       })

RECORD(QuestAllRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1406,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(QuestAllRewardRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestAllRewardAnswer{} <ConfirmationMessage>"),
       })

RECORD(QuestExecuteRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1408,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestExecuteRequest{questId=<QuestId>} <Message>"),
       })

RECORD(QuestExecuteAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1409,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(QuestExecuteRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("QuestExecuteAnswer{questId=<QuestId>} <ConfirmationMessage>"),
       })

RECORD(MainScreenQuestRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1410,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("MainScreenQuestRewardRequest{questId=<QuestId>} <Message>"),
       })

RECORD(MainScreenQuestRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1411,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(MainScreenQuestRewardRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("MainScreenQuestRewardAnswer{questId=<QuestId>} <ConfirmationMessage>"),
       })

RECORD(UpgradeQuestRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1412,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("UpgradeQuestRewardRequest{questId=<QuestId>} <Message>"),
       })

RECORD(UpgradeQuestRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1413,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, QuestId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(UpgradeQuestRewardRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("UpgradeQuestRewardAnswer{questId=<QuestId>} <ConfirmationMessage>"),
       })

RECORD(PremiumBattlePassNotification, PlayerMessages, "com.holmvik.zarn.messages.quest", 1404,
       {
           FIELD(1, BattlePassId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BATTLEPASS),
           TEXT("PremiumBattlePassNotification{battlePassId=<BattlePassId>} <Message>"),
       })

}  // namespace zarn
