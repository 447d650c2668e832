#pragma once
#include <deque>
#include <optional>

#include "client/net/transport/SendResult.h"
#include "shared/wire/records/Message.h"

namespace zarn::net {

/// A message on its way out.
struct SendMessageInfo {
    Ref<zarn::Message> Message;
    std::shared_ptr<SendMessageAsyncResult> Result;  // where somebody wants to know
    std::int64_t Time = 0;                           // of queueing, in milli ticks

    bool IsNumbered() const { return Message->ClientSequenceNumber != Message::NOT_ENUMERATED_MESSAGE; }
};

/// The messages that a connection sends. Most are numbered: the queue keeps such a one until the server has
/// confirmed its number, and sends it again after a session is restored. While there is no session only the
/// few types that open one go out.
class SenderMessageQueue {
 public:
    /// Numbers the message and queues it.
    void EnqueueMessage(SendMessageInfo info);
    /// The next message to write, or none.
    std::optional<SendMessageInfo> GetMessage();
    /// Waits until there may be a message, somebody calls Wake, or the time is up.
    void WaitForMessage(std::chrono::milliseconds timeout);
    void Wake();

    /// The server has all numbered messages up to this one; -1 says nothing.
    void SetConfirmedClientSequenceNumber(int number);

    /// Numbered messages are kept for the next session; the others fail with the status.
    void SessionBroken(SendMessageAsyncResultStatus status);
    void SessionRestored();
    /// For a new connection: what was to open the last one, and was never written, fails.
    void BeginConnection();

    /// Forgets the messages. The numbers of those that were never written are given out again.
    void Clear();
    /// Fails the messages and starts anew, for a fresh login.
    void Reset();

 private:
    using Infos = std::deque<SendMessageInfo>;
    using Status = SendMessageAsyncResultStatus;

    void Keep(const SendMessageInfo& info);
    static void Complete(const Infos& infos, SendMessageAsyncResultStatus status);

    std::mutex m_lock;
    std::condition_variable m_changed;
    bool m_isAwake = false;
    bool m_hasSession = false;
    Infos m_waiting;
    Infos m_unconfirmed;  // by number: what was written, then what waits for a session
    int m_lastNumber = 0;
    int m_lastTakenNumber = Message::NOT_ENUMERATED_MESSAGE;
    int m_lastConfirmedNumber = Message::NOT_ENUMERATED_MESSAGE;
};

}  // namespace zarn::net
