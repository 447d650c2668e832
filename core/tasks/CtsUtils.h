// Ready, but the game does not use it yet.
#pragma once
#include <optional>

#include "platform/reactive/Subscription.h"
#include "platform/tasks/Cancellation.h"

// For work that is stopped and started over: they end what a member holds and leave it empty or fresh.

namespace zarn {

using OptionalCts = std::optional<CancellationTokenSource>;

namespace CtsUtils {

void CancelDisposeAndSetAsNull(OptionalCts& cts);
void CancelDisposeAndSetAsNew(OptionalCts& cts);

}  // namespace CtsUtils

namespace CancellationTokenSourceUtils {

/// Leaves a source alone that was cancelled before, also when it is disposed of already.
void CancelAndDispose(OptionalCts& cts);
/// Like CancelAndDispose, but a failure is logged.
void CancelAndDisposeSafe(OptionalCts& cts);

}  // namespace CancellationTokenSourceUtils

namespace CompositeDisposableUtils {

inline void DisposeAndSetNull(std::optional<CompositeDisposable>& composite) { composite.reset(); }
inline void DisposeAndSetNew(std::optional<CompositeDisposable>& composite) { composite.emplace(); }

}  // namespace CompositeDisposableUtils
}  // namespace zarn
