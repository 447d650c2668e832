/*
 * What the user does waits in a queue until the update step of the next frame, which hands it out
 * in order of arrival. A pointer or key input first changes the state that can be asked for, then
 * goes to its event, so a handler sees the state as of its own input.
 */
#include "platform/input/UserInput.h"

#include "platform/tasks/FrameLoop.h"

namespace zarn {

UserInput::UserInput()
    : m_everyFrame(FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Input, [this] { RunFrame(); })) {}

// True in the frame of the action and the one after it; the start value of -2 gives a difference
// of 2 in frame 0.
bool UserInput::IsActing() const { return FrameLoop::Current().FrameCount() - m_actingFrame <= 1; }

void UserInput::ActNow() { m_actingFrame = FrameLoop::Current().FrameCount(); }

void UserInput::RunFrame() {
    m_wentDown = {};
    m_pointerWentDown = false;
    m_taken.swap(m_waiting);  // a handler may add more, which waits for the next frame
    for (const Something& something : m_taken) {
        std::visit([this](const auto& input) { Take(input); }, something);
    }
    m_taken.clear();
}

void UserInput::Take(const PointerInput& input) {
    m_pointerPosition = input.Position;
    m_isMouse = input.PointerId < 0;
    if (input.What == PointerInput::Kind::Down) m_pointerWentDown = true;
    if (input.What == PointerInput::Kind::Up) ActNow();
    Pointer.RaiseGuarded("A handler of a pointer failed", input);
}

void UserInput::Take(const KeyInput& input) {
    const int key = static_cast<int>(input.Key);
    // A second down without an up between is no new press, so a held key counts for one frame
    // only.
    if (input.IsDown && !m_isDown[key]) m_wentDown[key] = true;
    if (input.IsDown) ActNow();
    m_isDown[key] = input.IsDown;
    KeyChanged.RaiseGuarded("A handler of a key failed", input);
}

}  // namespace zarn
