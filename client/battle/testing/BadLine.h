#pragma once
#include <atomic>
#include <chrono>
#include <thread>

namespace zarn::view {

/// Stands between a client and a server on loopback, one connection at a time, and delays what passes either
/// way by so long, give or take a quarter.
class BadLine {
 public:
    explicit BadLine(std::chrono::milliseconds delay);
    ~BadLine();

    /// For the client, after LeadTo.
    int Port() const { return m_port; }
    void LeadTo(int serverPort) { m_serverPort = serverPort; }
    /// Breaks the connection, if there is one; what is on its way is lost.
    void Cut() { m_mustCut = true; }
    /// What the server has sent through the present connection, in reads.
    int Deliveries() const { return m_deliveries; }

 private:
    void Run(std::stop_token stop);
    void Relay(int client, int server, const std::stop_token& stop);

    const std::chrono::milliseconds m_delay;
    const int m_listener;
    int m_port = 0;
    std::atomic<int> m_serverPort = 0;
    std::atomic<bool> m_mustCut = false;
    std::atomic<int> m_deliveries = 0;
    std::jthread m_thread;
};

}  // namespace zarn::view
