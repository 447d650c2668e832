#include "client/net/transport/Receiver.h"

#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "platform/threads/CurrentThread.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::net {
namespace {

/// A server may send faster than frames can handle it. What is not read yet waits at the server.
constexpr std::size_t kLongestQueue = 2000;
constexpr std::chrono::milliseconds kPauseWhileFull(5);

}  // namespace

Receiver::Receiver(std::shared_ptr<Link> link)
    : m_link(std::move(link)), m_timeLastMessage(TimeUtils::GetMilliTicks()), m_thread([this] { Run(); }) {}

Receiver::~Receiver() {
    m_stop.Request();
    m_thread.join();
}

void Receiver::Run() {
    CurrentThread::SetName("Receiver");
    try {
        ReceiveMessages();
    } catch (const TerminatedException& stop) {
        if (m_isBusy) HVLogger::Warning(stop.Message());  // a frame was on its way
    } catch (const NetworkSerializationException&) {
        HVLogger::Critical("Receiver deserialization exception", std::current_exception());
        Report(NetworkEventType::SerializationError, NetworkSocketErrors::SOCKET_ERROR_EXCEPTION);
    } catch (const TimeoutException& failure) {
        HVLogger::Warning(failure.Message());
        Report(NetworkEventType::SocketError, NetworkSocketErrors::SOCKET_ERROR_FAILED);
    } catch (const SocketException& failure) {
        const NetworkEventType type = GetNetworkEventType(failure.Code);
        const std::string text = fmt::format("Receiver socket exception (SocketError={} ({}))::{}",
                                             failure.Code, static_cast<int>(failure.Code), failure.Message());
        if (type == NetworkEventType::ConnectionError) {
            HVLogger::Warning(text);
        } else {
            HVLogger::Error(text);
        }
        Report(type, failure.Code);
    } catch (...) {
        HVLogger::Critical("Receiver exception", std::current_exception());
        Report(NetworkEventType::SerializationError, NetworkSocketErrors::SOCKET_ERROR_EXCEPTION);
    }
    m_isBusy = false;
}

void Receiver::ReceiveMessages() {
    for (;;) {
        while (m_link->Incoming.Count() > kLongestQueue && !m_stop.IsRequested())
            std::this_thread::sleep_for(kPauseWhileFull);
        m_link->Socket.WaitForData(m_stop);
        // A server that has said its last word is no failure: that word is still to be processed, and then
        // the owner finds the connection ended.
        if (m_link->Socket.ConnectionStatus() != NetworkConnectionStatus::Connected) {
            return HVLogger::Info("Receiver::The server has closed the connection");
        }
        m_isBusy = true;
        ReceiveFrame();
        m_isBusy = false;
    }
}

void Receiver::ReceiveFrame() {
    if (m_needsResetBuffers.exchange(false)) m_payload = {};
    const std::int64_t start = TimeUtils::GetMilliTicks();
    m_timeLastMessage = start;
    ReadPayload(m_link->Socket, m_payload, m_stop);
    if (m_payload.empty()) return;  // a heartbeat

    const Ref<Message> message = m_reader.Read(m_payload, m_link->Serializer, *m_link->Cipher.load());
    const std::int64_t end = TimeUtils::GetMilliTicks();
    message->Meta = MessageMeta{start, end};
    const RecordType& type = message->recordType();
    HVLogger::InfoFmt("Receiver::Message {}[type={}, length in={}, out={}, duration={}]: {}", type.Name,
                      type.Id, m_payload.size(), m_reader.PlainLength(), end - start, TextForLog(*message));
    if (!NetworkSettings::UnimportantMessageTypes().contains(type.Id)) m_lastMessageClass = &type;

    // In this order: when the owner sees that a session is restored, what the server has is not sent again.
    m_link->Outgoing.SetConfirmedClientSequenceNumber(message->ClientSequenceNumber);
    m_link->Incoming.AddMessage(message);
}

void Receiver::Report(NetworkEventType type, NetworkSocketErrors code) {
    m_timeLastMessage = m_timeOfLoss = std::numeric_limits<std::int64_t>::max();
    HVLogger::DebugFmt("Receiver.DoNetworkEvent::eventType={}, socketErrorCode={}", type, code);
    m_link->OnEvent(type, code);
}

}  // namespace zarn::net
