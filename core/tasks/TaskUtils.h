#pragma once
#include <functional>
#include <memory>
#include <source_location>
#include <utility>

#include "core/tasks/SafeInvoke.h"
#include "platform/reactive/Observable.h"
#include "platform/tasks/AsyncSequence.h"
#include "platform/tasks/Task.h"

/// The ways to run work that nobody awaits, so that no failure is lost, and to wait for what ends with a
/// callback.
namespace zarn::TaskUtils {

namespace detail {

enum class Cancelling { IsFailure, IsSilent };

/// Of the failure that is being handled.
void LogFailure(Cancelling cancelling, const std::source_location& where);

template <class T>
Task<> LogFailureOf(Task<T> task, Cancelling cancelling, std::source_location where) {
    try {
        co_await std::move(task);
    } catch (const AbandonedException&) {
    } catch (...) {
        LogFailure(cancelling, where);
    }
}

Task<> Keep(Subscription subscription, CancellationToken token);

/// The values of a stream that come while somebody waits for one; the others are dropped.
template <class T>
AsyncSequence<T> ValuesOf(Observable<T> stream, CancellationToken token) {
    TaskCompletionSource<T> next;
    const Subscription values = stream.Subscribe([&next](const T& value) { next.TrySetResult(value); });
    const Subscription end = token.Register([&next] { next.TrySetCanceled(); });
    for (;;) {
        co_yield co_await next.Task();
        token.ThrowIfCancellationRequested();
        next = TaskCompletionSource<T>();
    }
}
template <class T>
AsyncSequence<T> ValuesOf(AsyncSequence<T> sequence, const CancellationToken&) {
    return sequence;
}

template <class Source, class Function>
Task<> ForEachValue(Source source, Function function, CancellationToken token) {
    return ForEach(ValuesOf(std::move(source), token), [function, token](auto value) {
        token.ThrowIfCancellationRequested();
        return function(std::move(value), token);
    });
}

}  // namespace detail

/// Lets the task run and logs what it throws as the caller's failure. `owner` lives until the task has ended.
template <class T>
void HVForget(Task<T> task, std::shared_ptr<const void> owner = nullptr,
              std::source_location where = std::source_location::current()) {
    Forget(detail::LogFailureOf(std::move(task), detail::Cancelling::IsFailure, where), std::move(owner));
}
/// Like HVForget, but a cancelled task ends silently.
template <class T>
void HVForgetWithCancelling(Task<T> task, std::shared_ptr<const void> owner = nullptr,
                            std::source_location where = std::source_location::current()) {
    Forget(detail::LogFailureOf(std::move(task), detail::Cancelling::IsSilent, where), std::move(owner));
}

/// Holds the subscription until the token is cancelled.
inline void KeepUntilCancelled(Subscription subscription, CancellationToken token) {
    HVForget(detail::Keep(std::move(subscription), std::move(token)));
}

/// Calls the action with every value of the stream, until the subscription ends or the token is cancelled.
template <class T, class Action>
Subscription HVSubscribe(const Observable<T>& stream, Action action) {
    return stream.Subscribe([action](const T& value) { HVSafeInvoke(action, value); });
}
template <class T, class Action>
void HVSubscribe(const Observable<T>& stream, Action action, CancellationToken token) {
    KeepUntilCancelled(HVSubscribe(stream, std::move(action)), std::move(token));
}
/// Calls the action with every value of a sequence, whose failure ends it and is logged. It should hold the
/// same token, so that it ends without delay.
template <class T, class Action>
void HVSubscribe(AsyncSequence<T> sequence, Action action, CancellationToken token) {
    const auto call = [action](T value, const CancellationToken&) { HVSafeInvoke(action, value); };
    HVForgetWithCancelling(detail::ForEachValue(std::move(sequence), call, std::move(token)));
}
template <class T, class Action>
Subscription HVSubscribe(AsyncSequence<T> sequence, Action action) {
    const auto end = std::make_shared<CancellationTokenSource>();
    HVSubscribe(std::move(sequence), std::move(action), end->Token());
    return Subscription([end] { end->Cancel(); });
}

// These take a stream or a sequence and await `function(value, token)` before they take the next value. What
// a stream brings meanwhile is dropped. A sequence should hold the same token, so that it ends without
// delay.

/// A failure ends it and is logged, a cancellation too.
template <class Source, class Function>
void HVSubscribeAwait(Source source, Function function, CancellationToken token) {
    HVForget(detail::ForEachValue(std::move(source), std::move(function), std::move(token)));
}
/// A cancellation ends it silently.
template <class Source, class Function>
void HVSubscribeAwaitWithCancelling(Source source, Function function, CancellationToken token) {
    HVForgetWithCancelling(detail::ForEachValue(std::move(source), std::move(function), std::move(token)));
}
template <class Source, class Function>
void HVSubscribeAwaitSuppressCancellationThrow(Source source, Function function, CancellationToken token) {
    HVSubscribeAwaitWithCancelling(std::move(source), std::move(function), std::move(token));
}

/// Shared between who waits and who ends the wait.
template <class T = void>
using SharedCompletion = std::shared_ptr<TaskCompletionSource<T>>;

inline constexpr int DefaultTimeoutInMs = 5000;

/// Waits for an operation that ends by completing the source it is given. It fails with HVTimeoutException
/// when that takes too long in game time; a limit of 0 is none.
Task<> FromCallback(std::function<void(SharedCompletion<>)> run, CancellationToken token = {},
                    int timeoutInMs = DefaultTimeoutInMs);

/// Why a wait came to its end before the operation did.
std::exception_ptr ReasonOfEnd(const CancellationToken& token, int timeoutInMs);

/// Ends a completion source when the caller's token is cancelled or the time is over, for as long as this
/// object is kept. Time is real time here.
struct CtsWithTimeout {
    CancellationTokenSource Cts;  // cancelled when the time is over
    CompositeDisposable Ends;
};

template <class T>
[[nodiscard]] CtsWithTimeout CreateCtsWithTimeout(SharedCompletion<T> tcs, CancellationToken token = {},
                                                  int timeoutInMs = DefaultTimeoutInMs) {
    const auto end = [tcs, token, timeoutInMs] { tcs->TrySetException(ReasonOfEnd(token, timeoutInMs)); };
    CtsWithTimeout limit;
    limit.Ends += limit.Cts.Token().Register(end);
    limit.Ends += token.Register(end);
    if (timeoutInMs >= 1) limit.Cts.CancelAfter(std::chrono::milliseconds(timeoutInMs), FrameClock::Real);
    return limit;
}
template <class T>
std::pair<SharedCompletion<T>, CtsWithTimeout> CreateTcsAndCtsWithTimeout(
    CancellationToken token = {}, int timeoutInMs = DefaultTimeoutInMs) {
    auto tcs = std::make_shared<TaskCompletionSource<T>>();
    return {tcs, CreateCtsWithTimeout(tcs, std::move(token), timeoutInMs)};
}

}  // namespace zarn::TaskUtils
