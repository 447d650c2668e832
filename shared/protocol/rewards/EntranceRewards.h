#pragma once
#include "shared/wire/records/Message.h"

// Rewards for coming back every day. A scale of 7 or 14 days is for new players; the one of 30 days starts
// over and has boxes for those who took many of its rewards.

namespace zarn {

struct AccountEntrance14;
struct AccountEntrance30;
struct UniversalReward;

ENUM(EntranceEnum, ENTRANCE_7 = 1, ENTRANCE_14 = 2, ENTRANCE_30 = 3, ENTRANCE_BOX_1 = 4, ENTRANCE_BOX_2 = 5)

/// The reward of one day, or one box.
struct EntranceReward : Entity {
    RECORD_CLASS(EntranceReward)
    zarn::EntranceEnum EntranceEnum{};
    int ScaleId{};
    int Day{};  // from 0; for a box the number of rewards that must have been taken
    Ref<zarn::UniversalReward> UniversalReward;
};

/// Takes today's reward.
struct EntranceRewardTakeRequest : Message {
    RECORD_CLASS(EntranceRewardTakeRequest)
    using Answer = struct EntranceRewardTakeAnswer;
    zarn::EntranceEnum EntranceEnum{};
};

struct EntranceRewardTakeAnswer : ConfirmationMessage {
    RECORD_CLASS(EntranceRewardTakeAnswer)
    STATUSES(STATUS_ITEM_TAKEN_ALREADY = 1, STATUS_INVALID_ITEM = 2)
};

struct EntranceRewardTakeBoxRequest : Message {
    RECORD_CLASS(EntranceRewardTakeBoxRequest)
    using Answer = struct EntranceRewardTakeBoxAnswer;
    int Day{};
};

struct EntranceRewardTakeBoxAnswer : ConfirmationMessage {
    RECORD_CLASS(EntranceRewardTakeBoxAnswer)
    STATUSES(STATUS_BOX_TAKEN_ALREADY = 1, STATUS_BOX_NOT_READY = 2)
};

/// Pays for the reward of a missed day.
struct EntranceRewardBuyRequest : Message {
    RECORD_CLASS(EntranceRewardBuyRequest)
    using Answer = struct EntranceRewardBuyAnswer;
    int Day{};
};

struct EntranceRewardBuyAnswer : ConfirmationMessage {
    RECORD_CLASS(EntranceRewardBuyAnswer)
    STATUSES(STATUS_BOX_TAKEN_ALREADY = 1, STATUS_BOX_NOT_READY = 2, STATUS_NOT_ENOUGH_MONEY = 3)
};

/// Asks for the next day.
struct EntranceUpdateRequest : Message {
    RECORD_CLASS(EntranceUpdateRequest)
    using Answer = struct EntranceUpdateAnswer;
};

struct EntranceUpdateAnswer : ConfirmationMessage {
    RECORD_CLASS(EntranceUpdateAnswer)
    STATUSES(STATUS_ATTEMPT_TO_UPDATE_NOT_IN_TIME = 1, STATUS_CURRENT_REWARD_WAS_NOT_TAKEN = 2)
};

/// Where the player stands now. It follows each confirmed request.
struct SetAccountEntrance : OutgoingMessage {
    RECORD_CLASS(SetAccountEntrance)
    DateTime UpdateDate;  // of the next day
    Ref<zarn::AccountEntrance14> AccountEntrance14;
    Ref<zarn::AccountEntrance30> AccountEntrance30;

    SetAccountEntrance() = default;
    SetAccountEntrance(DateTime updateDate, Ref<zarn::AccountEntrance14> entrance14,
                       Ref<zarn::AccountEntrance30> entrance30)
        : UpdateDate(updateDate),
          AccountEntrance14(std::move(entrance14)),
          AccountEntrance30(std::move(entrance30)) {}
};

}  // namespace zarn
