#pragma once
#include <functional>

#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Clock.h"

// Callbacks at their time. A failure of one is reported, and a repeating one goes on.

namespace zarn {

/// Calls the action when the time has passed, in a later frame, unless the token is cancelled before.
void RunAfter(Seconds time, std::function<void()> action, CancellationToken token = {},
              FrameClock clock = FrameClock::Game);

/// Calls the action again and again, for the first time after one interval, until the subscription ends.
Subscription RunEvery(Seconds interval, std::function<void()> action, FrameClock clock = FrameClock::Game);
Subscription RunEveryFrames(int frames, std::function<void()> action);

}  // namespace zarn
