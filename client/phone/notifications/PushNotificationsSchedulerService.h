#pragma once
#include <set>

#include "client/phone/notifications/PushNotificationsConfig.h"
#include "client/phone/notifications/PushNotificationsRepository.h"
#include "core/logging/PackagesLogger.h"

namespace zarn {

/// A notification with its text drawn and its time found. All times are local.
struct PushNotification {
    /// Throws for settings without texts or with a bad id.
    PushNotification(PushNotificationSettings settings, DateTime now);

    PushNotificationSettings Settings;
    int PushNumericId, PushTextId;
    TimeSpan DelayToFirePush;
    DateTime PushFireTime;
};

/// Decides which notifications come, and when. Both lists begin with the earliest.
class PushNotificationsSchedulerService {
 public:
    using Plan = std::vector<PushNotification>;

    PushNotificationsSchedulerService(std::shared_ptr<PersistentPushNotificationsRepository> repository,
                                      std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_repository(std::move(repository)), m_logger(std::move(logger)) {}

    Plan FilterAutomaticPushesAndSetFireTime(const PushSettingsList& list, DateTime now) const;
    Plan FilterSubscriptionPushesAndSetFireTime(DateTime windowStart, const PushSettingsList& list,
                                                DateTime now) const;

 private:
    bool IsRestricted(const PushNotificationSettings& settings) const;
    bool Holds(PushRestrictionType restriction) const;
    bool TakeSlot(PushNotification& push, DateTime now, std::set<DateTime>& taken) const;
    bool SetFireTime(PushNotification& push, DateTime now) const;
    TimeSpan DynamicDelay(const PushNotification& push, DateTime now) const;
    bool Require(bool holds, const PushNotification& push, std::string_view otherwise) const;

    const std::shared_ptr<PersistentPushNotificationsRepository> m_repository;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
};

}  // namespace zarn
