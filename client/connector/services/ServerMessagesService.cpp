/*
 * Sends messages over whichever connector is active and waits for answers through pauses, session
 * restores and a busy service. A request runs from InternalSendAndReceive through Exchange, which
 * sends it, to InternalReceive, which makes up to two Attempts at the answer. Requests that any
 * message of a class can answer take turns, and the turns are dropped when the connector changes
 * or a restore fails. Mandatory calls hand failures to HandleMandatoryMessageException, which
 * informs the player and throws a cancellation; the others leave failures to the caller. Delivery
 * is separate and passes messages to a handler until it is ended.
 */
#include "client/connector/services/ServerMessagesService.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/DialogStates.h"
#include "client/connector/ParamNames.h"
#include "client/net/messages/ConnectorStateErrors.h"
#include "client/net/messages/RequestRejects.h"
#include "client/phone/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/FrameTime.h"
#include "platform/tasks/Waits.h"
#include "shared/utils/ParamNames.h"

namespace zarn::net {
namespace {

using std::chrono::milliseconds;

// The second attempt begins with this time instead of the caller's, after a restore has been asked
// for.
constexpr milliseconds kTimeOfSecondTry(
    ClientConfigurationStatic::SERVER_MESSAGES_SERVICE_RECEIVE_MESSAGE_TIMEOUT_AFTER_FORCE_RESTORE_SESSION);
/// What an answer gets after a pause.
constexpr milliseconds kExtraTime(
    ClientConfigurationStatic::ADDITIONAL_TIMEOUT_AFTER_APP_RESUME_OR_SESSION_RESTORED);
constexpr milliseconds kDelayOfUnavailable(
    ClientConfigurationStatic::WAIT_BEFORE_RESEND_MESSAGE_AFTER_SERVICE_UNAVAILABLE);

/// The time of an attempt to receive is up.
EXCEPTION(AttemptTimeoutException, Exception);

ParamsPairList ClassOf(const RecordType& type) { return {{CEParamNameS::MessageClass, type.Name}}; }

/// Real time, in milliseconds.
std::int64_t Now() { return std::chrono::floor<milliseconds>(RealTime()).count(); }

// Not simply the opposite of IsInterrupted(): with the status SessionRestorationFailed both are
// false, so an attempt's clock runs although the attempt cannot start.
bool IsReady(const AbstractClientNetworkConnector& connector) {
    return connector.SessionStatus() == SessionEventType::SessionRestored &&
           connector.ApplicationStatus() == ApplicationEvent::Resume;
}

/// No answer can come while the application is away, or the session is being restored.
bool IsInterrupted(const AbstractClientNetworkConnector& connector) {
    return connector.ApplicationStatus() == ApplicationEvent::Pause ||
           connector.SessionStatus() == SessionEventType::NetworkError ||
           connector.SessionStatus() == SessionEventType::SessionStartRestoration;
}

}  // namespace

/// One wait for a message. Its clock stands still while no answer can come or the internet is being checked,
/// and gives the server more time after a session was restored or the application came back.
class ServerMessagesService::Attempt : public EventListener {
 public:
    Attempt(std::shared_ptr<AbstractClientNetworkConnector> connector,
            IConnectionMonitorService& connectionMonitor, MessageFilter filter, milliseconds callTimeout)
        : m_connector(std::move(connector)),
          m_connectionMonitor(connectionMonitor),
          m_filter(std::move(filter)),
          m_callTimeout(callTimeout) {}
    // The connector may outlive this object, and its events hold a pointer to it, so the handlers
    // must go here.
    ~Attempt() {
        m_connector->OnApplicationEvent.Remove(this, &Attempt::OnApplicationEvent);
        m_connector->OnSessionEvent.Remove(this, &Attempt::OnSessionEvent);
    }
    // Handlers and lambdas hold the address of this object, and a copy would not be the one they
    // call.
    Attempt(const Attempt&) = delete;

    bool SawSessionEvent() const { return m_sawSessionEvent; }

    Task<Ref<Message>> Run(milliseconds timeout, CancellationToken token) {
        // A first deadline, in case the session never gets ready. Start() replaces it with a full
        // one, so the time spent waiting for the session is not taken from the answer.
        SetDeadline(timeout);
        const Subscription clock = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Waits, [=, this] {
            PassTime();
            // Looked at in each frame until the attempt has started, since the session may not be
            // ready when Run() begins.
            if (!m_start && IsReady(*m_connector)) Start(timeout);
            if (m_deadline && m_waited >= *m_deadline) m_result.TrySetException(AttemptTimeoutException());
        });
        // The message, the deadline, a cancellation and a lost connection compete for one result.
        // With the Try calls the first one wins and later ones have no effect.
        const Subscription end = token.Register([this] { m_result.TrySetCanceled(); });
        // A server nearby may answer before this sees that the session is back.
        const Subscription listening =
            m_connector->Network().Dispatcher().Subscribe({m_filter.Type.Id}, [this](Message& message) {
                if (!m_filter.Accepts || m_filter.Accepts(message)) m_result.TrySetResult(&message);
            });
        m_connector->OnApplicationEvent.Add(this, &Attempt::OnApplicationEvent);
        m_connector->OnSessionEvent.Add(this, &Attempt::OnSessionEvent);
        if (IsReady(*m_connector)) Start(timeout);
        // The caller goes on at once, and so hears what comes right behind the message.
        co_return co_await m_result.Task();
    }

 private:
    void Start(milliseconds timeout) {
        SetDeadline(timeout);
        m_start = m_waited;
        // A call without a timeout has no deadline and does not watch the internet. It ends with a
        // message, a cancellation or a failed restore.
        if (!HasTimeout()) return;
        m_internet = m_connectionMonitor.IsInternetAvailable().Changes().Subscribe(
            [this](MonitorConnectionStatus status) { OnInternet(status); });
    }
    bool HasTimeout() const { return m_callTimeout > milliseconds(0); }

    /// What has passed since the last call is counted as things stood then.
    void PassTime() {
        // The state at the previous look decides whether the time since then counts. Say the last
        // look was at 100 ms and a pause comes at 150: 50 ms are added. If the application returns
        // at 5150, those 5000 ms are dropped and the clock stands at 150.
        const std::int64_t now = Now(), passed = now - std::exchange(m_lastLook, now);
        if (!std::exchange(m_isInterrupted, IsInterrupted(*m_connector))) m_waited += milliseconds(passed);
    }
    // The deadline is a point on the clock of m_waited. With m_callTimeout 10000, m_start 2000 and
    // m_waited 9000, Extend() asks for the larger of 3000 and kExtraTime, so the deadline is 12000
    // or later. Extend() goes by the caller's timeout in the second attempt too.
    void SetDeadline(milliseconds timeout) {
        m_deadline.reset();
        if (HasTimeout()) m_deadline = m_waited + timeout;
    }
    /// The rest of the caller's time, and some more at least.
    void Extend() { SetDeadline(std::max(*m_start + m_callTimeout - m_waited, kExtraTime)); }

    void OnInternet(MonitorConnectionStatus status) {
        switch (status) {
            case MonitorConnectionStatus::Connected:
                return Extend();
            case MonitorConnectionStatus::Verifying:
                // No deadline runs while the check is on. Connected sets a new one and
                // Disconnected ends the wait, unless a restore is going on; then the restored
                // session brings the deadline back.
                return m_deadline.reset();
            case MonitorConnectionStatus::Disconnected:
                // A restore goes on until it has the session back, or gives it up.
                if (IsInterrupted(*m_connector)) return;
                m_result.TrySetException(HVConnectionBrokenDuringReceiveMessageException(
                    "Internet connection was broken while trying to receive message from server"));
        }
    }
    void OnSessionEvent(SessionEventType sessionEvent) {
        // Comes first, so that the time up to the event is still counted by the state before it.
        PassTime();
        if (m_start) {
            // Tells InternalReceive that the session has already moved during this wait, so that
            // it does not force another restore after a timeout.
            m_sawSessionEvent = true;
            ExtendWhenReady();
        }
        // No answer can come any more.
        if (sessionEvent == SessionEventType::SessionRestorationFailed) m_result.TrySetCanceled();
    }
    void OnApplicationEvent(ApplicationEvent) {
        PassTime();
        if (m_start) ExtendWhenReady();
    }
    void ExtendWhenReady() {
        HVLogger::Info("ServerMessagesService.HandleAppResumeOrSessionRestoreLocal::Session info: ",
                       {{CEParamNameI::ApplicationStatus, static_cast<int>(m_connector->ApplicationStatus())},
                        {CEParamNameI::SessionStatus, static_cast<int>(m_connector->SessionStatus())}});
        // Both conditions must hold. If the application returns while the session is still being
        // restored, nothing is extended yet; the later event of the restored session does it.
        if (IsReady(*m_connector)) Extend();
    }

    const std::shared_ptr<AbstractClientNetworkConnector> m_connector;
    IConnectionMonitorService& m_connectionMonitor;
    const MessageFilter m_filter;
    const milliseconds m_callTimeout;
    TaskCompletionSource<Ref<Message>> m_result;
    std::int64_t m_lastLook = Now();
    // Reads m_connector, which must therefore be declared above it.
    bool m_isInterrupted = IsInterrupted(*m_connector);
    milliseconds m_waited{0};             // without interruptions, as are the next two
    // Empty until Start(). Extend() reads it without a check, so the event handlers test it first,
    // and the internet is watched only from Start() on.
    std::optional<milliseconds> m_start;  // when the session was there
    std::optional<milliseconds> m_deadline;
    Subscription m_internet;
    bool m_sawSessionEvent = false;
};

ServerMessagesService::ServerMessagesService(std::shared_ptr<ActiveNetworkConnector> connector,
                                             std::shared_ptr<IConnectionMonitorService> connectionMonitor,
                                             std::shared_ptr<IBlockUIService> blockUI)
    : m_connector(std::move(connector)),
      m_connectionMonitor(std::move(connectionMonitor)),
      m_blockUI(std::move(blockUI)) {
    // Runs for each change of connector. The new one may be null; calls then wait in
    // EnsureInitialized until there is one again.
    Subscriptions += m_connector->Subscribe([this](const auto& active) {
        // Another server knows nothing of what the one before was asked.
        m_turns.clear();
        // The waits in LetAnswerPass are tied to this object's token, since a late answer can come
        // only over the connection that was asked.
        m_connection.BeginAnew();
        if (active) active->OnSessionEvent.Add(this, &ServerMessagesService::OnSessionEvent);
    });
}

ServerMessagesService::~ServerMessagesService() {
    if (!IsDisposed()) Dispose();
}

/// Nothing is answered any more, and nobody gets his turn.
void ServerMessagesService::OnSessionEvent(SessionEventType sessionEvent) {
    if (sessionEvent == SessionEventType::SessionRestorationFailed) m_turns.clear();
}

Task<> ServerMessagesService::EnsureInitialized(CancellationToken token) {
    ThrowIfDisposed();
    if (Connector()) co_return;  // a message is handed over even when its token is cancelled already
    // The wait for a connector ends with the caller's token or with the service, whichever is
    // cancelled first.
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    co_await WaitUntil([this] { return Connector() != nullptr; }, linked.Token());
}

// Needs an active connector, so callers go through EnsureInitialized first. Nothing is awaited: a
// return means that the message was handed to the network, not that it has arrived. The kind
// matters only for the log.
void ServerMessagesService::InternalSend(const Ref<Message>& message, Kind kind) {
    ParamsPairList details = ClassOf(message->recordType());
    details.Add(CEParamNameB::IsMandatory, kind == Kind::Mandatory);
    HVLogger::Debug("ServerMessagesService.InternalSendAsync", details);
    Connector()->Network().SendMessageAsync(message);
}

// The first attempt gets the caller's timeout. If it runs out with no session event seen, a
// session that counts as restored is restored once more, and a second attempt follows. A second
// timeout, or a first one after a session event, goes to the caller as HVTimeoutException.
Task<Ref<Message>> ServerMessagesService::InternalReceive(MessageFilter filter, CancellationToken token,
                                                          Milliseconds timeout) {
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const std::int64_t start = Now();
    for (bool isFirst = true;; isFirst = false) {
        linked.Token().ThrowIfCancellationRequested();
        co_await EnsureInitialized(token);
        // Fetched anew in each round, because the connector may have changed meanwhile. The shared
        // pointer keeps it alive during the wait.
        const std::shared_ptr<AbstractClientNetworkConnector> connector = Connector();
        Attempt attempt(connector, *m_connectionMonitor, filter, timeout);
        try {
            Ref<Message> message = co_await attempt.Run(isFirst ? timeout : kTimeOfSecondTry, linked.Token());
            ParamsPairList details = ClassOf(filter.Type);
            // Real time over both attempts, including the interruptions that the attempts
            // themselves do not count.
            details.Add(CEParamNameI::WaitingTime, Now() - start);
            HVLogger::Debug("ServerMessagesService.InternalReceiveAsync", details);
            co_return message;
        } catch (const AttemptTimeoutException&) {
            if (!isFirst || attempt.SawSessionEvent()) {
                throw HVTimeoutException("HVTimeoutException", ClassOf(filter.Type),
                                         std::current_exception());
            }
        }
        // Perhaps the answer waits for a session that still lives. One that is known to be lost is being
        // restored already.
        if (connector->SessionStatus() == SessionEventType::SessionRestored)
            connector->ToSessionRestore(SessionRestoreReason::MessageWasNotReceivedTooLong);
    }
}

/// Answers are told apart only by their class, unless the caller knows his own. So requests for one class
/// follow on each other.
Task<Ref<Message>> ServerMessagesService::Exchange(Ref<Message> message, MessageFilter filter,
                                                   CancellationToken token, Milliseconds timeout, Kind kind) {
    Subscription turn;
    // The turn is taken before sending. If two requests for one class went out together, both
    // waits would accept the first answer, and one caller would get the other's. A filter with its
    // own Accepts can tell them apart and needs no turn.
    if (!filter.Accepts) turn = co_await m_turns[&filter.Type].Take(token);
    co_await EnsureInitialized(token);
    InternalSend(message, kind);
    try {
        co_return co_await InternalReceive(filter, token, timeout);
    } catch (...) {
        // After the failure of a mandatory one the player goes back to the login.
        const bool mayAnswerLater = token.IsCancellationRequested() || kind == Kind::NotMandatory;
        // The answer may still be on its way. The turn moves on with the wait for it, so the next
        // request of this class is not sent until the late answer has passed or is given up;
        // otherwise it would take that answer for its own.
        if (turn && mayAnswerLater && Connector() && !IsDisposed())
            Forget(LetAnswerPass(filter, timeout, std::move(turn)));
        throw;
    }
}

// The turn is never read: as a parameter it lives as long as this coroutine, and its end lets the
// next request go.
Task<> ServerMessagesService::LetAnswerPass(MessageFilter filter, Milliseconds timeout,
                                            [[maybe_unused]] Subscription turn) {
    // Begins with the full timeout again. If that is zero there is no deadline, and the answer, a
    // failed restore or one of the tokens ends the wait.
    Attempt attempt(Connector(), *m_connectionMonitor, std::move(filter), timeout);
    const CancellationTokenSource end =
        CancellationTokenSource::LinkedTo({Cts.Token(), m_connection.Token()});
    try {
        co_await attempt.Run(timeout, end.Token());
    } catch (...) {  // it does not come, and nobody misses it
    }
}

Task<Ref<Message>> ServerMessagesService::InternalSendAndReceive(Ref<Message> message, MessageFilter filter,
                                                                 CancellationToken token,
                                                                 Milliseconds timeout, Kind kind) {
    Ref<Message> answer = co_await Exchange(message, filter, token, timeout, kind);
    const auto* const confirmation = dynamic_cast<const ConfirmationMessage*>(answer.get());
    // Other answers go straight back, including confirmations with a different status.
    if (!confirmation || confirmation->Status != ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE)
        co_return answer;
    HVLogger::WarningFmt(
        "ServerMessagesService::InternalSendAndReceiveAsync::first attempt at getting {} returned "
        "STATUS_SERVICE_UNAVAILABLE",
        filter.Type.Name);
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    // The first Exchange has ended and given up its turn, so another request for the same class
    // may go out during this pause.
    co_await Delay(kDelayOfUnavailable, linked.Token());
    // The message is sent again once. If the service is still unavailable, the caller gets that
    // confirmation as an ordinary answer.
    co_return co_await Exchange(message, filter, token, timeout, kind);
}

// Callers keep the result in a local variable, so the block ends with their scope, also when an
// exception leaves it. Options::None gives an empty subscription.
Subscription ServerMessagesService::BlockUI(Options options) {
    return options == Options::None ? Subscription() : m_blockUI->BlockUI({.Options = options});
}

Task<> ServerMessagesService::SendAsync(Ref<Message> message, CancellationToken token, Options options) {
    // Outside the try, so that a call on a disposed service fails directly, without a window for
    // the player.
    ThrowIfDisposed();
    try {
        co_await EnsureInitialized(token);
        // Comes after the wait for a connector, so the interface is not blocked during that wait.
        const Subscription blocking = BlockUI(options);
        InternalSend(message, Kind::Mandatory);
    } catch (...) {
        HandleMandatoryMessageException(message->recordType());
    }
}

Task<> ServerMessagesService::SendNotMandatoryAsync(Ref<Message> message, CancellationToken token) {
    co_await EnsureInitialized(token);
    InternalSend(message, Kind::NotMandatory);
}

Task<Ref<Message>> ServerMessagesService::Receive(MessageFilter filter, CancellationToken token,
                                                  Milliseconds timeout, Options options) {
    // Outside the try, unlike in SendAsync: a cancellation while there is no connector reaches the
    // caller as it is.
    co_await EnsureInitialized(token);
    const Subscription blocking = BlockUI(options);
    try {
        co_return co_await InternalReceive(filter, token, timeout);
    } catch (...) {
        // Ends by throwing on every path, so no return has to follow.
        HandleMandatoryMessageException(filter.Type);
    }
}

// Takes no turn and shows no window; a timeout or a cancellation goes to the caller unchanged.
Task<Ref<Message>> ServerMessagesService::ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                                              Milliseconds timeout) {
    co_await EnsureInitialized(token);
    co_return co_await InternalReceive(filter, token, timeout);
}

Task<Ref<Message>> ServerMessagesService::SendAndReceive(Ref<Message> message, MessageFilter filter,
                                                         CancellationToken token, Milliseconds timeout,
                                                         Options options) {
    ThrowIfDisposed();
    try {
        co_await EnsureInitialized(token);
        const Subscription blocking = BlockUI(options);
        co_return co_await InternalSendAndReceive(message, filter, token, timeout, Kind::Mandatory);
    } catch (...) {
        HandleMandatoryMessageException(filter.Type);
    }
}

Task<Ref<Message>> ServerMessagesService::SendNotMandatoryAndReceive(Ref<Message> message,
                                                                     MessageFilter filter,
                                                                     CancellationToken token,
                                                                     Milliseconds timeout) {
    co_await EnsureInitialized(token);
    try {
        co_return co_await InternalSendAndReceive(message, filter, token, timeout, Kind::NotMandatory);
    } catch (const HVException&) {
        // Already of the type that callers can expect, so it keeps its own class and details.
        // Other standard exceptions are wrapped below, with the message class added and the
        // original kept as the cause.
        throw;
    } catch (const std::exception& failure) {
        throw HVException(failure.what(), ClassOf(filter.Type), std::current_exception());
    }
}

// Must be called from within a catch block, because it picks up the exception being handled.
void ServerMessagesService::HandleMandatoryMessageException(const RecordType& messageType) {
    const std::exception_ptr failure = std::current_exception();
    LocalizationStringIds header =
        LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM;
    ConnectorStateErrors error = ConnectorStateErrors::Failed;
    std::string text;
    try {
        // Thrown again just to sort it by type. The general handler stands last and keeps the
        // defaults set above.
        std::rethrow_exception(failure);
    } catch (const OperationCanceledException&) {
        // A cancellation leaves at once: it is not logged, and the player sees no window.
        throw OperationCanceledException("Operation cancelled cause of mandatory message error", failure);
    } catch (const HVTimeoutException& timeout) {
        header = LocalizationStringIds::SERVER_RESPONSE_TIME_IS_TOO_LONG;
        error = ConnectorStateErrors::ExpectedServerMessageWasNotReceived;
        text = timeout.Message();
    } catch (const HVRequestHasNotBeenSentException& notSent) {
        header = LocalizationStringIds::REQUEST_HAS_NOT_BEEN_SENT;
        error = ConnectorStateErrors::RequestHasNotBeenSent;
        text = notSent.Message();
    } catch (const std::exception& other) {
        text = other.what();
    }
    ParamsPairList details = ClassOf(messageType);
    details.Add(CEParamNameS::Error, error);
    const HVException logged(text, details, failure);
    HVLogger::Exception(logged);
    if (const std::shared_ptr<AbstractClientNetworkConnector> connector = Connector()) {
        // Holds a plain reference: the state with this lambda is given to the same connector, and
        // a shared pointer here could let the two keep each other alive.
        const auto relogin = [&scene = *connector] { scene.ToReloading(LogoutReason::ConnectionTroubles); };
        connector->ConnectorStateAdd(std::make_shared<CSShowInformationWindow>(
            DialogWindowContent{header, {}, {}}, DomainEnum::AUTHORIZATION, relogin));
    }
    // Callers see a cancellation, since the player has been informed where there is a connector.
    // The logged exception goes along as the cause.
    throw OperationCanceledException("Operation cancelled cause of mandatory message error",
                                     std::make_exception_ptr(logged));
}

/// Listens without a break, on whichever connector is active, until its token is cancelled.
class ServerMessagesService::Delivery : public std::enable_shared_from_this<Delivery> {
 public:
    Delivery(MessageFilter filter, std::function<Task<>(Message&)> handler)
        : m_filter(std::move(filter)), m_handler(std::move(handler)) {}

    Task<> Run(ActiveNetworkConnector& active, CancellationTokenSource end) {
        end.Token().ThrowIfCancellationRequested();
        Log("Start");
        // Declared before the subscription that writes to it, so that it is destroyed after it.
        Subscription listening;
        const Subscription following = active.Subscribe([&](const auto& connector) {
            // Each change of connector replaces the subscription, so messages come from one
            // connector at a time, and from none while there is none.
            listening = !connector ? Subscription()
                                   : connector->Network().Dispatcher().Subscribe(
                                         {m_filter.Type.Id}, [this](Message& message) { Take(message); });
        });
        // Cancelling completes the task normally, so Run() still logs its end and throws nothing.
        const Subscription cancelling = end.Token().Register([this] { m_ended.TrySetResult(); });
        co_await m_ended.Task();
        Log("End");
    }

 private:
    void Log(std::string_view step) const {
        HVLogger::Debug(fmt::format("ServerMessagesService.ReceiveAsAsyncEnumerable::{}", step),
                        ClassOf(m_filter.Type));
    }

    void Take(Message& message) {
        // A message that arrives while the handler is still at work is dropped, not queued: if
        // three come during one run, the handler sees none of them.
        if (m_isHandling || (m_filter.Accepts && !m_filter.Accepts(message))) return;
        Log("Received");
        Forget(Handle(&message));
    }

    Task<> Handle(Ref<Message> message) {
        const std::shared_ptr<Delivery> self = shared_from_this();  // the handler may end the subscription
        // Set before the handler is first awaited, so that Take() turns away whatever arrives
        // during the wait.
        m_isHandling = true;
        try {
            co_await m_handler(*message);
        } catch (const OperationCanceledException&) {
            // A handler can end its own subscription by throwing a cancellation. Other failures
            // are logged, and the delivery goes on with the next message.
            m_ended.TrySetResult();
        } catch (...) {
            HVLogger::Exception("A subscription to server messages failed", ClassOf(m_filter.Type),
                                std::current_exception());
        }
        m_isHandling = false;
    }

    const MessageFilter m_filter;
    const std::function<Task<>(Message&)> m_handler;
    TaskCompletionSource<> m_ended;
    bool m_isHandling = false;
};

void ServerMessagesService::Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                                    CancellationToken token) {
    ThrowIfDisposed();
    // Must be owned by a shared pointer, because Handle() calls shared_from_this().
    const auto delivery = std::make_shared<Delivery>(std::move(filter), std::move(handler));
    // Run() uses the object's members after it has been suspended, so the pointer is passed along
    // with the task. The linked source ends the delivery with the caller's token or with the
    // service.
    TaskUtils::HVForgetWithCancelling(
        delivery->Run(*m_connector, CancellationTokenSource::LinkedTo({Cts.Token(), token})), delivery);
}

}  // namespace zarn::net
