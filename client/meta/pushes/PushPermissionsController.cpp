/*
 * Leads the player through two permissions in turn, first for notifications and then for exact
 * alarms, when a reminder for a two-on-two or three-on-three battle is added. Each step reports an
 * event, shows a dialog and, if the player agrees, starts a task that asks the system or opens the
 * settings. The second step follows only when the first permission is granted or not needed. Tasks
 * run on the controller's token, so they end with it.
 */
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"
#include "client/meta/pushes/Installer.h"
#include "client/phone/notifications/PushPermissions.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/NativeUtils.h"
#include "core/tasks/TaskUtils.h"

// Whoever wants to be told of the next battles of teams is told by the phone, too, when the game is closed.

namespace zarn::pushes {
namespace {

using Ids = LocalizationStringIds;
using lobby::MatchingNotifyRepository;
using lobby::MatchingTarget;
using namespace LocalNotificationsHelper;

// Goes with each event and each request from here, so that they can be told apart by where they
// began.
constexpr const char* kSource = "NotificationButton";

constexpr ModeInfo kTwoOnTwo{MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2};
constexpr ModeInfo kThreeOnThree{MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C3x3};

/// Asks for the permissions that such notifications need, whenever the player wants another reminder.
class MainPushNotificationsPermissionsController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<MatchingNotifyRepository> Reminders;
        std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> Permissions;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit MainPushNotificationsPermissionsController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions +=
            m.Reminders->ScheduledMatchingNotifyDatas.ObserveAdd().Subscribe([this](auto& added) {
                // Reminders for other targets pass without a question. A two-on-two target differs
                // from the second constant but not from the first, so it goes on to the check.
                if (added.Value.Target != MatchingTarget(kTwoOnTwo) &&
                    added.Value.Target != MatchingTarget(kThreeOnThree))
                    return;
                HVLogger::Debug(
                    "MainPushNotificationsPermissionsController.OnScheduledModeAvailable::Check permissions");
                CheckPermissions();
            });
    }

 private:
    using Status = HVNotificationsPermissionStatus;

    void CheckPermissions() {
        // Nothing to ask for notifications, so the chain goes straight to its second step.
        if (!IsNeedRequestPostNotificationsPermission()) return AskForExactAlarms();
        HVNativeUtils::ShouldShowRequestPermissionRationale(kPostNotifications)
            ? AskForNotifications()
            : AskForNotificationsInSettings();
    }

    void AskForNotifications() {
        // Sent before the message is shown, so it also counts the times when the player does not
        // go on to the system's request.
        SendPermissionRequestEvent(*m.Events, kPostNotifications, HVPermissionRequestType::Standard, kSource);
        m.Dialogs->ShowMessage({}, Ids::REQUEST_POST_NOTIFICATIONS_PERMISSION_DESCRIPTION, [this] {
            TaskUtils::HVForgetWithCancelling(RequestNotifications(Cts.Token()));
        });
    }
    Task<> RequestNotifications(CancellationToken token) {
        const Status status = co_await m.Permissions->RequestPermission(kPostNotifications, kSource, token);
        // The controller may have been disposed of while the player was deciding. The token is the
        // coroutine's own copy, so it can be asked before members are touched again.
        token.ThrowIfCancellationRequested();
        // A refusal by the system cannot be changed by asking again, so the settings are offered.
        // A refusal by the player ends the chain, and alarms are not asked for.
        if (status == Status::Denied &&
            m.Permissions->IsLastPermissionRequestDeniedByTheSystem(kPostNotifications))
            co_return AskForNotificationsInSettings();
        if (status == Status::Allowed) AskForExactAlarms();
    }

    void AskForNotificationsInSettings() {
        LeadToSettings(
            kPostNotifications, Ids::ALLOW_LOCAL_NOTIFICATIONS_IN_SETTINGS_TEXT,
            &HVNativeUtils::OpenAppNotificationSettings,
            [] { return !IsNeedRequestPostNotificationsPermission(); },
            [this](Status status) {
                if (status == Status::Allowed) AskForExactAlarms();
            });
    }
    void AskForExactAlarms() {
        if (!IsNeedRequestScheduleExactAlarmsPermission()) return;
        // The last step, so nothing is left to do when the player returns, whatever the status.
        LeadToSettings(kScheduleExactAlarm, Ids::ALLOW_SCHEDULE_EXACT_ALARMS_TEXT,
                       &HVNativeUtils::RequestPermissionToScheduleExactAlarms,
                       &HVNativeUtils::CanScheduleExactAlarms, [](Status) {});
    }

    void LeadToSettings(std::string permission, Ids why, std::function<void()> open,
                        std::function<bool()> isGranted, std::function<void(Status)> onReturn) {
        SendPermissionRequestEvent(*m.Events, permission, HVPermissionRequestType::GoToSettings, kSource);
        // Everything is copied into the button, as the dialog stays open after this method has
        // returned. Cancelling has no callback here, so the chain stops there.
        DialogButton settings = ActionDialogButton([=, this] {
            TaskUtils::HVForgetWithCancelling(
                RequestInSettings(permission, open, isGranted, onReturn, Cts.Token()));
        });
        settings.Caption = Ids::SETTINGS;
        m.Dialogs->Show({CancelDialogButton(), settings}, GUIManagedWindowDepth::CommonWindow, {}, {}, why);
    }
    // The parameters are taken by value to live in the coroutine's frame: the dialog and its
    // button may be gone before the player is back from the settings.
    Task<> RequestInSettings(std::string permission, std::function<void()> open,
                             std::function<bool()> isGranted, std::function<void(Status)> onReturn,
                             CancellationToken token) {
        const Status status = co_await m.Permissions->RequestPermissionInSettings(
            permission, kSource, std::move(open), std::move(isGranted), token);
        // Must come before onReturn, which may use the controller.
        token.ThrowIfCancellationRequested();
        onReturn(status);
    }

    const Needs m;
};

}  // namespace

void UsePushPermissions(Container& scene) {
    // The class is local to these sources, so it is bound by its interfaces and cannot be asked
    // for by its own type.
    scene.BindInterfacesTo<MainPushNotificationsPermissionsController>();
}

}  // namespace zarn::pushes
