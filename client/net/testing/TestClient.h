#pragma once
#include "client/net/transport/Network.h"
#include "core/logging/HVLogger.h"
#include "platform/testing/Patience.h"
#include "server/testing/LocalServer.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SessionMessages.h"

// For tests: a client without frames, which does by hand what the connectors of the scenes do.

namespace zarn::net {

/// Drops all log entries while it lives.
class Silence : public AbstractDebug {
 public:
    Silence() : m_before(HVLogger::SetInstance(*this)) {}
    ~Silence() override { HVLogger::SetInstance(m_before); }
    DebugLevel LogLevelMinimum() const override { return DebugLevel::Fatal; }
    void Log(const LogEntry&) override {}

 private:
    AbstractDebug& m_before;
};

class TestClient {
 public:
    explicit TestClient(LocalServer& server, NetworkSettings settings = {})
        : Connection("Main", settings), m_server(server) {}

    bool Connect() {
        m_loss = NetworkEventType::None;
        const Network::ConnectResult result = Connection.ConnectBegin("LocalHost", m_server.Port());
        while (!result->IsCompleted()) std::this_thread::yield();
        return result->IsTrueConnected();
    }
    /// Connects and begins a session, encrypted where a key is given.
    bool Login(Bytes key = {}) {
        m_key = std::move(key);
        Connection.ResetNetwork();
        return Open<LoginAnswer>(New<LoginRequest>());
    }
    /// Takes the session over on a new connection.
    bool Restore() {
        Connection.Disconnect(NetworkDisconnectMode::Immediately);
        return Open<SessionRestoreAnswer>(New<SessionRestoreRequest>());
    }
    /// Sends the message and waits for one of that class; none when the connection is lost.
    template <class Answer>
    Ref<Answer> Ask(Ref<Message> request) {
        Ref<Answer> received;
        const Subscription waiting =
            Connection.Dispatcher().Subscribe<Answer>([&received](Answer& answer) { received = &answer; });
        Connection.SendMessageAsync(std::move(request));
        WaitUntil([&] { return received != nullptr; });
        return received;
    }
    /// Processes messages until the condition holds; false when the connection is lost or the patience ends.
    template <class Condition>
    bool WaitUntil(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + kTestPatience;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            if (Connection.WaitForMessage(std::chrono::milliseconds(1))) {
                Connection.ProcessingOneReceivedMessage();
            } else if (IsLost()) {
                return false;
            }
        }
        return true;
    }

    /// What the connection's threads have reported since it was made.
    NetworkEventType Loss() const { return m_loss; }
    bool IsLost() const { return m_loss != NetworkEventType::None || !Connection.IsConnected(); }
    NetworkEventType WaitForLoss() const {
        const auto end = std::chrono::steady_clock::now() + kTestPatience;
        while (m_loss == NetworkEventType::None && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return m_loss;
    }

    Network Connection;

 private:
    template <class Answer>
    bool Open(Ref<Message> request) {
        if (!Connect() || !Ask<WelcomeMessage>(New<GreetingMessage>())) return false;
        if (!m_key.empty()) Connection.SetCryptoProvider(std::make_shared<DESNetworkCryptoProvider>(m_key));
        if (!Ask<Answer>(std::move(request))) return false;
        Connection.SessionRestored();
        return true;
    }

    LocalServer& m_server;
    Bytes m_key;
    std::atomic<NetworkEventType> m_loss = NetworkEventType::None;
    const Subscription m_listening = Connection.NetworkEvent.Subscribe(
        [this](NetworkEventType type, NetworkSocketErrors) { m_loss = type; });
};

}  // namespace zarn::net
