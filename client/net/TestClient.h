#pragma once
#include "client/net/LocalServer.h"
#include "client/net/Network.h"
#include "core/logging/HVLogger.h"
#include "shared/protocol/session/HandshakeMessages.h"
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
    static constexpr std::chrono::seconds kPatience{20};

    explicit TestClient(LocalServer& server, NetworkSettings settings = {})
        : Connection("Main", settings), m_server(server) {}

    bool Connect() {
        Connection.UpdateSerializationManager();
        const Network::ConnectResult result = Connection.ConnectBegin("LocalHost", m_server.Port());
        while (!result->IsCompleted()) std::this_thread::yield();
        return result->IsTrueConnected();
    }
    /// Connects and opens a session, encrypted where a key is given.
    bool Login(const Bytes& key = {}) {
        if (!Connect() || !Ask<WelcomeMessage>(New<GreetingMessage>())) return false;
        if (!key.empty()) Connection.SetCryptoProvider(std::make_shared<DESNetworkCryptoProvider>(key));
        Connection.SessionRestored();
        return true;
    }
    /// Takes the session over on a new connection.
    bool Restore() {
        Connection.Disconnect(NetworkDisconnectMode::Immediately);
        if (!Connect() || !Ask<SessionRestoreAnswer>(New<SessionRestoreRequest>())) return false;
        Connection.SessionRestored();
        return true;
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
        const auto end = std::chrono::steady_clock::now() + kPatience;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            if (Connection.WaitForMessage(std::chrono::milliseconds(1))) {
                Connection.ProcessingOneReceivedMessage();
            } else if (!Connection.IsConnected()) {
                return false;
            }
        }
        return true;
    }

    Network Connection;

 private:
    LocalServer& m_server;
};

}  // namespace zarn::net
