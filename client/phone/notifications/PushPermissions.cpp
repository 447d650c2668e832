/*
 * Answers whether the game may post notifications or must ask first, and passes requests on to the
 * Android permission service. The free functions look at the system anew on each call and keep no
 * state. The decorator creates its service in Initialize, and only on Android; without it,
 * requests are logged and come back as denied, so callers need no check of the platform. Status
 * updates travel the other way, from the service through the decorator's own event.
 */
#include "client/phone/notifications/PushPermissions.h"

#include "client/app/HVSystemInfo.h"
#include "client/phone/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/ApplicationUtils.h"
#include "core/app/NativeUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Phone.h"

namespace zarn {
namespace {

using Decorator = AndroidPushNotificationPermissionsServiceDecorator;

// Android API levels: below the first, posting needs no request at run time; below the second,
// exact alarms need no special access.
constexpr int kSdkAsksToPost = 33, kSdkAsksForExactAlarms = 31;

std::string WithoutService(std::string_view operation) {
    return fmt::format(
        "AndroidPushNotificationPermissionsServiceDecorator::{} androidPermissionService not initialized",
        operation);
}

}  // namespace

bool LocalNotificationsHelper::HasPushNotificationPermission() {
    return Phone::Current().Permissions().IsGranted(kPostNotifications);
}

bool LocalNotificationsHelper::IsNeedRequestPostNotificationsPermission() {
    const auto isNeeded = [] {
        const int level = HVSystemInfo::Current().SdkLevel;
        const bool isGranted = HasPushNotificationPermission();
        HVLogger::DebugFmt("LocalNotificationsHelper: SDK level {}, may post notifications: {}", level,
                           isGranted);
        // Level 32 gives false even when the permission is missing; level 33 gives true until it
        // is granted.
        return level >= kSdkAsksToPost && !isGranted;
    };
    return HVSafeInvoke(isNeeded, false);
}

bool LocalNotificationsHelper::IsNeedRequestScheduleExactAlarmsPermission() {
    const auto isNeeded = [] {
        // The level is tested first, so that the alarm query is not made on older systems, where
        // Android does not have it.
        return HVSystemInfo::Current().SdkLevel >= kSdkAsksForExactAlarms &&
               !HVNativeUtils::CanScheduleExactAlarms();
    };
    return HVSafeInvoke(isNeeded, false);
}

void LocalNotificationsHelper::SendPermissionRequestEvent(IClientEventsService& events,
                                                          std::string_view permission,
                                                          HVPermissionRequestType requestType,
                                                          std::string_view source) {
    // Reports the request and asks the user for nothing itself.
    events.SendCommonEvent(ClientEventName::PermissionRequest,
                           {{CEParamNameS::PermissionName, ShortPermissionName(permission)},
                            {CEParamNameS::Source, source},
                            {CEParamNameS::PermissionRequestType, requestType}});
}

void Decorator::Initialize() {
    // Elsewhere m_service stays null, and that is what sends the methods below to their fallback
    // answers.
    if (!ApplicationUtils::IsNativeAndroid()) return;
    m_service =
        std::make_unique<AndroidPermissionService>(m_notificationCenter, m_logger, &TimeUtils::GetMilliTicks);
    m_service->PermissionStatusUpdated.Add(this, &Decorator::OnStatusUpdated);
}

void Decorator::Dispose() {
    Disposable::Dispose();
    // From here on requests are answered as they are without a service.
    m_service.reset();
}

void Decorator::OnStatusUpdated(const PermissionUpdateInfo& update) {
    // Subscribers attach to the decorator's event, so they need not know whether a service exists.
    PermissionStatusUpdated.RaiseGuarded("A handler of a permission's change failed", update);
}

// The strings come by value because a coroutine keeps its parameters across the wait; references
// could outlive what the caller passed.
Task<Decorator::Status> Decorator::RequestPermission(std::string permission, std::string source,
                                                     CancellationToken token) {
    if (m_service) co_return co_await m_service->RequestPermission(permission, source, token);
    m_logger->Error(WithoutService("RequestPermission"));
    co_return Status::Denied;
}

Task<Decorator::Status> Decorator::RequestPermissionInSettings(std::string permission, std::string source,
                                                               std::function<void()> onNeedRequestPermission,
                                                               std::function<bool()> getPermissionStateFunc,
                                                               CancellationToken token) {
    if (m_service) {
        co_return co_await m_service->RequestPermissionInSettings(permission, source, onNeedRequestPermission,
                                                                  getPermissionStateFunc, token);
    }
    m_logger->Error(WithoutService("RequestPermissionInSettings"));
    co_return Status::Denied;
}

bool Decorator::IsLastPermissionRequestDeniedByTheSystem(std::string_view permission) const {
    if (m_service) return m_service->IsLastPermissionRequestDeniedByTheSystem(permission);
    m_logger->Error(WithoutService("IsLastPermissionRequestDeniedByTheSystem"));
    // True agrees with the Denied that requests return when there is no service.
    return true;
}

void Decorator::OnApplicationFocus(bool hasFocus) {
    if (m_service) return m_service->OnFocusChanged(hasFocus);
    // Focus changes arrive on every platform without anybody asking for a permission, so a missing
    // service is ordinary here and is logged as debug, not as an error.
    m_logger->Debug(WithoutService("OnApplicationFocus"));
}

}  // namespace zarn
