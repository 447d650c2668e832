#pragma once
#include <list>

#include "server/net/Session.h"

namespace zarn::server {

/// The client has said something that it must not; its connection ends.
EXCEPTION(ProtocolException, Exception);

/// What stands behind a gateway. It is called with the servers' lock held; what it throws ends the
/// connection.
class Service {
 public:
    /// A message that comes before the connection carries a session.
    virtual void Open(Connection& connection, Message& request) = 0;
    /// A new message of the session.
    virtual void Handle(Session& session, Message& message) = 0;
    /// By how much the time that it tells its clients is ahead of Now().
    virtual Milliseconds Ahead() const { return {}; }

 protected:
    ~Service() = default;
};

/// Listens on loopback, on the wanted port where that is free, and reads each connection on a thread of its
/// own. It answers by itself what every server answers: the request for its time.
class Gateway {
 public:
    Gateway(Service& service, std::mutex& lock, int wantedPort = 0);
    ~Gateway();

    int Port() const { return m_port; }
    /// Sees every message first; true where it has dealt with it. To be set with the lock held.
    std::function<bool(Connection&, Message&)> Intercept;

 private:
    struct Visitor {
        explicit Visitor(net::Descriptor socket) : Line(std::move(socket)) {}

        Connection Line;
        std::atomic<bool> HasLeft = false;
        bool IsSentAway = false;
        std::jthread Reader;
    };

    void AcceptAll();
    bool HasRoom();
    void Receive(net::Descriptor socket);
    void Serve(Connection& connection);
    void Handle(Connection& connection, Message& message, Milliseconds received);

    Service& m_service;
    std::mutex& m_lock;
    /// Of the connection that waits for the lock. The others wait for that, so battles go on in time, however
    /// many ask at once.
    std::mutex m_turn;
    net::Descriptor m_listener;
    int m_port;
    std::list<Visitor> m_visitors;  // the accepting thread's
    std::jthread m_accepting;
};

/// The message as that class; null when it is another.
template <std::derived_from<Message> T>
T* As(Message& message) {
    return dynamic_cast<T*>(&message);
}

}  // namespace zarn::server
