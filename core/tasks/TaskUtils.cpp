#include "core/tasks/TaskUtils.h"

#include "core/logging/HVException.h"
#include "core/parameters/ParamNames.h"
#include "platform/tasks/Timers.h"

namespace zarn::TaskUtils {

void detail::LogFailure(Cancelling cancelling, const std::source_location& where) {
    const std::exception_ptr failure = std::current_exception();
    try {
        std::rethrow_exception(failure);
    } catch (const OperationCanceledException&) {
        if (cancelling == Cancelling::IsFailure) HVLogger::Exception(failure, {}, where);
    } catch (...) {
        HVLogger::Exception(failure, {}, where);
    }
}

Task<> detail::Keep([[maybe_unused]] Subscription subscription, CancellationToken token) {
    TaskCompletionSource<> cancelled;
    const Subscription end = token.Register([&cancelled] { cancelled.TrySetResult(); });
    co_await cancelled.Task();
}

std::exception_ptr ReasonOfEnd(const CancellationToken& token, int timeoutInMs) {
    if (token.IsCancellationRequested()) {
        return std::make_exception_ptr(OperationCanceledException("The operation was cancelled"));
    }
    const ParamsPairList parameters{{CEParamNameI::TimeoutMs, timeoutInMs}};
    return std::make_exception_ptr(HVTimeoutException("HVTimeoutException", parameters));
}

Task<> FromCallback(std::function<void(SharedCompletion<>)> run, CancellationToken token, int timeoutInMs) {
    // Only the operation and the timer keep the source: when both have dropped it, the wait is abandoned.
    auto tcs = std::make_shared<TaskCompletionSource<>>();
    const Task<> ended = tcs->Task();
    const Subscription cancel = token.Register([weak = std::weak_ptr(tcs)] {
        if (const auto waiting = weak.lock()) waiting->TrySetCanceled();
    });
    CancellationTokenSource timer;
    const Subscription stopTimer([&timer] { timer.Cancel(); });
    if (timeoutInMs >= 1) {
        const auto end = [tcs, timeoutInMs] { tcs->TrySetException(ReasonOfEnd({}, timeoutInMs)); };
        RunAfter(std::chrono::milliseconds(timeoutInMs), end, timer.Token());
    }
    run(std::move(tcs));
    co_await ended;
}

}  // namespace zarn::TaskUtils
