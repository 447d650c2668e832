#pragma once

namespace zarn {

/// How a waiting window appears. With one of the first three it is invisible at first, so that a short wait
/// does not flash: Unostentatious blocks touches and appears at a tap, DeferredWaiting lets them through, and
/// HiddenWaiting blocks them and stays. Hidden blocks them and never appears.
FLAGS(GUIWaitingWindowOptions, None = 0, Unostentatious = 1, DeferredWaiting = 2, HiddenWaiting = 4,
      Hidden = 8)

}  // namespace zarn
