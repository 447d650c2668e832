#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// The contents of reactive rewards. Others stand with their families: battle results, chests, clans.

namespace zarn {

struct Products;
struct ReactiveRewardTypes;

struct CommonRewardNotification : OutgoingMessage {
    RECORD_CLASS(CommonRewardNotification)
    Ref<ReactiveRewardTypes> RewardType;
    Ref<zarn::Products> Products;

    CommonRewardNotification() = default;
    CommonRewardNotification(Ref<ReactiveRewardTypes> rewardType, Ref<zarn::Products> products)
        : RewardType(std::move(rewardType)), Products(std::move(products)) {}
};

struct LeagueRewardNotification : OutgoingMessage {
    RECORD_CLASS(LeagueRewardNotification)
    Ref<ReactiveRewardTypes> RewardType;
    Ref<zarn::Products> Products;
    FactionEnum Faction{};
    int League{};  // the id of the division that was reached
};

/// A step of the rating track was reached.
struct VPRStepReachedNotification : OutgoingMessage {
    RECORD_CLASS(VPRStepReachedNotification)
    Ref<ReactiveRewardTypes> RewardType;
    Ref<zarn::Products> Products;
    FactionEnum Faction{};
};

struct ShowTextNotification : OutgoingMessage {
    RECORD_CLASS(ShowTextNotification)
    Text Message;  // may refer to texts of the player's language
};

/// Asks the player to rate the game.
struct RateUsNotification : OutgoingMessage {
    RECORD_CLASS(RateUsNotification)
    Text Url;
    bool ShowNativeWindow{};  // the store's own, where it has one
};

struct CloseRateUsWindowRequest : Message {
    RECORD_CLASS(CloseRateUsWindowRequest)
    using Answer = struct CloseRateUsWindowAnswer;
    bool PlayerRateUs{};
};

struct CloseRateUsWindowAnswer : ConfirmationMessage {
    RECORD_CLASS(CloseRateUsWindowAnswer)
};

/// The player has looked at new units, buildings or scrolls.
struct PrototypeCheckNewRequest : Message {
    RECORD_CLASS(PrototypeCheckNewRequest)
    using Answer = struct PrototypeCheckNewAnswer;
    List<Ref<Prototype>> Entities;
};

struct PrototypeCheckNewAnswer : ConfirmationMessage {
    RECORD_CLASS(PrototypeCheckNewAnswer)
};

}  // namespace zarn
