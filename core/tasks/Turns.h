#pragma once
#include "platform/tasks/Waits.h"

namespace zarn {

/// Lets tasks do something one after another. The server, for one, tells its answers apart only by their
/// class, so whoever asks it for the same thing waits for his turn.
class Turns {
 public:
    /// The turn lasts as long as what this gives.
    Task<Subscription> Take(CancellationToken token) {
        co_await WaitWhile([this] { return m_isTaken; }, token);
        m_isTaken = true;
        co_return Subscription([this] { m_isTaken = false; });
    }

 private:
    bool m_isTaken = false;
};

}  // namespace zarn
