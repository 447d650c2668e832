#pragma once
#include <concepts>
#include <functional>
#include <tuple>
#include <vector>

#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Task.h"

// What a task can wait for. Each wait ends at once, with OperationCanceledException, when its token is
// cancelled:
//
//     co_await NextFrame(token);
//     co_await Delay(500ms, token);
//     co_await WaitUntil([&] { return m_ready; }, token);

namespace zarn {

/// Waits for the next passing of a point of the frame.
struct NextFrame : detail::FrameWait {
    explicit NextFrame(CancellationToken token = {}, FramePoint point = FramePoint::Update)
        : FrameWait(point, std::move(token)) {}
};

/// Waits for the last point of this frame.
inline NextFrame EndOfFrame(CancellationToken token = {}) {
    return NextFrame(std::move(token), FramePoint::EndOfFrame);
}

struct DelayFrames : detail::FrameWait {
    explicit DelayFrames(int frames, CancellationToken token = {})
        : FrameWait(FramePoint::Update, std::move(token)), m_left(frames) {}

 private:
    bool IsOver(const FrameLoop&) override { return --m_left <= 0; }
    int m_left;
};

/// Waits for the time to pass on a clock, at least until the next frame.
struct Delay : detail::FrameWait {
    explicit Delay(Seconds duration, CancellationToken token = {}, FrameClock clock = FrameClock::Game)
        : FrameWait(FramePoint::Update, std::move(token)), m_duration(duration), m_clock(clock) {}

 private:
    void Begin(const FrameLoop& loop) override { m_end = loop.Now(m_clock) + m_duration; }
    bool IsOver(const FrameLoop& loop) override { return loop.Now(m_clock) >= m_end - Seconds(1e-9); }
    Seconds m_duration, m_end{0};
    FrameClock m_clock;
};

/// Waits until the condition holds; goes on without a delay when it holds already.
template <std::predicate Condition>
struct WaitUntil : detail::FrameWait {
    explicit WaitUntil(Condition condition, CancellationToken token = {},
                       FramePoint point = FramePoint::Update)
        : FrameWait(point, std::move(token)), m_condition(std::move(condition)) {}
    bool await_ready() { return FrameWait::await_ready() || m_condition(); }

 private:
    bool IsOver(const FrameLoop&) override { return m_condition(); }
    Condition m_condition;
};

template <std::predicate Condition>
auto WaitWhile(Condition condition, CancellationToken token = {}) {
    return WaitUntil([condition = std::move(condition)] { return !condition(); }, std::move(token));
}

/// Waits for a task that goes on by itself: cancelling ends only the wait.
template <class T>
Task<T> WithCancellation(Task<T> task, CancellationToken token) {
    if (task.IsDone() || !token.CanBeCancelled()) co_return co_await std::move(task);
    auto either = std::make_shared<TaskCompletionSource<>>();
    const Subscription cancelling = token.Register([either] { either->TrySetCanceled(); });
    Forget([](Task<T> running, std::shared_ptr<TaskCompletionSource<>> end) -> Task<> {
        try {
            co_await running;
        } catch (...) {  // thrown below, out of the task itself
        }
        end->TrySetResult();
    }(task, either));
    co_await either->Task();
    co_return co_await std::move(task);
}

/// Ends when all of the tasks have, or as soon as one fails.
Task<> WhenAll(std::vector<Task<>> tasks);

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    std::vector<Task<>> ends;
    for (const Task<T>& task : tasks) ends.push_back([](Task<T> one) -> Task<> { co_await one; }(task));
    co_await WhenAll(std::move(ends));
    std::vector<T> results;
    for (Task<T>& task : tasks) results.push_back(co_await std::move(task));
    co_return results;
}

}  // namespace zarn
