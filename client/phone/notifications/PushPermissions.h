/*
 * Offers two ways to deal with notification permissions: free functions that read the present
 * state or report a request, and a decorator that asks the user through the Android service. The
 * decorator needs Initialize before its first request, since the service is made there.
 */
#pragma once
#include "client/phone/notifications/AndroidPermissionService.h"

namespace zarn {

class IClientEventsService;

namespace LocalNotificationsHelper {

// Android's own names for the permissions, which must keep the system's exact spelling.
inline constexpr const char* kPostNotifications = "android.permission.POST_NOTIFICATIONS";
inline constexpr const char* kScheduleExactAlarm = "android.permission.SCHEDULE_EXACT_ALARM";

bool HasPushNotificationPermission();
// Older systems do not ask. A failure is logged and gives false.
bool IsNeedRequestPostNotificationsPermission();
// Here too a failure gives false, so no request is made on a guess.
bool IsNeedRequestScheduleExactAlarmsPermission();
void SendPermissionRequestEvent(IClientEventsService& events, std::string_view permission,
                                HVPermissionRequestType requestType, std::string_view source);

}  // namespace LocalNotificationsHelper

/// The permission service for whoever does not know the platform: anywhere but on Android all is denied.
class AndroidPushNotificationPermissionsServiceDecorator : public IInitializable, public Disposable {
 public:
    using Status = HVNotificationsPermissionStatus;

    AndroidPushNotificationPermissionsServiceDecorator(
        std::shared_ptr<HVNotificationCenter> notificationCenter,
        std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_notificationCenter(std::move(notificationCenter)), m_logger(std::move(logger)) {}
    void Initialize() override;
    void Dispose() override;

    // Exists from construction on, so it can be subscribed to before Initialize.
    Event<const PermissionUpdateInfo&> PermissionStatusUpdated;

    Task<Status> RequestPermission(std::string permission, std::string source, CancellationToken token);
    // Both callbacks go on to the service; without one neither is called.
    Task<Status> RequestPermissionInSettings(std::string permission, std::string source,
                                             std::function<void()> onNeedRequestPermission,
                                             std::function<bool()> getPermissionStateFunc,
                                             CancellationToken token);
    bool IsLastPermissionRequestDeniedByTheSystem(std::string_view permission) const;
    void OnApplicationFocus(bool hasFocus);

 private:
    void OnStatusUpdated(const PermissionUpdateInfo& update);

    const std::shared_ptr<HVNotificationCenter> m_notificationCenter;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    // Null before Initialize, after Dispose and anywhere but on Android, so each use must test it
    // first.
    std::unique_ptr<AndroidPermissionService> m_service;
};

}  // namespace zarn
