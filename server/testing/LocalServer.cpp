/*
 * Plays the server's side of the protocol for a client on the same machine, with faults that can
 * be switched on. One thread accepts connections, serves them one after another, and looks up an
 * answer for each message by its type. Messages of a session are numbered and stay in Unconfirmed
 * until the client confirms them, so that they can be sent again over a later connection. Other
 * threads may send or set faults meanwhile; m_lock guards what they share. Handle calls Send with
 * that lock held, so it must be one that its holder can take again.
 */
#include "server/testing/LocalServer.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include "core/logging/HVLogger.h"
#include "platform/threads/CurrentThread.h"
#include "shared/protocol/battle/BattleSessionMessages.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SessionMessages.h"
#include "shared/utils/ParamNames.h"

namespace zarn::net {
namespace {

constexpr std::chrono::milliseconds kWriteTimeout(60'000);

// Compares addresses, so the types must be given by their one Record object.
bool IsAnyOf(const Message& message, std::initializer_list<const RecordType*> types) {
    return std::ranges::find(types, &message.recordType()) != types.end();
}
bool IsLogin(const Message& request) {
    return IsAnyOf(request,
                   {&LoginRequest::Record, &RegistrationRequest::Record, &LoginToBattleRequest::Record});
}
bool IsRestore(const Message& request) {
    return IsAnyOf(request, {&SessionRestoreRequest::Record, &BattleSessionRestoreRequest::Record,
                             &ReturnFromBattleRequest::Record});
}

/// Both sides can do what the client can.
template <class Answer, class Request>
Ref<Message> Agree(Request& request) {
    const auto answer = New<Answer>();
    answer->EnabledFeatures = request.EnabledFeatures;
    return answer;
}

/// An answer without any content.
template <class Answer>
Ref<Message> Plain(Message&) {
    return New<Answer>();
}

}  // namespace

LocalServer::LocalServer() : m_listener(ListenOnLoopback()) {
    m_port = PortOf(m_listener);

    Answer<PlayerHandshakeRequest>(&Agree<PlayerHandshakeAnswer, PlayerHandshakeRequest>);
    Answer<BattleHandshakeRequest>(&Agree<BattleHandshakeAnswer, BattleHandshakeRequest>);
    Answer<GreetingMessage>(&Plain<WelcomeMessage>);
    Answer<RegistrationRequest>(&Plain<RegistrationAnswer>);
    Answer<LoginRequest>(&Plain<LoginAnswer>);
    Answer<SessionRestoreRequest>(&Plain<SessionRestoreAnswer>);
    Answer<LoginToBattleRequest>(&Plain<LoginToBattleAnswer>);
    Answer<BattleSessionRestoreRequest>(&Plain<BattleSessionRestoreAnswer>);
    Answer<ReturnFromBattleRequest>(&Plain<ReturnFromBattleAnswer>);
    // The thread starts last, since it uses the listener and the answers set up above.
    m_thread = std::thread([this] { Run(); });
}

LocalServer::~LocalServer() {
    // Requested before the shutdown, so that the loop in Run ends as soon as accept4 fails. The
    // thread has to be joined before the members it uses are destroyed.
    m_stop.Request();
    shutdown(m_listener.Get(), SHUT_RDWR);  // ends the accepting
    m_thread.join();
}

void LocalServer::Run() {
    CurrentThread::SetName("LocalServer");
    while (!m_stop.IsRequested()) {
        Descriptor accepted(accept4(m_listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (!accepted) continue;
        Connection connection{.Socket = NetworkSocket(std::move(accepted))};
        {
            const std::lock_guard lock(m_lock);
            // The connection lives in this turn of the loop. The pointer is set and cleared under
            // the lock, so that Send does not find one that is gone.
            m_connection = &connection;
        }
        try {
            Serve(connection);
        } catch (const std::exception& failure) {
            HVLogger::DebugFmt("LocalServer::The connection has ended: {}", failure.what());
        }
        const std::lock_guard lock(m_lock);
        m_connection = nullptr;
    }
}

void LocalServer::Serve(Connection& connection) {
    for (Bytes payload;;) {
        // Waits without the lock; otherwise no other thread could send while the client is silent.
        ReadPayload(connection.Socket, payload, m_stop);
        if (payload.empty()) continue;  // a heartbeat
        const std::lock_guard lock(m_lock);
        const Ref<Message> message =
            connection.Reader.Read(payload, m_session->Serializer, *connection.Cipher);
        Handle(connection, *message);
    }
}

void LocalServer::Handle(Connection& connection, Message& message) {
    // What the client has is not sent again.
    std::deque<Ref<Message>>& unconfirmed = m_session->Unconfirmed;
    // A number confirms all up to it: with 4, 5 and 6 waiting, a message that carries 5 removes 4
    // and 5.
    while (!unconfirmed.empty() &&
           unconfirmed.front()->ServerSequenceNumber <= message.ServerSequenceNumber) {
        unconfirmed.pop_front();
    }
    if (NetworkSettings::NotSessionedMessageTypes().contains(message.Type())) {
        return HandleOpening(connection, message);
    }
    if (message.ClientSequenceNumber != Message::NOT_ENUMERATED_MESSAGE) {
        // After 7 has been handled, a repeated 6 or 7 is dropped, so no request is carried out
        // twice. Messages without a number skip this check.
        if (message.ClientSequenceNumber <= m_session->LastClientNumber) return;  // it came before a cut
        // Raised before the answer is sent, because WriteInSession puts this number into it as the
        // confirmation.
        m_session->LastClientNumber = message.ClientSequenceNumber;
    }
    if (const Ref<Message> answer = AnswerTo(message)) Send(answer);
}

Ref<Message> LocalServer::AnswerTo(Message& request) {
    const auto answer = m_answers.find(request.Type());
    if (answer == m_answers.end()) {
        HVLogger::InfoFmt("LocalServer::Nobody answers {}", request);
        return nullptr;
    }
    try {
        // An answer that throws is logged and counts as none, so the connection goes on.
        return answer->second(request);
    } catch (...) {
        HVLogger::Exception("LocalServer::An answer failed",
                            {{CEParamNameS::MessageClass, request.recordType().Name}},
                            std::current_exception());
        return nullptr;
    }
}

void LocalServer::HandleOpening(Connection& connection, Message& request) {
    if (IsLogin(request)) {
        // A login starts afresh and drops all unconfirmed messages. A restore keeps the session,
        // which is its whole purpose.
        m_session = std::make_unique<Session>();
        connection.HasSession = false;
    }
    const Ref<Message> answer = AnswerTo(request);
    if (!answer) return;
    const auto* const confirmation = dynamic_cast<const ConfirmationMessage*>(answer.get());
    // Only a ConfirmationMessage can refuse. Any other answer counts as agreement.
    const bool isAgreed = !confirmation || confirmation->Confirm();
    // Tells the client the last of its messages that arrived, so it can know which ones to repeat.
    if (isAgreed && IsRestore(request)) answer->ClientSequenceNumber = m_session->LastClientNumber;
    Write(connection, *answer);
    if (!isAgreed) return;

    if (m_sessionKey && dynamic_cast<const WelcomeMessage*>(answer.get())) {
        // The new cipher comes after the write above, so the welcome itself still goes out under
        // the old one.
        connection.Cipher = std::make_shared<DESNetworkCryptoProvider>(*m_sessionKey);
    }
    if ((!IsLogin(request) && !IsRestore(request)) || connection.HasSession) return;
    connection.HasSession = true;
    if (m_session->Unconfirmed.empty()) return;
    m_session->Serializer.Clear();  // entities in messages that got lost have to travel again
    // They stay in Unconfirmed, so another cut before the client confirms them sends them once
    // more.
    for (const Ref<Message>& lost : m_session->Unconfirmed) WriteInSession(connection, *lost);
}

void LocalServer::Send(Ref<Message> message) {
    const std::lock_guard lock(m_lock);
    message->ServerSequenceNumber = ++m_session->LastNumber;
    // Queued even without a connection; the message then goes out once a session is restored.
    m_session->Unconfirmed.push_back(message);
    if (m_connection && m_connection->HasSession) WriteInSession(*m_connection, *message);
}

void LocalServer::WriteInSession(Connection& connection, Message& message) {
    // Set at each writing, so a message sent again carries the present confirmation and not the
    // one from its first time.
    message.ClientSequenceNumber = m_session->LastClientNumber;
    Write(connection, message);
}

void LocalServer::Write(Connection& connection, const Message& message) {
    std::this_thread::sleep_for(m_faults.Delay);
    const std::span<const std::uint8_t> frame =
        connection.Writer.Write(message, m_session->Serializer, *connection.Cipher);
    // Holds back a copy of the frame until the next one has gone out: A, B, C, D arrive as B, A,
    // D, C. A last frame without a successor stays here.
    if (m_faults.SwapsFrames && connection.HeldBack.empty()) {
        connection.HeldBack.assign(frame.begin(), frame.end());
        return;
    }
    WriteBytes(connection, frame);
    if (m_faults.RepeatsFrames) WriteBytes(connection, frame);
    // Empties HeldBack. With nothing held back this writes nothing.
    WriteBytes(connection, std::exchange(connection.HeldBack, {}));
}

/// A lost connection is no failure of the caller; the thread that serves it finds out by itself.
void LocalServer::WriteBytes(Connection& connection, std::span<const std::uint8_t> bytes) {
    while (!bytes.empty()) {
        if (m_bytesUntilCut == 0) {
            // Cleared, so that one cut is made and the next connection is not cut as well. The
            // write below then fails on the closed socket and ends the loop.
            m_bytesUntilCut.reset();
            connection.Socket.Shutdown();
        }
        // 0 means no limit for a single write.
        const std::size_t most = m_faults.BytesPerWrite > 0 ? m_faults.BytesPerWrite : bytes.size();
        const std::size_t left = m_bytesUntilCut ? *m_bytesUntilCut : bytes.size();
        // Never goes past the cut: with 10 bytes left and 4 per write, 4, 4 and 2 are written. The
        // cut itself follows only when there is another byte to write.
        const std::size_t count = std::min({most, left, bytes.size()});
        try {
            connection.Socket.Write(bytes.first(count), kWriteTimeout, m_stop);
        } catch (const Exception& failure) {
            HVLogger::DebugFmt("LocalServer::The connection is lost: {}", failure.Message());
            return connection.Socket.Shutdown();
        }
        bytes = bytes.subspan(count);
        if (m_bytesUntilCut) *m_bytesUntilCut -= static_cast<int>(count);
    }
}

void LocalServer::SetSessionKey(Bytes key) {
    const std::lock_guard lock(m_lock);
    // Takes effect with the next welcome; a connection already past it keeps its cipher.
    m_sessionKey = std::move(key);
}

void LocalServer::SetFaults(Faults faults) {
    const std::lock_guard lock(m_lock);
    m_faults = faults;
}

void LocalServer::CutAfter(int bytes) {
    const std::lock_guard lock(m_lock);
    // With 0 the connection is cut before the next byte. Repeated frames and raw bytes count too.
    m_bytesUntilCut = bytes;
}

void LocalServer::SendRaw(std::span<const std::uint8_t> bytes) {
    const std::lock_guard lock(m_lock);
    // Skips numbering, cipher, delay and swapping, but the limit per write and the cut still
    // apply. Without a connection the bytes are dropped, not queued.
    if (m_connection) WriteBytes(*m_connection, bytes);
}

}  // namespace zarn::net
