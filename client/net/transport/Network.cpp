/*
 * Runs a connection to a server on behalf of one owning thread. ConnectBegin starts a thread that
 * looks up the host and opens the socket, and OnConnected then sets up a receiver and a sender
 * around a common Link. Messages to be sent go into m_outgoing; those that have arrived wait in
 * m_incoming until the owner calls a Processing method, which dispatches them. Both queues belong
 * to the Network and outlive a single connection, so a session can be continued on the next one.
 * State, address, attempt and connection are guarded by m_connectionLock, because other threads
 * use them too.
 */
#include "client/net/transport/Network.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include "client/net/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/values/Failures.h"

namespace zarn::net {
namespace {

/// How long a connection that is ended in good order may take to write what is queued.
constexpr std::chrono::milliseconds kLongestFarewell(900);
/// What a frame gives to messages while more of them wait.
constexpr std::chrono::milliseconds kShareOfFrame(10);

/// Who changes to another network leaves connections behind that never end by themselves. Whoever only waits,
/// as for the other players of a battle, would not notice. A mission needs the server less, and has rarer
/// heartbeats: its player goes on through a tunnel.
void EndWithItsLine(int socket, int heartbeatTimeout) {
    constexpr int kOn = 1, kSecondsBetweenLooks = 5, kMissedHeartbeats = 20;
    // In milliseconds: a heartbeat timeout of 1000 gives 20000, so the line may be silent for 20
    // seconds.
    const int longestSilence = kMissedHeartbeats * heartbeatTimeout;
    setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &kOn, sizeof(kOn));
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &kSecondsBetweenLooks, sizeof(kSecondsBetweenLooks));
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPINTVL, &kSecondsBetweenLooks, sizeof(kSecondsBetweenLooks));
    // Together with keep-alive this limit, and not a number of unanswered probes, decides when the
    // system gives the connection up. It also covers written data that the other side does not
    // acknowledge. Unlike the two options above, it counts in milliseconds and not in seconds.
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &longestSilence, sizeof(longestSilence));
}

}  // namespace

/// A try to connect runs on a thread of its own, which may outlive the connection: looking for a host cannot
/// be broken off.
struct Network::Attempt {
    std::string Host;
    int Port;
    Milliseconds Timeout;
    bool IsExpectedToFail;
    std::string LogPrefix;
    ConnectResult Result = std::make_shared<NetworkConnectionAsyncResult>();
    Stop Ending;

    std::mutex Lock;
    // Null once the attempt is abandoned. The attempt's thread looks at it and calls the Network
    // only while holding Lock.
    Network* Owner;

    // Asks the thread to stop first and then waits for a call into the Network that may be
    // running. It must not be called with m_connectionLock held: the thread takes Lock first and
    // m_connectionLock second, and the opposite order could block both for good.
    void Abandon() {
        Ending.Request();
        const std::lock_guard lock(Lock);
        Owner = nullptr;
    }

    std::vector<std::string> Resolve() const {
        const ParamsPairList details{{CEParamNameS::HostNameOrAddress, Host}};
        std::vector<std::string> addresses;
        try {
            addresses = NetworkSocket::Resolve(Host);
        } catch (const IOException&) {
            throw NetworkException(LogPrefix + "IP address is invalid", details, std::current_exception());
        }
        // An empty list counts as a failure, so callers may use the first address without asking.
        if (addresses.empty()) throw NetworkException(LogPrefix + "Unable to resolve host", details);
        return addresses;
    }
};

Network::Network(std::string name, NetworkSettings settings, MessageDispatcher::Hook hook)
    : m_name(std::move(name)), m_settings(settings), m_dispatcher(std::move(hook)) {}

// Dispose checks the thread, and an exception that leaves a destructor ends the program. Unless
// Dispose has been called before, the Network must be destroyed on the owner's thread.
Network::~Network() {
    if (!m_isDisposed) Dispose();
}

void Network::CheckDisposed() const {
    if (m_isDisposed) throw ObjectDisposedException(fmt::format("Network[{}]", m_name));
}

void Network::CheckThread() const {
    if (std::this_thread::get_id() != m_owner) {
        throw NetworkException(Describe("Method must be called always from the same thread"),
                               {{CEParamNameS::ExpectedThread, m_ownerName},
                                {CEParamNameS::CurrentThread, CurrentThread::FullName()}});
    }
}

Network::ConnectResult Network::ConnectBegin(const std::string& hostNameOrAddress, int port,
                                             bool isExpectedSocketException) {
    HVLogger::Debug(Describe("Begin connect to host =") + hostNameOrAddress);
    CheckDisposed();
    CheckThread();
    ++m_version;
    const auto attempt =
        std::make_shared<Attempt>(hostNameOrAddress, port, Milliseconds(m_settings.WriteTimeout),
                                  isExpectedSocketException, Describe(""));
    // Needs no lock, as the thread that shares the attempt has not been started yet.
    attempt->Owner = this;
    std::unique_lock lock(m_connectionLock);
    if (const NetworkState state = m_state; state != NetworkState::None) {
        lock.unlock();  // whoever collects the facts of an error asks the connection for its own
        const NetworkException failure(Describe("Connection is not possible because the network is busy"),
                                       {{CEParamNameS::State, state}});
        HVLogger::Exception(Describe("Server connection could not be established with exception"), failure);
        // A busy network does not throw: the caller gets a result that is completed already, and
        // the connection or attempt in progress is left alone.
        attempt->Result->Complete(NetworkSocketErrors::SOCKET_ERROR_FAILED);
        return attempt->Result;
    }
    m_state = NetworkState::Connecting;
    m_attempt = attempt;
    lock.unlock();
    // Comes before the thread, which might otherwise have a sender at work on a queue that is not
    // prepared for it.
    m_outgoing.BeginConnection();
    // The thread has its own share of the attempt and is never joined, so a slow look-up does not
    // hold up the owner.
    std::thread(&RunAttempt, attempt).detach();
    return attempt->Result;
}

void Network::RunAttempt(const std::shared_ptr<Attempt>& attempt) {
    Descriptor socket;
    std::exception_ptr failure;
    try {
        const std::vector<std::string> addresses = attempt->Resolve();
        // The lock lasts for this if statement only. Were it still held during Connect, Abandon
        // would have to wait for the whole connection timeout.
        if (const std::lock_guard lock(attempt->Lock); attempt->Owner)
            attempt->Owner->OnResolved(*attempt, addresses);
        // Only the first address is tried; the others just appear in the log.
        socket = NetworkSocket::Connect(addresses.front(), attempt->Port, attempt->Timeout, attempt->Ending);
    } catch (...) {
        failure = std::current_exception();
    }
    const std::lock_guard lock(attempt->Lock);
    // After Abandon there is no one to report to: ClearConnection completes the result itself.
    if (!attempt->Owner) return;
    try {
        // Thrown again here, so that a failed connection and an error in OnConnected both end in
        // OnConnectFailed.
        if (failure) std::rethrow_exception(failure);
        attempt->Owner->OnConnected(*attempt, std::move(socket));
    } catch (...) {
        attempt->Owner->OnConnectFailed(*attempt, std::current_exception());
    }
}

void Network::OnResolved(const Attempt& attempt, const std::vector<std::string>& addresses) {
    // A host that is given as an address resolves to itself, and there is nothing to log.
    if (addresses.front() != attempt.Host) {
        HVLogger::DebugFmt("Network[{}]::Host name to ip addresses=[{}]", m_name,
                           fmt::to_string(fmt::join(addresses, ", ")));
        HVLogger::Debug(Describe("Use ip address=") + addresses.front());
    }
    const std::lock_guard lock(m_connectionLock);
    // The owner may have disconnected or begun another attempt meanwhile, whose address must not
    // be overwritten.
    if (m_attempt.get() == &attempt) m_address = NetworkAddress{addresses.front(), attempt.Port};
}

void Network::OnConnected(const Attempt& attempt, Descriptor socket) {
    {
        const std::lock_guard lock(m_connectionLock);
        // Disconnect sets the state to Stopping before it takes the attempt away, so both are
        // checked. The socket is then dropped, and ClearConnection completes the result.
        if (m_attempt.get() != &attempt || m_state != NetworkState::Connecting) return;
        EndWithItsLine(socket.Get(), m_settings.HeartbeatTimeout);
        const std::shared_ptr<Link> link(new Link{
            m_settings, NetworkSocket(std::move(socket)), m_outgoing, m_incoming, m_serializer,
            [this](NetworkEventType type, NetworkSocketErrors code) { OnNetworkEvent(type, code); }});
        const net::NetworkInfo info = link->Socket.Info();
        HVLogger::InfoFmt(
            "Network[{}]::Connection was established (remoteEndPoint={}, localEndPoint={}, addressFamily={}, "
            "protocolType=Tcp)",
            m_name, info.RemoteEndPoint.ToString(), info.LocalEndPoint.ToString(), info.AddressFamily);
        m_connection = std::make_unique<Connection>(link, std::make_unique<net::Receiver>(link),
                                                    std::make_unique<net::Sender>(link));
        m_state = NetworkState::Worked;
        m_attempt = nullptr;
    }
    // Comes last and outside the lock: whoever sees the result completed finds the state Worked,
    // and may call methods that take the lock themselves.
    attempt.Result->Complete(NetworkSocketErrors::Success);
}

void Network::OnConnectFailed(const Attempt& attempt, const std::exception_ptr& failure) {
    // Read before the address is reset below, because it decides the code and appears in the log.
    const std::optional<NetworkAddress> address = Address();
    // Without an address it was the look-up that failed.
    NetworkSocketErrors code =
        address ? NetworkSocketErrors::SOCKET_ERROR_EXCEPTION : NetworkSocketErrors::SOCKET_ERROR_FAILED;
    try {
        std::rethrow_exception(failure);
    } catch (const SocketException& socketFailure) {
        code = socketFailure.Code;
        // An ordinary connection error is expected in daily use and gives a warning; other socket
        // errors are logged as exceptions with their details.
        if (GetNetworkEventType(code) == NetworkEventType::ConnectionError) {
            HVLogger::WarningFmt(
                "Network[{}]::Server connection could not be established (address={}, socketError={} ({}))",
                m_name, address.value_or(NetworkAddress{attempt.Host, attempt.Port}).ToString(), code,
                static_cast<int>(code));
        } else {
            HVLogger::Exception(Describe("Server connection could not be established"),
                                {{CEParamNameS::ServerAddress, attempt.Host},
                                 {CEParamNameI::Port, attempt.Port},
                                 {CEParamNameI::ErrorCode, static_cast<int>(code)},
                                 {CEParamNameS::ErrorId, code},
                                 {CEParamNameB::IsExpected, attempt.IsExpectedToFail}},
                                failure);
        }
    } catch (...) {
        HVLogger::Exception(Describe("Server connection could not be established with exception"), failure);
    }
    HVLogger::Debug(Describe("Close connection"));
    {
        const std::lock_guard lock(m_connectionLock);
        // An attempt that has been replaced must not reset the state of its successor.
        if (m_attempt.get() == &attempt) {
            m_state = NetworkState::None;
            m_address.reset();
            m_attempt = nullptr;
        }
    }
    // The state is None by now, so whoever waits for the result can call ConnectBegin at once
    // without being refused as busy.
    attempt.Result->Complete(code);
}

// Takes the attempt and the connection out under the lock but ends them after it. Abandon may have
// to wait for a thread that wants this lock, and a handler of a network event may ask for State,
// which takes it as well.
void Network::ClearConnection(NetworkSocketErrors code) {
    HVLogger::Debug(Describe("Close connection"));
    std::shared_ptr<Attempt> attempt;
    std::unique_ptr<Connection> connection;
    {
        const std::lock_guard lock(m_connectionLock);
        m_state = NetworkState::None;
        m_address.reset();
        attempt = std::exchange(m_attempt, nullptr);
        connection = std::exchange(m_connection, nullptr);
    }
    if (attempt) {
        attempt->Abandon();
        // The abandoned thread no longer reports, so without this line whoever waits for the
        // result could wait for good.
        attempt->Result->Complete(code);
    }
}

void Network::Disconnect(NetworkDisconnectMode mode) {
    CheckDisposed();
    CheckThread();
    HVLogger::InfoFmt("Network[{}]::Break the connection with the server (disconnectMode={})...", m_name,
                      mode);
    ++m_version;
    std::unique_ptr<Connection> connection;
    {
        const std::lock_guard lock(m_connectionLock);
        connection = std::exchange(m_connection, nullptr);
        // An attempt that is just finishing sees this state in OnConnected and gives up its
        // socket.
        m_state = NetworkState::Stopping;
    }
    if (connection) {
        EndThreads(*connection, mode);
        // Numbered messages that have arrived are still to be processed.
        m_incoming.DeleteNotEnumeratedMessages();
        // Follows the end of the threads, when the sender takes nothing more. Numbered messages
        // stay in the queue for the next session, while unnumbered ones that still wait fail.
        m_outgoing.SessionBroken(SendMessageAsyncResultStatus::ConnectionError);
    }
    ClearConnection(NetworkSocketErrors::SOCKET_ERROR_DISCONNECTED);
}

// Both threads are told to stop before either is waited for. Only WithExpectation gives the sender
// time, up to 900 ms, to write what is queued; in the other modes the wait is skipped.
void Network::EndThreads(Connection& connection, NetworkDisconnectMode mode) {
    connection.Sender->Stop(mode);
    connection.Receiver->Stop();
    if (mode == NetworkDisconnectMode::WithExpectation && !connection.Sender->WaitForEnd(kLongestFarewell)) {
        HVLogger::Error(Describe("Sending thread has not been stopped, but it will be aborted forcibly"));
    }
    // Both are destroyed here and not along with the connection, because Disconnect goes on to
    // tidy the queues they use.
    connection.Sender.reset();
    connection.Receiver.reset();
}

void Network::Dispose() {
    CheckThread();
    // The exchange makes a second call do nothing, so the destructor and an explicit Dispose go
    // together.
    if (m_isDisposed.exchange(true)) return;
    HVLogger::Debug(Describe("Dispose network..."));
    ++m_version;
    // The connection goes first, so that no thread fills the queues while they are emptied. There
    // is no farewell as in Disconnect: what is still queued is not waited for.
    ClearConnection(NetworkSocketErrors::SOCKET_ERROR_DISPOSED);
    // Must precede Clear, which drops messages without telling their results.
    m_outgoing.SessionBroken(SendMessageAsyncResultStatus::ConnectionError);
    m_incoming.Reset();
    m_outgoing.Clear();
    m_dispatcher.Clear();
    m_serializer.Clear();
}

// Called through the Link by the threads of the connection, so handlers of NetworkEvent do not run
// on the owner's thread. The state stays Worked: the owner has to call Disconnect before
// ConnectBegin accepts a new connection.
void Network::OnNetworkEvent(NetworkEventType type, NetworkSocketErrors code) {
    // Guarded, so that a handler that throws does not keep the session from being marked as
    // broken.
    Guarded("A handler of a network event failed", [&] { NetworkEvent.Raise(type, code); });
    m_outgoing.SessionBroken(type == NetworkEventType::SerializationError
                                 ? SendMessageAsyncResultStatus::SerializationError
                                 : SendMessageAsyncResultStatus::ConnectionError);
}

void Network::SetCryptoProvider(std::shared_ptr<AbstractNetworkCryptoProvider> provider) {
    CheckDisposed();
    const std::lock_guard lock(m_connectionLock);
    // The cipher belongs to the Link of the current connection. Without a connection the provider
    // is dropped, and after each new connection it has to be set again.
    if (m_connection) m_connection->TheLink->Cipher = std::move(provider);
}

void Network::SessionRestored() {
    CheckDisposed();
    CheckThread();
    m_outgoing.SessionRestored();
}

void Network::SessionBroken() {
    CheckDisposed();
    CheckThread();
    m_outgoing.SessionBroken(SendMessageAsyncResultStatus::ConnectionError);
}

void Network::Queue(Ref<Message> message, SendResult result) {
    CheckDisposed();
    // Works without a connection as well: a numbered message then waits for the next session,
    // while an unnumbered one may fail at once.
    m_outgoing.EnqueueMessage({std::move(message), std::move(result)});
}

Network::SendResult Network::SendMessageAsync(Ref<Message> message,
                                              SendMessageAsyncResult::Callback callback) {
    auto result = std::make_shared<SendMessageAsyncResult>(std::move(callback));
    Queue(std::move(message), result);
    return result;
}

// Blocks the calling thread until the result is completed, which for a numbered message that
// arrives means the server's confirmation, or until the timeout. The message is not moved away,
// since StatusOf names it in the log.
SendMessageResultStatus Network::SendMessage(Ref<Message> message, Milliseconds timeout) {
    const SendResult result = SendMessageAsync(message, nullptr);
    return StatusOf(*result, result->WaitForCompletion(timeout), *message, "SendMessage", timeout);
}

SendMessageResultStatus Network::SendMessageUnreliable(Ref<Message> message, Milliseconds timeout) {
    const SendResult result = SendMessageAsync(message, nullptr);
    // Waits for the first news only, so for a numbered message the answer may be Sent, without a
    // confirmation from the server.
    return StatusOf(*result, result->WaitForNews(timeout), *message, "SendMessageUnreliable", timeout);
}

SendMessageResultStatus Network::StatusOf(const SendMessageAsyncResult& result, bool isInTime,
                                          const Message& message, std::string_view method,
                                          Milliseconds timeout) const {
    // The cast needs both enums to give the same numbers to the same statuses; whoever changes one
    // must change the other.
    if (isInTime) return static_cast<SendMessageResultStatus>(result.ResultStatus());
    HVLogger::WarningFmt(
        "Network[{}].{}::Timeout of sending a message has expired (class={}, type={}, timeout={})", m_name,
        method, message.recordType().Name, message.Type(), timeout.count());
    // The message is not withdrawn: it stays queued and may still be sent after the caller has
    // been told of the timeout.
    return SendMessageResultStatus::Timeouted;
}

bool Network::ProcessingOneReceivedMessage() {
    CheckDisposed();
    CheckThread();
    const Ref<Message> message = m_incoming.GetMessage();
    if (message) m_dispatcher.Dispatch(*message);
    return message != nullptr;
}

// Handles the first message whatever its type, and goes on only if it is of the wanted one. With
// types 7, 7, 3, 7 waiting and 7 asked for, a call handles two messages and stops before the 3.
// The result tells whether there was any message, not whether the type matched.
bool Network::ProcessingOneTypeReceivedMessages(int type) {
    CheckDisposed();
    CheckThread();
    Ref<Message> message = m_incoming.GetMessage();
    if (!message) return false;
    const bool isOfType = message->Type() == type;
    const auto end = std::chrono::steady_clock::now() + kShareOfFrame;
    m_dispatcher.Dispatch(*message);
    // Looks at the next message before taking it, so that one of another type stays in its place.
    while (isOfType && std::chrono::steady_clock::now() < end && (message = m_incoming.PeekMessage()) &&
           message->Type() == type) {
        m_dispatcher.Dispatch(*m_incoming.GetMessage());
    }
    return true;
}

bool Network::ProcessingAllReceivedMessages() {
    const auto end = std::chrono::steady_clock::now() + kShareOfFrame;
    bool hasAny = false;
    while (ProcessingOneReceivedMessage()) {
        hasAny = true;
        // The time is checked between messages, so at least one is handled and a slow handler is
        // not interrupted. With handlers of 4 ms each, the third ends after 12 ms, past the share
        // of 10, and the rest wait for the next call.
        if (std::chrono::steady_clock::now() >= end) break;
    }
    return hasAny;
}

void Network::ResetBuffers() {
    CheckDisposed();
    const std::lock_guard lock(m_connectionLock);
    if (!m_connection) return;
    m_connection->Receiver->ResetBuffers();
    m_connection->Sender->ResetBuffers();
}

// Prepares for a new session while leaving the connection alone. The queues and the dispatcher
// must forget their numbers together: a new session counts from the start, and a queue that
// remembered the old sequence would refuse its messages.
void Network::ResetNetwork() {
    CheckDisposed();
    CheckThread();
    m_serializer.Clear();
    if (m_incoming.PeekMessage()) HVLogger::Debug(Describe("Delete all received messages"));
    m_incoming.Reset();
    m_outgoing.Reset();
    m_dispatcher.ResetServerSequenceNumber();
}

NetworkState Network::State() const {
    CheckDisposed();
    const std::lock_guard lock(m_connectionLock);
    return m_state;
}

// Does not check for disposal as State does: OnConnectFailed calls it on the attempt's thread,
// perhaps while Dispose is running, and an exception there would have nobody to catch it.
std::optional<NetworkAddress> Network::Address() const {
    const std::lock_guard lock(m_connectionLock);
    return m_address;
}

/// What `ask` says of the connection; nothing, zero or false without one.
template <class Ask>
auto Network::AskConnection(Ask ask) const -> std::invoke_result_t<Ask, const Connection&> {
    CheckDisposed();
    const std::lock_guard lock(m_connectionLock);
    if (!m_connection) return {};
    // Runs under the lock, so the connection cannot be taken away meanwhile. For the same reason
    // `ask` must not call methods of the Network that take the lock.
    return ask(*m_connection);
}

std::optional<net::NetworkInfo> Network::NetworkInfo() const {
    return AskConnection([](const Connection& c) { return std::optional(c.TheLink->Socket.Info()); });
}

NetworkConnectionStatus Network::TrueConnectionStatus() const {
    // Wrapped in an optional because the zero value of the enum could not be told from a real
    // answer; an empty one clearly means that there is no connection.
    return AskConnection(
               [](const Connection& c) { return std::optional(c.TheLink->Socket.ConnectionStatus()); })
        .value_or(NetworkConnectionStatus::SocketIsNull);
}

// Counts a connection as alive while its threads are still busy, even if the socket itself reports
// its end, so that the last message is not lost to an early disconnect.
NetworkConnectionStatus Network::ConnectionStatus() const {
    // Asked first: who has taken the last bytes counts as busy until their message is queued.
    const NetworkConnectionStatus status = TrueConnectionStatus();
    return IsReceiverBusy() || IsSenderBusy() ? NetworkConnectionStatus::Connected : status;
}

bool Network::IsReceiverBusy() const {
    return AskConnection([](const Connection& c) { return c.Receiver->IsBusy(); });
}
bool Network::IsSenderBusy() const {
    return AskConnection([](const Connection& c) { return c.Sender->IsBusy(); });
}
std::int64_t Network::TimeLastReceivedMessages() const {
    return AskConnection([](const Connection& c) { return c.Receiver->TimeLastReceivedMessages(); });
}
std::int64_t Network::TimeLastReceiverActivity() const {
    return AskConnection([](const Connection& c) { return c.Receiver->TimeLastActivity(); });
}
std::int64_t Network::TimeLastSendedMessages() const {
    return AskConnection([](const Connection& c) { return c.Sender->TimeLastSendedMessages(); });
}
const RecordType* Network::LastReceivedMessageClass() const {
    return AskConnection([](const Connection& c) { return c.Receiver->LastReceivedMessageClass(); });
}
const RecordType* Network::LastSendedMessageClass() const {
    return AskConnection([](const Connection& c) { return c.Sender->LastSendedMessageClass(); });
}

}  // namespace zarn::net
