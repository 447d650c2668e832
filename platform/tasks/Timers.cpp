#include "platform/tasks/Timers.h"

#include "platform/tasks/Waits.h"

namespace zarn {
namespace {

/// `Wait` is made anew from the arguments for every round.
template <class Wait, class... Arguments>
Task<> Repeat(std::function<void()> action, CancellationToken token, Arguments... arguments) {
    try {
        for (;;) {
            co_await Wait(arguments...);
            Guarded("A timer's callback failed", action);
        }
    } catch (const OperationCanceledException&) {
        if (!token.IsCancellationRequested()) throw;
    }
}

}  // namespace

void RunAfter(Seconds time, std::function<void()> action, CancellationToken token, FrameClock clock) {
    Forget([](Seconds wait, std::function<void()> run, CancellationToken stop, FrameClock on) -> Task<> {
        try {
            co_await Delay(wait, stop, on);
        } catch (const OperationCanceledException&) {
            co_return;
        }
        run();
    }(time, std::move(action), std::move(token), clock));
}

Subscription RunEvery(Seconds interval, std::function<void()> action, FrameClock clock) {
    const auto stop = std::make_shared<CancellationTokenSource>();
    Forget(Repeat<Delay>(std::move(action), stop->Token(), interval, stop->Token(), clock));
    return Subscription([stop] { stop->Cancel(); });
}

Subscription RunEveryFrames(int frames, std::function<void()> action) {
    const auto stop = std::make_shared<CancellationTokenSource>();
    Forget(Repeat<DelayFrames>(std::move(action), stop->Token(), frames, stop->Token()));
    return Subscription([stop] { stop->Cancel(); });
}

}  // namespace zarn
