#include "client/phone/notifications/PushNotificationsScheduler.h"

#include <fmt/chrono.h>

#include "client/texts/Localization.h"
#include "core/json/Json.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

using LocalNotificationsHelper::HasPushNotificationPermission;
using Scheduler = PushNotificationsScheduler;

Scheduler::PushNotificationsScheduler(
    std::shared_ptr<PushNotificationEventBus> eventBus, std::shared_ptr<PushNotificationsData> data,
    std::shared_ptr<HVNotificationCenter> center, std::shared_ptr<ApplicationEventDispatcher> application,
    std::shared_ptr<PersistentPushNotificationsRepository> repository,
    std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> permissions,
    std::shared_ptr<Localization> localization, std::shared_ptr<PushNotificationsSchedulerService> service,
    std::shared_ptr<HVPackagesLoggerAdapter> logger, std::shared_ptr<IClientEventsService> events,
    std::shared_ptr<ClientPrefs> prefs)
    : m_eventBus(std::move(eventBus)),
      m_data(std::move(data)),
      m_center(std::move(center)),
      m_application(std::move(application)),
      m_repository(std::move(repository)),
      m_permissions(std::move(permissions)),
      m_localization(std::move(localization)),
      m_service(std::move(service)),
      m_logger(std::move(logger)),
      m_events(std::move(events)),
      m_prefs(std::move(prefs)) {}

void Scheduler::Initialize() {
    m_listening += m_application->OnApplicationPauseEvent.Subscribe(this, &Scheduler::OnPause);
    m_listening += m_application->OnApplicationFocusEvent.Subscribe(
        [this](bool hasFocus) { m_permissions->OnApplicationFocus(hasFocus); });
    m_listening += m_application->OnApplicationQuitEvent.Subscribe(this, &Scheduler::OnQuit);
    m_listening += m_eventBus->TestPushRequired.Subscribe(this, &Scheduler::OnTestPushRequired);
    m_listening += m_center->OnNotificationReceived.Subscribe(this, &Scheduler::ReportLaunch);
    m_listening += m_permissions->PermissionStatusUpdated.Subscribe(this, &Scheduler::ReportPermission);
    if (const auto opened = m_center->LastRespondedNotification()) ReportLaunch(*opened);
    OnReturn();
}

void Scheduler::OnPause(bool isPaused) {
    if (!isPaused) return OnReturn();
    StorePushState();
    m_repository->StoreActivity(TimeUtils::GetDateTime());
    PlanAll();
}

void Scheduler::OnQuit() {
    StorePushState();
    PlanAll();
}

void Scheduler::OnTestPushRequired() {
    m_logger->Info("PushNotificationsScheduler.TestPushRequired:: Test push scheduled");
    PlanAll();
}

void Scheduler::OnReturn() {
    const bool mayPost = HasPushNotificationPermission();
    if (mayPost != m_prefs->GetKey(PrefKeysB::PushState, false))
        m_events->SendStartEvent(ClientEventName::PushChange, {{CEParamNameB::PushState, mayPost}});
    m_logger->Info("PushNotificationsScheduler.ClearPushNotifications:: Unregister notification");
    m_center->CancelAllNotifications();
}

void Scheduler::StorePushState() {
    m_prefs->SetKey(PrefKeysB::PushState, HasPushNotificationPermission());
    m_prefs->Save();
}

void Scheduler::PlanAll() {
    if (!m_localization->IsReady()) return;
    const DateTime now = TimeUtils::GetDateTime();
    try {
        for (const PushNotification& push :
             m_service->FilterAutomaticPushesAndSetFireTime(AutomaticSettings(), now))
            Schedule(push, m_localization->GetString(push.PushTextId));
        if (const auto window = m_repository->Matching2x2DateTime) {
            PlanSubscriptions(SubscriptionPushType::Matching2X2, *window, now);
        } else if (const auto other = m_repository->Matching3x3DateTime) {
            PlanSubscriptions(SubscriptionPushType::Matching3X3, *other, now);
        }
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

PushSettingsList Scheduler::AutomaticSettings() const {
    if (m_repository->IsCoreTutorialCompleted == false) return m_data->TutorPushNotifications;
    return m_repository->IsPlayerActive().value_or(true) ? m_data->ActivePlayerPushNotifications()
                                                         : m_data->InactivePlayerPushNotifications();
}

void Scheduler::PlanSubscriptions(SubscriptionPushType type, DateTime windowStart, DateTime now) {
    PushSettingsList list = m_data->SubscriptionPushNotifications;
    std::erase_if(list, [type](const auto& settings) { return settings.SubscriptionPushType != type; });
    for (const PushNotification& push :
         m_service->FilterSubscriptionPushesAndSetFireTime(windowStart, list, now)) {
        const auto delay = std::chrono::duration_cast<std::chrono::seconds>(push.DelayToFirePush);
        Schedule(push, m_localization->GetStringFormat(push.PushTextId, fmt::format("{:%T}", delay)));
    }
}

void Scheduler::Schedule(const PushNotification& push, std::string text) {
    m_logger->Info(fmt::format("PushNotificationsScheduler Register notification {} with fireTime {}",
                               push.Settings.PushId, DateText(push.PushFireTime)));
    const JSON payload{{"Language", EnumText(m_localization->CurrentLanguage())},
                       {"NotificationType", EnumText(push.Settings.DescriptionPushType)},
                       {"StringId", push.PushTextId}};
    m_center->ScheduleNotification({.Id = push.PushNumericId,
                                    .Channel = {},
                                    .Title = "Skarnhold",
                                    .Text = std::move(text),
                                    .Data = payload.dump(),
                                    .FireTime = push.PushFireTime,
                                    .SmallIcon = "notify_icon_small",
                                    .LargeIcon = "notify_icon_big",
                                    .Style = std::to_underlying(HVNotificationStyle::BigTextStyle)});
}

void Scheduler::ReportLaunch(const HVNotification& notification) {
    try {
        const JSON payload = JSON::parse(notification.Data);
        m_events->SendStartEvent(
            ClientEventName::PushLaunch,
            {{CEParamNameS::Locale, payload.at("Language").get<std::string>()},
             {CEParamNameS::NotificationType, payload.at("NotificationType").get<std::string>()},
             {CEParamNameI::StringId, payload.at("StringId").get<std::int64_t>()}});
    } catch (const JSON::exception&) {
        m_logger->Warning("PushNotificationsScheduler The notification is none of ours",
                          {{CEParamNameS::Data, notification.Data}});
    }
}

void Scheduler::ReportPermission(const PermissionUpdateInfo& update) {
    m_events->SendCommonEvent(ClientEventName::PermissionStateChanged,
                              {{CEParamNameS::PermissionName, update.PermissionName},
                               {CEParamNameS::OldPermissionStatus, update.OldStatus},
                               {CEParamNameS::NewPermissionStatus, update.NewStatus},
                               {CEParamNameI::WaitingTime, update.WaitingTime},
                               {CEParamNameS::PermissionRequestType, update.RequestType},
                               {CEParamNameS::Source, update.Source}});
}

}  // namespace zarn
