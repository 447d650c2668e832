#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>

#include "shared/wire/records/Message.h"

namespace zarn::net {

/// The messages that have come in and wait for the main thread. The server numbers most of its messages; a
/// gap means that the stream is corrupt.
class ReceiverMessageQueue {
 public:
    void AddMessage(Ref<Message> message);
    /// The next message, or none.
    Ref<Message> GetMessage();
    Ref<Message> PeekMessage() const;
    std::size_t Count() const;
    /// For whoever has no frames to wait for. Says whether there is a message.
    bool WaitForMessage(std::chrono::milliseconds timeout);

    /// Forgets the last number, too.
    void Reset();
    void ClearMessageQueue();
    void DeleteNotEnumeratedMessages();

    int LastReceivedServerSequenceNumber() const;

 private:
    mutable std::mutex m_lock;
    std::condition_variable m_added;
    std::deque<Ref<Message>> m_messages;
    int m_lastNumber = Message::NOT_ENUMERATED_MESSAGE;
};

}  // namespace zarn::net
