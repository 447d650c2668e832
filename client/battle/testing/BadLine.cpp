#include "client/battle/testing/BadLine.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>

#include <deque>
#include <random>

namespace zarn::view {
namespace {

using Clock = std::chrono::steady_clock;

int NewSocket() { return socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0); }

sockaddr_in Loopback(int port) {
    return {AF_INET, htons(static_cast<std::uint16_t>(port)), {htonl(INADDR_LOOPBACK)}, {}};
}

/// One direction. An empty piece is the end of the connection.
struct Way {
    int From, To;
    std::deque<std::pair<Clock::time_point, std::string>> Pieces = {};
    bool HasEnded = false;

    void Read(Clock::time_point due) {
        char bytes[1 << 14];
        const auto count = recv(From, bytes, sizeof(bytes), 0);
        HasEnded = count <= 0;
        Pieces.emplace_back(due, HasEnded ? "" : std::string(bytes, count));
    }
};

}  // namespace

BadLine::BadLine(std::chrono::milliseconds delay) : m_delay(delay), m_listener(NewSocket()) {
    sockaddr_in address = Loopback(0);
    socklen_t size = sizeof(address);
    auto* const general = reinterpret_cast<sockaddr*>(&address);
    if (bind(m_listener, general, size) != 0 || listen(m_listener, 4) != 0 ||
        getsockname(m_listener, general, &size) != 0)
        throw IOException("The line cannot listen");
    m_port = ntohs(address.sin_port);
    m_thread = std::jthread([this](std::stop_token stop) { Run(stop); });
}

BadLine::~BadLine() {
    m_thread = {};
    close(m_listener);
}

void BadLine::Run(std::stop_token stop) {
    while (!stop.stop_requested()) {
        pollfd waiting{m_listener, POLLIN, 0};
        if (poll(&waiting, 1, 10) <= 0) continue;
        const int client = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC), server = NewSocket(), on = 1;
        const sockaddr_in address = Loopback(m_serverPort);
        for (const int each : {client, server}) setsockopt(each, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
        m_mustCut = false;
        if (connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0)
            Relay(client, server, stop);
        m_deliveries = 0;
        close(client);
        close(server);
    }
}

void BadLine::Relay(int client, int server, const std::stop_token& stop) {
    std::minstd_rand random;
    std::uniform_real_distribution jitter(0.75, 1.25);
    Way ways[] = {{client, server}, {server, client}};
    while (!stop.stop_requested() && !m_mustCut.exchange(false)) {
        pollfd ends[] = {{ways[0].HasEnded ? -1 : client, POLLIN, 0},
                         {ways[1].HasEnded ? -1 : server, POLLIN, 0}};
        poll(ends, 2, 2);
        for (int i = 0; i < 2; ++i) {
            Way& way = ways[i];
            if (ends[i].revents != 0)
                way.Read(Clock::now() + duration_cast<Clock::duration>(m_delay * jitter(random)));
            for (; !way.Pieces.empty() && way.Pieces.front().first <= Clock::now(); way.Pieces.pop_front()) {
                const std::string& bytes = way.Pieces.front().second;
                if (bytes.empty() || send(way.To, bytes.data(), bytes.size(), MSG_NOSIGNAL) < 0) return;
                m_deliveries += way.To == client;
            }
        }
    }
}

}  // namespace zarn::view
