#pragma once
#include "platform/input/UserInput.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {

/// For what shows until anything is pressed. A short tap begins and ends in one slow frame, so what it has
/// opened does not close in that frame.
class NextPress {
 public:
    void AwaitFromNow() { m_openingFrame = FrameLoop::Current().FrameCount(); }

    bool HasCome() const {
        return m_openingFrame != FrameLoop::Current().FrameCount() && UserInput::Current().AnythingWentDown();
    }

 private:
    int m_openingFrame = 0;
};

}  // namespace zarn
