#pragma once
#include "client/net/transport/Sender.h"

namespace zarn::net {

/// The thread that reads the messages of a connection into their queue.
class Receiver {
 public:
    explicit Receiver(std::shared_ptr<Link> link);
    ~Receiver();
    Receiver(const Receiver&) = delete;

    /// Ends the thread soon, also out of a frame.
    void Stop() { m_stop.Request(); }

    bool IsBusy() const { return m_isBusy; }
    // In milli ticks; never in the past once the connection is lost.
    std::int64_t TimeLastReceivedMessages() const { return m_timeLastMessage; }
    std::int64_t TimeLastActivity() const {
        return std::max(m_link->Socket.TimeLastReceived(), m_timeOfLoss.load());
    }
    const RecordType* LastReceivedMessageClass() const { return m_lastMessageClass; }
    void ResetBuffers() { m_needsResetBuffers = true; }

 private:
    void Run();
    void ReceiveMessages();
    void ReceiveFrame();
    void Report(NetworkEventType type, NetworkSocketErrors code);

    const std::shared_ptr<Link> m_link;
    net::Stop m_stop;
    std::atomic<bool> m_isBusy = false, m_needsResetBuffers = false;
    std::atomic<std::int64_t> m_timeLastMessage, m_timeOfLoss = 0;
    std::atomic<const RecordType*> m_lastMessageClass = nullptr;
    Bytes m_payload;
    FrameReader m_reader;
    std::thread m_thread;
};

}  // namespace zarn::net
