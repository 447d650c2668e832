/*
 * Reads frames from the link's socket on a thread of its own, decodes them into messages and puts
 * these into the link's incoming queue, while the confirmation they carry goes to the outgoing
 * side. Run waits for data and lets ReceiveFrame take one frame at a time. A failure is reported
 * once through the link's OnEvent and ends the thread, which does not start again.
 */
#include "client/net/Receiver.h"

#include <pthread.h>

#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using std::chrono::milliseconds;

// Applies to the idle wait, where running out just starts another round, and separately to the
// header and to each chunk of a payload.
constexpr milliseconds kFrameTimeout(NetworkSettings::NETWORK_READ_TIMEOUT);

}  // namespace

// The thread starts inside the initialiser list, so members that Run uses must be declared before
// m_thread.
Receiver::Receiver(std::shared_ptr<Link> link)
    : m_link(std::move(link)), m_timeLastMessage(TimeUtils::GetMilliTicks()), m_thread([this] { Run(); }) {}

Receiver::~Receiver() {
    m_stop.Request();
    m_thread.join();
}

void Receiver::Run() {
    pthread_setname_np(pthread_self(), "Receiver");
    try {
        while (!m_stop.IsRequested()) {
            m_isBusy = false;
            if (m_link->Socket.WaitForData(kFrameTimeout, m_stop)) ReceiveFrame();
        }
    } catch (const TerminatedException&) {
    } catch (const NetworkSerializationException&) {
        HVLogger::Critical("Receiver deserialization exception", std::current_exception());
        Report(NetworkEventType::SerializationError, NetworkSocketErrors::SOCKET_ERROR_EXCEPTION);
    } catch (const TimeoutException& failure) {
        HVLogger::Warning(failure.Message());
        Report(NetworkEventType::SocketError, NetworkSocketErrors::SOCKET_ERROR_FAILED);
    } catch (const SocketException& failure) {
        const NetworkEventType type = GetNetworkEventType(failure.Code);
        const std::string text =
            fmt::format("Receiver socket exception (SocketError={})::{}", failure.Code, failure.Message());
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
    // An exception can leave ReceiveFrame with the busy flag still set. The running flag falls
    // last, after the failure has been reported.
    m_isBusy = false;
    m_isRunning = false;
}

void Receiver::ReceiveFrame() {
    m_isBusy = true;
    const std::int64_t start = TimeUtils::GetMilliTicks();
    // Set before the length is known, so heartbeats count as a sign of life too.
    m_timeLastMessage = start;
    std::array<std::uint8_t, HEADER_LENGTH> header{};
    m_link->Socket.Read(header, kFrameTimeout, m_stop);
    const int length = ReadHeader(header);
    if (length == 0) return;  // a heartbeat
    // Checked before the payload grows, as a negative length would turn into a huge unsigned size
    // below.
    if (length < 0 || length > NetworkSettings::RECEIVER_ENCRYPTED_BUFFER_MAX_CAPACITY) {
        throw NetworkException("A frame has an impossible length", {{CEParamNameI::Length, length}});
    }
    // The memory follows what arrives, not what the header promises.
    m_payload.clear();
    // A length of 150,000 is read in steps of 65,536, 65,536 and 18,928 bytes.
    while (static_cast<int>(m_payload.size()) < length) {
        constexpr int kChunk = 65'536;
        const std::size_t size = m_payload.size();
        m_payload.resize(size + std::min<std::size_t>(kChunk, length - size));
        m_link->Socket.Read(std::span(m_payload).subspan(size), kFrameTimeout, m_stop);
    }

    const Ref<Message> message = m_reader.Read(m_payload, *m_link->Serializer, *m_link->Cipher.load());
    const std::int64_t end = TimeUtils::GetMilliTicks();
    message->Meta = MessageMeta{start, end};
    const RecordType& type = message->recordType();
    HVLogger::InfoFmt("Receiver::Message {}[type={}, length in={}, out={}, duration={}]: {}", type.Name,
                      type.Id, length, m_reader.PlainLength(), end - start, *message);
    if (!NetworkSettings::UnimportantMessageTypes().contains(type.Id)) m_lastMessageClass = &type;

    // Taken before AddMessage, after which another thread may already be using the message. The
    // confirmation follows the queueing, so whoever it releases finds the message there.
    const int confirmed = message->ClientSequenceNumber;
    m_link->Incoming.AddMessage(message);
    m_link->Outgoing.SetConfirmedClientSequenceNumber(confirmed);
}

void Receiver::Report(NetworkEventType type, NetworkSocketErrors code) {
    // The present time minus this maximum is negative, so no long silence can be measured after a
    // loss. Both are set before listeners hear of it.
    m_timeLastMessage = m_timeOfLoss = std::numeric_limits<std::int64_t>::max();
    HVLogger::DebugFmt("Receiver.DoNetworkEvent::eventType={}, socketErrorCode={}", type, code);
    m_link->OnEvent(type, code);
}

}  // namespace zarn::net
