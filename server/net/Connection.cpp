/*
 * Reads and writes one client's frames, with an outbox between the callers and the socket. Write
 * and Close change the outbox under its lock and wake the writer's thread, which sends the frames
 * in order and shuts the socket down when it is done. Cut also requests a stop, so frames that
 * still wait are dropped.
 */
#include "server/net/Connection.h"

#include "server/net/Session.h"

namespace zarn::server {
namespace {

constexpr Milliseconds kWriteTimeout(30'000);
/// A client that lets more than this wait does not read any more.
constexpr std::size_t kLongestOutbox = 20'000, kLargestOutbox = 64 << 20;

}  // namespace

Connection::Connection(net::Descriptor socket) : m_socket(std::move(socket)) {}

Connection::~Connection() {
    // Without this the writer could wait for frames for ever, and the join with it.
    Cut();
    m_writer.join();
}

net::ThreadSafeSerializationManagerV2& Connection::Serializer() {
    return Named ? Named->Serializer : m_ownSerializer;
}

Ref<Message> Connection::Decode(std::span<const std::uint8_t> payload) {
    return net::FrameReader().Read(payload, Serializer(), *Cipher);
}

net::Bytes Connection::Encode(const Message& message) { return FrameOf(message, Serializer(), *Cipher); }

void Connection::Write(net::Bytes frame) {
    std::unique_lock lock(m_outboxLock);
    if (m_isClosing) return;
    m_outboxBytes += frame.size();
    m_outbox.push_back(std::move(frame));
    const bool isStuck = m_outbox.size() > kLongestOutbox || m_outboxBytes > kLargestOutbox;
    // Cut takes the same lock again through Close, so it must be free by then.
    lock.unlock();
    m_outboxChanged.notify_one();
    if (isStuck) Cut();
}

void Connection::Close() {
    const std::lock_guard lock(m_outboxLock);
    m_isClosing = true;
    m_outboxChanged.notify_one();
}

void Connection::Cut() {
    m_stop.Request();
    Close();
}

void Connection::WriteAll() {
    try {
        for (;;) {
            std::unique_lock lock(m_outboxLock);
            m_outboxChanged.wait(lock, [this] { return m_isClosing || !m_outbox.empty(); });
            // After Close the loop goes on until the outbox is empty; after Cut it ends here with
            // frames left.
            if (m_outbox.empty() || m_stop.IsRequested()) break;
            const net::Bytes frame = std::move(m_outbox.front());
            m_outbox.pop_front();
            m_outboxBytes -= frame.size();
            lock.unlock();
            m_socket.Write(frame, kWriteTimeout, m_stop);
        }
    } catch (const Exception&) {
        // The reader finds the connection ended, and says so.
    }
    m_socket.Shutdown();
}

}  // namespace zarn::server
