/*
 * Passes two client interfaces on to the services of Phone::Current() and binds both classes in
 * the container. Neither class keeps state; the phone is looked up on each call.
 */
#include "client/app/phone/PhoneInstaller.h"

#include "client/app/phone/AnalyticsAdaptersMediator.h"
#include "client/app/phone/NotificationPermission.h"
#include "platform/device/Phone.h"

namespace zarn {
namespace {

/// Tells the attribution service, which alone counts events.
class AttributionAnalytics : public IAnalyticsAdaptersMediator {
 public:
    void UpdateAccountId(int accountId) override {
        Phone::Current().Attribution().SetUserId(std::to_string(accountId));
    }
    void UpdateSessionId(const std::string&) override {}
    // The service takes a single optional value, so only the first parameter in key order is sent,
    // without its name. With GoldCount 5 and MillisecondsCount 70 that is "5"; an empty map sends
    // no value.
    void SendCustomEvent(AnalyticsEventType eventType, const AnalyticsParams& parameters) override {
        Phone::Current().Attribution().SendEvent(
            EnumText(eventType),
            parameters.empty() ? std::nullopt : std::optional(std::to_string(parameters.begin()->second)));
    }
};

class SystemPermissions : public IAndroidPushNotificationPermissionService {
 public:
    // The source is unused, as the phone's request takes only the permission.
    Task<> RequestPermission(std::string permission, std::string, CancellationToken token) override {
        co_await WithCancellation(Phone::Current().Permissions().Request(std::move(permission)), token);
    }
};

}  // namespace

void InstallPhone(Container& project) {
    project.Bind<IAnalyticsAdaptersMediator, AttributionAnalytics>();
    project.Bind<IAndroidPushNotificationPermissionService, SystemPermissions>();
}

}  // namespace zarn
