#pragma once
#include "platform/tasks/FrameLoop.h"

// What the clocks of the current frame loop show.

namespace zarn {

inline Seconds GameTime() { return FrameLoop::Current().Now(FrameClock::Game); }
inline Seconds UnscaledTime() { return FrameLoop::Current().Now(FrameClock::Unscaled); }
inline Seconds RealTime() { return FrameLoop::Current().Now(FrameClock::Real); }

}  // namespace zarn
