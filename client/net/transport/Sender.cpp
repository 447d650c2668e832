/*
 * Runs the writing side of a connection on its own thread. The loop takes one message at a time
 * from the outgoing queue, turns it into an encrypted frame and writes it; with nothing queued it
 * waits, and sends a heartbeat after too long a silence. A failure ends the loop as an exception,
 * which Run logs and reports to the link's handler. Other threads steer it through atomics and by
 * waking the queue.
 */
#include "client/net/transport/Sender.h"

#include "client/net/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "platform/threads/CurrentThread.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::net {
namespace {

using std::chrono::milliseconds;

}  // namespace

// The thread is the last member, so everything Run uses is constructed before it starts.
Sender::Sender(std::shared_ptr<Link> link)
    : m_link(std::move(link)), m_timeLastMessage(TimeUtils::GetMilliTicks()), m_thread([this] { Run(); }) {}

Sender::~Sender() {
    // Both are needed: this request is what a blocked write watches, while Stop wakes a thread
    // that waits for messages.
    m_stop.Request();
    Stop(NetworkDisconnectMode::Immediately);
    m_thread.join();
}

void Sender::Stop(NetworkDisconnectMode mode) {
    // Set before waking, or the thread could wake, find no mode and wait again.
    m_stopMode = mode;
    m_link->Outgoing.Wake();
}

void Sender::Run() {
    CurrentThread::SetName("Sender");
    try {
        SendMessages();
    } catch (const TerminatedException&) {
    } catch (const NetworkSerializationException&) {
        HVLogger::Critical("Sender serialization exception", std::current_exception());
        Report(NetworkEventType::SerializationError, NetworkSocketErrors::SOCKET_ERROR_EXCEPTION);
    } catch (const SocketException& failure) {
        const NetworkEventType type = GetNetworkEventType(failure.Code);
        ParamsPairList details = MessageInHand();
        details.Add(CEParamNameS::SocketError, failure.Code);
        if (type == NetworkEventType::ConnectionError) {
            HVLogger::Warning("Sender socket exception", details, std::current_exception());
        } else {
            HVLogger::Exception("Sender socket exception", details, std::current_exception());
        }
        Report(type, failure.Code);
    } catch (...) {
        HVLogger::Critical("Sender exception", MessageInHand(), std::current_exception());
        Report(NetworkEventType::SerializationError, NetworkSocketErrors::SOCKET_ERROR_EXCEPTION);
    }
    m_isBusy = false;
    // Before the promise is fulfilled, so whoever returns from WaitForEnd finds the queue already
    // without a session and its numbered messages kept for the next one.
    m_link->Outgoing.SessionBroken(SendMessageAsyncResultStatus::ConnectionError);
    m_ended.set_value();
}

ParamsPairList Sender::MessageInHand() const {
    return {{CEParamNameS::MessageClass, m_inHand ? m_inHand->recordType().Name : "null"}};
}

void Sender::SendMessages() {
    while (m_stopMode.load() != NetworkDisconnectMode::Immediately) {
        // ResetBuffers only sets a flag; the memory is released here, on the writing thread and
        // between two frames.
        if (m_needsResetBuffers.exchange(false)) m_writer.ReleaseMemory();
        const std::optional<SendMessageInfo> info = m_link->Outgoing.GetMessage();
        if (!info) {
            m_isBusy = false;
            // Asks whether a mode is set at all, not which one: WithExpectation ends the thread
            // only here, once the queue is empty.
            if (m_stopMode.load()) return;
            WaitOrSendHeartbeat();
            continue;
        }
        m_isBusy = true;
        m_inHand = info->Message;
        // The stop may have come since the loop's test. A numbered message is not lost by this, as
        // GetMessage has already put it among the unconfirmed.
        if (m_stopMode.load() == NetworkDisconnectMode::Immediately) return;
        const NetworkConnectionStatus status = m_link->Socket.ConnectionStatus();
        if (status != NetworkConnectionStatus::Connected) {
            HVLogger::WarningFmt(
                "Sender::Message could not be sent because connection was unexpectedly broken "
                "(connectionStatus={}): Message {}[type={}]: {}",
                status, m_inHand->recordType().Name, m_inHand->Type(), TextForLog(*m_inHand));
            return Report(NetworkEventType::ConnectionError, NetworkSocketErrors::SOCKET_ERROR_DISCONNECTED);
        }
        Send(*info);
    }
}

void Sender::Send(const SendMessageInfo& info) {
    Message& message = *info.Message;
    // Filled in just before writing, so a message that waited long or is sent again also carries
    // the latest number received.
    message.ServerSequenceNumber = m_link->Incoming.LastReceivedServerSequenceNumber();
    const std::span<const std::uint8_t> frame =
        m_writer.Write(message, m_link->Serializer, *m_link->Cipher.load());
    const RecordType& type = message.recordType();
    // Known before the answer can be there.
    if (!NetworkSettings::UnimportantMessageTypes().contains(type.Id)) m_lastMessageClass = &type;
    m_link->Socket.Write(frame, milliseconds(m_link->Settings.WriteTimeout), m_stop);

    const std::int64_t now = TimeUtils::GetMilliTicks();
    m_timeLastMessage = now;
    // The duration counts from EnqueueMessage, so it includes the time in the queue and, for a
    // message sent again, the time without a session.
    HVLogger::InfoFmt("Sender::Message {}[type={}, length in={}, out={}, duration={}]: {}", type.Name,
                      type.Id, m_writer.PlainLength(), frame.size() - HEADER_LENGTH, now - info.Time,
                      TextForLog(message));
}

void Sender::WaitOrSendHeartbeat() {
    const std::int64_t silence = TimeUtils::GetMilliTicks() - m_link->Socket.TimeLastActivity();
    // With a timeout of 5000 and 2000 of silence, it waits at most 3000; the loop then looks at
    // the queue again and comes back here if it is still empty.
    const std::int64_t left = m_link->Settings.HeartbeatTimeout - silence;
    if (left > 0) return m_link->Outgoing.WaitForMessage(milliseconds(left));
    HVLogger::Debug("Sender::Send Heartbeat");
    m_link->Socket.Write(WriteHeader(0), milliseconds(m_link->Settings.WriteTimeout), m_stop);
}

void Sender::Report(NetworkEventType type, NetworkSocketErrors code) {
    // Set before the handler is called; an idle time computed as now minus this value is negative
    // and reaches no limit.
    m_timeLastMessage = std::numeric_limits<std::int64_t>::max();
    HVLogger::DebugFmt("Sender.DoNetworkEvent::eventType={}, socketErrorCode={}", type, code);
    m_link->OnEvent(type, code);
}

}  // namespace zarn::net
