/*
 * Ends a session with the main server and leaves the scene, on the client's own wish or on the
 * server's order. A logout is a small state machine that Update moves on: it sends the request or
 * skips it, waits for the write and for a delay, disconnects, and then calls DoLogoutCompleted,
 * where the derived classes load the logon scene or quit. One time limit covers all the waiting.
 * The waiter for GoToRelogin starts the same logout through ToReloading, at once or after a
 * dialog.
 */
#include "client/connector/MenuConnector.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/shell/RelogonStatus.h"
#include "client/app/shell/SceneUtils.h"
#include "client/connector/DialogStates.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/ApplicationUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using namespace ClientConfigurationStatic;

Ref<LogoutRequest> LogoutFor(LogoutReason reason) {
    const auto request = New<LogoutRequest>();
    request->Reason = reason;
    return request;
}

// A new login cannot cure these two reasons. OnGoToRelogin asks this as well as ExplanationOf, so
// that the text about a new version and the quitting after it stay together.
bool NeedsNewVersion(GoToReloginReason reason) {
    return reason == GoToReloginReason::ClientBuildBanned || reason == GoToReloginReason::ClientCvTooOld;
}

DialogWindowContent ExplanationOf(GoToReloginReason reason) {
    using enum LocalizationStringIds;
    constexpr std::uint16_t kReloginErrorId = 5;
    if (NeedsNewVersion(reason)) return {NEW_UPDATE_HAS_RELEASED, PLEASE_DOWNLOAD_NEW_GAME_VERSION};
    if (reason == GoToReloginReason::Prevention) {
        return {YOU_ARE_LUCKY_THIS_MESSAGE_IS_RARE, WE_ARE_NEVER_CLOSED_BUT_WILL_OPEN_SOON};
    }
    return {OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
            PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM, kReloginErrorId};
}

}  // namespace

void AbstractClientMenuNetworkConnector::ToReloading(LogoutReason reason) {
    ConnectorStateAdd(std::make_shared<CSMainRelogin>(reason));
}

// Hands the time limit to the network call, while CSAbstractLogout sends the same request
// asynchronously and watches the clock itself.
void AbstractClientMenuNetworkConnector::SendMessageLogoutRequest(LogoutReason reason) {
    Network().SendMessageUnreliable(LogoutFor(reason), std::chrono::milliseconds(SYNC_SEND_REQUEST_TIMEOUT));
}

int AbstractClientMenuNetworkConnector::SendMessageTimeout() const { return MAIN_SEND_MESSAGE_TIMEOUT; }
int AbstractClientMenuNetworkConnector::ReceiveMessageTimeout() const { return MAIN_RECEIVE_MESSAGE_TIMEOUT; }
int AbstractClientMenuNetworkConnector::ReceiveMessageTimeoutInactivity() const {
    return RESPONSE_TIMEOUT_INACTIVITY;
}
int AbstractClientMenuNetworkConnector::LongReceiveMessageTimeout() const { return LONG_RESPONSE_TIMEOUT; }

// The clock starts at construction, so time that passes before the first Update counts towards the
// limit too. Reason None begins in DelayWait, which leaves m_sending unset; only LogoutWait reads
// it.
CSAbstractLogout::CSAbstractLogout(LogoutReason reason)
    : m_logoutReason(reason),
      m_sendRequestTime(TimeUtils::GetMilliTicks()),
      m_state(reason == LogoutReason::None ? States::DelayWait : States::LogoutSend) {}

// An exception from a step does not stop the logout: the next Update finds LogoutCompleted,
// disconnects and leaves.
void CSAbstractLogout::Update() {
    try {
        Step();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        m_state = States::LogoutCompleted;
    }
}

void CSAbstractLogout::Step() {
    // That it is written is enough: a server which ends the session confirms nothing.
    if (m_state == States::LogoutWait && m_sending->ResultStatus() != SendMessageAsyncResultStatus::None)
        GoOn();
    // Runs after the check above, so a write that has just finished leads to LogoutCompleted and
    // the disconnect within the same Update.
    switch (m_state) {
        case States::LogoutSend:
            return SendLogout();
        case States::LogoutWait:
            return GiveUpWhenLate(
                "Sender is not notified about writing the message LogoutRequest to the socket!");
        case States::DelayWait:
            return IsDelayCompleted ? GoOn() : GiveUpWhenLate("Logout delay lasted too long!");
        case States::LogoutCompleted:
            m_state = States::Closed;
            HVSafeInvoke(
                [this] { NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::Immediately); });
            return DoLogoutCompleted();
        case States::Closed:
            HVAsserter::Fail("The scene goes on after its logout");
    }
}

void CSAbstractLogout::SendLogout() {
    // If a line below throws, Update replaces this state with LogoutCompleted, so Step does not
    // read an unset m_sending.
    m_state = States::LogoutWait;
    if (UIWaitingWindow* const window = NetworkConnector().WaitingWindow()) {
        window->Show({.Options = GUIWaitingWindowOptions::Unostentatious,
                      .Depth = GUIManagedWindowDepth::SystemClose});
    }
    m_sending = Network().SendMessageAsync(LogoutFor(m_logoutReason), nullptr);
}

// The limit holds for the sending and the delay together, since both count from m_sendRequestTime.
// With 5000 ms, a write that took 4000 leaves 1000 for the delay.
void CSAbstractLogout::GiveUpWhenLate(std::string_view error) {
    if (TimeUtils::GetMilliTicks() - m_sendRequestTime <= SYNC_SEND_REQUEST_TIMEOUT) return;
    HVLogger::Error(error);
    m_state = States::LogoutCompleted;
}

void CSMainRelogin::OnStart() {
    // Lowered until the loading screen is up. A path that left this method without raising it
    // again would keep the logout in DelayWait until the time limit.
    IsDelayCompleted = false;
    ClientContext::LoadingStatus().Start(ClientRelogonLoadingStatus::SwitchToLogonScene);
    // The other windows are closed only once the loading window is shown; if none could be
    // created, they stay open.
    if (UILoadingWindow* const window = NetworkConnector().CreateLoadingWindow(LoadingWindowType::Simple)) {
        window->ShowCommon(/*smoothly=*/false, std::make_shared<LoadingWindowProgressCalculator>());
        if (IUIWindowManager* const windows = NetworkConnector().WindowManager()) windows->CloseAll();
    }
    IsDelayCompleted = true;
}

void CSMainRelogin::DoLogoutCompleted() { SceneUtils::LoadScene(ZarnScene::Logon); }

void CSMainQuit::DoLogoutCompleted() { ApplicationUtils::Quit(); }

void CSMainGoToReloginWaiter::OnStart() {
    m_listening =
        Network().Dispatcher().Subscribe<GoToRelogin>(WhileRunning(&CSMainGoToReloginWaiter::OnGoToRelogin));
}

void CSMainGoToReloginWaiter::OnGoToRelogin(GoToRelogin& order) {
    // The dialog ends with the connector at the latest, and may outlive this state.
    const Completed relogin = [&connector = NetworkConnector()] {
        // This reason is not None, so the relogin that follows starts in LogoutSend and does tell
        // the server.
        connector.ToReloading(LogoutReason::RedirectToMainServer);
    };
    // Without a dialog every reason leads to a new login, even those for which NeedsNewVersion
    // holds.
    if (!m_isNeedShowMsg) return relogin();
    Add<CSShowInformationWindow>(
        ExplanationOf(order.Reason), DomainEnum::AUTHORIZATION,
        NeedsNewVersion(order.Reason) ? Completed(&ApplicationUtils::Quit) : relogin);
}

}  // namespace zarn::net
