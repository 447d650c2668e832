#pragma once
#include <deque>

#include "server/Clock.h"
#include "server/net/Connection.h"

namespace zarn::server {

/// What a server keeps of one client while connections come and go: the entities that both know, and the
/// numbered messages that the client has not confirmed yet. None is lost, and none is handled twice.
class Session {
 public:
    /// Without a key nothing is encrypted.
    explicit Session(const net::Bytes& key = {});
    virtual ~Session() = default;

    const std::string Id;
    const std::shared_ptr<net::AbstractNetworkCryptoProvider> Cipher;
    net::ThreadSafeSerializationManagerV2 Serializer;

    /// The classes that the client knows, by their full names, and their versions; empty for all. It is not
    /// sent what is newer: at a message of an unknown class it would end the connection.
    void WriteFor(const Map<Text, int>& versions);

    /// Numbers and writes the message at once, so it may be changed or sent elsewhere afterwards. While there
    /// is no connection it waits for one.
    void Send(Message& message);
    void Send(const Ref<Message>& message) { Send(*message); }
    /// For what is of no use later: it is not numbered, and not sent again.
    void SendAside(Message& message);

    /// Takes note of a message's numbers; false when it has come before.
    bool Accept(const Message& message);

    /// Goes on over that connection: first the answer to its request, then what the client has missed.
    void Attach(Connection& connection, const Message& request, Message& answer);
    /// Does nothing when another connection has taken over.
    void Detach(const Connection& connection);
    /// Ends the connection, if there is one.
    void Close();
    /// A client that leaves for a battle drops what is not confirmed, and may give those numbers out again.
    void ForgetClientNumber();

    bool IsConnected() const { return m_connection != nullptr; }
    /// Had a connection, and has none now.
    bool IsCut() const { return m_cutAt.has_value(); }
    /// For how long it has been cut.
    Milliseconds Absence() const { return m_cutAt ? Now() - *m_cutAt : Milliseconds(0); }
    /// Also who is there may have nothing to say.
    Milliseconds Silence() const { return Now() - m_lastHeard; }

 private:
    struct Unconfirmed {
        int Number;
        int Confirms;  // the client's number that stands in it
        net::Bytes Frame;
    };

    void Forget(int confirmedNumber);
    void LoseConnection();

    Connection* m_connection = nullptr;
    std::optional<Milliseconds> m_cutAt;
    // They are kept as bytes: written again, an entity that travelled in a lost one would be only an id.
    std::deque<Unconfirmed> m_unconfirmed;
    int m_lastNumber = 0;
    int m_lastClientNumber = Message::NOT_ENUMERATED_MESSAGE;
    Milliseconds m_lastHeard = Now();
};

net::Bytes FrameOf(const Message& message, net::ThreadSafeSerializationManagerV2& serializer,
                   net::AbstractNetworkCryptoProvider& cipher);

}  // namespace zarn::server
