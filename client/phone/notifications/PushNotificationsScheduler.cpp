/*
 * Plans local notifications when the game is paused or quits, and cancels them when it starts or
 * comes back. On the way out the permission state is stored, then PlanAll picks the settings, lets
 * the planning service find the fire times and passes each result to Schedule. The payload written
 * there comes back to ReportLaunch through the notification center. Initialize makes all the
 * subscriptions, so nothing happens before it.
 */
#include "client/phone/notifications/PushNotificationsScheduler.h"

#include <fmt/chrono.h>

#include "client/phone/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/ParamNames.h"
#include "core/json/Json.h"
#include "core/parameters/ParamNames.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

using LocalNotificationsHelper::HasPushNotificationPermission;
using Scheduler = PushNotificationsScheduler;

void Scheduler::Initialize() {
    m_listening += m.Application->OnApplicationPauseEvent.Subscribe(this, &Scheduler::OnPause);
    // The permission decorator makes no subscription to the application itself, so focus changes
    // reach it through here.
    m_listening += m.Application->OnApplicationFocusEvent.Subscribe(
        [this](bool hasFocus) { m.Permissions->OnApplicationFocus(hasFocus); });
    m_listening += m.Application->OnApplicationQuitEvent.Subscribe(this, &Scheduler::OnQuit);
    m_listening += m.EventBus->TestPushRequired.Subscribe(this, &Scheduler::OnTestPushRequired);
    m_listening += m.Center->OnNotificationReceived.Subscribe(this, &Scheduler::ReportLaunch);
    m_listening += m.Permissions->PermissionStatusUpdated.Subscribe(this, &Scheduler::ReportPermission);
    // A notification that opened the game may have come before the subscription above, so it is
    // asked for separately.
    if (const auto opened = m.Center->LastRespondedNotification()) ReportLaunch(*opened);
    // A start counts as a return: what an earlier run left with the phone is cancelled.
    OnReturn();
}

void Scheduler::OnPause(bool isPaused) {
    if (!isPaused) return OnReturn();
    StorePushState();
    m.Repository->StoreActivity(TimeUtils::GetDateTime());
    PlanAll();
}

void Scheduler::OnQuit() {
    StorePushState();
    PlanAll();
}

void Scheduler::OnTestPushRequired() {
    m.Logger->Info("PushNotificationsScheduler.TestPushRequired:: Test push scheduled");
    // Nothing is cancelled first. Whatever is still pending from this goes at the next OnReturn.
    PlanAll();
}

void Scheduler::OnReturn() {
    const bool mayPost = HasPushNotificationPermission();
    // Nothing stored counts as false, so a permission that is already there at the first start is
    // reported as a change.
    if (mayPost != m.Prefs->GetKey(PrefKeysB::PushState, false))
        m.Events->SendStartEvent(ClientEventName::PushChange, {{CEParamNameB::PushState, mayPost}});
    m.Logger->Info("PushNotificationsScheduler.ClearPushNotifications:: Unregister notification");
    m.Center->CancelAllNotifications();
}

void Scheduler::StorePushState() {
    // OnReturn compares the permission with this value, which reveals a change made while the game
    // was away, for instance in the phone's settings.
    m.Prefs->SetKey(PrefKeysB::PushState, HasPushNotificationPermission());
    m.Prefs->Save();
}

void Scheduler::PlanAll() {
    if (!m.Texts->IsReady()) return;
    // One reading of the clock serves the whole run, so that all delays and checks start from the
    // same moment.
    const DateTime now = TimeUtils::GetDateTime();
    // A bad entry, such as one without texts, throws while its list is being filtered. That ends
    // the run and is logged here, so that it does not reach the pause or quit event; what was
    // scheduled before it stays.
    try {
        for (const PushNotification& push :
             m.Planning->FilterAutomaticPushesAndSetFireTime(AutomaticSettings(), now))
            Schedule(push, m.Texts->GetString(push.PushTextId));
        // At most one kind of subscription is planned: with both dates set, 2X2 wins and the 3X3
        // date is not looked at.
        if (const auto window = m.Repository->Matching2x2DateTime) {
            PlanSubscriptions(SubscriptionPushType::Matching2X2, *window, now);
        } else if (const auto other = m.Repository->Matching3x3DateTime) {
            PlanSubscriptions(SubscriptionPushType::Matching3X3, *other, now);
        }
    } catch (...) {
        m.Logger->Exception(std::current_exception());
    }
}

PushSettingsList Scheduler::AutomaticSettings() const {
    // An empty optional does not equal false, so this list needs a tutorial that is known to be
    // unfinished. Unknown activity counts as active.
    if (m.Repository->IsCoreTutorialCompleted == false) return m.Data->TutorPushNotifications;
    return m.Repository->IsPlayerActive().value_or(true) ? m.Data->ActivePlayerPushNotifications()
                                                         : m.Data->InactivePlayerPushNotifications();
}

void Scheduler::PlanSubscriptions(SubscriptionPushType type, DateTime windowStart, DateTime now) {
    PushSettingsList list = m.Data->SubscriptionPushNotifications;
    std::erase_if(list, [type](const auto& settings) { return settings.SubscriptionPushType != type; });
    for (const PushNotification& push :
         m.Planning->FilterSubscriptionPushesAndSetFireTime(windowStart, list, now)) {
        // For subscriptions the delay is the time left until the window opens. It is cut to whole
        // seconds for the text, so 90 minutes read 01:30:00.
        const auto delay = std::chrono::duration_cast<std::chrono::seconds>(push.DelayToFirePush);
        Schedule(push, m.Texts->GetStringFormat(push.PushTextId, fmt::format("{:%T}", delay)));
    }
}

void Scheduler::Schedule(const PushNotification& push, std::string text) {
    m.Logger->Info(fmt::format("PushNotificationsScheduler Register notification {} with fireTime {}",
                               push.Settings.PushId, DateText(push.PushFireTime)));
    // ReportLaunch reads these three keys back, perhaps in a later run, so their names and types
    // must stay the same on both sides.
    const JSON payload{{"Language", EnumText(m.Texts->CurrentLanguage())},
                       {"NotificationType", EnumText(push.Settings.DescriptionPushType)},
                       {"StringId", push.PushTextId}};
    m.Center->ScheduleNotification({.Id = push.PushNumericId,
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
        // Text that is not JSON, a lacking key or a value of another type throws before the event
        // is sent, so no half-filled event goes out.
        const JSON payload = JSON::parse(notification.Data);
        m.Events->SendStartEvent(
            ClientEventName::PushLaunch,
            {{CEParamNameS::Locale, payload.at("Language").get<std::string>()},
             {CEParamNameS::NotificationType, payload.at("NotificationType").get<std::string>()},
             {CEParamNameI::StringId, payload.at("StringId").get<std::int64_t>()}});
    } catch (const JSON::exception&) {
        m.Logger->Warning("PushNotificationsScheduler The notification is none of ours",
                          {{CEParamNameS::Data, notification.Data}});
    }
}

void Scheduler::ReportPermission(const PermissionUpdateInfo& update) {
    // The updates begin in the service that the decorator creates on Android alone.
    m.Events->SendCommonEvent(ClientEventName::PermissionStateChanged,
                              {{CEParamNameS::PermissionName, update.PermissionName},
                               {CEParamNameS::OldPermissionStatus, update.OldStatus},
                               {CEParamNameS::NewPermissionStatus, update.NewStatus},
                               {CEParamNameI::WaitingTime, update.WaitingTime},
                               {CEParamNameS::PermissionRequestType, update.RequestType},
                               {CEParamNameS::Source, update.Source}});
}

}  // namespace zarn
