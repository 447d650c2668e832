/*
 * Accepts clients on one thread, reads each of them on another, and passes their messages on with
 * the servers' lock held. A frame goes from Serve to Handle, where Intercept comes first, then
 * Open for messages that need no session, then the session's Accept, and last the time request or
 * the service. The list of visitors belongs to the accepting thread: a reader reports its end
 * through HasLeft, and is removed when accept4 next returns.
 */
#include "server/net/Gateway.h"

#include <sys/socket.h>

#include <functional>
#include <ranges>

#include "core/logging/HVLogger.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/threads/CurrentThread.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::server {
namespace {

/// A connection takes two descriptors and two threads, and a process has few of both.
constexpr std::size_t kMostVisitors = 150;

// Both times are shifted alike, so their difference is the time that the request spent here:
// received at 1000 and answered at 1040, with 500 ahead, it gives 1500 and 1540.
void TellTime(Session& session, const TimeSyncRequest& request, Milliseconds received, Milliseconds ahead) {
    TimeSyncAnswer answer;
    answer.RequestId = request.RequestId;
    answer.ReceiveTimestamp = (received + ahead).count();
    answer.SendTimestamp = (Now() + ahead).count();
    session.SendAside(answer);
}

}  // namespace

Gateway::Gateway(Service& service, std::mutex& lock, int wantedPort)
    : m_service(service),
      m_lock(lock),
      m_listener(net::ListenOnLoopback(wantedPort)),
      m_port(net::PortOf(m_listener)),
      m_accepting([this] { AcceptAll(); }) {}

Gateway::~Gateway() {
    // This wakes accept4, which then fails with EINVAL. The lock must not be held by whoever
    // destroys the gateway, because the accepting thread and the readers may need it before they
    // can be joined.
    shutdown(m_listener.Get(), SHUT_RDWR);
    m_accepting.join();
    for (Visitor& visitor : m_visitors) visitor.Line.Cut();
}

void Gateway::AcceptAll() {
    CurrentThread::SetName("Gateway");
    for (;;) {
        net::Descriptor accepted(accept4(m_listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (!accepted && errno == EINVAL) return;  // it has been shut down
        // Done before the failure is looked at, since visitors who have left may hold the very
        // descriptors that are lacking.
        m_visitors.remove_if([](const Visitor& visitor) { return visitor.HasLeft.load(); });
        if (!accepted) {
            std::this_thread::sleep_for(Milliseconds(50));  // the process has no descriptor left
        } else if (HasRoom()) {
            HVSafeInvoke([&] { Receive(std::move(accepted)); });
        }
    }
}

/// Where there are many, one has to go: who has not logged in, or else who has been silent for the longest
/// time. He can come back to his session.
bool Gateway::HasRoom() {
    if (m_visitors.size() < kMostVisitors) return true;
    const std::lock_guard lock(m_lock);
    const auto silence = [](const Visitor& visitor) {
        return visitor.Line.CarriesSession && visitor.Line.Named ? visitor.Line.Named->Silence()
                                                                 : Milliseconds::max();
    };
    // Who has been sent away stays in the list until his reader has ended, and must not be chosen
    // a second time. If nobody else is left, the new client is turned away.
    auto there = m_visitors | std::views::filter(std::not_fn(&Visitor::IsSentAway));
    const auto quietest = std::ranges::max_element(there, {}, silence);
    if (quietest == there.end()) return false;
    quietest->IsSentAway = true;
    quietest->Line.Cut();
    return true;
}

void Gateway::Receive(net::Descriptor socket) {
    // The reader keeps a reference to the visitor, so he has to be in the list first; a std::list
    // does not move its members when others come or go.
    Visitor& visitor = m_visitors.emplace_back(std::move(socket));
    try {
        visitor.Reader = std::jthread([this, &visitor] {
            Serve(visitor.Line);
            visitor.HasLeft = true;
        });
    } catch (const std::system_error&) {
        // Without a reader nobody would ever set HasLeft, and the visitor would keep his place.
        m_visitors.pop_back();
        throw;
    }
}

void Gateway::Serve(Connection& connection) {
    CurrentThread::SetName("Connection");
    try {
        for (net::Bytes payload;;) {
            connection.ReadPayload(payload);
            if (payload.empty()) continue;  // a heartbeat
            // The wait for the lock would pass for the line's delay, and put the client's clock off.
            const Milliseconds received = Now();
            std::unique_lock turn(m_turn);
            const std::lock_guard lock(m_lock);
            turn.unlock();
            Handle(connection, *connection.Decode(payload), received);
        }
    } catch (const ProtocolException& failure) {
        HVLogger::Warning("Server::A client is sent away: " + failure.Message());
    } catch (const std::exception& failure) {
        HVLogger::InfoFmt("Server::A connection has ended: {}", failure.what());
    }
    connection.Close();
    // The lock from the loop is already free here, also after an exception, so it can be taken
    // again.
    const std::lock_guard lock(m_lock);
    if (const auto session = std::exchange(connection.Named, nullptr)) session->Detach(connection);
}

void Gateway::Handle(Connection& connection, Message& message, Milliseconds received) {
    if (Intercept && Intercept(connection, message)) return;
    if (net::NetworkSettings::NotSessionedMessageTypes().contains(message.Type())) {
        return m_service.Open(connection, message);
    }
    if (!connection.CarriesSession) {
        throw ProtocolException(fmt::format("{} has come without a session", message.recordType().Name));
    }
    // A pointer of its own keeps the session alive while the message is handled, even if the
    // connection lets go of it meanwhile.
    const std::shared_ptr<Session> session = connection.Named;
    if (!session->Accept(message)) return;
    if (const auto* request = As<TimeSyncRequest>(message))
        return TellTime(*session, *request, received, m_service.Ahead());
    m_service.Handle(*session, message);
}

}  // namespace zarn::server
