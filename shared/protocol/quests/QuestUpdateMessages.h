#pragma once
#include "shared/wire/records/Message.h"

// New quests and prize scales for a player. The maps have the ids of scales, groups and quests as keys;
// PrizeScaleRewards has the ids of steps, and its rewards take the place of those in the rule tables.

namespace zarn {

struct AccountMainScreenQuest;
struct AccountPrizeScale;
struct AccountPrizeStep;
struct AccountQuest;
struct AccountQuestGroup;
struct AccountSales;
struct AccountUpgradeQuest;
struct Products;

/// Asks for what follows on scales and groups whose time is over.
struct RefreshQuestRequest : Message {
    RECORD_CLASS(RefreshQuestRequest)
    using Answer = struct RefreshQuestAnswer;
    List<int> PrizeScaleId;
    List<int> QuestGroupId;
};

struct RefreshQuestAnswer : ConfirmationMessage {
    RECORD_CLASS(RefreshQuestAnswer)
    Map<int, Ref<AccountPrizeScale>> PrizeScaleById;
    Map<int, Ref<AccountQuestGroup>> QuestGroupsById;
    Map<int, Ref<Products>> PrizeScaleRewards;
};

struct RefreshQuestNotification : OutgoingMessage {
    RECORD_CLASS(RefreshQuestNotification)
    Map<int, Ref<AccountPrizeScale>> PrizeScaleById;
    Map<int, Ref<AccountQuestGroup>> QuestGroupsById;
    Map<int, Ref<Products>> PrizeScaleRewards;
};

/// The client has noticed that a new day began.
struct NextDayRequest : Message {
    RECORD_CLASS(NextDayRequest)
    using Answer = struct NextDayAnswer;
    List<int> PrizeScaleId;
    List<int> QuestGroupId;
};

struct NextDayAnswer : ConfirmationMessage {
    RECORD_CLASS(NextDayAnswer)
};

/// What has changed. Groups that are absent or empty stay as they were.
struct SetAccountQuests : OutgoingMessage {
    RECORD_CLASS(SetAccountQuests)
    List<Ref<AccountQuest>> AccountQuests;
    List<Ref<AccountPrizeStep>> AccountPrizeSteps;
    Map<Ref<AccountQuest>, Ref<AccountQuest>> AccountQuestReplaces;  // quests and what comes in their place
    Map<int, Ref<Products>> PrizeScaleRewards;
    List<Ref<AccountMainScreenQuest>> AccountMainScreenQuests;
    List<Ref<AccountUpgradeQuest>> AccountUpgradeQuests;

    std::string toShortString() const override;
};

/// Quests and offers are open for the player now: here are all of them.
struct OpenQuestsAndOffersNotification : OutgoingMessage {
    RECORD_CLASS(OpenQuestsAndOffersNotification)
    Map<int, Ref<AccountQuestGroup>> QuestGroupsById;
    Map<int, Ref<AccountMainScreenQuest>> MainScreenQuestsById;
    Map<int, Ref<AccountUpgradeQuest>> AccountUpgradeQuestsById;
    Map<int, Ref<AccountPrizeScale>> PrizeScaleById;
    Map<int, Ref<Products>> PrizeScaleRewards;
    Ref<AccountSales> Sales;
};

}  // namespace zarn
