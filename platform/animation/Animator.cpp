/*
 * Moves an object through the states of a controller, one step in each frame. Advance lets time
 * pass in the current state and in the one being faded to, ends a finished fade, looks for the
 * next change and then gives the clips to the pose, which writes them to the parts. Triggers and
 * bools are merely stored until that step reads them. Without a controller, hashes alone serve as
 * states.
 */
#include "platform/animation/Animator.h"

#include <zlib.h>

#include "platform/tasks/FrameLoop.h"

namespace zarn {

// The checksum is unsigned, so the cast can give negative numbers.
int AnimatorHash(std::string_view name) {
    return static_cast<int>(
        crc32(0, reinterpret_cast<const Bytef*>(name.data()), static_cast<uInt>(name.size())));
}

// A trigger that is set twice is kept once, and moves to the end of the order.
void Animator::SetTrigger(int hash) {
    ResetTrigger(hash);
    m_triggers.push_back(hash);
}

bool Animator::GetBool(int hash) const {
    const auto found = m_bools.find(hash);
    return found != m_bools.end() && found->second;
}

// An unknown state throws before anything has changed. Otherwise a fade under way is dropped,
// while waiting triggers stay.
void Animator::Play(int stateHash) {
    if (Controller && !Find(stateHash)) throw ArgumentException("The animator has no such state");
    m_state = Running{stateHash};
    m_next.reset();
}

// The pointer leads into the controller's own list. If several states share a hash, the first is
// found.
const AnimatorController::State* Animator::Find(int hash) const {
    if (!Controller) return nullptr;
    const auto found = std::ranges::find_if(
        Controller->States, [hash](const auto& state) { return AnimatorHash(state.Name) == hash; });
    return found == Controller->States.end() ? nullptr : &*found;
}

// A clip of 1 second at speed 2 lasts 0.5. A state without a clip, or with speed 0, has length 0
// and so is over at once.
float Animator::LengthOf(const Running& running) const {
    const AnimatorController::State* state = Find(running.Hash);
    if (!state) return kStandInLength;
    const float speed = std::abs(state->Speed);
    return state->Clip && speed > 0 ? state->Clip->Length / speed : 0;
}

// The small margin lets a sum of frame times that rounds to just below the length count as the
// end.
bool Animator::IsOver(const Running& running) const { return running.Time >= LengthOf(running) - 1e-5f; }

// Before the first frame this answers with the state that Advance is going to begin with, but
// doesn't enter it.
Animator::StateInfo Animator::CurrentState() const {
    if (!m_state) {  // the first frame is still to come
        const bool hasStates = Controller && !Controller->States.empty();
        const Running first{hasStates ? AnimatorHash(Controller->States.front().Name) : 0};
        return {first.Hash, LengthOf(first), 0};
    }
    const float length = LengthOf(*m_state);
    return {m_state->Hash, length, length > 0 ? m_state->Time / length : 1};
}

void Animator::OnEnabled() {
    m_step = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { Advance(); });
}

void Animator::Advance() {
    if (!m_state) m_state = Running{CurrentState().ShortNameHash};
    const FrameLoop& loop = FrameLoop::Current();
    const float elapsed = static_cast<float>(loop.Delta(Clock).count()) * Speed;
    AdvanceState(*m_state, elapsed);
    if (m_next) {
        AdvanceState(*m_next, elapsed);
        m_faded += elapsed;
        if (m_faded >= m_fadeLength - 1e-5f) {
            // The new state has been running since the fade began and keeps its time.
            m_state = *m_next;
            m_next.reset();
        }
    }
    // No transition is looked for during a fade, so a trigger set meanwhile waits until the fade
    // is over.
    if (!m_next) Controller ? FollowTransitions() : FollowStandIn();

    Show(*m_state, m_next ? 1 - m_faded / m_fadeLength : 1);
    if (m_next) Show(*m_next, m_faded / m_fadeLength);
    m_pose.Apply();
}

// The first call leaves the time at 0 and sets HasBegun, so a new state doesn't lose its beginning
// to the frame's elapsed time.
void Animator::AdvanceState(Running& running, float elapsed) {
    const float from = running.Time;
    if (std::exchange(running.HasBegun, true)) running.Time += elapsed;
    const AnimatorController::State* state = Find(running.Hash);
    if (!state || !state->Clip) return;
    // RaiseEvents leaves out its start, so the start must lie just below 0 for an event at 0 to be
    // called.
    const float first = running.Time == 0 ? -1e-6f : from * state->Speed;
    state->Clip->RaiseEvents(Object(), first, running.Time * state->Speed, state->Clip->Wrap);
}

// The order of the list decides: the first transition that can be taken wins, and at most one is
// taken in a frame.
void Animator::FollowTransitions() {
    for (const AnimatorController::Transition& transition : Controller->Transitions) {
        if (!Takes(transition)) continue;
        const Running next{AnimatorHash(transition.To)};
        if (transition.Length <= 0) {
            m_state = next;
        } else {
            m_next = next;
            m_fadeLength = transition.Length;
            m_faded = 0;
        }
        return;
    }
}

// The trigger is used up here, so it must be asked for last: a transition that fails on From or To
// leaves it waiting.
bool Animator::Takes(const AnimatorController::Transition& transition) {
    if (!transition.From.empty() && AnimatorHash(transition.From) != m_state->Hash) return false;
    if (!Find(AnimatorHash(transition.To))) return false;
    if (transition.Parameter.empty()) return IsOver(*m_state);
    const int parameter = AnimatorHash(transition.Parameter);
    if (std::erase(m_triggers, parameter) > 0) return true;
    // A bool that was never set takes no transition, even one with the value false.
    const auto found = m_bools.find(parameter);
    return found != m_bools.end() && found->second == transition.Value;
}

// The oldest trigger breaks into whatever state is running; later ones follow one per frame. Hash
// 0 is the rest, which doesn't end by itself.
void Animator::FollowStandIn() {
    if (!m_triggers.empty()) {
        m_state = Running{m_triggers.front()};
        m_triggers.erase(m_triggers.begin());
    } else if (m_state->Hash != 0 && IsOver(*m_state)) {
        m_state = Running{};
    }
}

// This just adds to the pose. Halfway through a fade both states are added with weight 0.5.
void Animator::Show(const Running& running, float weight) {
    const AnimatorController::State* state = Find(running.Hash);
    if (!state || !state->Clip) return;
    const float time = state->Clip->Locate(running.Time * state->Speed, state->Clip->Wrap);
    m_pose.Add(Object(), state->Clip, time, weight, false);
}

}  // namespace zarn
