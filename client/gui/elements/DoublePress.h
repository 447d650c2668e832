#pragma once
#include "platform/tasks/FrameTime.h"

namespace zarn {

/// What a press has led to may lie under the finger before the second press of two, which is not meant for
/// it.
class DoublePress {
 public:
    void Begin() { m_start = UnscaledTime(); }
    bool IsGoingOn() const { return UnscaledTime() - m_start < kDuration; }

 private:
    static constexpr Seconds kDuration{0.4};

    Seconds m_start = -kDuration;
};

}  // namespace zarn
