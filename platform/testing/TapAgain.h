#pragma once
#include "platform/input/UserInput.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {

/// Presses once more where the last press was, with a hand that has stayed there.
inline void TapAgain() {
    UserInput& input = UserInput::Current();
    input.PointerDown(0, input.PointerPosition());
    FrameLoop::Current().RunFrame();
    input.PointerUp(0, input.PointerPosition());
    FrameLoop::Current().RunFrame();
}

}  // namespace zarn
