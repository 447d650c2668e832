/*
 * Decides whether the player must be asked to allow notifications, and reports such requests as
 * client events. The decision is made afresh on each call from the SDK level and the current
 * grant.
 */
#include "client/app/phone/NotificationPermission.h"

#include "client/app/HVSystemInfo.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {

bool LocalNotificationsHelper::IsNeedRequestPostNotificationsPermission() {
    // Android has this permission as one to ask for at run time from API level 33 on.
    constexpr int kFirstLevelThatAsks = 33;
    const auto isNeeded = [] {
        const int sdkLevel = HVSystemInfo::Current().SdkLevel;
        const bool isGranted = Phone::Current().Permissions().IsGranted(kPostNotifications);
        HVLogger::DebugFmt("LocalNotificationsHelper::sdkLevel={}, isGranted={}", sdkLevel, isGranted);
        return sdkLevel >= kFirstLevelThatAsks && !isGranted;
    };
    // If the phone cannot be queried, the fallback is false and nobody is asked.
    return HVSafeInvoke(isNeeded, false);
}

void LocalNotificationsHelper::SendPermissionRequestEvent(IClientEventsService& events,
                                                          std::string_view permission,
                                                          HVPermissionRequestType requestType,
                                                          std::string_view source) {
    // Only the part after the last dot is sent, here "POST_NOTIFICATIONS". A name without a dot
    // stays whole, because npos + 1 wraps around to 0.
    events.SendCommonEvent(ClientEventName::PermissionRequest,
                           {{CEParamNameS::PermissionName, permission.substr(permission.rfind('.') + 1)},
                            {CEParamNameS::Source, source},
                            {CEParamNameS::PermissionRequestType, requestType}});
}

}  // namespace zarn
