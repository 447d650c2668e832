/*
 * Runs the wait for one class of server message, with or without a request sent first. OnStart
 * sets the clock, subscribes and sends; after that each Update looks at the sending, at a stored
 * network event, at one received message and at the time limits, in that order. Connection faults
 * and timeouts pass through an internet check, whose result picks the error for ToFailed. A waiter
 * may turn that failure into a session restore, after which the same wait goes on with a new
 * clock.
 */
#include "client/connector/MessageWaiter.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/CheckInternet.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

// Tells a lost connection from a server that is merely silent, because the two are reported as
// different errors.
bool IsConnectionGone(TimeoutExpiredReason reason) {
    return reason == TimeoutExpiredReason::NetworkIsDisconnected ||
           reason == TimeoutExpiredReason::SocketIsDisposed;
}

// An empty result means that a new session would not help, as with SerializationError or Failed,
// and that the waiter has to fail.
std::optional<SessionRestoreReason> ReasonToRestore(ConnectorStateErrors error) {
    switch (error) {
        case ConnectionBroken:
        case InternetRestored:
            return SessionRestoreReason::ConnectionBroken;
        case RequestHasNotBeenSent:
            return SessionRestoreReason::MessageHasNotBeenSentTooLong;
        case ExpectedServerMessageWasNotReceived:
            return SessionRestoreReason::MessageWasNotReceivedTooLong;
        default:
            return std::nullopt;
    }
}

}  // namespace

// OnStart reads this once for the checker, so an override that changes its answer later has no
// effect on a running wait.
int CSMessageWaiterBase::GetResponseTimeout() const { return ClientConfigurationStatic::RESPONSE_TIMEOUT; }

void CSMessageWaiterBase::OnStart() {
    AbstractClientNetworkConnector& connector = NetworkConnector();
    m_eventType = NetworkEventType::None;
    m_startWaitingTime = TimeUtils::GetMilliTicks();
    m_checkerWaitMessage.emplace(connector, m_startWaitingTime, GetResponseTimeout(),
                                 connector.ReceiveMessageTimeoutInactivity(),
                                 connector.LongReceiveMessageTimeout());
    // Listening begins before the request goes out, so that an answer cannot come in without a
    // handler.
    m_listening = Network().Dispatcher().Subscribe({GetMessageType()},
                                                   WhileRunning(&CSMessageWaiterBase::OnMessageReceived));
    try {
        SendRequest();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        ToFailed(Failed);
    }
}

void CSMessageWaiterBase::SendRequestMessageAsync(Ref<Message> message, std::int64_t sendMessageTimeout) {
    HVAsserter::AssertIsNotNull(message);
    m_sendMessageTimeout =
        sendMessageTimeout != 0 ? sendMessageTimeout : NetworkConnector().SendMessageTimeout();
    // Name and text are taken before the message is moved away below; WatchSending needs them for
    // its log.
    m_sendingMessageName = message->recordType().Name;
    m_sendingMessageText = message->ToString();
    m_sending = Network().SendMessageAsync(std::move(message), nullptr);
}

// Uses the error codes as a progress report: None means still sending, Success means written or
// that there was no request, and anything else is a failure.
ConnectorStateErrors CSMessageWaiterBase::SendingRequestStatus() const {
    if (!m_sending) return Success;
    if (!m_sending->IsCompleted()) return None;
    switch (m_sending->ResultStatus()) {
        case SendMessageAsyncResultStatus::Delivered:
        case SendMessageAsyncResultStatus::Sent:
            return Success;
        case SendMessageAsyncResultStatus::ConnectionError:
            return ConnectionBroken;
        case SendMessageAsyncResultStatus::SerializationError:
            return SerializationError;
        case SendMessageAsyncResultStatus::Failed:
            return Failed;
        case SendMessageAsyncResultStatus::None:
            break;
    }
    HVLogger::ErrorFmt("Illegal resultStatus={}", m_sending->ResultStatus());
    return Failed;
}

void CSMessageWaiterBase::OnMessageReceived(Message& message) {
    // Starts as Failed so that an exception in Receive, such as std::bad_cast from a message of
    // another class, counts as a failure. The callbacks run outside the try block, so their
    // exceptions are not mistaken for a bad message.
    ConnectorStateErrors result = Failed;
    try {
        result = Receive(message);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
    if (result == Success) {
        ToCompleted();
    } else {
        ToFailed(result);
    }
}

void CSMessageWaiterBase::Update() {
    const ConnectorStateErrors sending = SendingRequestStatus();
    if (sending != Success && sending != None) return OnSendingFailed(sending);
    if (m_eventType != NetworkEventType::None) return OnConnectionFailed();
    // The handler may have closed this state, so nothing more is done in this frame. It also means
    // that the time limits are not looked at while messages are still being worked off.
    if (Network().ProcessingOneReceivedMessage()) return;

    const bool isStillSending = sending == None;
    TimeoutExpiredReason reason = TimeoutExpiredReason::HaveTime;
    // During sending the checker is asked only if the receiver is busy, and as long as it grants
    // time the send limit is not tested. With an idle receiver the reason stays HaveTime, and
    // WatchSending decides by its own limit and by IsConnected.
    if (!isStillSending || Network().IsReceiverBusy()) {
        reason = m_checkerWaitMessage->Check();
        if (reason == TimeoutExpiredReason::HaveTime) return;
    }
    if (isStillSending) {
        WatchSending(reason);
    } else {
        OnServerSilent(reason);
    }
}

void CSMessageWaiterBase::OnSendingFailed(ConnectorStateErrors status) {
    // Both outcomes give the same error, so a restored internet is not reported as
    // InternetRestored here.
    if (status == ConnectionBroken) return CheckInternet(RequestHasNotBeenSent, RequestHasNotBeenSent);
    ToFailed(status == SerializationError ? SerializationError : RequestHasNotBeenSent);
}

void CSMessageWaiterBase::OnConnectionFailed() {
    if (m_eventType == NetworkEventType::ConnectionError)
        return CheckInternet(ConnectionBroken, InternetRestored);
    ToFailed(m_eventType == NetworkEventType::SerializationError ? SerializationError : Failed);
}

void CSMessageWaiterBase::WatchSending(TimeoutExpiredReason reason) {
    // Counts from the start of the wait. Started at 10000 with a limit of 3000, the request still
    // has time at 13000 and is late at 13001. This test comes first, so a late request on a broken
    // connection is reported as not sent.
    if (TimeUtils::GetMilliTicks() - m_startWaitingTime > m_sendMessageTimeout) {
        HVLogger::WarningFmt("Timeout expired for sending message to the server (class={}): {}",
                             m_sendingMessageName, m_sendingMessageText);
        CheckInternet(RequestHasNotBeenSent, RequestHasNotBeenSent);
    } else if (IsConnectionGone(reason) || !Network().IsConnected()) {
        HVLogger::WarningFmt("The message is not delivered because the connection is broken (class={}): {}",
                             m_sendingMessageName, m_sendingMessageText);
        CheckInternet(ConnectionBroken, InternetRestored);
    }
}

void CSMessageWaiterBase::OnServerSilent(TimeoutExpiredReason reason) {
    HVLogger::WarningFmt("{}::Server did not send {} (reason={}, sendingRequestStatus={}, waitingTime={})",
                         ShortTypeName(), GetMessageName(), reason, SendingRequestStatus(),
                         TimeUtils::GetMilliTicks() - m_startWaitingTime);
    CheckInternet(IsConnectionGone(reason) ? ConnectionBroken : ExpectedServerMessageWasNotReceived,
                  InternetRestored);
}

void CSMessageWaiterBase::CheckInternet(ConnectorStateErrors internetAvailableError,
                                        ConnectorStateErrors internetRestoredError) {
    // The first error is for a connection that was there all along, the second for one that had
    // been away.
    Add<CSCheckInternetAvailable>(WhileRunning([=, this](CheckInternetAvailableResult result) {
        ToFailed(WasAway(result) ? internetRestoredError : internetAvailableError);
    }));
}

void CSMessageWaiterBase::ToCompleted() {
    Close();
    ToCompletedImpl();
}

void CSMessageWaiterBase::ToFailed(ConnectorStateErrors error) {
    LogFailure(error);
    Close();
    ToFailedImpl(error);
}

void CSMessageWaiterBase::RestoreSessionOrFail(ConnectorStateErrors error) {
    // Each return of the internet earns another restore; other failures share a single one. A
    // first ExpectedServerMessageWasNotReceived restores the session, a second one fails the
    // waiter, unless InternetRestored came and the flag was cleared in between.
    if (error == InternetRestored) m_isWasSessionRestore = false;
    const std::optional<SessionRestoreReason> reason = ReasonToRestore(error);
    // The qualified call is needed: CSAbstractReliableMessageWaiter overrides ToFailed to come
    // here, and a virtual call would recurse without end.
    if (!reason || m_isWasSessionRestore) return CSMessageWaiterBase::ToFailed(error);
    LogFailure(error);
    m_isWasSessionRestore = true;
    NetworkConnector().ToSessionRestore(*reason, WhileRunning(&CSMessageWaiterBase::ToRestartWaiting));
}

void CSMessageWaiterBase::ToRestartWaiting() {
    // A request that the connection is only now sending again gets its time once more.
    m_startWaitingTime = TimeUtils::GetMilliTicks();
    // The checker keeps a start time of its own, so both have to be moved together.
    m_checkerWaitMessage->SetStartWaitingTime(m_startWaitingTime);
    // Left in place, the old event would send the next Update straight into OnConnectionFailed.
    m_eventType = NetworkEventType::None;
}

}  // namespace zarn::net
