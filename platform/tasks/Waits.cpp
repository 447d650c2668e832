#include "platform/tasks/Waits.h"

#include <memory>

#include "platform/tasks/Timers.h"

namespace zarn {

void CancellationTokenSource::CancelAfter(Seconds time, FrameClock clock) {
    // The timer has a source of its own, so that disposing of this one ends it.
    auto timer = std::make_shared<CancellationTokenSource>();
    m_kept += Subscription([timer] { timer->Cancel(); });
    RunAfter(time, [state = m_state] { state->Cancel(); }, timer->Token(), clock);
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    auto end = std::make_shared<TaskCompletionSource<>>();
    auto left = std::make_shared<int>(static_cast<int>(tasks.size()));
    if (tasks.empty()) end->TrySetResult();
    for (Task<>& task : tasks) {
        Forget([](Task<> one, std::shared_ptr<TaskCompletionSource<>> all,
                  std::shared_ptr<int> count) -> Task<> {
            try {
                co_await std::move(one);
                if (--*count == 0) all->TrySetResult();
            } catch (...) {
                all->TrySetException(std::current_exception());
            }
        }(std::move(task), end, left));
    }
    return [](std::shared_ptr<TaskCompletionSource<>> all) -> Task<> { co_await all->Task(); }(end);
}

}  // namespace zarn
