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

    void OnTestPushRequired() const { TestPushRequired.RaiseGuarded("The test notifications failed"); }
};

/// Hands the phone its reminders when the game goes away, and takes them back when it returns.
class PushNotificationsScheduler : public IInitializable, public IDisposable {
 public:
    PushNotificationsScheduler(
        std::shared_ptr<PushNotificationEventBus> eventBus, std::shared_ptr<PushNotificationsData> data,
        std::shared_ptr<HVNotificationCenter> center, std::shared_ptr<ApplicationEventDispatcher> application,
        std::shared_ptr<PersistentPushNotificationsRepository> repository,
        std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> permissions,
        std::shared_ptr<Localization> localization,
        std::shared_ptr<PushNotificationsSchedulerService> service,
        std::shared_ptr<HVPackagesLoggerAdapter> logger, std::shared_ptr<IClientEventsService> events,
        std::shared_ptr<ClientPrefs> prefs);

    void Initialize() override;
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

    const std::shared_ptr<PushNotificationEventBus> m_eventBus;
    const std::shared_ptr<PushNotificationsData> m_data;
    const std::shared_ptr<HVNotificationCenter> m_center;
    const std::shared_ptr<ApplicationEventDispatcher> m_application;
    const std::shared_ptr<PersistentPushNotificationsRepository> m_repository;
    const std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> m_permissions;
    const std::shared_ptr<Localization> m_localization;
    const std::shared_ptr<PushNotificationsSchedulerService> m_service;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::shared_ptr<IClientEventsService> m_events;
    const std::shared_ptr<ClientPrefs> m_prefs;
    CompositeDisposable m_listening;
};

}  // namespace zarn
