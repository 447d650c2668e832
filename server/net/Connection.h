#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "shared/wire/frames/FrameCodec.h"

namespace zarn::server {

class Session;

/// One client's socket. Writing never waits: a thread of its own does, so that a slow client holds up nobody.
class Connection {
 public:
    explicit Connection(net::Descriptor socket);
    ~Connection();

    /// The session that the client has named, by whose serializer its messages are read; none before.
    std::shared_ptr<Session> Named;
    /// Whether the session's messages go through here.
    bool CarriesSession = false;
    std::shared_ptr<net::AbstractNetworkCryptoProvider> Cipher =
        std::make_shared<net::EmptyNetworkCryptoProvider>();

    /// Waits for the next frame. It throws once the connection has ended.
    void ReadPayload(net::Bytes& payload) { net::ReadPayload(m_socket, payload, m_stop); }
    Ref<Message> Decode(std::span<const std::uint8_t> payload);
    net::Bytes Encode(const Message& message);

    /// A message outside of any session's numbering.
    void Send(const Message& message) { Write(Encode(message)); }
    void Write(net::Bytes frame);

    /// Ends it after what has been written so far, or at once.
    void Close();
    void Cut();

 private:
    net::ThreadSafeSerializationManagerV2& Serializer();
    void WriteAll();

    net::NetworkSocket m_socket;
    net::Stop m_stop;
    net::ThreadSafeSerializationManagerV2 m_ownSerializer;

    std::mutex m_outboxLock;
    std::condition_variable m_outboxChanged;
    std::deque<net::Bytes> m_outbox;
    std::size_t m_outboxBytes = 0;
    bool m_isClosing = false;
    std::thread m_writer{[this] { WriteAll(); }};
};

}  // namespace zarn::server
