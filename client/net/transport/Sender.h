#pragma once
#include <functional>
#include <future>
#include <thread>

#include "client/net/transport/ReceiverMessageQueue.h"
#include "client/net/transport/SenderMessageQueue.h"
#include "platform/values/Enum.h"
#include "shared/wire/frames/FrameCodec.h"
#include "shared/wire/frames/NetworkSocket.h"

namespace zarn::net {

ENUM(NetworkDisconnectMode, WithExpectation, Immediately)

/// Told on the sender's or the receiver's thread that the connection is lost.
using NetworkEventHandler = std::function<void(NetworkEventType, NetworkSocketErrors)>;

/// What the two threads of a connection work with; each keeps it until it ends.
struct Link {
    NetworkSettings Settings;
    NetworkSocket Socket;
    SenderMessageQueue& Outgoing;
    ReceiverMessageQueue& Incoming;
    ThreadSafeSerializationManagerV2& Serializer;
    NetworkEventHandler OnEvent;

    std::atomic<std::shared_ptr<AbstractNetworkCryptoProvider>> Cipher{
        std::make_shared<EmptyNetworkCryptoProvider>()};
};

/// The thread that writes the messages of a connection, and a heartbeat where nothing else moves.
class Sender {
 public:
    explicit Sender(std::shared_ptr<Link> link);
    /// Ends the thread at once, also out of a blocked writing.
    ~Sender();
    Sender(const Sender&) = delete;

    /// Ends the thread when everything queued is written, or after the message in hand.
    void Stop(NetworkDisconnectMode mode);

    /// False when the thread still works after that time.
    bool WaitForEnd(std::chrono::milliseconds timeout) const {
        return m_end.wait_for(timeout) == std::future_status::ready;
    }
    bool IsBusy() const { return m_isBusy; }
    /// In milli ticks; never idle once the connection is lost.
    std::int64_t TimeLastSendedMessages() const { return m_timeLastMessage; }
    const RecordType* LastSendedMessageClass() const { return m_lastMessageClass; }
    void ResetBuffers() { m_needsResetBuffers = true; }

 private:
    void Run();
    void SendMessages();
    void Send(const SendMessageInfo& info);
    void WaitOrSendHeartbeat();
    void Report(NetworkEventType type, NetworkSocketErrors code);
    ParamsPairList MessageInHand() const;

    const std::shared_ptr<Link> m_link;
    net::Stop m_stop;
    std::atomic<std::optional<NetworkDisconnectMode>> m_stopMode;
    std::atomic<bool> m_isBusy = false, m_needsResetBuffers = false;
    std::atomic<std::int64_t> m_timeLastMessage;
    std::atomic<const RecordType*> m_lastMessageClass = nullptr;
    Ref<Message> m_inHand;
    FrameWriter m_writer;
    std::promise<void> m_ended;
    std::future<void> m_end = m_ended.get_future();
    std::thread m_thread;
};

}  // namespace zarn::net
