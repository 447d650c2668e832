/*
 * Numbers what goes to a client, keeps each written frame until the client confirms it, and writes
 * the kept ones again over a new connection. Send puts frames at the back of one queue, and Accept
 * and Attach take the confirmed ones off its front, so the queue stays sorted by number. WriteFor
 * belongs before the messages that it should shape, as a frame in the queue is not written anew.
 */
#include "server/net/Session.h"

#include "server/Secrets.h"
#include "server/net/Gateway.h"

namespace zarn::server {
namespace {

/// A client that is heard, and has still not confirmed so much, never will.
constexpr std::size_t kMostUnconfirmed = 10'000, kMostUnconfirmedBytes = 32 << 20;

constexpr int kUnknown = -1;  // in place of a version
bool IsUnknown(const Message& message, net::ThreadSafeSerializationManagerV2& serializer) {
    return serializer.Context().getMaxVersion(message.recordType()) == kUnknown;
}

std::shared_ptr<net::AbstractNetworkCryptoProvider> CipherFor(const net::Bytes& key) {
    if (key.empty()) return std::make_shared<net::EmptyNetworkCryptoProvider>();
    return std::make_shared<net::DESNetworkCryptoProvider>(key);
}

}  // namespace

net::Bytes FrameOf(const Message& message, net::ThreadSafeSerializationManagerV2& serializer,
                   net::AbstractNetworkCryptoProvider& cipher) {
    net::FrameWriter writer;
    const std::span<const std::uint8_t> frame = writer.Write(message, serializer, cipher);
    return {frame.begin(), frame.end()};
}

Session::Session(const net::Bytes& key) : Id(RandomName()), Cipher(CipherFor(key)) {}

void Session::WriteFor(const Map<Text, int>& versions) {
    if (versions.IsEmpty()) return;
    for (const RecordType* type : RecordType::All()) {
        // A class that the client does not name counts as -1, which IsUnknown finds later. With
        // ours at 3, a client at 2 gets the limit 2, and one without the class gets -1.
        const int known = versions.GetOr(type->FullName, kUnknown);
        if (known < type->Version) Serializer.Context().SetMaxVersion(*type, known);
    }
}

void Session::Send(Message& message) {
    if (IsUnknown(message, Serializer)) return;
    // Both numbers must stand in the message before it is serialized. A message that was skipped
    // above has taken no number, so the client sees no gap.
    message.ServerSequenceNumber = m_lastNumber + 1;
    message.ClientSequenceNumber = m_lastClientNumber;
    net::Bytes frame = FrameOf(message, Serializer, *Cipher);
    if (m_connection) m_connection->Write(frame);
    m_unconfirmed.push_back({++m_lastNumber, m_lastClientNumber, std::move(frame)});
}

void Session::SendAside(Message& message) {
    if (IsUnknown(message, Serializer)) return;
    message.ClientSequenceNumber = m_lastClientNumber;
    if (m_connection) m_connection->Send(message);
}

void Session::Forget(int confirmedNumber) {
    // One number confirms all before it: with 4, 5 and 6 waiting, a 5 leaves only 6.
    while (!m_unconfirmed.empty() && m_unconfirmed.front().Number <= confirmedNumber)
        m_unconfirmed.pop_front();
}

bool Session::Accept(const Message& message) {
    m_lastHeard = Now();
    // A message that has come before still confirms, so this goes ahead of the check for repeats.
    Forget(message.ServerSequenceNumber);
    std::size_t bytes = 0;
    for (const Unconfirmed& one : m_unconfirmed) bytes += one.Frame.size();
    if (m_unconfirmed.size() > kMostUnconfirmed || bytes > kMostUnconfirmedBytes) {
        m_unconfirmed.clear();
        throw ProtocolException("It confirms nothing");
    }
    if (message.ClientSequenceNumber == Message::NOT_ENUMERATED_MESSAGE) return true;
    if (message.ClientSequenceNumber <= m_lastClientNumber) return false;
    m_lastClientNumber = message.ClientSequenceNumber;
    return true;
}

void Session::Attach(Connection& connection, const Message& request, Message& answer) {
    if (m_connection != &connection) Close();
    m_connection = &connection;
    // Close marks the session as cut, so this has to follow it.
    m_cutAt.reset();
    connection.CarriesSession = true;
    m_lastHeard = Now();
    Forget(request.ServerSequenceNumber);
    // The client takes no confirmation that is lower than an earlier one.
    answer.ClientSequenceNumber = m_unconfirmed.empty() ? m_lastClientNumber : m_unconfirmed.front().Confirms;
    // With 5 and 7 in the waiting frames and 9 heard last, the answer says 5, and has to go out
    // before them.
    connection.Send(answer);
    for (const Unconfirmed& missed : m_unconfirmed) connection.Write(missed.Frame);
}

void Session::Detach(const Connection& connection) {
    if (m_connection == &connection) LoseConnection();
}

void Session::LoseConnection() {
    m_connection = nullptr;
    m_cutAt = Now();
}

void Session::Close() {
    if (!m_connection) return;
    m_connection->CarriesSession = false;
    m_connection->Close();
    LoseConnection();
}

// Without this, Accept would take the numbers that are given out again for repeats.
void Session::ForgetClientNumber() { m_lastClientNumber = Message::NOT_ENUMERATED_MESSAGE; }

}  // namespace zarn::server
