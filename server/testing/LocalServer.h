#pragma once
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "shared/wire/frames/FrameCodec.h"

namespace zarn::net {

/// The server's side of a connection, on loopback, to try the client against. It greets, lets everybody log
/// in, keeps the session over lost connections, confirms and numbers messages, and answers as it is told:
///
///     LocalServer server;
///     server.Answer<UpgradeRequest>([](UpgradeRequest&) { return New<UpgradeAnswer>(); });
///     network.ConnectBegin("localhost", server.Port());
///
/// One client at a time; a battle has a server of its own. Any thread may call it.
class LocalServer {
 public:
    LocalServer();
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int Port() const { return m_port; }

    /// What the server says to a request; nothing where the function gives none. It runs on the server's
    /// thread and may call the server. What it sends at a login comes after the answer, else before.
    template <std::derived_from<Message> Request>
    void Answer(std::function<Ref<Message>(Request&)> answer) {
        const std::lock_guard lock(m_lock);
        m_answers[Request::Record.Id] = [answer = std::move(answer)](Message& request) {
            return answer(static_cast<Request&>(request));
        };
    }
    /// A message that nobody asked for. While the connection is lost it waits for the session to be restored.
    void Send(Ref<Message> message);

    /// From the next welcome on, everything is encrypted with this key.
    void SetSessionKey(Bytes key);

    // Misbehaviour.

    struct Faults {
        int BytesPerWrite = 0;              // splits frames; 0 does not
        std::chrono::milliseconds Delay{};  // before every frame
        bool RepeatsFrames = false;
        bool SwapsFrames = false;  // every other one comes after its successor
    };
    void SetFaults(Faults faults);
    /// Ends the connection after so many more bytes, in the middle of whatever frame they end in.
    void CutAfter(int bytes);
    void SendRaw(std::span<const std::uint8_t> bytes);

 private:
    struct Connection {
        NetworkSocket Socket;
        FrameWriter Writer;
        FrameReader Reader;
        std::shared_ptr<AbstractNetworkCryptoProvider> Cipher =
            std::make_shared<EmptyNetworkCryptoProvider>();
        bool HasSession = false;
        Bytes HeldBack;  // a frame that waits for its successor
    };
    /// What outlives a connection, until the next login.
    struct Session {
        ThreadSafeSerializationManagerV2 Serializer;
        std::deque<Ref<Message>> Unconfirmed;
        int LastClientNumber = Message::NOT_ENUMERATED_MESSAGE;
        int LastNumber = 0;
    };

    void Run();
    void Serve(Connection& connection);
    void Handle(Connection& connection, Message& message);
    Ref<Message> AnswerTo(Message& request);
    /// Answers what comes outside of a session, and opens one where the client has asked for it.
    void HandleOpening(Connection& connection, Message& request);
    void WriteInSession(Connection& connection, Message& message);
    void Write(Connection& connection, const Message& message);
    void WriteBytes(Connection& connection, std::span<const std::uint8_t> bytes);

    int m_port = 0;
    Descriptor m_listener;
    Stop m_stop;

    std::recursive_mutex m_lock;
    std::map<int, std::function<Ref<Message>(Message&)>> m_answers;
    std::optional<Bytes> m_sessionKey;
    Faults m_faults;
    std::optional<int> m_bytesUntilCut;
    Connection* m_connection = nullptr;
    std::unique_ptr<Session> m_session = std::make_unique<Session>();
    std::thread m_thread;
};

}  // namespace zarn::net
