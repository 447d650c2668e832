#include "core/tasks/CtsUtils.h"

#include "core/logging/HVLogger.h"

namespace zarn {
namespace {

/// The source stays in its place until its callbacks have run; one of them may have taken it out.
void End(OptionalCts& cts, bool cancels) {
    if (cts && cancels) cts->Cancel();
    if (cts) cts->Dispose();
}

}  // namespace

void CtsUtils::CancelDisposeAndSetAsNull(OptionalCts& cts) {
    End(cts, true);
    cts.reset();
}

void CtsUtils::CancelDisposeAndSetAsNew(OptionalCts& cts) {
    End(cts, true);
    cts.emplace();
}

void CancellationTokenSourceUtils::CancelAndDispose(OptionalCts& cts) {
    End(cts, cts && !cts->IsCancellationRequested());
    cts.reset();
}

void CancellationTokenSourceUtils::CancelAndDisposeSafe(OptionalCts& cts) {
    try {
        CancelAndDispose(cts);
    } catch (...) {
        HVLogger::Warning("Exception during cancel and dispose CancellationTokenSource",
                          std::current_exception());
    }
    cts.reset();
}

}  // namespace zarn
