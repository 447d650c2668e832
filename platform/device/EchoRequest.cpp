#include "platform/device/EchoRequest.h"

#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

namespace zarn {
namespace {

constexpr std::chrono::milliseconds kLongestWait(5000);
constexpr in_port_t kUnusedPort = 33434;

/// Where this user may not send echo requests, a datagram to a port that nobody listens on does as well: the
/// host answers that nobody does.
int OpenSocket(sockaddr_in& address) {
    const int echo = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP);
    if (echo >= 0) return echo;
    address.sin_port = htons(kUnusedPort);
    return socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_UDP);
}

}  // namespace

EchoRequest::EchoRequest(const std::string& host) {
    std::thread([host, answer = m_answer] { Ask(host, *answer); }).detach();
}

/// The system fills in the number and the checksum of the request, and gives this socket its own answer only.
void EchoRequest::Ask(const std::string& host, Answer& answer) {
    addrinfo hints{};
    hints.ai_family = AF_INET;
    addrinfo* address = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &hints, &address) != 0) return;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> found(address, &freeaddrinfo);
    const int socket = OpenSocket(reinterpret_cast<sockaddr_in&>(*address->ai_addr));
    if (socket < 0) return;

    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    icmphdr request{};
    request.type = ICMP_ECHO;
    pollfd wait{socket, POLLIN, 0};
    const bool isAnswered = connect(socket, address->ai_addr, address->ai_addrlen) == 0 &&
                            send(socket, &request, sizeof(request), 0) == sizeof(request) &&
                            poll(&wait, 1, static_cast<int>(kLongestWait.count())) > 0;
    if (isAnswered) {
        const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
        answer.Milliseconds = static_cast<int>(time.count());
    }
    close(socket);
}

}  // namespace zarn
