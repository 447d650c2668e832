#pragma once
#include "client/net/messages/MessageDispatcher.h"
#include "client/net/transport/Receiver.h"
#include "platform/reactive/SharedEvent.h"
#include "platform/threads/CurrentThread.h"
#include "platform/values/Enum.h"
#include "shared/wire/frames/NetworkAddress.h"

namespace zarn::net {

ENUM(NetworkState, None, Connecting, Worked, Stopping)

/// A try to connect, for whoever waits for its end.
class NetworkConnectionAsyncResult {
 public:
    bool IsCompleted() const { return SocketErrorCode() != NetworkSocketErrors::InProgress; }
    bool IsTrueConnected() const { return SocketErrorCode() == NetworkSocketErrors::Success; }
    NetworkSocketErrors SocketErrorCode() const { return m_code; }
    /// Only the first call counts.
    void Complete(NetworkSocketErrors code) {
        NetworkSocketErrors expected = NetworkSocketErrors::InProgress;
        m_code.compare_exchange_strong(expected, code);
    }

 private:
    std::atomic<NetworkSocketErrors> m_code = NetworkSocketErrors::InProgress;
};

/// The client's connection to one server. It may connect and disconnect many times and keeps its messages
/// meanwhile, so that nothing is lost when a session is restored.
///
/// The thread that makes the object owns it: connecting, disconnecting and processing belong to that thread,
/// sending and asking to any.
class Network {
 public:
    using Milliseconds = std::chrono::milliseconds;
    using ConnectResult = std::shared_ptr<NetworkConnectionAsyncResult>;
    using SendResult = std::shared_ptr<SendMessageAsyncResult>;

    Network(std::string name, NetworkSettings settings, MessageDispatcher::Hook hook = nullptr);
    ~Network();
    Network(const Network&) = delete;

    const std::string& Name() const { return m_name; }
    MessageDispatcher& Dispatcher() { return m_dispatcher; }
    /// Its context knows the entities that the server refers to; those of the rules are merged into it.
    ThreadSafeSerializationManagerV2& SerializationManager() { return m_serializer; }
    /// Raised on the sender's or the receiver's thread when the connection is lost.
    SharedEvent<NetworkEventType, NetworkSocketErrors> NetworkEvent;

    /// Begins to connect and returns at once. Failures end in the result, never in an exception.
    ConnectResult ConnectBegin(const std::string& hostNameOrAddress, int port,
                               bool isExpectedSocketException = false);
    void Disconnect(NetworkDisconnectMode mode);
    /// Ends the object for good.
    void Dispose();

    /// The cipher of this connection; a new one starts without any.
    void SetCryptoProvider(std::shared_ptr<AbstractNetworkCryptoProvider> provider);
    /// The server has accepted the session: what waited goes out.
    void SessionRestored();
    void SessionBroken();

    void SendMessageAsync(Ref<Message> message) { Queue(std::move(message), nullptr); }
    SendResult SendMessageAsync(Ref<Message> message, SendMessageAsyncResult::Callback callback);
    /// Waits until the server has confirmed the message.
    SendMessageResultStatus SendMessage(Ref<Message> message, Milliseconds timeout);
    /// Waits only until the message is written.
    SendMessageResultStatus SendMessageUnreliable(Ref<Message> message, Milliseconds timeout);

    // These hand messages that have come in to their listeners, and say whether there were any.

    bool ProcessingOneReceivedMessage();
    /// One message and, when it is of that type, those of the same type behind it.
    bool ProcessingOneTypeReceivedMessages(int type);
    bool ProcessingAllReceivedMessages();
    bool WaitForMessage(Milliseconds timeout) { return m_incoming.WaitForMessage(timeout); }

    void ResetBuffers();
    /// Forgets everything of the last login: waiting messages, numbers, known entities.
    void ResetNetwork();
    void ClearSenderQueue() { m_outgoing.Clear(); }
    void ClearReceiverQueue() { m_incoming.ClearMessageQueue(); }

    NetworkState State() const;
    /// Changes with every connecting and disconnecting.
    int Version() const { return m_version; }
    /// The server by its IP address, from the moment that is known.
    std::optional<NetworkAddress> Address() const;
    /// None without a connection.
    std::optional<net::NetworkInfo> NetworkInfo() const;
    NetworkConnectionStatus TrueConnectionStatus() const;
    /// A connection that is still sending or receiving counts as there, whatever its socket says.
    NetworkConnectionStatus ConnectionStatus() const;
    bool IsTrueConnected() const { return TrueConnectionStatus() == NetworkConnectionStatus::Connected; }
    bool IsConnected() const { return ConnectionStatus() == NetworkConnectionStatus::Connected; }
    bool IsReceiverBusy() const;
    bool IsSenderBusy() const;
    bool IsDisposed() const { return m_isDisposed; }
    // In milli ticks; 0 without a connection.
    std::int64_t TimeLastReceivedMessages() const;
    std::int64_t TimeLastReceiverActivity() const;
    std::int64_t TimeLastSendedMessages() const;
    // Null without one.
    const RecordType* LastReceivedMessageClass() const;
    const RecordType* LastSendedMessageClass() const;

 private:
    struct Connection {
        std::shared_ptr<Link> TheLink;
        std::unique_ptr<net::Receiver> Receiver;
        std::unique_ptr<net::Sender> Sender;
    };
    struct Attempt;

    std::string Describe(std::string_view text) const { return fmt::format("Network[{}]::{}", m_name, text); }
    void CheckDisposed() const;
    void CheckThread() const;
    void Queue(Ref<Message> message, SendResult result);
    SendMessageResultStatus StatusOf(const SendMessageAsyncResult& result, bool isInTime,
                                     const Message& message, std::string_view method,
                                     Milliseconds timeout) const;

    static void RunAttempt(const std::shared_ptr<Attempt>& attempt);
    void OnResolved(const Attempt& attempt, const std::vector<std::string>& addresses);
    void OnConnected(const Attempt& attempt, Descriptor socket);
    void OnConnectFailed(const Attempt& attempt, const std::exception_ptr& failure);
    void OnNetworkEvent(NetworkEventType type, NetworkSocketErrors code);
    void EndThreads(Connection& connection, NetworkDisconnectMode mode);
    /// Lets go of the connection and of a try to connect.
    void ClearConnection(NetworkSocketErrors code);
    template <class Ask>
    auto AskConnection(Ask ask) const -> std::invoke_result_t<Ask, const Connection&>;

    const std::string m_name;
    const NetworkSettings m_settings;
    const std::thread::id m_owner = std::this_thread::get_id();
    const std::string m_ownerName = CurrentThread::FullName();
    SenderMessageQueue m_outgoing;
    ReceiverMessageQueue m_incoming;
    ThreadSafeSerializationManagerV2 m_serializer;
    MessageDispatcher m_dispatcher;
    std::atomic<bool> m_isDisposed = false;
    std::atomic<int> m_version = 0;

    mutable std::mutex m_connectionLock;  // held for moments only, never while threads end
    NetworkState m_state = NetworkState::None;
    std::optional<NetworkAddress> m_address;
    std::shared_ptr<Attempt> m_attempt;
    std::unique_ptr<Connection> m_connection;
};

}  // namespace zarn::net
