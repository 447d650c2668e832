/*
 * Brings a lost session back by dropping the old connection, opening a new one and sending a
 * restore request over it. Update acts on m_state, while the states it adds for connecting and
 * asking report through callbacks that choose the next step: go on, wait and reconnect, start
 * afresh, or fail. A failed restore shows the relogin window and idles instead of closing. A
 * counter in the connector's storage outlives the single restore, so that a session restored
 * repeatedly without any real message is given up.
 */
#include "client/connector/SessionRestore.h"

#include "client/connector/CheckInternet.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/session/HandshakeMessages.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

/// Counts the restores since the last real message. It lies in the connector's storage until one comes.
class EmptySessionRestoreData : public Named, public EventListener {
 public:
    // The first restore only creates the counter, and each later one adds points. At 10 points
    // each, the fourth restore in a row reaches 30 and is refused; at 8 it is the fifth, with 32,
    // and at 6 the sixth, with 30.
    static constexpr int kTooManyPoints = 30;

    // Null means that no restores are being counted at present.
    static std::shared_ptr<EmptySessionRestoreData> Of(AbstractClientNetworkConnector& connector) {
        return connector.DataStorage()
            .Get<EmptySessionRestoreData>(DataStorageKey::SessionRestoration)
            .value_or(nullptr);
    }
    static void Begin(AbstractClientNetworkConnector& connector, const RecordType& answerClass) {
        const auto data = std::make_shared<EmptySessionRestoreData>(connector, answerClass);
        connector.DataStorage().Set(DataStorageKey::SessionRestoration, data);
        connector.Network().Dispatcher().RegisterGlobalMessageHandler(data->Listener());
    }

    EmptySessionRestoreData(AbstractClientNetworkConnector& connector, const RecordType& answerClass)
        // What opens the new connection is a part of the restore, and no sign that the session works.
        : IgnoringMessageTypes{RsaDesPacketAnswer::Record.Id, PlayerHandshakeAnswer::Record.Id,
                               WelcomeMessage::Record.Id, answerClass.Id},
          m_connector(connector) {}

    // Relies on the order of SessionRestoreReason: Unknown and the values after it count as
    // errors. For the others, soon means within two thirds of the receive timeout since Time. With
    // a timeout of 30000 ms, a restore 19999 ms after the last one adds 6 points, and one after
    // 20000 ms adds 8.
    void Count(SessionRestoreReason reason) {
        constexpr int kAfterError = 10, kSoonAfterTheLast = 6, kLongAfterTheLast = 8;
        const bool isSoon = TimeUtils::GetMilliTicks() - Time < 2 * m_connector.ReceiveMessageTimeout() / 3;
        Points += reason >= SessionRestoreReason::Unknown ? kAfterError
                  : isSoon                                ? kSoonAfterTheLast
                                                          : kLongAfterTheLast;
    }
    /// Ends this object, unless somebody holds it.
    void Cancel() {
        // The handler goes first. Delete may release the last share of this object, after which
        // neither the listener, which is built from this, nor m_connector may be used.
        m_connector.Network().Dispatcher().UnregisterGlobalMessageHandler(Listener());
        m_connector.DataStorage().Delete(DataStorageKey::SessionRestoration);
    }

    // The creation time at first; afterwards OnEnd moves it to the end of the latest successful
    // restore.
    std::int64_t Time = TimeUtils::GetMilliTicks();
    int Points = 0;
    const std::set<int> IgnoringMessageTypes;

 private:
    MessageListener Listener() { return {this, &EmptySessionRestoreData::OnMessage}; }
    void OnMessage(Message& message) {
        // Going through Of gives a temporary share that keeps this object alive until Cancel has
        // returned, although Cancel deletes the stored one.
        if (!IgnoringMessageTypes.contains(message.Type())) Of(m_connector)->Cancel();
    }

    AbstractClientNetworkConnector& m_connector;
};

}  // namespace

void TellServerOfApplicationEvent(AbstractClientNetworkConnector& connector, ApplicationEvent appEvent) {
    switch (appEvent) {
        case ApplicationEvent::Pause:
            return connector.SendMessageClientPausedNotification();
        case ApplicationEvent::Resume:
            return connector.SendMessageClientResumeNotification();
        case ApplicationEvent::Quit:
            // The request has to be sent while there is still a connection to carry it.
            connector.SendMessageLogoutRequest(LogoutReason::Quit);
            return connector.NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    }
}

// Both records are kept as references and must outlive the state; CSAbstractSessionRestore passes
// the Record of its message classes. Here they supply the names for error texts and the answer's
// id, which the restore counter ignores.
CSSessionRestoreBase::CSSessionRestoreBase(const RecordType& requestClass, const RecordType& answerClass,
                                           SessionRestoreReason reason, Completed onCompleted,
                                           std::shared_ptr<IClientEventsService> clientEventsService,
                                           std::optional<CryptographyInfo> cryptographyInfo)
    : m_requestClass(requestClass),
      m_answerClass(answerClass),
      m_reason(reason),
      m_onCompleted(std::move(onCompleted)),
      m_clientEventsService(std::move(clientEventsService)),
      m_cryptographyInfo(std::move(cryptographyInfo)) {}

void CSSessionRestoreBase::OnStart() {
    HVLogger::WarningFmt("Session restore begun (reason={})...", m_reason);
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::Immediately);
    // The check has already failed the state and shown the relogin window, so neither a waiting
    // window nor the start event may follow. Otherwise m_state is still ConnectionSend and the
    // next Update connects.
    if (!CheckEmptySessionRestore()) return;
    CloseWaitingWindow();
    m_waitingWindowHandle = WaitingWindowShowImpl();
    NetworkConnector().SendSessionEvent(SessionEventType::SessionStartRestoration);
}

bool CSSessionRestoreBase::CheckEmptySessionRestore() {
    const auto data = EmptySessionRestoreData::Of(NetworkConnector());
    if (!data) {
        EmptySessionRestoreData::Begin(NetworkConnector(), m_answerClass);
        return true;
    }
    data->Count(m_reason);
    if (data->Points < EmptySessionRestoreData::kTooManyPoints) return true;
    // Cancelling lets a later restore count from zero again. The local share keeps the object
    // alive, so its points can still be read for the message below.
    data->Cancel();
    NetworkConnector().SendSessionEvent(SessionEventType::SessionRestorationFailed);
    ToFailed(EmptySessionRestoreAttemptCountExceeded, fmt::format("{} points", data->Points));
    return false;
}

void CSSessionRestoreBase::CancelCheckingEmptySessionRestore() {
    if (const auto data = EmptySessionRestoreData::Of(NetworkConnector())) data->Cancel();
}

void CSSessionRestoreBase::Update() {
    switch (m_state) {
        case States::Failed:
        case States::Pause:
            break;
        case States::ReconnectionWait:
            // m_disconnectedTime is the moment of the disconnect itself, so the wait ends once the
            // millisecond clock has moved past it. The connecting then begins with the following
            // update.
            if (TimeUtils::GetMilliTicks() > m_disconnectedTime) m_state = States::ConnectionSend;
            break;
        case States::ConnectionSend:
            Connect();
            break;
        case States::SessionRestoreSend:
            // m_state is not changed here. The callbacks given to the added state decide what
            // comes next.
            Add(CreateSessionRestoreAnswerReceiver(WhileRunning(&CSSessionRestoreBase::ToCompleted),
                                                   WhileRunning(&CSSessionRestoreBase::OnRequestFailed)));
            break;
    }
}

void CSSessionRestoreBase::Connect() {
    // Counted before the outcome is known. A later failure of the request does not reset the
    // number, so connecting and asking share one allowance.
    ++m_numberConnectionAttempts;
    Add<CSEstablishConnection>(
        CSEstablishConnection::Settings{.Address = ServerAddress(), .CryptographyInfo = m_cryptographyInfo},
        m_clientEventsService, WhileRunning([this] { m_state = States::SessionRestoreSend; }),
        WhileRunning(&CSSessionRestoreBase::OnConnectionFailed));
}

// Sorts the failures of connecting. Trouble with the line or a missing opening message costs one
// attempt, while a refusal or unreadable data ends the restore at once. The added text names the
// opening message that failed.
void CSSessionRestoreBase::OnConnectionFailed(ConnectorStateErrors error, NetworkSocketErrors) {
    switch (error) {
        case Failed:
            return ToIterationFailed(Failed);
        case SocketError:
        case ConnectionBroken:
        case EstablishConnectionTimeoutExpired:
        case ConnectionNotEstablished:
            return ToIterationFailed(ConnectionNotEstablished);
        case RequestHasNotBeenSent:
            return ToIterationFailed(error, "RsaDesPacketRequest");
        case ExpectedServerMessageWasNotReceived:
            return ToIterationFailed(error, "RsaDesPacketAnswer");
        case BadServerAnswer:
        case Denied:
            return ToFailed(CryptographyInitializationFailed, "RsaDesPacketAnswer");
        case SerializationError:
        case DeniedByMainPauseTooLong:
            return ToFailed(error);
        default:
            LogIllegalError(error);
            return ToFailed(error);
    }
}

void CSSessionRestoreBase::OnRequestFailed(ConnectorStateErrors error) {
    switch (error) {
        case Failed:
        case ConnectionBroken:
            return ToIterationFailed(error);
        case SerializationError:
            return ToFailed(error);
        case InternetRestored:
            // The internet was away and is back, so the earlier attempts are not held against this
            // restore.
            return ToRetry();
        case RequestHasNotBeenSent:
            return ToIterationFailed(error, m_requestClass.Name);
        case ExpectedServerMessageWasNotReceived:
            return ToIterationFailed(error, m_answerClass.Name);
        default:
            // Relies on the order of ConnectorStateErrors. Values from Denied on can be the
            // server's refusals, as SessionRestoreAnswerDenied reports them; a lower value that
            // gets this far is unexpected and is logged as well. Both end the restore.
            if (error < Denied) LogIllegalError(error);
            return ToFailed(error);
    }
}

void CSSessionRestoreBase::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::SerializationError) return ToFailed(SerializationError);
    // While connecting, waiting or failed, this state has no connection of its own in use, so a
    // connection event can only concern the one already dropped. A serialization error is handled
    // above in every state.
    const bool isOfDroppedConnection = m_state != States::SessionRestoreSend && m_state != States::Pause;
    if (isOfDroppedConnection) return;
    CheckInternet(eventType == NetworkEventType::SocketError ? SocketError : ConnectionBroken);
}

void CSSessionRestoreBase::OnApplicationEvent(ApplicationEvent appEvent) {
    switch (appEvent) {
        case ApplicationEvent::Pause:
            // Update does nothing in this state, so no attempt is started or used up during the
            // pause.
            m_state = States::Pause;
            break;
        case ApplicationEvent::Resume:
            if (Network().Dispatcher().TooLongSessionInactivity()) return ToFailed(TimeoutExpired);
            StopAsking();
            m_state = States::SessionRestoreSend;
            break;
        case ApplicationEvent::Quit:
            NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
            break;
    }
}

void CSSessionRestoreBase::CheckInternet(ConnectorStateErrors error) {
    Add<CSCheckInternetAvailable>(WhileRunning([this, error](CheckInternetAvailableResult result) {
        // If the connection to the internet was really gone, the attempts start from zero. If not,
        // the fault counts as one failed attempt.
        if (WasAway(result)) {
            ToRetry();
        } else {
            ToIterationFailed(error);
        }
    }));
}

void CSSessionRestoreBase::ToRetry() {
    m_numberConnectionAttempts = 0;
    // With this state set, OnNetworkEvent ignores what the dropped connection may still report.
    m_state = States::ConnectionSend;
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
}

void CSSessionRestoreBase::ToIterationFailed(ConnectorStateErrors error, std::string_view specifyingError) {
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    // Connect has already counted the current attempt. With a limit of 3, the first and second
    // failures lead to ReconnectionWait and the third ends the restore. The error and its text are
    // passed on only in that last case.
    if (m_numberConnectionAttempts >= GetSessionRestoreAttemptCount())
        return ToFailed(error, specifyingError);
    m_disconnectedTime = TimeUtils::GetMilliTicks();
    m_state = States::ReconnectionWait;
}

void CSSessionRestoreBase::ToCompleted() {
    // Has to be set before Close, because OnEnd reads it to choose between the events for success
    // and failure.
    m_error = Success;
    Close();
    if (m_onCompleted) m_onCompleted();
}

void CSSessionRestoreBase::ToFailed(ConnectorStateErrors error, std::string_view specifyingError) {
    m_error = error;
    // Stops Update from connecting again while the relogin window is open. m_error keeps the
    // reason, so OnEnd later reports a failure.
    m_state = States::Failed;
    ParamsPairList parameters{{CEParamNameS::Error, error}};
    if (!specifyingError.empty()) parameters.Add(CEParamNameS::SpecifyingError, specifyingError);
    if (ConnectorStateErrorIsWarning(error)) {
        HVLogger::Warning(GetFailedErrorDescription(), parameters);
    } else {
        HVLogger::Error(GetFailedErrorDescription(), parameters);
    }
    CloseWaitingWindow();
    ReloginWindowShowImpl(error, std::string(specifyingError));
}

// Decides only the log level. Errors outside the list are logged as errors, and a derived class
// may judge otherwise.
bool CSSessionRestoreBase::ConnectorStateErrorIsWarning(ConnectorStateErrors error) const {
    constexpr std::array kWarnings{SocketError,
                                   ConnectionBroken,
                                   InternetRestored,
                                   ConnectionNotEstablished,
                                   RequestHasNotBeenSent,
                                   ExpectedServerMessageWasNotReceived,
                                   DeniedByClientMustBeInBattle};
    return std::ranges::count(kWarnings, error) > 0;
}

void CSSessionRestoreBase::OnEnd() {
    CloseWaitingWindow();
    // m_error starts as None, so a restore that is ended from outside before it completes also
    // counts as failed.
    if (m_error != Success)
        return NetworkConnector().SendSessionEvent(SessionEventType::SessionRestorationFailed);
    // The counter survives a successful restore, because only a real message proves that the
    // session works. If one has already arrived, the counter is gone and there is no time to move.
    if (const auto data = EmptySessionRestoreData::Of(NetworkConnector()))
        data->Time = TimeUtils::GetMilliTicks();
    NetworkConnector().SendSessionEvent(SessionEventType::SessionRestored);
}

void CSSessionRestoreBase::CloseWaitingWindow() {
    // The member is emptied before the window is used, so further calls do nothing. ToFailed and
    // OnEnd can therefore both call this.
    const WindowHandlePtr handle = std::exchange(m_waitingWindowHandle, nullptr);
    if (UIWaitingWindow* const window = NetworkConnector().WaitingWindow(); window && handle)
        window->Close(handle);
}

}  // namespace zarn::net
