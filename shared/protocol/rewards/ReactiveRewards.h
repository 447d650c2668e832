#pragma once
#include "shared/wire/records/Message.h"

// Things that the player must be shown, one after the other. The server lists them; for each one the client
// asks for the content, which comes as a notification of its own, shows it and takes it off the list.

namespace zarn {

struct ReactiveRewardTypes : IObject {
    RECORD_CLASS(ReactiveRewardTypes)
    CONSTANTS(BATTLE_PVE_RESULT = 1, BATTLE_PVP_RESULT = 2, CHEST = 3, OPEN_ENTITY = 4, COMMAND_REWARD = 5,
              LEAGUE_REWARD = 6, OFFERS_REWARD = 7, PURCHASE = 8, REFUND = 9, RATE_US = 10,
              CLAN_CALL_NOTIFICATION = 11, CLAN_CALL_REJECT = 12, CLAN_EXCLUDED = 13, VPR_STEP_REWARD = 14)

    int Type{};
    Text Caption;
    Text Description;

    ReactiveRewardTypes() = default;
    ReactiveRewardTypes(int type, Text caption, Text description)
        : Type(type), Caption(std::move(caption)), Description(std::move(description)) {}
};

struct ReactiveRewardItem : IObject {
    RECORD_CLASS(ReactiveRewardItem)
    int Id{};
    Ref<ReactiveRewardTypes> Type;
    DateTime CreateTime;

    ReactiveRewardItem() = default;
    ReactiveRewardItem(int id, Ref<ReactiveRewardTypes> type, DateTime createTime)
        : Id(id), Type(std::move(type)), CreateTime(createTime) {}
};

struct NewReactiveRewardItems : OutgoingMessage {
    RECORD_CLASS(NewReactiveRewardItems)
    List<Ref<ReactiveRewardItem>> Items;

    NewReactiveRewardItems() = default;
    explicit NewReactiveRewardItems(List<Ref<ReactiveRewardItem>> items) : Items(std::move(items)) {}
};

/// Asks for the content.
struct ReactiveRewardInfoRequest : Message {
    RECORD_CLASS(ReactiveRewardInfoRequest)
    using Answer = struct ReactiveRewardInfoAnswer;
    Ref<ReactiveRewardItem> Item;

    ReactiveRewardInfoRequest() = default;
    explicit ReactiveRewardInfoRequest(Ref<ReactiveRewardItem> item) : Item(std::move(item)) {}
};

struct ReactiveRewardInfoAnswer : ConfirmationMessage {
    RECORD_CLASS(ReactiveRewardInfoAnswer)
};

/// The player has seen the content.
struct ReactiveRewardGiveRequest : Message {
    RECORD_CLASS(ReactiveRewardGiveRequest)
    using Answer = struct ReactiveRewardGiveAnswer;
    Ref<ReactiveRewardItem> Item;

    ReactiveRewardGiveRequest() = default;
    explicit ReactiveRewardGiveRequest(Ref<ReactiveRewardItem> item) : Item(std::move(item)) {}
};

struct ReactiveRewardGiveAnswer : ConfirmationMessage {
    RECORD_CLASS(ReactiveRewardGiveAnswer)
    List<Ref<ReactiveRewardItem>> NextReactiveRewardItems;  // that are still on the list
};

}  // namespace zarn
