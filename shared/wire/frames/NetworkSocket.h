#pragma once
#include <atomic>
#include <chrono>
#include <cstdint>
#include <span>

#include <vector>
#include "shared/wire/frames/NetworkAddress.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn::net {

/// A file descriptor that closes itself.
class Descriptor {
 public:
    explicit Descriptor(int number = -1) : m_number(number) {}
    Descriptor(Descriptor&& other) noexcept : m_number(std::exchange(other.m_number, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(m_number, other.m_number);
        return *this;
    }
    ~Descriptor();

    int Get() const { return m_number; }
    explicit operator bool() const { return m_number >= 0; }

 private:
    int m_number;
};

/// By chance, for servers that others find again by it after a restart. Ports from 32768 on are lent to any
/// program that connects to something, and may be gone by then.
int LastingPort();
/// A socket that takes connections from this machine only: on the wanted port where that is free, or else on
/// a lasting one. Throws SocketException.
Descriptor ListenOnLoopback(int wantedPort = 0);
int PortOf(const Descriptor& listener);

/// Ends somebody's waiting from another thread, for good.
class Stop {
 public:
    Stop();
    void Request();
    bool IsRequested() const { return m_requested; }

 private:
    friend class NetworkSocket;
    Descriptor m_signal;
    std::atomic<bool> m_requested = false;
};

/// By the numbers that servers are told.
ENUM(AddressFamily, Unknown = -1, InterNetwork = 2, InterNetworkV6 = 23)

/// The two ends of a connection.
struct NetworkInfo {
    NetworkAddress LocalEndPoint, RemoteEndPoint;
    net::AddressFamily AddressFamily = AddressFamily::Unknown;
};

/// A connected socket. One thread reads and one writes; both wait without using the processor, and each until
/// its Stop is requested, which throws TerminatedException.
class NetworkSocket {
 public:
    using Milliseconds = std::chrono::milliseconds;

    explicit NetworkSocket(Descriptor socket);
    /// The IP addresses of a host. Throws SocketException for an unknown host, IOException where the name
    /// service fails.
    static std::vector<std::string> Resolve(const std::string& host);
    /// Waits for the connection; the host is a name or a number.
    static Descriptor Connect(const std::string& host, int port, Milliseconds timeout, const Stop& stop);

    /// Both sides find the connection ended; whoever uses the socket may still do so.
    void Shutdown();

    /// Fills the whole span. A peer that has closed the connection is an error.
    void Read(std::span<std::uint8_t> bytes, Milliseconds timeout, const Stop& stop);
    void Write(std::span<const std::uint8_t> bytes, Milliseconds timeout, const Stop& stop);
    /// Waits until something can be read, the peer's closing included.
    void WaitForData(const Stop& stop) const;

    NetworkConnectionStatus ConnectionStatus() const;

    // In milli ticks.

    std::int64_t TimeLastReceived() const { return m_timeLastReceived; }
    /// The last time that bytes went through in either direction.
    std::int64_t TimeLastActivity() const {
        return std::max(m_timeLastReceived.load(), m_timeLastSent.load());
    }

    NetworkInfo Info() const;

 private:
    /// False when the time is up; without a time it never is.
    static bool Wait(int socket, short event, std::optional<Milliseconds> timeout, const Stop& stop);

    Descriptor m_socket;
    std::atomic<std::int64_t> m_timeLastReceived, m_timeLastSent;
};

}  // namespace zarn::net
