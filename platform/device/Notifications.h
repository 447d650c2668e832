#pragma once
#include <optional>
#include <string>
#include <vector>

#include "platform/math/Math.h"
#include "platform/reactive/Observable.h"
#include "platform/tasks/Task.h"
#include "platform/values/DateTime.h"

namespace zarn {

/// How the phone groups notifications; the player can silence a channel.
struct NotificationChannel {
    enum class Importance { None = 0, Low = 2, Default = 3, High = 4 };

    std::string Id, Name, Description;
    Importance Level = Importance::Default;
    bool ShowsBadge = true, UsesLights = true, Vibrates = true;
};

/// A message that the phone shows at its time, whether the application runs or not.
struct LocalNotification {
    int Id = 0;
    std::string Channel;
    std::string Title, Text;
    std::string Data;   // comes back when the player opens it
    DateTime FireTime;  // local time
    bool ShowsInForeground = false;
    std::string SmallIcon, LargeIcon;
    std::optional<Vector4> Color = std::nullopt;
    int Style = 0;  // 0 plain, 1 big picture, 2 big text
};

/// What the player allows, in the phone's own numbers.
enum class NotificationPermission { NotRequested, Allowed, Denied, DeniedForGood, Pending, BlockedForApp };

/// The phone's own notifications. It keeps what is scheduled.
class INotificationSystem {
 public:
    virtual ~INotificationSystem() = default;

    virtual void RegisterChannel(NotificationChannel channel) = 0;
    /// Takes the place of one with the same id.
    virtual void Schedule(LocalNotification notification) = 0;
    virtual void CancelScheduled(int id) = 0;
    virtual void CancelDelivered(int id) = 0;
    virtual void CancelAllScheduled() = 0;
    virtual void CancelAllDelivered() = 0;

    /// Comes when one is shown while the application runs, or is opened by the player.
    virtual Observable<LocalNotification> Received() = 0;
    /// The one that the player opened the application with.
    virtual std::optional<LocalNotification> LastOpened() const = 0;

    virtual NotificationPermission Permission() const = 0;
    virtual Task<bool> RequestPermission() = 0;
    virtual bool ShouldExplainPermission() const = 0;
    virtual void OpenSettings() = 0;
    virtual bool SchedulesExactly() const = 0;
    virtual void RequestExactScheduling() = 0;
    virtual bool IgnoresBatteryOptimizations() const = 0;
    virtual void RequestIgnoringBatteryOptimizations() = 0;
};

/// The rights that the player grants at run time, by the system's names ("android.permission.CAMERA").
class IPermissionSystem {
 public:
    virtual ~IPermissionSystem() = default;
    virtual bool IsGranted(const std::string& permission) const = 0;
    /// The system's dialog takes the focus away from the application until it is answered.
    virtual Task<bool> Request(std::string permission) = 0;
    virtual bool ShouldExplain(const std::string& permission) const = 0;
};

}  // namespace zarn
