/*
 * Hands messages from the receiver's thread to the thread that handles them, first in, first out,
 * under one mutex. AddMessage checks the server's numbering before it stores; GetMessage and
 * PeekMessage return at once, with null when empty, and WaitForMessage blocks until something is
 * there. The last number tells what was received, so taking messages out does not change it.
 */
#include "client/net/transport/ReceiverMessageQueue.h"

#include "client/net/ParamNames.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn::net {

// Until a number is known, any is accepted as the start; then each numbered message must be one
// higher. After 7 comes 8, while 7 again or 9 throws and is not queued. An unnumbered message
// skips the check.
void ReceiverMessageQueue::AddMessage(Ref<Message> message) {
    const std::lock_guard lock(m_lock);
    const int number = message->ServerSequenceNumber;
    if (number != Message::NOT_ENUMERATED_MESSAGE || m_lastNumber == Message::NOT_ENUMERATED_MESSAGE) {
        if (m_lastNumber != Message::NOT_ENUMERATED_MESSAGE && number != m_lastNumber + 1) {
            throw NetworkSerializationException("Inconsistent server sequence number of the received message",
                                                {{CEParamNameS::MessageClass, message->recordType().Name},
                                                 {CEParamNameI::MsgType, message->Type()},
                                                 {CEParamNameI::SequenceNumberLast, m_lastNumber},
                                                 {CEParamNameI::SequenceNumberNew, number}});
        }
        m_lastNumber = number;
    }
    m_messages.push_back(std::move(message));
    m_added.notify_all();
}

Ref<Message> ReceiverMessageQueue::GetMessage() {
    const std::lock_guard lock(m_lock);
    if (m_messages.empty()) return nullptr;
    Ref<Message> message = std::move(m_messages.front());
    m_messages.pop_front();
    return message;
}

Ref<Message> ReceiverMessageQueue::PeekMessage() const {
    const std::lock_guard lock(m_lock);
    return m_messages.empty() ? nullptr : m_messages.front();
}

std::size_t ReceiverMessageQueue::Count() const {
    const std::lock_guard lock(m_lock);
    return m_messages.size();
}

bool ReceiverMessageQueue::WaitForMessage(std::chrono::milliseconds timeout) {
    std::unique_lock lock(m_lock);
    return m_added.wait_for(lock, timeout, [this] { return !m_messages.empty(); });
}

void ReceiverMessageQueue::Reset() {
    const std::lock_guard lock(m_lock);
    m_messages.clear();
    m_lastNumber = Message::NOT_ENUMERATED_MESSAGE;
}

void ReceiverMessageQueue::ClearMessageQueue() {
    // The last number stays, so the next numbered message must still follow on from it; after
    // Reset any number may come.
    const std::lock_guard lock(m_lock);
    m_messages.clear();
}

void ReceiverMessageQueue::DeleteNotEnumeratedMessages() {
    const std::lock_guard lock(m_lock);
    std::erase_if(m_messages, [](const Ref<Message>& message) {
        return message->ServerSequenceNumber == Message::NOT_ENUMERATED_MESSAGE;
    });
}

int ReceiverMessageQueue::LastReceivedServerSequenceNumber() const {
    const std::lock_guard lock(m_lock);
    return m_lastNumber;
}

}  // namespace zarn::net
