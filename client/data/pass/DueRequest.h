#pragma once
#include <functional>

#include "core/tasks/TaskUtils.h"
#include "platform/tasks/Waits.h"

namespace zarn {

/// Asks for what is due, and may be told so in every frame: it asks once at a time, and pauses before it asks
/// again.
class DueRequest {
 public:
    using Request = std::function<Task<>(CancellationToken)>;

    /// Its owner ends the token before it ends itself.
    void Ask(Request request, CancellationToken token) {
        if (!m_isBusy) TaskUtils::HVForgetWithCancelling(AskAndPause(std::move(request), std::move(token)));
    }

 private:
    static constexpr Seconds kPause{10};

    Task<> AskAndPause(Request request, CancellationToken token) {
        m_isBusy = true;
        const Subscription end([this] { m_isBusy = false; });
        co_await request(token);
        co_await Delay(kPause, token);
    }

    bool m_isBusy = false;
};

}  // namespace zarn
