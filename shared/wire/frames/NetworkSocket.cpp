/*
 * Opens TCP connections and loopback listeners, and moves bytes through a connected socket with
 * time limits and a way to stop from another thread. Connect yields a non-blocking descriptor,
 * which a NetworkSocket then takes over. Read and Write try the system call first and turn to Wait
 * only when the kernel answers EAGAIN. Wait polls the socket together with the eventfd of a Stop,
 * so a request wakes it at once. The times of the last traffic are atomic, since other threads may
 * ask for them.
 */
#include "shared/wire/frames/NetworkSocket.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <random>

#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using Clock = std::chrono::steady_clock;

[[noreturn]] void Fail(const std::string& action, int systemError) {
    throw SocketException(action, FromSystemError(systemError));
}

struct AddressList {
    AddressList(const std::string& host, int port) {
        // The family stays 0, which is AF_UNSPEC, so both IPv4 and IPv6 addresses may come back.
        const addrinfo hints{.ai_socktype = SOCK_STREAM};
        // ListenOnLoopback binds to IPv4 only and Connect tries one address, so a localhost
        // resolved to ::1 would miss such a listener.
        const char* const wanted = strcasecmp(host.c_str(), "localhost") == 0 ? "127.0.0.1" : host.c_str();
        const int result = getaddrinfo(wanted, std::to_string(port).c_str(), &hints, &First);
        if (result == EAI_NONAME || result == EAI_NODATA) {
            throw SocketException("Looking for " + host, NetworkSocketErrors::HostNotFound);
        }
        if (result != 0) throw IOException(fmt::format("Looking for {}: {}", host, gai_strerror(result)));
    }
    ~AddressList() { freeaddrinfo(First); }
    AddressList(const AddressList&) = delete;
    addrinfo* First = nullptr;
};

NetworkAddress ToAddress(const sockaddr* address, socklen_t size) {
    char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
    // The numeric flags avoid a reverse name lookup. On failure the buffers stay empty, which
    // gives an empty host and port 0.
    getnameinfo(address, size, host, sizeof(host), port, sizeof(port), NI_NUMERICHOST | NI_NUMERICSERV);
    return {host, std::atoi(port)};
}

// The system's numbers cannot simply be cast: AF_INET6 is 10 on Linux, but servers are told 23.
AddressFamily FamilyOf(const sockaddr_storage& address) {
    switch (address.ss_family) {
        case AF_INET:
            return AddressFamily::InterNetwork;
        case AF_INET6:
            return AddressFamily::InterNetworkV6;
        default:
            return AddressFamily::Unknown;
    }
}

}  // namespace

int LastingPort() {
    std::random_device chance;
    return std::uniform_int_distribution(20'000, 32'000)(chance);
}

Descriptor ListenOnLoopback(int wantedPort) {
    Descriptor listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    const int yes = 1;  // also where connections of the last run still linger
    setsockopt(listener.Get(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    const auto takes = [&](int port) {
        const sockaddr_in address{.sin_family = AF_INET,
                                  .sin_port = htons(static_cast<std::uint16_t>(port)),
                                  .sin_addr = {htonl(INADDR_LOOPBACK)}};
        return bind(listener.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
    };
    // A failed bind leaves the socket unbound, so the same descriptor serves for every attempt:
    // the wanted port, then up to 100 random ones, and at last port 0, which lets the system
    // choose. PortOf tells which one it became.
    bool hasPort = wantedPort > 0 && takes(wantedPort);
    for (int i = 0; i < 100 && !hasPort; ++i) hasPort = takes(LastingPort());
    const bool isListening = (hasPort || takes(0)) && listen(listener.Get(), SOMAXCONN) == 0;
    if (!isListening) throw SocketException("Listening", FromSystemError(errno));
    return listener;
}

int PortOf(const Descriptor& listener) {
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    getsockname(listener.Get(), reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

Descriptor::~Descriptor() {
    if (m_number >= 0) close(m_number);
}

Stop::Stop() : m_signal(eventfd(0, EFD_CLOEXEC)) {
    if (!m_signal) Fail("Making a signal", errno);
}

void Stop::Request() {
    // The flag comes before the signal, so that a thread woken by the signal finds it set. Nobody
    // reads the eventfd empty, so it stays readable and later waits end too.
    m_requested = true;
    eventfd_write(m_signal.Get(), 1);
}

NetworkSocket::NetworkSocket(Descriptor socket)
    : m_socket(std::move(socket)),
      m_timeLastReceived(TimeUtils::GetMilliTicks()),
      m_timeLastSent(m_timeLastReceived.load()) {
    const int on = 1;  // a request is not held back to join the next one
    setsockopt(m_socket.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
}

std::vector<std::string> NetworkSocket::Resolve(const std::string& host) {
    const AddressList addresses(host, 0);
    std::vector<std::string> numbers;
    for (const addrinfo* address = addresses.First; address; address = address->ai_next) {
        numbers.push_back(ToAddress(address->ai_addr, address->ai_addrlen).Host.Str());
    }
    return numbers;
}

Descriptor NetworkSocket::Connect(const std::string& host, int port, Milliseconds timeout, const Stop& stop) {
    const AddressList addresses(host, port);
    // Only the first address is tried; a successful lookup has at least one.
    const addrinfo& address = *addresses.First;
    const std::string action =
        fmt::format("Connecting to {} ({})", host, ToAddress(address.ai_addr, address.ai_addrlen).ToString());
    Descriptor socket(::socket(address.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (!socket) Fail("Making a socket", errno);
    if (connect(socket.Get(), address.ai_addr, address.ai_addrlen) == 0) return socket;
    if (errno != EINPROGRESS) Fail(action, errno);
    if (!Wait(socket.Get(), POLLOUT, timeout, stop)) Fail(action, ETIMEDOUT);
    // POLLOUT also comes when the attempt has failed, so the outcome must be fetched from
    // SO_ERROR. Without this a refused connection would be returned as a good one.
    int result = 0;
    socklen_t size = sizeof(result);
    getsockopt(socket.Get(), SOL_SOCKET, SO_ERROR, &result, &size);
    if (result != 0) Fail(action, result);
    return socket;
}

bool NetworkSocket::Wait(int socket, short event, std::optional<Milliseconds> timeout, const Stop& stop) {
    const Clock::time_point end = Clock::now() + timeout.value_or(Milliseconds(0));
    for (;;) {
        if (stop.IsRequested()) throw TerminatedException("The connection is being ended");
        // Rounding up matters: with 0.4 ms left, cutting down to 0 would end the wait too early. A
        // time already past becomes 0, which still polls once, since a negative number would make
        // poll wait forever.
        const Milliseconds left =
            std::max(std::chrono::ceil<Milliseconds>(end - Clock::now()), Milliseconds(0));
        pollfd waits[] = {{socket, event, 0}, {stop.m_signal.Get(), POLLIN, 0}};
        const int ready = poll(waits, 2, timeout ? static_cast<int>(left.count()) : -1);
        if (ready < 0 && errno != EINTR) Fail("Waiting for the socket", errno);
        // Errors and hang-ups count as ready too; the caller's next system call reports them. If
        // only the stop signal fired, the loop goes round and throws at its top.
        if (ready > 0 && waits[0].revents != 0) return true;
        if (ready == 0) return false;
    }
}

// The descriptor stays open, so its number cannot be given to another file while other threads
// still use it.
void NetworkSocket::Shutdown() { shutdown(m_socket.Get(), SHUT_RDWR); }

void NetworkSocket::Read(std::span<std::uint8_t> bytes, Milliseconds timeout, const Stop& stop) {
    // The limit covers the whole span, not each recv: after 100 s of a 180 s limit, the next wait
    // gets 80 s.
    const Clock::time_point end = Clock::now() + timeout;
    const std::size_t length = bytes.size();
    while (!bytes.empty()) {
        const ssize_t count = recv(m_socket.Get(), bytes.data(), bytes.size(), 0);
        // The span is not empty here, so 0 can only mean that the peer has closed its side.
        if (count == 0) throw SocketException("Reading", NetworkSocketErrors::ConnectionReset);
        if (count > 0) {
            m_timeLastReceived = TimeUtils::GetMilliTicks();
            bytes = bytes.subspan(count);
        } else if (errno == EAGAIN) {
            if (Wait(m_socket.Get(), POLLIN, std::chrono::ceil<Milliseconds>(end - Clock::now()), stop))
                continue;
            throw TimeoutException(
                fmt::format("Read operation is aborted, the waiting time has expired (length={}, "
                            "remaining length={})",
                            length, bytes.size()));
        } else if (errno != EINTR) {
            Fail("Reading", errno);
        }
    }
}

void NetworkSocket::Write(std::span<const std::uint8_t> bytes, Milliseconds timeout, const Stop& stop) {
    const Clock::time_point end = Clock::now() + timeout;
    while (!bytes.empty()) {
        // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE and by default
        // end the process; this way it gives EPIPE.
        const ssize_t count = send(m_socket.Get(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count >= 0) {
            m_timeLastSent = TimeUtils::GetMilliTicks();
            bytes = bytes.subspan(count);
        } else if (errno == EAGAIN) {
            if (!Wait(m_socket.Get(), POLLOUT, std::chrono::ceil<Milliseconds>(end - Clock::now()), stop)) {
                // Running out of time is a SocketException with TimedOut here, but a
                // TimeoutException in Read. Part of the bytes may already have been sent.
                Fail("Writing", ETIMEDOUT);
            }
        } else if (errno != EINTR) {
            Fail("Writing", errno);
        }
    }
}

void NetworkSocket::WaitForData(const Stop& stop) const { Wait(m_socket.Get(), POLLIN, std::nullopt, stop); }

NetworkConnectionStatus NetworkSocket::ConnectionStatus() const {
    sockaddr_storage peer{};
    socklen_t size = sizeof(peer);
    if (getpeername(m_socket.Get(), reinterpret_cast<sockaddr*>(&peer), &size) != 0) {
        return NetworkConnectionStatus::TcpClientDisconnected;
    }
    // Looking at the next byte cannot be confused by the thread that reads.
    char next = 0;
    // A result of 0 means that the peer has closed, and EAGAIN that the line is merely quiet. The
    // peeked byte stays for the reader.
    const ssize_t count = recv(m_socket.Get(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    const bool isThere = count > 0 || (count < 0 && errno == EAGAIN);
    return isThere ? NetworkConnectionStatus::Connected : NetworkConnectionStatus::ConnectionBroken;
}

NetworkInfo NetworkSocket::Info() const {
    NetworkInfo info;
    sockaddr_storage address{};
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof(address);
    if (getpeername(m_socket.Get(), plain, &size) == 0) info.RemoteEndPoint = ToAddress(plain, size);
    // getpeername has overwritten the size with the length of the peer's address, so it must be
    // reset before the buffer is used again.
    size = sizeof(address);
    if (getsockname(m_socket.Get(), plain, &size) == 0) info.LocalEndPoint = ToAddress(plain, size);
    info.AddressFamily = FamilyOf(address);
    return info;
}

}  // namespace zarn::net
