/*
 * Declares the link between the life of the application and the phone's notifications. Initialize
 * subscribes the private handlers, which lead to planning, to cancelling or to analytics events,
 * and Dispose ends the subscriptions. A test goes through the event bus, so whoever asks for it
 * needs no access to the scheduler.
 */
#pragma once
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/phone/notifications/PushNotificationsSchedulerService.h"
#include "client/phone/notifications/PushPermissions.h"
#include "core/analytics/ClientEvents.h"

namespace zarn {

class Localization;

/// Lets a tester plan the notifications without leaving the game.
struct PushNotificationEventBus {
    Event<> TestPushRequired;

    // Plans nothing until the scheduler's Initialize has subscribed to the event.
    void OnTestPushRequired() const { TestPushRequired.RaiseGuarded("The test notifications failed"); }
};

/// Hands the phone its reminders when the game goes away, and takes them back when it returns.
class PushNotificationsScheduler : public IInitializable, public IDisposable {
 public:
    // Each of these is used without a null check, so all must be set.
    struct Needs {
        std::shared_ptr<PushNotificationEventBus> EventBus;
        std::shared_ptr<PushNotificationsData> Data;
        std::shared_ptr<HVNotificationCenter> Center;
        std::shared_ptr<ApplicationEventDispatcher> Application;
        std::shared_ptr<PersistentPushNotificationsRepository> Repository;
        std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> Permissions;
        std::shared_ptr<Localization> Texts;
        std::shared_ptr<PushNotificationsSchedulerService> Planning;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<ClientPrefs> Prefs;
    };

    explicit PushNotificationsScheduler(Needs needs) : m(std::move(needs)) {}

    void Initialize() override;
    // Ends the listening only: notifications already handed to the phone stay there.
    void Dispose() override { m_listening.Clear(); }

 private:
    void OnPause(bool isPaused);
    void OnQuit();
    void OnTestPushRequired();
    void OnReturn();
    void StorePushState();

    void PlanAll();
    PushSettingsList AutomaticSettings() const;
    void PlanSubscriptions(SubscriptionPushType type, DateTime windowStart, DateTime now);
    void Schedule(const PushNotification& push, std::string text);

    void ReportLaunch(const HVNotification& notification);
    void ReportPermission(const PermissionUpdateInfo& update);

    const Needs m;
    // The handlers in here point at the scheduler, so they must not outlive it.
    CompositeDisposable m_listening;
};

}  // namespace zarn
