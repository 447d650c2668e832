/*
 * Stands between the application and the phone's notification system. Initialize subscribes to
 * what the phone receives and registers the one channel; scheduling, cancelling and reading the
 * last opened notification throw before that. Incoming notifications and, on demand, the one the
 * application was opened with take the same way through OnNotificationReceivedInternal to the
 * public event. Styles are checked in both directions, and an unknown one becomes None.
 */
#include "client/phone/notifications/HVNotificationCenter.h"

#include "core/tasks/TaskUtils.h"
#include "platform/device/Phone.h"

namespace zarn {
namespace {

bool IsKnownStyle(int style) { return !EnumNames(HVNotificationStyle{}).NameOf(style).empty(); }

// Takes a copy, so the phone's own record keeps its style when the number is replaced here.
HVNotification FromPhone(LocalNotification notification) {
    if (!IsKnownStyle(notification.Style)) {
        HVLogger::WarningFmt("Unsupported style type: {} from notification id: {}", notification.Style,
                             notification.Id);
        notification.Style = std::to_underlying(HVNotificationStyle::None);
    }
    return notification;
}

}  // namespace

INotificationSystem& HVNotificationCenter::System() { return Phone::Current().Notifications(); }

INotificationSystem& HVNotificationCenter::Initialized() const {
    if (!m_isInitialized) throw InvalidOperationException("HVNotificationCenter not initialized.");
    return System();
}

void HVNotificationCenter::Initialize(const std::string& channelTitle,
                                      const std::string& channelDescription) {
    // A second call ends here, so there is no second subscription, and its title and description
    // are not used.
    if (std::exchange(m_isInitialized, true))
        return m_logger->Warning("HVNotificationCenter::Initialize() Ignored because already initialized.");
    // The callback holds this object, so the subscription is kept in a member and disposed of
    // together with it.
    m_receiving = System().Received().Subscribe(
        [this](const LocalNotification& notification) { OnNotificationReceivedInternal(notification); });
    System().RegisterChannel(
        {.Id = DEFAULT_ANDROID_CHANNEL_NAME, .Name = channelTitle, .Description = channelDescription});
}

// Whatever channel the caller has set is overwritten, because Initialize registers no other. A
// style of 7, say, is logged and the notification still goes out, without a style.
void HVNotificationCenter::ScheduleNotification(HVNotification notification) const {
    INotificationSystem& system = Initialized();
    if (!IsKnownStyle(notification.Style)) {
        m_logger->Error(fmt::format("Incorrect style type: {} for notification: {}", notification.Style,
                                    notification.Id));
        notification.Style = std::to_underlying(HVNotificationStyle::None);
    }
    notification.Channel = DEFAULT_ANDROID_CHANNEL_NAME;
    system.Schedule(std::move(notification));
}

void HVNotificationCenter::CancelAllNotifications() const {
    // Scheduled ones go first: in the other order one could fire between the two calls and stay on
    // the screen.
    CancelAllScheduledNotifications();
    CancelAllDeliveredNotifications();
}

void HVNotificationCenter::OnNotificationReceivedInternal(const LocalNotification& notification) const {
    // An exception from a listener ends in the log and does not reach the phone's callback.
    try {
        m_logger->Info(fmt::format("HVNotificationCenter Received notification. Id: {}", notification.Id));
        if (!OnNotificationReceived.IsEmpty()) OnNotificationReceived.Raise(FromPhone(notification));
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

std::optional<HVNotification> HVNotificationCenter::LastRespondedNotification() const {
    // Stays empty if there is none.
    return Initialized().LastOpened().transform(FromPhone);
}

void HVNotificationCenter::InvokeReceivedEventForLastRespondedNotification() {
    // Called just for its exception, so that a missing Initialize shows at once and not in the
    // next frame.
    Initialized();
    if (!OnNotificationReceived.IsEmpty()) return TaskUtils::HVForgetWithCancelling(ReceiveLastResponded());
    m_logger->Warning(
        "HVNotificationCenter::InvokeReceivedEventForLastRespondedNotification() Ignored because "
        "OnNotificationReceived == null");
}

Task<> HVNotificationCenter::ReceiveLastResponded() const {
    // Waits on the object's own token, so disposing of it in the meantime drops the delivery. The
    // notification is looked up after the wait.
    co_await NextFrame(Cts.Token());
    if (const auto last = System().LastOpened()) OnNotificationReceivedInternal(*last);
}

// Needs Initialize, unlike UserPermissionToPost. This is no coroutine, so the exception comes from
// the call itself and not from awaiting the task.
Task<bool> HVNotificationCenter::RequestPermission(CancellationToken token) const {
    return WithCancellation(Initialized().RequestPermission(), std::move(token));
}

HVNotificationsPermissionStatus HVNotificationCenter::UserPermissionToPost() const {
    // The cast keeps the number, so both enums must agree up to NotificationsBlockedForApp. A
    // number outside that range is logged and counts as Denied.
    const NotificationPermission state = System().Permission();
    if (state >= NotificationPermission::NotRequested && state <= NotificationPermission::BlockedForApp)
        return static_cast<HVNotificationsPermissionStatus>(state);
    m_logger->Error(fmt::format("Unknown status: {}", std::to_underlying(state)));
    return HVNotificationsPermissionStatus::Denied;
}

}  // namespace zarn
