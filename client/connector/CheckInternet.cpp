/*
 * Finds out whether the internet can be reached and calls back once it can. The base class tries
 * the game server addresses in turn: BeginAttempt sends a request, Update watches it, and a
 * failure leads to the next address or, after the last, to OnPassFailed. The derived class asks a
 * public host first, falls back to the addresses and repeats the pass several times before it
 * shows a dialog. Closing the dialog starts the search again, so failure is not reported through
 * the callback.
 */
#include "client/connector/CheckInternet.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/DialogStates.h"
#include "client/connector/services/InternetCheck.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/http/HttpClient.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using ClientConfigurationStatic::CHECKING_INTERNET_AVAILABLE_TIMEOUT;
using ClientConfigurationStatic::GameServerRemoteUrls;

constexpr std::uint16_t kNoInternetErrorId = 4;

}  // namespace

CSCheckOldInternetAvailable::CSCheckOldInternetAvailable(InternetAvailableDelegate onInternetAvailable)
    : m_onInternetAvailable(std::move(onInternetAvailable)) {}
CSCheckOldInternetAvailable::~CSCheckOldInternetAvailable() = default;

void CSCheckOldInternetAvailable::BeginAttempt(std::size_t index) {
    // Also catches an empty list. The check of the public host starts through here too, so it
    // needs at least one server address.
    if (index >= GameServerRemoteUrls.size()) return ToFailed(ConnectorStateErrors::Failed);
    m_sendRequestTime = TimeUtils::GetMilliTicks();
    m_index = index;
    m_url = GameServerRemoteUrls[index];
    try {
        // Drops the former request first, so that Update cannot take its late answer for the one
        // of this attempt.
        DropRequests();
        SendRequest();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        ToFailed(ConnectorStateErrors::Failed);
    }
}

void CSCheckOldInternetAvailable::SendRequest() {
    m_httpClient =
        HttpClientExtensions::Create(m_url, {}, /*startOnAwake=*/true, /*multipartDownload=*/false);
}

void CSCheckOldInternetAvailable::DropRequests() { HttpClientExtensions::DisposeWithTimeCheck(m_httpClient); }

void CSCheckOldInternetAvailable::Update() {
    if (!m_httpClient) return;
    // Asked before the success below, so that a failed request cannot pass as done. For success
    // the first bytes are enough, as the content does not matter.
    if (m_httpClient->IsError()) {
        HVLogger::WarningFmt("Downloading of the resource was failed ({}, error='{}')", AddressDescription(),
                             m_httpClient->ErrorMessage());
        OnAttemptFailed(ConnectorStateErrors::LoadingResourceFailed);
    } else if (m_httpClient->IsDone() || m_httpClient->DownloadProgress() > 0) {
        ToCompleted();
    } else if (TimeUtils::GetMilliTicks() - m_sendRequestTime >= CHECKING_INTERNET_AVAILABLE_TIMEOUT) {
        HVLogger::WarningFmt("The time allowed for downloading of the resource has expired ({})",
                             AddressDescription());
        OnAttemptFailed(ConnectorStateErrors::LoadingResourceTimeoutExpired);
    }
}

void CSCheckOldInternetAvailable::OnAttemptFailed(ConnectorStateErrors error) {
    if (m_index + 1 < GameServerRemoteUrls.size()) {
        BeginAttempt(m_index + 1);
    } else {
        OnPassFailed(error);
    }
}

void CSCheckOldInternetAvailable::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent != ApplicationEvent::Resume) return;
    // The clock may have run on while the application was away, so the start is shifted before
    // Update compares it with the timeout.
    m_sendRequestTime = TimeUtils::ShiftStartTime(m_sendRequestTime, CHECKING_INTERNET_AVAILABLE_TIMEOUT,
                                                  CHECKING_INTERNET_AVAILABLE_TIMEOUT);
}

void CSCheckOldInternetAvailable::ToCompleted() {
    HVLogger::InfoFmt("Internet is available ({})", AddressDescription());
    Report();
}

void CSCheckOldInternetAvailable::Report() {
    // Closed before the callback, so whatever that starts finds this check already ended. The
    // object itself must still be there for the next line.
    Close();
    m_onInternetAvailable(m_checkResult);
}

void CSCheckOldInternetAvailable::ToFailed(ConnectorStateErrors error) {
    HVLogger::WarningFmt("Internet is not available (error={}, {})", error, AddressDescription());
    DropRequests();
}

std::string CSCheckOldInternetAvailable::AddressDescription() const {
    // Counts from 1 for the reader of the log: index 0 of three addresses gives url[1/3].
    return fmt::format("url[{}/{}]='{}'", m_index + 1, GameServerRemoteUrls.size(), m_url);
}

CSCheckInternetAvailable::CSCheckInternetAvailable(InternetAvailableDelegate onInternetAvailable)
    : CSCheckOldInternetAvailable(std::move(onInternetAvailable)) {}
CSCheckInternetAvailable::~CSCheckInternetAvailable() = default;

void CSCheckInternetAvailable::SendRequest() {
    if (m_checkingMethod == CheckingMethod::Old) return CSCheckOldInternetAvailable::SendRequest();
    m_internetAvailabilityChecker = std::make_unique<InternetConnectionChecker>(
        InternetCheckHosts{.Generate204 = ClientConfigurationStatic::ConnectivityCheckHost},
        CheckerType::Generate204);
    m_internetAvailabilityChecker->SendRequest();
}

void CSCheckInternetAvailable::DropRequests() {
    CSCheckOldInternetAvailable::DropRequests();
    m_internetAvailabilityChecker.reset();
}

void CSCheckInternetAvailable::Update() {
    // Spaces out the repeated passes. The request is sent at once, but its outcome is looked at
    // only after this time, so addresses that fail immediately do not use up the passes in a few
    // frames.
    if (m_iterationsCount > 0 && TimeUtils::GetMilliTicks() - m_sendRequestTime <= ITERATION_TIME_OUT) return;
    if (m_checkingMethod == CheckingMethod::New) {
        WatchPublicHost();
    } else {
        CSCheckOldInternetAvailable::Update();
    }
}

void CSCheckInternetAvailable::WatchPublicHost() {
    if (!m_internetAvailabilityChecker) return;
    const bool isLate = TimeUtils::GetMilliTicks() - m_sendRequestTime >= CHECKING_INTERNET_AVAILABLE_TIMEOUT;
    // Goes on waiting while there is neither an answer nor a timeout; after either, whatever is
    // not a connection leads to the old method.
    if (!m_internetAvailabilityChecker->IsDone() && !isLate) return;
    if (m_internetAvailabilityChecker->IsConnected()) {
        HVLogger::Debug("Internet found.");
        return ToCompleted();
    }
    HVLogger::Warning("Internet not found. Trying old method...");
    // Set before BeginAgain, because SendRequest chooses by it. Nothing here sets it back, so
    // later passes go straight to the server addresses.
    m_checkingMethod = CheckingMethod::Old;
    BeginAgain();
}

void CSCheckInternetAvailable::OnPassFailed(ConnectorStateErrors error) {
    // The first pass is not counted: with a maximum of 3 the addresses are gone through four times
    // before the dialog comes.
    if (m_iterationsCount >= MAX_ITERATIONS_COUNT) return ToFailed(error);
    ++m_iterationsCount;
    BeginAgain();
}

void CSCheckInternetAvailable::BeginAgain() {
    // Tells the receiver that something failed on the way, even if that was just the public host
    // and the first server address then answers.
    m_checkResult = CheckInternetAvailableResult::WasNotAvailableButAvailableNow;
    BeginAttempt(0);
}

void CSCheckInternetAvailable::ToCompleted() {
    IsInternetAvailable.SetValueAndForceNotify(true);
    if (m_checkingMethod == CheckingMethod::Old) return CSCheckOldInternetAvailable::ToCompleted();
    // Has its own message because m_url names a server address, which the new method did not ask.
    HVLogger::InfoFmt("Internet is available (Type: {})", CheckerType::Generate204);
    Report();
}

void CSCheckInternetAvailable::ToFailed(ConnectorStateErrors error) {
    CSCheckOldInternetAvailable::ToFailed(error);
    IsInternetAvailable.SetValueAndForceNotify(false);
    // Closed before the dialog is added, so that a waiting window from an earlier round does not
    // stay up beside it.
    CloseWaitingWindow();
    Add<CSShowInformationWindow>(
        DialogWindowContent{LocalizationStringIds::INTERNET_CONNECTION_HAS_BEEN_LOST,
                            LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, kNoInternetErrorId},
        DomainEnum::AUTHORIZATION, WhileRunning(&CSCheckInternetAvailable::OnDialogClosed));
}

void CSCheckInternetAvailable::OnEnd() {
    CloseWaitingWindow();
    CSCheckOldInternetAvailable::OnEnd();
}

void CSCheckInternetAvailable::CloseWaitingWindow() {
    // The handle is given up even if the window is gone, so OnEnd can call this again after
    // ToFailed without closing anything twice.
    const WindowHandlePtr handle = std::exchange(m_waitingWindowHandle, nullptr);
    if (UIWaitingWindow* const window = NetworkConnector().WaitingWindow(); window && handle)
        window->Close(handle);
}

void CSCheckInternetAvailable::OnDialogClosed() {
    if (UIWaitingWindow* const window = NetworkConnector().WaitingWindow()) {
        m_waitingWindowHandle =
            window->Show({.Text = LocalizationStringIds::UNSTABLE_INTERNET_CONNECTION,
                          .Text2 = LocalizationStringIds::PLEASE_WAIT_RESTORING_CONNECTION,
                          .Options = GUIWaitingWindowOptions::None,
                          .Depth = GUIManagedWindowDepth::NetworkOrError});
    }
    // Grants a full set of passes again and lets Update look at the first answer without the pause
    // between passes.
    m_iterationsCount = 0;
    BeginAgain();
}

}  // namespace zarn::net
