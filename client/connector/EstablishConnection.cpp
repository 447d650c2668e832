/*
 * Connects to a server and, where cryptography is set, goes on through handshake, greeting and
 * cipher. Update drives the steps by m_state; the last three are child states that lie on top
 * while they run and move m_state on through their callbacks. A failure takes one of three ways:
 * ToRetry starts afresh with the count at zero, ToIterationFailed uses up an attempt, and ToFailed
 * ends the state. The callbacks do nothing once the state has ended.
 */
#include "client/connector/EstablishConnection.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/connector/CheckInternet.h"
#include "client/connector/MessageWaiter.h"
#include "client/connector/ParamNames.h"
#include "client/net/messages/RequestRejects.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/ConnectivityInfo.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/wire/frames/SerializationManager.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

class CSPlayerHandshakeSerializeFeatures : public CSAbstractMessageWaiterEventer<PlayerHandshakeAnswer> {
 public:
    using CSAbstractMessageWaiterEventer::CSAbstractMessageWaiterEventer;
    std::string StateToString() const override { return "Handshake"; }

 private:
    void SendRequest() override {
        const auto request = New<PlayerHandshakeRequest>();
        // The one way of serializing that the client speaks, whatever the server answers.
        request->EnabledFeatures = {ThreadSafeSerializationManagerV2::NEW_SERIALIZATION};
        SendRequestMessageAsync(request);
    }
    // Any answer will do, as the request offers a single feature and nothing is left to choose.
    ConnectorStateErrors DoMessageReceived(PlayerHandshakeAnswer&) override { return Success; }
    void OnApplicationEvent(ApplicationEvent) override {}
};

class CSGreetingAndWelcome : public CSAbstractMessageWaiterEventer<WelcomeMessage> {
 public:
    CSGreetingAndWelcome(std::string sessionId, Completed onCompleted, RequestFailedDelegate onFailed)
        : CSAbstractMessageWaiterEventer(std::move(onCompleted), std::move(onFailed)),
          m_sessionId(std::move(sessionId)) {}
    std::string StateToString() const override { return "Wait"; }

 private:
    void SendRequest() override {
        const auto greeting = New<GreetingMessage>();
        greeting->SessionId = m_sessionId;
        SendRequestMessageAsync(greeting);
    }
    ConnectorStateErrors DoMessageReceived(WelcomeMessage& welcome) override {
        // Checked before the general confirmation, so that a shutdown is reported as such and not
        // as a denial.
        if (welcome.Status == WelcomeMessage::STATUS_IS_SHUTDOWN) return PlayerServiceShutdown;
        if (!MessageHelper::CheckConfirmationMessage(welcome)) return Denied;
        // Reached only by a welcome that has passed both checks, so a refused one leaves the
        // settings untouched.
        NetworkSettings::SetZippedMessageTypes({welcome.Zipped.begin(), welcome.Zipped.end()});
        return Success;
    }
    void OnApplicationEvent(ApplicationEvent) override {}

    const std::string m_sessionId;
};

// Does its whole work in OnStart and closes there, so it needs no updates and no events.
class CSCryptographyInitializerSimple : public AbstractConnectorState {
 public:
    CSCryptographyInitializerSimple(Bytes symmetricKey, Completed onSuccess, RequestFailedDelegate onFailed)
        : m_symmetricKey(std::move(symmetricKey)),
          m_onSuccess(std::move(onSuccess)),
          m_onFailed(std::move(onFailed)) {}
    std::string StateToString() const override { return "Wait"; }

 private:
    void OnStart() override {
        const bool isOn = TurnCipherOn();
        // Closed before either callback, so that the parent is no longer covered by this state
        // when it completes or fails.
        Close();
        if (isOn) {
            m_onSuccess();
        } else {
            m_onFailed(Failed);
        }
    }
    // Whatever is thrown, by making the provider or by setting it, is logged and becomes false, so
    // the callback for failure still gets called.
    bool TurnCipherOn() try {
        Network().SetCryptoProvider(std::make_shared<DESNetworkCryptoProvider>(m_symmetricKey));
        return true;
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        return false;
    }
    void Update() override {}
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent) override {}

    const Bytes m_symmetricKey;
    const Completed m_onSuccess;
    const RequestFailedDelegate m_onFailed;
};

}  // namespace

void CSEstablishConnection::Update() {
    const auto onExchangeFailed = WhileRunning(&CSEstablishConnection::OnExchangeFailed);
    switch (m_state) {
        case States::ReconnectionWait:
            // A failed attempt costs one more update before the next begins; ToRetry skips this by
            // going straight to ConnectionSend.
            m_state = States::ConnectionSend;
            break;
        case States::ConnectionSend:
            BeginAttempt();
            break;
        case States::ConnectionWait:
            WatchAttempt();
            break;
        case States::SerializeFeaturesWait:
            // While the child is on top this state gets no updates, so the step is not begun
            // twice. The child's callback must change m_state, or the next update would add it
            // again.
            Add<CSPlayerHandshakeSerializeFeatures>(GoTo(States::GreetingAndWelcome), onExchangeFailed);
            break;
        case States::GreetingAndWelcome:
            // CryptographyInfo is set here, because ToConnectionCompleted enters these steps only
            // after testing it.
            Add<CSGreetingAndWelcome>(m_settings.CryptographyInfo->SessionId,
                                      GoTo(States::CryptographyInitialization), onExchangeFailed);
            break;
        case States::CryptographyInitialization:
            Add<CSCryptographyInitializerSimple>(m_settings.CryptographyInfo->SessionKey,
                                                 WhileRunning(&CSEstablishConnection::ToCompleted),
                                                 WhileRunning(&CSEstablishConnection::OnCipherFailed));
            break;
    }
}

// For children: moves to the given step, which the next update then begins.
Completed CSEstablishConnection::GoTo(States state) {
    return WhileRunning([this, state] { m_state = state; });
}

// When this returns true the state has already been closed and its failure reported, so the caller
// must return at once.
bool CSEstablishConnection::FailIfInactiveTooLong() {
    if (!Network().Dispatcher().TooLongSessionInactivity()) return false;
    ToFailed(DeniedByMainPauseTooLong, kNoSocketError);
    return true;
}

void CSEstablishConnection::BeginAttempt() {
    if (FailIfInactiveTooLong()) return;
    // Set before the connection is begun, so an attempt that throws counts too; ToIterationFailed
    // then replaces the step.
    m_state = States::ConnectionWait;
    ++m_numberConnectionAttempts;
    m_startWaitingTime = TimeUtils::GetMilliTicks();
    // Only a pause during this very attempt may excuse its failure.
    m_wasAppPaused = false;
    const NetworkAddress& address = m_settings.Address;
    HVLogger::InfoFmt("CSEstablishConnection::Start connection to the server (address={})...", address);
    try {
        m_connectionAsyncResult =
            Network().ConnectBegin(address.Host.Str(), address.Port, m_settings.IsExpectedSocketException);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        ToIterationFailed(Failed, kInternalFailure);
    }
}

void CSEstablishConnection::WatchAttempt() {
    // There is nothing to watch, for instance after Quit has aborted the attempt. The cause is
    // unknown, so the internet is checked whatever the settings say.
    if (!m_connectionAsyncResult) return CheckInternet(Failed, kNoSocketError, /*forcibly=*/true);
    if (!m_connectionAsyncResult->IsCompleted()) {
        // An attempt that has taken exactly the timeout still goes on waiting.
        if (TimeUtils::GetMilliTicks() - m_startWaitingTime <=
            ClientConfigurationStatic::ESTABLISH_CONNECTION_TIMEOUT)
            return;
        HVLogger::WarningFmt(
            "CSEstablishConnection::Timed out waiting establishing connection to the server (address={})",
            m_settings.Address);
        // Dropped before the internet check, which may take many frames, so that the late attempt
        // cannot finish behind it.
        AbortAttempt();
        return CheckInternet(EstablishConnectionTimeoutExpired, kNoSocketError, /*forcibly=*/false);
    }
    // Taking the result out matters for success as well: OnEnd aborts while one is held, and would
    // disconnect the line just established.
    const NetworkSocketErrors code = std::exchange(m_connectionAsyncResult, nullptr)->SocketErrorCode();
    // The network itself decides about success; the socket's code merely goes along with the
    // failure.
    if (Network().IsTrueConnected()) {
        ToConnectionCompleted();
    } else if (m_wasAppPaused) {
        // An attempt that failed around a pause says little about the server, so it is not
        // counted.
        ToRetry();
    } else {
        CheckInternet(ConnectionNotEstablished, code, /*forcibly=*/false);
    }
}

void CSEstablishConnection::AbortAttempt() {
    // Without a result OnEnd has nothing to abort, so the disconnect is not repeated.
    m_connectionAsyncResult.reset();
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::Immediately);
}

void CSEstablishConnection::ToConnectionCompleted() {
    ClientContext::SetIsBattleServer(NetworkConnector().ServerType() == ServerType::Battle);
    SendConnectEvent();
    // Without cryptography the connection is complete at once, and handshake and greeting are left
    // out as well.
    if (m_settings.CryptographyInfo) {
        m_state = States::SerializeFeaturesWait;
    } else {
        ToCompleted();
    }
}

void CSEstablishConnection::SendConnectEvent() const {
    const ConnectivityInfo connectivity = HVConnectivityInfo::GetConnectivityInfo();
    ParamsPairList parameters{{CEParamNameS::ServerType, NetworkConnector().ServerType()},
                              {CEParamNameS::APN, connectivity.AccessPointName},
                              {CEParamNameS::ConnType, connectivity.ConnectivityType},
                              {CEParamNameS::GameSessionId, HVSystemInfo::Current().GameSessionId}};
    // The mobile type is added for everything that is not WiFi, an unknown connection included.
    if (connectivity.ConnectivityType != ConnectivityType::WiFi) {
        parameters.Add(CEParamNameS::ConnMobileType, connectivity.ConnectivityMobileType);
    }
    m_clientEventsService->SendDisputableEvent(ClientEventName::ConnectToServer, std::move(parameters));
}

// Sorts the failures of handshake and greeting. Refusals and bad answers are final, as another
// attempt would hardly change them; a broken line or a missing answer uses up an attempt; and
// restored internet starts afresh.
void CSEstablishConnection::OnExchangeFailed(ConnectorStateErrors error) {
    switch (error) {
        case Failed:
        case SerializationError:
        case BadServerAnswer:
        case Denied:
        case PlayerServiceShutdown:
            return ToFailed(error, kNoSocketError);
        case ConnectionBroken:
        case RequestHasNotBeenSent:
        case ExpectedServerMessageWasNotReceived:
            return ToIterationFailed(error, kNoSocketError);
        case InternetRestored:
            return ToRetry();
        default:
            // An error that these children are not expected to give is logged and passed on as a
            // general failure.
            LogIllegalError(error);
            return ToFailed(Failed, kInternalFailure);
    }
}

void CSEstablishConnection::OnCipherFailed(ConnectorStateErrors error) {
    // The line is up but has no cipher, so it has to go. OnEnd would leave it, since the result of
    // the attempt has already been taken.
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    ToFailed(error, kNoSocketError);
}

void CSEstablishConnection::OnNetworkEvent(NetworkEventType eventType) {
    switch (eventType) {
        case NetworkEventType::ConnectionError:
            return CheckInternet(
                m_state <= States::ConnectionWait ? ConnectionNotEstablished : ConnectionBroken,
                kNoSocketError, /*forcibly=*/true);
        case NetworkEventType::SocketError:
            return CheckInternet(SocketError, kNoSocketError, /*forcibly=*/true);
        case NetworkEventType::SerializationError:
            // Final at once, without an internet check, because data that cannot be read does not
            // point to the line.
            return ToFailed(SerializationError, kInternalFailure);
        case NetworkEventType::None:
            break;
    }
    HVLogger::ErrorFmt("Illegal eventType={}", eventType);
    ToFailed(Failed, kInternalFailure);
}

void CSEstablishConnection::OnApplicationEvent(ApplicationEvent appEvent) {
    // Merely remembered; WatchAttempt uses it when the attempt has failed.
    if (appEvent == ApplicationEvent::Pause) m_wasAppPaused = true;
    // In ReconnectionWait the failed attempt has already been disconnected, so nothing is left to
    // abort.
    if (appEvent == ApplicationEvent::Quit && m_state != States::ReconnectionWait) AbortAttempt();
}

void CSEstablishConnection::OnEnd() {
    // Covers a state that is ended while its attempt is still pending.
    if (m_connectionAsyncResult) AbortAttempt();
}

void CSEstablishConnection::CheckInternet(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode,
                                          bool forcibly) {
    // Without a check the failure counts at once. Forcibly overrides the setting, for cases where
    // the line itself is in doubt.
    if (!m_settings.NeedCheckInternet && !forcibly) return ToIterationFailed(error, socketErrorCode);
    Add<CSCheckInternetAvailable>(WhileRunning([=, this](CheckInternetAvailableResult result) {
        // If the internet was away, the server is not to blame and the attempts start afresh;
        // otherwise the original error counts, not the result of the check.
        if (WasAway(result)) {
            ToRetry();
        } else {
            ToIterationFailed(error, socketErrorCode);
        }
    }));
}

void CSEstablishConnection::ToRetry() {
    // Zero gives back the full number of attempts, so failures with the internet away cannot use
    // them up.
    m_numberConnectionAttempts = 0;
    m_state = States::ConnectionSend;
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
}

void CSEstablishConnection::ToIterationFailed(ConnectorStateErrors error,
                                              NetworkSocketErrors socketErrorCode) {
    // The count already includes the attempt that failed. With ConnectionAttemptCount 3, the
    // failures at 1 and 2 lead to another attempt, and the one at 3 ends the state with its error.
    if (m_numberConnectionAttempts >= m_settings.ConnectionAttemptCount)
        return ToFailed(error, socketErrorCode);
    HVLogger::WarningFmt("{}.ToIterationFailed::error={}, socketError={}", ShortTypeName(), error,
                         socketErrorCode);
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    m_state = States::ReconnectionWait;
}

void CSEstablishConnection::ToCompleted() {
    // Closed first, so that whoever is called back finds this state ended and can add the next
    // one.
    Close();
    HVSafeInvoke(m_connectionCompleted);
}

void CSEstablishConnection::ToFailed(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode) {
    HVLogger::WarningFmt("{}.ToFailed::error={}, socketError={}", ShortTypeName(), error, socketErrorCode);
    // Closing runs OnEnd, so a pending attempt has been aborted before the failure is reported.
    Close();
    HVSafeInvoke(m_connectionFailed, error, socketErrorCode);
}

}  // namespace zarn::net
