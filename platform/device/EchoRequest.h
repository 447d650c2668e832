#pragma once
#include <atomic>
#include <memory>
#include <string>

namespace zarn {

/// Sends one echo request to a host and waits for the answer in the background. A host that is silent, or a
/// system that lets no application ping, never gets done: who asks keeps his own time.
class EchoRequest {
 public:
    explicit EchoRequest(const std::string& host);

    bool IsDone() const { return m_answer->Milliseconds >= 0; }
    /// From the request to the answer.
    int TimeInMs() const { return m_answer->Milliseconds; }

 private:
    struct Answer {
        std::atomic<int> Milliseconds = -1;
    };
    static void Ask(const std::string& host, Answer& answer);

    std::shared_ptr<Answer> m_answer = std::make_shared<Answer>();
};

}  // namespace zarn
