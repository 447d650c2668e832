#pragma once
#include <functional>
#include <string>
#include <utility>

#include "platform/tasks/Task.h"
#include "platform/tasks/Timers.h"
#include "platform/tasks/Waits.h"

namespace zarn {

/// What a stand-in answers and when: a test sets it before it asks. It always takes one frame at least.
template <class T>
struct Reply {
    T Value{};
    Seconds After{0};
    std::string Failure = "";  // fails with this text instead
    bool Comes = true;         // false: the question is never answered
};

/// What the stand-ins have in common: they answer later, and not any more once they are gone.
class SimulatedService {
 public:
    SimulatedService() = default;
    SimulatedService(const SimulatedService&) = delete;

 protected:
    ~SimulatedService() { m_life.Cancel(); }

    template <class T>
    Task<T> Answer(Reply<T> reply) {
        const CancellationToken life = m_life.Token();
        try {
            if (!reply.Comes) co_await WaitUntil([] { return false; }, life);
            co_await Delay(reply.After, life, FrameClock::Unscaled);
        } catch (const OperationCanceledException&) {
            throw AbandonedException("The phone is gone");
        }
        if (!reply.Failure.empty()) throw InvalidOperationException(reply.Failure);
        co_return std::move(reply.Value);
    }
    void Later(std::function<void()> action, Seconds after = Seconds(0)) {
        RunAfter(after, std::move(action), m_life.Token(), FrameClock::Unscaled);
    }

 private:
    CancellationTokenSource m_life;
};

}  // namespace zarn
