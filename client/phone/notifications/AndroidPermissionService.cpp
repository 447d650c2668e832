/*
 * Runs permission requests one at a time and turns their outcome into a status that is stored and
 * announced. The dialog and the settings variant differ just in the function they hand to Request,
 * which does the rest: it bars a second request, awaits the answer, sorts out failures and passes
 * the result to UpdatePermissionStatus. Focus changes of the application arrive from outside
 * through OnFocusChanged, and the waiting coroutines poll the two flags it sets. Request has to
 * clear the received-focus flag before it asks, or an earlier return would count as the present
 * one.
 */
#include "client/phone/notifications/AndroidPermissionService.h"

#include "core/app/HVApplicationEvents.h"
#include "platform/device/Phone.h"
#include "platform/device/Preferences.h"

namespace zarn {
namespace {

using Status = HVNotificationsPermissionStatus;

/// For the answer to come once the player is back from the dialog.
constexpr Seconds kAnswerTime{3};

// The prefix ends with a dot and the format adds another, so CAMERA is kept under
// "PermissionRequestService.Permission..CAMERA.Status". Answers already stored are found by this
// exact spelling.
std::string KeyOf(const std::string& name) {
    return fmt::format("{}.{}.Status", AndroidPermissionService::PLAYER_PREFS_PERMISSIONS_KEYS_PREFIX, name);
}

}  // namespace

AndroidPermissionService::AndroidPermissionService(std::shared_ptr<HVNotificationCenter> notificationCenter,
                                                   std::shared_ptr<HVPackagesLoggerAdapter> logger,
                                                   std::function<std::int64_t()> getMilliTicks)
    : m_notificationCenter(std::move(notificationCenter)),
      m_logger(std::move(logger)),
      m_getMilliTicks(std::move(getMilliTicks)) {
    HVApplicationEvents::AddApplicationFocusCallback({this, &AndroidPermissionService::OnFocusChanged});
}

Task<Status> AndroidPermissionService::RequestPermission(std::string permission, std::string source,
                                                         CancellationToken token) {
    // The short name serves for the records and the log, while the phone is asked with the full
    // one.
    return Request(ShortPermissionName(permission), HVPermissionRequestType::Standard, std::move(source),
                   std::bind_front(&AndroidPermissionService::AskInDialog, this, permission),
                   std::move(token));
}

Task<Status> AndroidPermissionService::RequestPermissionInSettings(
    std::string permissionName, std::string source, std::function<void()> onNeedRequestPermission,
    std::function<bool()> getPermissionStateFunc, CancellationToken token) {
    return Request(std::move(permissionName), HVPermissionRequestType::GoToSettings, std::move(source),
                   std::bind_front(&AndroidPermissionService::AskInSettings, this,
                                   std::move(onNeedRequestPermission), std::move(getPermissionStateFunc)),
                   std::move(token));
}

Task<> AndroidPermissionService::RequestPermissionIOS(CancellationToken token) const {
    co_await m_notificationCenter->RequestPermission(std::move(token));
}

Task<Status> AndroidPermissionService::Request(std::string name, HVPermissionRequestType type,
                                               std::string source, Asking ask, CancellationToken token) {
    const ParamsPair required("RequiredPermission", name);
    // Refused before any state is touched, so the request under way keeps its name and its focus
    // flag.
    if (m_currentPermissionName) {
        m_logger->Error("Permission is already being requested",
                        {{"CurrentPermission", *m_currentPermissionName}, required});
        co_return Status::RequestPending;
    }
    m_currentPermissionName = name;
    // Frees the service on every way out, the rethrow below included. Until then a listener that
    // asks again from within the status event gets RequestPending.
    const Subscription idle([this] { m_currentPermissionName.reset(); });
    const bool isStandard = type == HVPermissionRequestType::Standard;
    // RequestError is what remains if asking throws something other than a cancellation. The old
    // status has to be read now, before the new one overwrites it.
    PermissionUpdateInfo update{
        ShortPermissionName(name), GetPermissionRequestLastStatus(name), Status::RequestError, 0, type,
        std::move(source)};
    // Ends the wait when the caller cancels or when the service is destroyed.
    const auto linked = CancellationTokenSource::LinkedTo({token, m_life.Token()});
    try {
        m_logger->Info(isStandard ? "Start request permission" : "Start request permission in settings",
                       {required});
        m_applicationReceivedFocus = false;
        const bool isGranted = co_await ask(linked.Token(), update.WaitingTime);
        m_logger->Info("Permission request result", {required, {"Result", isGranted}});
        update.NewStatus = isGranted ? Status::Allowed : Status::Denied;
        if (isGranted) {
            // A grant lifts the mark. A refusal after 500 ms or more leaves an earlier mark as it
            // is, and the marks last no longer than this object.
            m_permissionsDeniedByTheSystem.erase(update.PermissionName);
        } else if (isStandard && update.WaitingTime < PERMISSION_REQUEST_MIN_TIME) {
            m_permissionsDeniedByTheSystem.insert(update.PermissionName);
        }
    } catch (const OperationCanceledException&) {
        // When the service itself is going away, nothing may be stored or announced any more.
        // Other cancellations, the caller's as well as the missing answer in AskInDialog, become
        // CancelledByTimeout.
        if (m_life.IsCancellationRequested()) throw;
        m_logger->Error("Permission request is cancelled", {required});
        update.NewStatus = Status::CancelledByTimeout;
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
    UpdatePermissionStatus(name, update);
    co_return update.NewStatus;
}

Task<bool> AndroidPermissionService::AskInDialog(std::string permission, CancellationToken token,
                                                 std::int64_t& waited) {
    const std::int64_t start = m_getMilliTicks();
    const Task<bool> answer = Phone::Current().Permissions().Request(std::move(permission));
    CancellationTokenSource watching = CancellationTokenSource::LinkedTo({token});
    // Stops the watcher when this coroutine is left, since it might otherwise wait for a focus
    // that does not come.
    const Subscription endWatching([&watching] { watching.Cancel(); });
    const Task<> watcher = WaitPauseAndUnPauseForProtectRequestPermissionByTime(watching.Token());
    // The watcher is done three seconds after the focus has come back. As long as the focus stays
    // away there is no time limit but the caller's token.
    co_await WaitUntil([&] { return answer.IsDone() || watcher.IsDone(); }, token);
    if (!answer.IsDone()) throw OperationCanceledException("The phone has not answered");
    // Taken before the wait for the focus below, which would otherwise lengthen a refusal by the
    // system past the 500 ms that give it away.
    waited = m_getMilliTicks() - start;
    // The answer can arrive while the dialog still holds the focus; the caller goes on once the
    // application has it back and two frames have passed.
    if (!m_applicationFocusState) {
        co_await WaitUntil([this] { return m_applicationFocusState; }, token);
        co_await DelayFrames(2, token);
    }
    co_return co_await answer;
}

Task<> AndroidPermissionService::WaitPauseAndUnPauseForProtectRequestPermissionByTime(
    CancellationToken token) {
    // Nobody awaits this task, its end is merely polled, so a cancellation just finishes it
    // quietly.
    try {
        co_await WaitUntil([this] { return m_applicationReceivedFocus; }, token);
        co_await Delay(kAnswerTime, token);
    } catch (const OperationCanceledException&) {
    }
}

Task<bool> AndroidPermissionService::AskInSettings(std::function<void()> leadAway,
                                                   std::function<bool()> isGranted, CancellationToken token,
                                                   std::int64_t& waited) {
    const std::int64_t start = m_getMilliTicks();
    leadAway();
    // Losing the focus sets the flag to false and the return sets it to true, so this passes when
    // the player is back. The state is asked for after that, as it may have changed meanwhile.
    co_await WaitUntil([this] { return m_applicationReceivedFocus; }, token);
    waited = m_getMilliTicks() - start;
    co_return isGranted();
}

Status AndroidPermissionService::GetPermissionRequestLastStatus(const std::string& name) const {
    const int stored = Preferences::Current().GetInt(KeyOf(name));
    // Statuses are stored as numbers, so the order of the enum's values must stay as it is. A
    // number without a name is logged and read as RequestError.
    if (!EnumNames(Status{}).NameOf(stored).empty()) return static_cast<Status>(stored);
    m_logger->Error("Can't parse last request status",
                    {{"CurrentPermission", name}, {"PermissionStatus", stored}});
    return Status::RequestError;
}

void AndroidPermissionService::UpdatePermissionStatus(const std::string& name,
                                                      const PermissionUpdateInfo& update) {
    // Two refusals in a row are thus announced once.
    if (update.NewStatus == update.OldStatus) return;
    try {
        m_logger->Info("Status for permission changed", {{"CurrentPermission", name}});
        // Stored before the event is raised, so a listener that throws cannot lose the status. The
        // exception ends in the log and the request still returns its result.
        Preferences::Current().SetInt(KeyOf(name), std::to_underlying(update.NewStatus));
        PermissionStatusUpdated.Raise(update);
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

}  // namespace zarn
