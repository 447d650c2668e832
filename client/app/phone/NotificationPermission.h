#pragma once
#include <string>

#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {

class IClientEventsService;

inline constexpr const char* kPostNotifications = "android.permission.POST_NOTIFICATIONS";

ENUM(HVPermissionRequestType, Standard, GoToSettings)

class IAndroidPushNotificationPermissionService {
 public:
    virtual ~IAndroidPushNotificationPermissionService() = default;
    /// Ends when the player has answered the system's question.
    virtual Task<> RequestPermission(std::string permission, std::string source, CancellationToken token) = 0;
};

namespace LocalNotificationsHelper {

/// Newer phones show no notifications until the player has allowed them.
bool IsNeedRequestPostNotificationsPermission();
void SendPermissionRequestEvent(IClientEventsService& events, std::string_view permission,
                                HVPermissionRequestType requestType, std::string_view source);

}  // namespace LocalNotificationsHelper
}  // namespace zarn
