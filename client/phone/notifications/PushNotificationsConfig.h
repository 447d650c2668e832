#pragma once
#include <string>
#include <vector>

#include "platform/values/Enum.h"

namespace zarn {

class DataFields;

ENUM(TimeDelayVariant, MorningOrEvening, HardTime, InHours, InDays, Dynamic, InMinutes)
/// The names travel, and the letter between the digits of the first two is a Cyrillic one.
ENUM(DescriptionPushType, None, TeamBattle2Х2Notification = 10, TeamBattle3Х3Notification, DailyReward = 20,
     NewBp, BpEnding3, BpEnding1, UpdateBpQuests, UpdateArenaScale, Inactivity, TutorialReturn = 100)
ENUM(PushRestrictionType, DailyRewardClaimed, BattlePassUpdateMissed, BattlePassTasksCompleted,
     ArenaPlayedToday, ArenaIsLocked)
ENUM(SubscriptionPushType, Matching1X1, Matching2X2, Matching3X3, Tournament, ClanWar)
ENUM(DynamicPushTriggerType, None, NewBattlePassAvailable, BattlePassExpireIn1Day, BattlePassExpireIn3Days)

/// One notification that may be planned.
struct PushNotificationSettings {
    std::string PushId;            // digits, with hyphens between them where that helps
    std::vector<int> PushTextIds;  // one is drawn each time
    zarn::DescriptionPushType DescriptionPushType{};
    int PushPriority = 0;  // the higher ones get their hours first
    bool UseForActivePlayer = false;
    bool HaveRestriction = false;
    zarn::PushRestrictionType PushRestrictionType{};
    zarn::SubscriptionPushType SubscriptionPushType{};
    zarn::TimeDelayVariant TimeDelayVariant{};
    DynamicPushTriggerType DynamicPushTrigger{};
    int TimeDelayInDays = 0;  // also for MorningOrEvening
    int TimeDelayInHours = 0, TimeDelayInMinutes = 0;
    int HourOfDay = 0;  // for HardTime and Dynamic

    /// Throws FormatException.
    int PushNumericId() const;
    void DataParts(DataFields& data);
};
using PushSettingsList = std::vector<PushNotificationSettings>;

struct PushNotificationsData {
    PushSettingsList TutorPushNotifications;  // for who has not finished the tutorial
    PushSettingsList PushNotifications;
    PushSettingsList SubscriptionPushNotifications;  // before the hours of team battles

    PushSettingsList ActivePlayerPushNotifications() const { return ForPlayer(true); }
    PushSettingsList InactivePlayerPushNotifications() const { return ForPlayer(false); }
    void DataParts(DataFields& data);

 private:
    PushSettingsList ForPlayer(bool isActive) const;
};

struct PushNotificationsConfig {
    static constexpr const char* NAME = "ConfigPushNotifications";

    std::string ChannelTitle, ChannelDescription;
    zarn::PushNotificationsData PushNotificationsData;

    void DataParts(DataFields& data);
};

}  // namespace zarn
