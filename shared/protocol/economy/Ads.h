#pragma once
#include "shared/wire/records/Message.h"

// Adverts that players watch for a reward.

namespace zarn {

struct AdsConfiguration;

/// What the reward of an advert adds to.
ENUM(AdsType, DAILY_CHEST = 1, BATTLE_PASS_POINTS = 2, ENTRANCE_DAILY_REWARD = 3,
     ENTRANCE_DAILY_REWARD_BUYOUT = 4, POST_COMBAT = 5, CHEST_CARDS = 6, CHEST_GOLD = 7, QUEST = 8,
     ARENA_POINTS_LIGHT = 9, ARENA_POINTS_DARK = 10)

struct AdsInfo : IObject {
    RECORD_CLASS(AdsInfo)
    DateTime NextAdsAvailableDate;
    int RewardCount{};
};

/// The player has watched an advert.
struct AdsShownRequest : Message {
    RECORD_CLASS(AdsShownRequest)
    using Answer = struct AdsShownAnswer;
    zarn::AdsType AdsType{};
    int ObjectId{};  // what the reward adds to, where there is more than one
};

struct AdsShownAnswer : ConfirmationMessage {
    RECORD_CLASS(AdsShownAnswer)
    STATUSES(STATUS_INVALID_ADS = 1, STATUS_INVALID_OBJECT_ID = 2)
};

struct AdsUpdateNotification : OutgoingMessage {
    RECORD_CLASS(AdsUpdateNotification)
    Ref<zarn::AdsConfiguration> AdsConfiguration;
};

}  // namespace zarn
