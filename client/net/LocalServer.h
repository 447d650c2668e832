#pragma once
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "client/net/FrameCodec.h"
#include "client/net/NetworkSocket.h"

namespace zarn::net {

/// The server's side of a connection, on loopback, to try the client against. It greets, keeps the session
/// over lost connections, confirms and numbers messages, and answers as it is told:
///
///     LocalServer server;
///     server.Answer<UpgradeRequest>([](UpgradeRequest&) { return New<UpgradeAnswer>(); });
///     network.ConnectBegin("localhost", server.Port());
class LocalServer {
 public:
    LocalServer();
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int Port() const { return m_port; }

    /// What the server says to a request; nothing where the function gives none. It runs on the server's
    /// thread.
    template <std::derived_from<Message> Request>
    void Answer(std::function<Ref<Message>(Request&)> answer) {
        const std::lock_guard lock(m_lock);
        m_answers[Request::Record.Id] = [answer = std::move(answer)](Message& request) {
            return answer(static_cast<Request&>(request));
        };
    }
    /// A message that nobody asked for. Without a connection it waits for the next one.
    void Send(Ref<Message> message);

    /// From the client's welcome on, everything is encrypted with this key.
    void SetSessionKey(Bytes key);
    /// How many numbered messages the session has received.
    int ReceivedCount() const;

    // Misbehaviour.

    struct Faults {
        int BytesPerWrite = 0;              // splits frames; 0 does not
        std::chrono::milliseconds Delay{};  // before every write
        bool RepeatsFrames = false;
    };
    void SetFaults(Faults faults);
    /// Ends the connection after so many more bytes, in the middle of whatever frame they end in.
    void CutAfter(int bytes);
    void SendRaw(std::span<const std::uint8_t> bytes);

 private:
    struct Connection {
        NetworkSocket Socket;
        ThreadSafeSerializationManagerV2 Serializer;
        FrameWriter Writer;
        FrameReader Reader;
        std::shared_ptr<AbstractNetworkCryptoProvider> Cipher =
            std::make_shared<EmptyNetworkCryptoProvider>();
    };

    void Run();
    void Serve(Connection& connection);
    Ref<Message> Receive(Connection& connection);
    void Handle(Connection& connection, Message& message);
    /// Numbers the message and keeps it until the client has confirmed it.
    void SendNumbered(const Ref<Message>& message);
    void Write(Connection& connection, Message& message);
    void WriteBytes(Connection& connection, std::span<const std::uint8_t> bytes);

    int m_port = 0;
    Descriptor m_listener;
    Stop m_stop;

    mutable std::recursive_mutex m_lock;
    std::map<int, std::function<Ref<Message>(Message&)>> m_answers;
    std::optional<Bytes> m_sessionKey;
    Faults m_faults;
    std::optional<int> m_bytesUntilCut;
    Connection* m_connection = nullptr;
    std::deque<Ref<Message>> m_unconfirmed;
    int m_lastClientNumber = Message::NOT_ENUMERATED_MESSAGE;
    int m_lastNumber = 0;
    std::thread m_thread;
};

}  // namespace zarn::net
