#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

/// The item that a player chose out of a reward.
struct RequestedReward : IObject {
    RECORD_CLASS(RequestedReward)
    int QuestId{};
    int RewardPos{};
};

/// Takes the reward of a quest or of a step of a prize scale.
struct QuestRewardRequest : Message {
    RECORD_CLASS(QuestRewardRequest)
    using Answer = struct QuestRewardAnswer;
    int QuestId{};    // or the id of the step
    int RewardPos{};  // the item that the player chose
};

struct QuestRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(QuestRewardAnswer)
    STATUSES(STATUS_ERROR = 1)
};

/// Takes many rewards at once.
struct QuestAllRewardRequest : Message {
    RECORD_CLASS(QuestAllRewardRequest)
    using Answer = struct QuestAllRewardAnswer;
    List<int> QuestIds;
    List<Ref<RequestedReward>> RequestedRewards;  // those with a choice
};

struct QuestAllRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(QuestAllRewardAnswer)
    STATUSES(STATUS_ERROR = 1)
};

/// Completes a quest of the main screen that asks for nothing but that.
struct QuestExecuteRequest : Message {
    RECORD_CLASS(QuestExecuteRequest)
    using Answer = struct QuestExecuteAnswer;
    int QuestId{};

    QuestExecuteRequest() = default;
    explicit QuestExecuteRequest(int questId) : QuestId(questId) {}
};

struct QuestExecuteAnswer : ConfirmationMessage {
    RECORD_CLASS(QuestExecuteAnswer)
    STATUSES(NO_QUEST_FOUND = 1)

    int QuestId{};

    QuestExecuteAnswer() = default;
    explicit QuestExecuteAnswer(int questId) : QuestId(questId) {}
};

struct MainScreenQuestRewardRequest : Message {
    RECORD_CLASS(MainScreenQuestRewardRequest)
    using Answer = struct MainScreenQuestRewardAnswer;
    int QuestId{};

    MainScreenQuestRewardRequest() = default;
    explicit MainScreenQuestRewardRequest(int questId) : QuestId(questId) {}
};

struct MainScreenQuestRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(MainScreenQuestRewardAnswer)
    int QuestId{};

    MainScreenQuestRewardAnswer() = default;
    explicit MainScreenQuestRewardAnswer(int questId) : QuestId(questId) {}
};

struct UpgradeQuestRewardRequest : Message {
    RECORD_CLASS(UpgradeQuestRewardRequest)
    using Answer = struct UpgradeQuestRewardAnswer;
    int QuestId{};

    UpgradeQuestRewardRequest() = default;
    explicit UpgradeQuestRewardRequest(int questId) : QuestId(questId) {}
};

struct UpgradeQuestRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(UpgradeQuestRewardAnswer)
    int QuestId{};

    UpgradeQuestRewardAnswer() = default;
    explicit UpgradeQuestRewardAnswer(int questId) : QuestId(questId) {}
};

/// The player owns the battle pass's premium now.
struct PremiumBattlePassNotification : OutgoingMessage {
    RECORD_CLASS(PremiumBattlePassNotification)
    int BattlePassId{};
};

}  // namespace zarn
