/*
 * Holds outgoing messages in two lists: those waiting to be written, and numbered ones that the
 * server has not confirmed yet. EnqueueMessage gives the numbers, GetMessage moves a numbered
 * message from the first list to the second, and a confirmation removes it there. When the session
 * breaks, waiting numbered messages join the unconfirmed ones, and SessionRestored queues them all
 * again in order. One mutex guards both lists and the counters; results are told after it is
 * released, since their callbacks may call back into the queue.
 */
#include "client/net/transport/SenderMessageQueue.h"

#include "client/net/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "shared/wire/frames/NetworkErrors.h"
#include "shared/wire/frames/NetworkSettings.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::net {
namespace {

bool NeedsSession(const SendMessageInfo& info) {
    return !NetworkSettings::NotSessionedMessageTypes().contains(info.Message->Type());
}

std::string DescriptionOf(const Message& message) {
    return fmt::format("Message {}[type={}]: {}", message.recordType().Name, message.Type(),
                       TextForLog(message));
}

}  // namespace

void SenderMessageQueue::EnqueueMessage(SendMessageInfo info) {
    info.Time = TimeUtils::GetMilliTicks();
    {
        const std::lock_guard lock(m_lock);
        // Numbered under the same lock that queues it, so that two threads cannot queue their
        // messages in another order than their numbers.
        if (!NetworkSettings::NotEnumeratedMessageTypes().contains(info.Message->Type())) {
            info.Message->ClientSequenceNumber = ++m_lastNumber;
        }
        if (m_hasSession || !NeedsSession(info)) {
            m_waiting.push_back(std::move(info));
            m_isAwake = true;
            m_changed.notify_one();
            return;
        }
        // Without a session a numbered message goes straight to the unconfirmed ones and is sent
        // by way of SessionRestored. An unnumbered one ends here with ConnectionError.
        if (info.IsNumbered()) Keep(info);
    }
    if (info.IsNumbered()) {
        HVLogger::WarningFmt(
            "SenderMessageQueue::Sending numbered message has been postponed because session was not "
            "established: {}",
            DescriptionOf(*info.Message));
        if (info.Result) info.Result->Notify(Status::ConnectionError);
    } else {
        HVLogger::WarningFmt(
            "SenderMessageQueue::Not numbered message will not be sent because session was not established: "
            "{}",
            DescriptionOf(*info.Message));
        if (info.Result) info.Result->Complete(Status::ConnectionError);
    }
}

/// The numbers that are kept follow each other; a gap would mean that a message is lost.
void SenderMessageQueue::Keep(const SendMessageInfo& info) {
    // The caller holds the lock. An empty list accepts any number; after 4, a 5 passes, while a 6
    // is logged as an error but stored all the same.
    const int number = info.Message->ClientSequenceNumber;
    const int last = m_unconfirmed.empty() ? number - 1 : m_unconfirmed.back().Message->ClientSequenceNumber;
    if (number != last + 1) {
        HVLogger::Error(
            "Inconsistent client sequence number in storing message",
            {{CEParamNameI::SequenceNumberLast, last}, {CEParamNameI::SequenceNumberNew, number}});
    }
    m_unconfirmed.push_back(info);
}

std::optional<SendMessageInfo> SenderMessageQueue::GetMessage() {
    std::optional<SendMessageInfo> info;
    {
        const std::lock_guard lock(m_lock);
        if (m_waiting.empty()) return std::nullopt;
        info = std::move(m_waiting.front());
        m_waiting.pop_front();
        // Recorded before the message is written, so even the fastest answer finds its number
        // taken and the message in the unconfirmed list.
        if (info->IsNumbered()) {
            // One that is sent again may have been received before, together with later ones.
            m_lastTakenNumber = std::max(m_lastTakenNumber, info->Message->ClientSequenceNumber);
            Keep(*info);
        }
    }
    if (!info->Result) return info;
    if (info->IsNumbered()) {
        info->Result->Notify(Status::Sent);
    } else {
        info->Result->Complete(Status::Sent);
    }
    return info;
}

void SenderMessageQueue::WaitForMessage(std::chrono::milliseconds timeout) {
    std::unique_lock lock(m_lock);
    // The flag remembers a Wake that came before the wait began; without it that call would be
    // lost and the thread would sleep for the whole timeout.
    m_changed.wait_for(lock, timeout, [this] { return m_isAwake || !m_waiting.empty(); });
    m_isAwake = false;
}

void SenderMessageQueue::Wake() {
    const std::lock_guard lock(m_lock);
    m_isAwake = true;
    m_changed.notify_one();
}

void SenderMessageQueue::SetConfirmedClientSequenceNumber(int number) {
    if (number == Message::NOT_ENUMERATED_MESSAGE) return;
    Infos confirmed;
    {
        const std::lock_guard lock(m_lock);
        // Repeating the last confirmation is fine, going back is not: after 5, another 5 passes
        // and 4 throws. On the receiver's thread the exception ends the reading.
        if (number < m_lastConfirmedNumber) {
            throw NetworkSerializationException("Confirmation client sequence number less than the previous",
                                                {{CEParamNameI::SequenceNumberLast, m_lastConfirmedNumber},
                                                 {CEParamNameI::SequenceNumberNew, number}});
        }
        if (number <= 0 || number > m_lastTakenNumber) {
            throw NetworkSerializationException("Inconsistent confirmation client sequence number",
                                                {{CEParamNameI::SequenceNumberLast, m_lastTakenNumber},
                                                 {CEParamNameI::SequenceNumberNew, number}});
        }
        m_lastConfirmedNumber = number;
        // One number confirms all up to it. With 4, 5 and 6 unconfirmed, a 5 completes 4 and 5 as
        // Delivered and leaves 6. This relies on the list being in ascending order.
        while (!m_unconfirmed.empty() && m_unconfirmed.front().Message->ClientSequenceNumber <= number) {
            confirmed.push_back(std::move(m_unconfirmed.front()));
            m_unconfirmed.pop_front();
        }
    }
    Complete(confirmed, Status::Delivered);
}

void SenderMessageQueue::Complete(const Infos& infos, Status status) {
    for (const SendMessageInfo& info : infos) {
        if (info.Result) info.Result->Complete(status);
    }
}

void SenderMessageQueue::SessionBroken(Status status) {
    Infos dropped, kept;
    {
        const std::lock_guard lock(m_lock);
        // Only the first call after a session does anything, so the sender's thread can call this
        // however it ends.
        if (!m_hasSession) return;
        m_hasSession = false;
        if (!m_waiting.empty()) {
            Infos stillWaiting;
            // Numbered messages go behind those already taken: 3 and 4 unconfirmed with 5 and 6
            // waiting become 3 to 6. Of the others, those that need a session are dropped, and the
            // rest go on waiting.
            for (SendMessageInfo& info : m_waiting) {
                if (info.IsNumbered()) {
                    Keep(info);
                } else {
                    (NeedsSession(info) ? dropped : stillWaiting).push_back(std::move(info));
                }
            }
            m_waiting = std::move(stillWaiting);
            kept = m_unconfirmed;
        }
    }
    HVLogger::Info("SenderMessageQueue.SessionBroken");
    Complete(dropped, status);
    // Told, but not completed: they can still be delivered in a later session.
    for (const SendMessageInfo& info : kept) {
        if (info.Result) info.Result->Notify(status);
    }
}

void SenderMessageQueue::SessionRestored() {
    {
        const std::lock_guard lock(m_lock);
        if (m_hasSession) return;
        m_hasSession = true;
        // New messages queue up behind these, as the session flag changes under the same lock. The
        // list must be emptied, because GetMessage stores each message in it again.
        std::ranges::move(m_unconfirmed, std::back_inserter(m_waiting));
        m_unconfirmed.clear();
        m_isAwake = true;
        m_changed.notify_one();
    }
    HVLogger::Info("SenderMessageQueue.SessionRestored");
}

void SenderMessageQueue::BeginConnection() {
    Infos dropped;
    {
        const std::lock_guard lock(m_lock);
        for (const SendMessageInfo& info : m_waiting) {
            // Collected before they are erased, so that their results can be completed outside the
            // lock. Numbered messages stay queued.
            if (!info.IsNumbered()) dropped.push_back(info);
        }
        std::erase_if(m_waiting, std::not_fn(&SendMessageInfo::IsNumbered));
    }
    Complete(dropped, Status::ConnectionError);
}

// Numbering goes on after the last message taken: with 9 given out but only 6 taken, the next is
// 7, so the server sees no gap. The taken and confirmed counters stay.
void SenderMessageQueue::Clear() {
    const std::lock_guard lock(m_lock);
    // Answers that were missed may still confirm what has been written.
    m_lastNumber = std::max(m_lastTakenNumber, 0);
    m_waiting.clear();
    m_unconfirmed.clear();
}

// Unlike Clear, this also ends the session and forgets what was taken and confirmed. The next
// number is 1, and everything dropped completes as Failed.
void SenderMessageQueue::Reset() {
    Infos dropped;
    {
        const std::lock_guard lock(m_lock);
        dropped = std::exchange(m_waiting, {});
        std::ranges::move(std::exchange(m_unconfirmed, {}), std::back_inserter(dropped));
        m_hasSession = false;
        m_lastNumber = 0;
        m_lastTakenNumber = m_lastConfirmedNumber = Message::NOT_ENUMERATED_MESSAGE;
    }
    Complete(dropped, Status::Failed);
}

}  // namespace zarn::net
