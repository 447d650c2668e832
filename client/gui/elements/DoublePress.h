#pragma once
#include "platform/ui/EventSystem.h"

namespace zarn {

/// What a press has led to may lie under the finger before the second press of two, which is not meant for
/// it, however long the finger stays.
class DoublePress {
 public:
    void Begin() { m_start = UnscaledTime(); }
    bool IsGoingOn() const {
        return EventSystem::Current().BeginOfPress() - m_start < EventSystem::kLongestGap;
    }

 private:
    Seconds m_start = -EventSystem::kLongestGap;
};

}  // namespace zarn
