/*
 * Plays, fades and mixes named clips on an object. Starting a clip goes through Begin and Blend,
 * which put its state into m_playing and set a fade; Halt takes it out again. Once per frame
 * Advance moves weights and times, raises clip events, applies the mixed pose, halts what has
 * ended and then starts the next queued clip if nothing plays. Event handlers may call back into
 * this class in the middle of that step, so states are shared pointers and the step works on a
 * copy of the list.
 */
#include "platform/animation/Animation.h"

#include <boost/container/small_vector.hpp>

#include "platform/tasks/FrameLoop.h"

namespace zarn {

void AnimationState::FadeTo(float weight, float length) {
    m_targetWeight = weight;
    // The rate is signed: from 0.25 to 1 in 0.5 s gives 1.5 per second. A rate of 0 means that no
    // fade is running.
    m_fadePerSecond = length > 0 ? (weight - Weight) / length : 0;
    if (length <= 0) Weight = weight;
}

void AnimationState::Fade(float elapsed) {
    if (m_fadePerSecond == 0) return;
    Weight += m_fadePerSecond * elapsed;
    const bool isOver =
        m_fadePerSecond > 0 ? Weight >= m_targetWeight - 1e-5f : Weight <= m_targetWeight + 1e-5f;
    if (!isOver) return;
    // Lands on the exact target despite rounding, so that a fade to 0 really ends at 0 and Advance
    // can halt the state.
    Weight = m_targetWeight;
    m_fadePerSecond = 0;
}

Animation::Animation(const Animation& other)
    : Component(other), DefaultClip(other.DefaultClip), PlaysAutomatically(other.PlaysAutomatically) {
    for (const auto& state : other.m_states) {
        m_states.push_back(std::make_shared<AnimationState>(*state));
        // The copy has its own states with the same settings, but none of them plays: m_playing
        // and the queue are not copied, so the copied flags and time must be reset.
        Halt(*m_states.back());
    }
}

AnimationState& Animation::AddClip(ClipRef clip, std::string name) {
    if (!clip) throw ArgumentNullException("clip");
    if (name.empty()) name = clip->Name;
    // Names are unique here; an earlier state of the same name is halted and dropped from the
    // queue.
    RemoveClip(name);
    m_states.push_back(std::make_shared<AnimationState>(std::move(name), std::move(clip)));
    return *m_states.back();
}

void Animation::RemoveClip(std::string_view name) {
    const std::shared_ptr<AnimationState> removed = Shared(name);  // the name may be its own
    std::erase_if(m_queue, [&](const Queued& queued) { return queued.State == removed; });
    std::erase(m_states, removed);
    if (removed) Halt(*removed);
}

std::shared_ptr<AnimationState> Animation::Shared(std::string_view name) const {
    const auto found =
        std::ranges::find_if(m_states, [name](const auto& state) { return state->Name == name; });
    return found == m_states.end() ? nullptr : *found;
}

bool Animation::Play() {
    if (!DefaultClip) return false;
    // An object may play a clip of its own under the name of the common one.
    const auto found = std::ranges::find_if(
        m_states, [this](const auto& state) { return state->Clip->Name == DefaultClip->Name; });
    // The search goes by the clip's name, but playing goes by the state's name, which may differ.
    return found != m_states.end() && Play((*found)->Name);
}

bool Animation::CrossFade(std::string_view name, float length, PlayMode mode) {
    AnimationState* state = Find(name);
    if (!state) return false;
    // A direct fade overrides what was waiting: the whole queue with StopAll, otherwise just the
    // entries on the same layer.
    std::erase_if(m_queue, [&](const Queued& queued) {
        return mode == PlayMode::StopAll || queued.State->Layer == state->Layer;
    });
    Begin(*state, length, mode);
    return true;
}

bool Animation::CrossFadeQueued(std::string_view name, float length) {
    auto state = Shared(name);
    if (!state) return false;
    m_queue.push_back({std::move(state), length});
    return true;
}

bool Animation::Blend(std::string_view name, float weight, float length) {
    const std::shared_ptr<AnimationState> state = Shared(name);
    if (!state) return false;
    if (!state->m_isPlaying) {
        // Fading out something that does not play is a success with nothing to do.
        if (weight <= 0) return true;
        m_playing.push_back(state);
        state->m_isPlaying = true;
        state->Weight = 0;
        // Lets Advance give the state no elapsed time in the frame in which it began.
        state->m_beganInFrame = FrameLoop::Current().FrameCount();
    }
    state->FadeTo(weight, length);
    // With a length of 0 the weight is already 0 here, so the state stops at once and not in the
    // next step.
    if (state->Weight <= 0 && weight <= 0) Halt(*state);
    return true;
}

void Animation::Begin(AnimationState& state, float fadeLength, PlayMode mode) {
    // Walks m_states and not m_playing, because Blend can halt a state and so erase from
    // m_playing.
    for (const auto& other : m_states) {
        if (other.get() == &state || !other->m_isPlaying) continue;
        if (mode == PlayMode::StopAll || other->Layer == state.Layer) Blend(other->Name, 0, fadeLength);
    }
    Blend(state.Name, 1, fadeLength);
}

void Animation::Halt(AnimationState& state) {
    std::erase_if(m_playing, [&state](const auto& playing) { return playing.get() == &state; });
    state.m_isPlaying = false;
    state.Time = 0;
    state.m_fadePerSecond = 0;
    // The next start then raises the events at the clip's beginning again.
    state.m_hasBegun = false;
}

void Animation::Stop(std::string_view name) {
    if (AnimationState* state = Find(name)) Halt(*state);
}

void Animation::Stop() {
    m_queue.clear();
    for (const auto& state : m_states) Halt(*state);
}

bool Animation::IsPlaying(std::string_view name) const {
    return std::ranges::any_of(m_playing, [name](const auto& state) { return state->Name == name; });
}

void Animation::Sample() {
    for (const auto& state : m_playing) {
        m_pose.Add(Object(), state->Clip, state->Clip->Locate(state->Time, state->EffectiveWrap()),
                   state->Weight, state->BlendMode == AnimationBlendMode::Additive);
    }
    m_pose.Apply();
}

void Animation::OnEnabled() {
    m_step = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { Advance(); });
}

void Animation::OnFirstFrame() {
    if (PlaysAutomatically && DefaultClip && !IsPlaying()) Play();
}

void Animation::Advance() {
    const FrameLoop& loop = FrameLoop::Current();
    // Events raised below may start, stop or remove clips. The copy keeps the loop valid and the
    // states alive; up to 8 need no heap memory.
    const boost::container::small_vector<std::shared_ptr<AnimationState>, 8> playing(m_playing.begin(),
                                                                                     m_playing.end());
    for (const auto& state : playing) {
        if (!state->m_isPlaying) continue;  // an event has ended it
        const bool isNew = state->m_beganInFrame == loop.FrameCount();
        AdvanceTime(*state, isNew ? 0 : static_cast<float>(loop.Delta().count()));
    }
    // Comes before the halting below, so a clip that ends in this frame still shows its last pose.
    Sample();
    for (const auto& state : playing) {
        if (!state->m_isPlaying) continue;
        const WrapMode wrap = state->EffectiveWrap();
        const bool endsOnce = wrap == WrapMode::Once || wrap == WrapMode::Default;
        const bool isOver = state->Speed < 0 ? state->Time <= 0 : state->Time >= state->Length() - 1e-5f;
        const bool isFadedOut = state->Weight <= 0 && state->m_targetWeight <= 0;
        // A clip played backwards is over at 0, and one with speed 0 never ends by time. Other
        // wrap modes go on until they are stopped or faded out.
        if ((endsOnce && isOver && state->Speed != 0) || isFadedOut) Halt(*state);
    }
    if (!m_queue.empty() && !IsPlaying()) {
        // Copied before the erase, which destroys the entry; the copy also keeps the state alive
        // during Begin.
        const Queued next = m_queue.front();
        m_queue.erase(m_queue.begin());
        Begin(*next.State, next.FadeLength, PlayMode::StopSameLayer);
    }
}

void Animation::AdvanceTime(AnimationState& state, float elapsed) {
    state.Fade(elapsed);
    const WrapMode wrap = state.EffectiveWrap();
    // Events at the very start belong to the first step.
    const float from = std::exchange(state.m_hasBegun, true) ? state.Time : std::nextafter(state.Time, -1.0f);
    const float to = state.Time + elapsed * state.Speed;
    // Stored before the events, so that handlers see the new time and a change they make can be
    // noticed below.
    state.Time = to;
    if (to > from) state.Clip->RaiseEvents(Object(), from, to, wrap);

    // Endless clips keep their times small; the others stay at their ends.
    const float length = state.Length();
    // A handler that set the time or halted the state has the last word.
    if (state.Time != to || length <= 0) return;
    if (wrap == WrapMode::Loop) {
        state.Time = state.Clip->Locate(to, wrap);
    } else if (wrap == WrapMode::PingPong) {
        // A full cycle there and back takes twice the length: with length 2, a time of 9 becomes 9
        // - 2 * 4 = 1, and -1 becomes 3.
        state.Time = to - std::floor(to / (2 * length)) * 2 * length;
    } else {
        state.Time = std::clamp(to, 0.0f, length);
    }
}

}  // namespace zarn
