/*
 * A server on the loopback address that speaks the client's protocol from a thread of its own, one
 * connection at a time. Run accepts, Serve reads message after message, and Handle confirms,
 * filters and answers them. Numbered messages are kept until the client confirms them, and
 * together with the counters they outlive a connection, so a session can be restored on the next
 * one. The lock guards this state and is held while writing but not while waiting for input. The
 * faults take effect where bytes are written.
 */
#include "client/net/LocalServer.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include "core/logging/HVLogger.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::net {
namespace {

using std::chrono::milliseconds;

// Holds for each single read or write, so header and payload have a full span each.
constexpr milliseconds kTimeout(60'000);

}  // namespace

LocalServer::LocalServer() : m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    // The address names no port, so the system picks a free one on binding, and getsockname reads
    // it back. The chain stops at the first call that fails, which leaves its errno for the
    // exception.
    const bool isListening = bind(m_listener.Get(), plain, size) == 0 && listen(m_listener.Get(), 8) == 0 &&
                             getsockname(m_listener.Get(), plain, &size) == 0;
    if (!isListening) throw SocketException("Listening", FromSystemError(errno));
    m_port = ntohs(address.sin_port);

    // The answers to the opening messages are in place before the thread starts, so that even the
    // first client gets them.
    Answer<GreetingMessage>([](GreetingMessage&) { return New<WelcomeMessage>(); });
    Answer<PlayerHandshakeRequest>([](PlayerHandshakeRequest& request) {
        const auto answer = New<PlayerHandshakeAnswer>();
        answer->EnabledFeatures = request.EnabledFeatures;
        return answer;
    });
    m_thread = std::thread([this] { Run(); });
}

// The stop is requested before the listener is shut down: the accept that fails then finds the
// request in the loop condition and the thread ends. The other way round, the loop could try to
// accept once more.
LocalServer::~LocalServer() {
    m_stop.Request();
    shutdown(m_listener.Get(), SHUT_RDWR);  // ends the accepting
    m_thread.join();
}

void LocalServer::Run() {
    while (!m_stop.IsRequested()) {
        Descriptor accepted(accept4(m_listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (!accepted) continue;
        Connection connection{.Socket = NetworkSocket(std::move(accepted))};
        {
            const std::lock_guard lock(m_lock);
            // Points to a local of this round, so it is cleared under the lock below before the
            // connection is destroyed. The numbers and the unconfirmed messages are left as they
            // are for the next connection.
            m_connection = &connection;
        }
        try {
            Serve(connection);
        } catch (const std::exception& failure) {
            HVLogger::DebugFmt("The server lost a connection: {}", failure.what());
        }
        const std::lock_guard lock(m_lock);
        m_connection = nullptr;
        // A planned cut ends with the connection it was meant for, and the next one starts without
        // a limit.
        m_bytesUntilCut.reset();
    }
}

// Has no way out but an exception, which Run takes as the end of the connection.
void LocalServer::Serve(Connection& connection) {
    for (;;) {
        // Outside the lock, or Send and the setters would block until the client speaks.
        const Ref<Message> message = Receive(connection);
        const std::lock_guard lock(m_lock);
        if (message) Handle(connection, *message);
    }
}

Ref<Message> LocalServer::Receive(Connection& connection) {
    std::array<std::uint8_t, HEADER_LENGTH> header{};
    connection.Socket.Read(header, kTimeout, m_stop);
    Bytes payload(ReadHeader(header));
    if (payload.empty()) return nullptr;  // a heartbeat
    connection.Socket.Read(payload, kTimeout, m_stop);
    return connection.Reader.Read(payload, connection.Serializer, *connection.Cipher);
}

// Expects the lock to be held. Confirmations are taken first, even from a message that is then
// dropped as a repetition: with 4, 5 and 6 waiting, a message that carries 5 removes 4 and 5.
void LocalServer::Handle(Connection& connection, Message& message) {
    // What the client has is not sent again.
    while (!m_unconfirmed.empty() &&
           m_unconfirmed.front()->ServerSequenceNumber <= message.ServerSequenceNumber) {
        m_unconfirmed.pop_front();
    }
    if (message.ClientSequenceNumber != Message::NOT_ENUMERATED_MESSAGE) {
        // With 7 as the last number, another 7 is dropped and an 8 is taken. Messages without a
        // number skip this check and are handled each time.
        if (message.ClientSequenceNumber <= m_lastClientNumber)
            return;  // it came before the connection was lost
        m_lastClientNumber = message.ClientSequenceNumber;
    }
    if (dynamic_cast<SessionRestoreRequest*>(&message)) {
        // The answer goes first, then what is unconfirmed in its old order. Write keeps the old
        // numbers, whereas SendNumbered would give new ones and queue the messages a second time.
        SessionRestoreAnswer answer;
        Write(connection, answer);
        for (const Ref<Message>& unconfirmed : m_unconfirmed) Write(connection, *unconfirmed);
        return;
    }
    const auto answer = m_answers.find(message.Type());
    if (answer == m_answers.end()) return;
    const Ref<Message> said = answer->second(message);
    if (!said) return;
    // These two go out without a number and are not kept, so a restored session does not repeat
    // them.
    const bool opensTheSession =
        dynamic_cast<WelcomeMessage*>(said.get()) || dynamic_cast<PlayerHandshakeAnswer*>(said.get());
    if (opensTheSession) {
        Write(connection, *said);
    } else {
        SendNumbered(said);
    }
    // Only after the welcome is written, which still goes out under the former cipher. What
    // follows in both directions uses the key.
    if (m_sessionKey && dynamic_cast<WelcomeMessage*>(said.get())) {
        connection.Cipher = std::make_shared<DESNetworkCryptoProvider>(*m_sessionKey);
    }
}

void LocalServer::Send(Ref<Message> message) {
    const std::lock_guard lock(m_lock);
    SendNumbered(message);
}

// Kept before it is written, so a message survives a failing write or a missing connection and
// goes out when the session is restored.
void LocalServer::SendNumbered(const Ref<Message>& message) {
    message->ServerSequenceNumber = ++m_lastNumber;
    m_unconfirmed.push_back(message);
    if (m_connection) Write(*m_connection, *message);
}

void LocalServer::Write(Connection& connection, Message& message) {
    // Each frame confirms what has come from the client so far. A message that is sent again
    // therefore carries the present number, not the one of its first sending.
    message.ClientSequenceNumber = m_lastClientNumber;
    const std::span<const std::uint8_t> frame =
        connection.Writer.Write(message, connection.Serializer, *connection.Cipher);
    WriteBytes(connection, frame);
    if (m_faults.RepeatsFrames) WriteBytes(connection, frame);
}

// With 4 bytes per write, 10 to send and a cut after 6, it writes 4, then 2, and throws when
// nothing more is allowed. A cut that falls on the end of a frame shows only at the next one. The
// delay applies once per call, with the lock held.
void LocalServer::WriteBytes(Connection& connection, std::span<const std::uint8_t> bytes) {
    std::this_thread::sleep_for(m_faults.Delay);
    while (!bytes.empty()) {
        std::size_t count = m_faults.BytesPerWrite > 0 ? m_faults.BytesPerWrite : bytes.size();
        count = std::min({count, bytes.size(), static_cast<std::size_t>(m_bytesUntilCut.value_or(INT_MAX))});
        if (count == 0)
            throw SocketException("The connection is cut on purpose", NetworkSocketErrors::Shutdown);
        connection.Socket.Write(bytes.first(count), kTimeout, m_stop);
        bytes = bytes.subspan(count);
        if (m_bytesUntilCut) *m_bytesUntilCut -= static_cast<int>(count);
    }
}

// Used from the next welcome on; a connection that is past it keeps its cipher.
void LocalServer::SetSessionKey(Bytes key) {
    const std::lock_guard lock(m_lock);
    m_sessionKey = std::move(key);
}

// Tells the highest number taken from the client, so repeated and unnumbered messages do not raise
// it.
int LocalServer::ReceivedCount() const {
    const std::lock_guard lock(m_lock);
    return std::max(m_lastClientNumber, 0);
}

void LocalServer::SetFaults(Faults faults) {
    const std::lock_guard lock(m_lock);
    m_faults = faults;
}

// Counts from the next byte written, across frames.
void LocalServer::CutAfter(int bytes) {
    const std::lock_guard lock(m_lock);
    m_bytesUntilCut = bytes;
}

// The bytes go out without header, number or cipher, and are dropped when nobody is connected.
// Delay, splitting and cut still apply, but not the repetition.
void LocalServer::SendRaw(std::span<const std::uint8_t> bytes) {
    const std::lock_guard lock(m_lock);
    if (m_connection) WriteBytes(*m_connection, bytes);
}

}  // namespace zarn::net
