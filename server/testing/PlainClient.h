#pragma once
#include <deque>

#include "platform/testing/Patience.h"
#include "server/StandIn.h"
#include "server/battle/Simulation.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/wire/frames/FrameCodec.h"

// For the servers' own tests: the client's side of the protocol in its barest form, which waits for each
// answer.

namespace zarn::server {

/// The body of a GET; absent unless the status is 200.
Text Download(const std::string& address);

/// A session with one of the servers, which may go over several connections.
class PlainLine {
 public:
    void Connect(int port);
    void Cut() { m_socket.reset(); }
    void Encrypt(const net::Bytes& key) { m_cipher = std::make_unique<net::DESNetworkCryptoProvider>(key); }

    void Send(const Ref<Message>& message) { SendRaw(FrameOf(message)); }
    /// As the next message on the line.
    net::Bytes FrameOf(const Ref<Message>& message);
    void SendRaw(const net::Bytes& bytes);
    /// Throws when the connection has ended, or nothing comes for long.
    Ref<Message> Next();
    /// Passes over messages of other classes. Throws when it does not come for long.
    template <class T>
    Ref<T> Await() {
        using Clock = std::chrono::steady_clock;
        for (const auto end = Clock::now() + kTestPatience; Clock::now() < end;) {
            if (const auto wanted = boost::dynamic_pointer_cast<T>(Next())) return wanted;
        }
        throw TimeoutException(fmt::format("There is no {}", T::Record.Name));
    }
    template <class T>
    Ref<T> Ask(const Ref<Message>& request) {
        Send(request);
        return Await<T>();
    }

    net::ThreadSafeSerializationManagerV2 Serializer;

 private:
    std::optional<net::NetworkSocket> m_socket;
    std::unique_ptr<net::AbstractNetworkCryptoProvider> m_cipher;
    net::Stop m_never;
    int m_lastSent = 0, m_lastReceived = Message::NOT_ENUMERATED_MESSAGE;
};

/// A player in a battle.
class PlainFighter {
 public:
    /// Logs in to the battle server, and gives the status.
    int Enter(const GoToBattleNotification& call);
    /// Once all are there: loads the battle as the server has told, and says that it is ready. False where
    /// the battle is called off before.
    bool Load();
    /// Plays the next interval and sends the checksums that are due; gives another message as it is.
    Ref<Message> PlayNext();

    std::string BattleSessionId;
    int SideId = 0;
    std::unique_ptr<PlainLine> InBattle;
    std::optional<Simulation> Playing;

 private:
    std::string m_snapshotAddress;
};

class PlainClient : public PlainFighter {
 public:
    /// Gets a ticket, connects to the main server and is greeted.
    explicit PlainClient(const StandIn& servers) : PlainClient(servers.Address()) {}
    explicit PlainClient(const std::string& servers);

    /// Of the main server.
    int Port() const { return m_port; }
    /// Connects and greets again, with the same ticket.
    void Reconnect();
    /// Registers where it has no token, logs in and loads the dictionaries. Gives the status of the login.
    int LogIn();
    void AskForDuel();

    /// Of the simulation's rules that it says it knows.
    int LogicVersion = Battle::VERSION_CURR;
    std::string Token, SessionId;
    PlainLine Main;

 private:
    int m_port;
    net::Bytes m_key;
};

}  // namespace zarn::server
