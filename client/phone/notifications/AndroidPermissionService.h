#pragma once
#include <set>

#include "client/phone/notifications/HVNotificationCenter.h"

namespace zarn {

ENUM(HVPermissionRequestType, Standard, GoToSettings)

struct PermissionUpdateInfo {
    std::string PermissionName;  // the short one
    HVNotificationsPermissionStatus OldStatus, NewStatus;
    std::int64_t WaitingTime;  // milliseconds
    HVPermissionRequestType RequestType;
    std::string Source;
};

/// "CAMERA" for "android.permission.CAMERA".
inline std::string ShortPermissionName(std::string_view permission) {
    return std::string(Named::ShortNameOf(permission));
}

/// Asks the player for a permission, one at a time, and remembers the answers. A request never fails: its
/// status tells what became of it.
class AndroidPermissionService : public EventListener {
 public:
    using Status = HVNotificationsPermissionStatus;
    /// Nobody refuses faster than this many milliseconds: the system did, without asking.
    static constexpr int PERMISSION_REQUEST_MIN_TIME = 500;
    static constexpr const char* PLAYER_PREFS_PERMISSIONS_KEYS_PREFIX =
        "PermissionRequestService.Permission.";

    AndroidPermissionService(std::shared_ptr<HVNotificationCenter> notificationCenter,
                             std::shared_ptr<HVPackagesLoggerAdapter> logger,
                             std::function<std::int64_t()> getMilliTicks);
    ~AndroidPermissionService() { m_life.Cancel(); }

    Event<const PermissionUpdateInfo&> PermissionStatusUpdated;

    /// With the system's dialog.
    Task<Status> RequestPermission(std::string permission, std::string source, CancellationToken token);
    /// `onNeedRequestPermission` leads the player away; the other function is asked on the return.
    Task<Status> RequestPermissionInSettings(std::string permissionName, std::string source,
                                             std::function<void()> onNeedRequestPermission,
                                             std::function<bool()> getPermissionStateFunc,
                                             CancellationToken token);
    Task<> RequestPermissionIOS(CancellationToken token) const;
    bool IsLastPermissionRequestDeniedByTheSystem(std::string_view permission) const {
        return m_permissionsDeniedByTheSystem.contains(ShortPermissionName(permission));
    }
    void OnFocusChanged(bool hasFocus) { m_applicationFocusState = m_applicationReceivedFocus = hasFocus; }

 private:
    /// Says whether it was granted, and sets how long the answer took.
    using Asking = std::function<Task<bool>(CancellationToken, std::int64_t& waited)>;

    Task<Status> Request(std::string name, HVPermissionRequestType type, std::string source, Asking ask,
                         CancellationToken token);
    Task<bool> AskInDialog(std::string permission, CancellationToken token, std::int64_t& waited);
    Task<bool> AskInSettings(std::function<void()> leadAway, std::function<bool()> isGranted,
                             CancellationToken token, std::int64_t& waited);
    Task<> WaitPauseAndUnPauseForProtectRequestPermissionByTime(CancellationToken token);
    Status GetPermissionRequestLastStatus(const std::string& name) const;
    void UpdatePermissionStatus(const std::string& name, const PermissionUpdateInfo& update);

    const std::shared_ptr<HVNotificationCenter> m_notificationCenter;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::function<std::int64_t()> m_getMilliTicks;
    bool m_applicationFocusState = true;
    bool m_applicationReceivedFocus = false;  // since the request began
    std::optional<std::string> m_currentPermissionName;
    std::set<std::string> m_permissionsDeniedByTheSystem;
    CancellationTokenSource m_life;
};

}  // namespace zarn
