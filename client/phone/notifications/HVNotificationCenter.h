#pragma once
#include <memory>

#include "core/logging/PackagesLogger.h"
#include "core/tasks/Disposable.h"
#include "platform/device/Notifications.h"

namespace zarn {

ENUM(HVNotificationStyle, None, BigPictureStyle, BigTextStyle)
/// Up to NotificationsBlockedForApp they are the phone's own, number for number.
ENUM(HVNotificationsPermissionStatus, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending,
     NotificationsBlockedForApp, CancelledByTimeout, RequestError)

using HVNotification = LocalNotification;

/// The application's notifications on the phone, in their one channel. What concerns them throws until it is
/// initialised; the questions about permissions do not.
class HVNotificationCenter : public DisposableWithCts {
 public:
    static constexpr const char* DEFAULT_ANDROID_CHANNEL_NAME = "default";

    explicit HVNotificationCenter(std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_logger(std::move(logger)) {}
    void Initialize(const std::string& channelTitle, const std::string& channelDescription);

    /// Takes the place of one with the same id.
    void ScheduleNotification(HVNotification notification) const;
    void CancelScheduledNotification(int id) const { Initialized().CancelScheduled(id); }
    void CancelDeliveredNotification(int id) const { Initialized().CancelDelivered(id); }
    void CancelAllScheduledNotifications() const { Initialized().CancelAllScheduled(); }
    void CancelAllDeliveredNotifications() const { Initialized().CancelAllDelivered(); }
    void CancelAllNotifications() const;

    Event<const HVNotification&> OnNotificationReceived;
    /// The one that the player opened the application with.
    std::optional<HVNotification> LastRespondedNotification() const;
    /// In the next frame.
    void InvokeReceivedEventForLastRespondedNotification();

    Task<bool> RequestPermission(CancellationToken token) const;
    void OpenNotificationSettings() const { Initialized().OpenSettings(); }
    HVNotificationsPermissionStatus UserPermissionToPost() const;
    bool ShouldShowPermissionToPostRationale() const { return System().ShouldExplainPermission(); }
    bool CanScheduleExactAlarms() const { return System().SchedulesExactly(); }
    void RequestExactScheduling() const { System().RequestExactScheduling(); }
    bool IgnoringBatteryOptimizations() const { return System().IgnoresBatteryOptimizations(); }
    void RequestIgnoreBatteryOptimizations() const { System().RequestIgnoringBatteryOptimizations(); }

 private:
    static INotificationSystem& System();
    INotificationSystem& Initialized() const;
    void OnNotificationReceivedInternal(const LocalNotification& notification) const;
    Task<> ReceiveLastResponded() const;
    void DisposeInternal() override { m_receiving.Dispose(); }

    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    Subscription m_receiving;
    bool m_isInitialized = false;
};

}  // namespace zarn
