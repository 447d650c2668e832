/*
 * Binds the notification settings to their names in the data and derives two things from them: a
 * numeric id, and the part of a list that suits the player. The config holds the channel texts and
 * the three lists of settings, and each level names its own fields in its DataParts.
 */
#include "client/phone/notifications/PushNotificationsConfig.h"

#include "core/text/Numbers.h"
#include "platform/scene/DataFields.h"

namespace zarn {

int PushNotificationSettings::PushNumericId() const {
    // Hyphens do not tell ids apart: 12-034 and 120-34 both give 12034, so two ids must differ in
    // their digits.
    std::string digits = PushId;
    std::erase(digits, '-');
    return ParseInt(digits);
}

void PushNotificationSettings::DataParts(DataFields& data) {
    data("PushId", PushId);
    data("PushTextIds", PushTextIds);
    data("DescriptionPushType", DescriptionPushType);
    data("PushPriority", PushPriority);
    data("UseForActivePlayer", UseForActivePlayer);
    data("HaveRestriction", HaveRestriction);
    data("PushRestrictionType", PushRestrictionType);
    data("SubscriptionPushType", SubscriptionPushType);
    data("TimeDelayVariant", TimeDelayVariant);
    data("DynamicPushTrigger", DynamicPushTrigger);
    data("TimeDelayInDays", TimeDelayInDays);
    data("TimeDelayInHours", TimeDelayInHours);
    data("TimeDelayInMinutes", TimeDelayInMinutes);
    data("HourOfDay", HourOfDay);
}

PushSettingsList PushNotificationsData::ForPlayer(bool isActive) const {
    // Filters a copy, so the loaded list stays whole. Each entry goes either to active or to
    // inactive players; the other two lists do not pass through here.
    PushSettingsList list = PushNotifications;
    std::erase_if(list, [isActive](const auto& settings) { return settings.UseForActivePlayer != isActive; });
    return list;
}

void PushNotificationsData::DataParts(DataFields& data) {
    data("TutorPushNotifications", TutorPushNotifications);
    data("PushNotifications", PushNotifications);
    data("SubscriptionPushNotifications", SubscriptionPushNotifications);
}

void PushNotificationsConfig::DataParts(DataFields& data) {
    data("ChannelTitle", ChannelTitle);
    data("ChannelDescription", ChannelDescription);
    data("PushNotificationsData", PushNotificationsData);
}

}  // namespace zarn
