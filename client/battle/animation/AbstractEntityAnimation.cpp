#include "client/battle/animation/AbstractEntityAnimation.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "platform/math/Random.h"

namespace zarn::view {

namespace {

float Wrapped(float time, float length) { return length > 0 ? time - length * std::floor(time / length) : 0; }

}  // namespace

void AbstractEntityAnimation::OnCreated() {
    m_animation = Object().GetComponentInChildren<zarn::Animation>(Inactive::Include);
    m_animationIsFake = !m_animation;
    if (m_animation) return;
    HVLogger::Error(
        fmt::format("{}::Model '{}' does not have an Animation component", ShortTypeName(), Object().Name),
        fmt::format("{}::The template has no animation component", ShortTypeName()));
    m_animation = &Object().AddComponent<zarn::Animation>();
}

void AbstractEntityAnimation::Destroy() {
    StopAllAnimations();
    m_animation->Rest();  // whoever is next in this figure must not lie there dead
    m_globalModifier = 1;
    IsMoving = false;
}

void AbstractEntityAnimation::SetShown(bool shown) {
    if (shown == m_animation->IsEnabled()) return;
    m_animation->SetEnabled(shown);
    if (!shown) return;
    AnimationOnEnable();
    Play(AnimationData(m_default));
}

AnimationState* AbstractEntityAnimation::GetAnimationState(Clip clip) const {
    AnimationState* const state = clip ? m_animation->Find(clip.Value) : nullptr;
    if (clip && !state && !m_animationIsFake) {
        constexpr std::string_view kGuess = "Probably animation clip belongs to another model";
        HVLogger::Error(
            fmt::format("{}::Animation clip with name '{}' is not found in the model '{}'. {}",
                        ShortTypeName(), clip.Value, Object().Name, kGuess),
            fmt::format("{}::Animation clip is not found in the model. {}", ShortTypeName(), kGuess));
    }
    return state;
}

AnimationState* AbstractEntityAnimation::GetAnimation(Clip clip, float speedModifier) {
    AnimationState* const state = GetAnimationState(clip);
    if (state) state->Speed = (m_clipSpeeds[state->Name] = clip.Speed * speedModifier) * m_globalModifier;
    return state;
}

std::optional<float> AbstractEntityAnimation::LengthOf(Clip clip) const {
    const AnimationState* const state = GetAnimationState(clip);
    return state ? std::optional(state->Length()) : std::nullopt;
}

void AbstractEntityAnimation::SetGlobalModifier(float modifier) {
    m_globalModifier = modifier;
    for (const std::shared_ptr<AnimationState>& state : m_animation->States()) {
        if (state->IsPlaying())
            state->Speed = m_clipSpeeds.try_emplace(state->Name, state->Speed).first->second * modifier;
    }
}

void AbstractEntityAnimation::TuneAnimation(Clip clip, WrapMode wrap, int layer, AnimationBlendMode blend) {
    if (AnimationState* const state = GetAnimationState(clip)) {
        state->Layer = layer;
        state->BlendMode = blend;
        state->Wrap = wrap;
        state->Weight = 1;
    }
}

void AbstractEntityAnimation::TuneAnimations(const AnimationPool& clips, WrapMode wrap, int layer,
                                             AnimationBlendMode blend) {
    for (const AnimationProbability& clip : clips) TuneAnimation(clip.Value, wrap, layer, blend);
}

void AbstractEntityAnimation::SetRandomTimeForAnimation(Clip clip) {
    if (AnimationState* const state = GetAnimationState(clip))
        state->Time = Random::Range(0.0f, state->Length());
}

void AbstractEntityAnimation::CrossFade(Clip clip, float speedModifier, std::optional<float> fadeLength) {
    const AnimationState* const state = GetAnimation(clip, speedModifier);
    if (!state) return;
    m_default = clip;
    m_animation->DefaultClip = state->Clip;
    m_animation->CrossFade(clip.Value, fadeLength.value_or(FadeLength));
}

void AbstractEntityAnimation::CrossFadeInstantly(Clip clip, float speedModifier, std::optional<float> time) {
    CrossFade(clip, speedModifier, 0.0f);
    AnimationState* const state = time && clip ? m_animation->Find(clip.Value) : nullptr;
    if (state) state->Time = *time == state->Length() ? *time : Wrapped(*time, state->Length());
}

void AbstractEntityAnimation::CrossFadeMultiQueued(Clip clip, Clip next) {
    const AnimationState* const then = clip ? GetAnimation(next, 1) : nullptr;
    if (!then) return;
    CrossFade(clip);
    m_default = next;
    m_animation->DefaultClip = then->Clip;
    m_animation->CrossFadeQueued(next.Value, FadeLength);
}

void AbstractEntityAnimation::CrossFadeMultiQueuedMoving(Clip clip, Clip idle, Clip moving) {
    const std::optional<float> length = LengthOf(clip);
    if (!length || !idle || !moving) return;
    CrossFade(clip);
    m_default = idle;
    StopRoutine(m_queuedFade);
    m_queuedFade = StartRoutine(GoOnAfter(Seconds(*length), idle, moving));
}

Routine AbstractEntityAnimation::GoOnAfter(Seconds length, AnimationData idle, AnimationData moving) {
    co_yield RoutineWait::For(length);
    // Whatever has been played meanwhile, a death for one, has become the default.
    if (m_default.Value == idle.Value) CrossFade(IsMoving ? moving : idle);
}

void AbstractEntityAnimation::SetClipAsDefault(const AnimationState& state) {
    if (state.BlendMode == AnimationBlendMode::Blend) m_animation->DefaultClip = state.Clip;
}

void AbstractEntityAnimation::StartWithoutStopping(const AnimationState& state, float fadeLength) {
    if (state.BlendMode == AnimationBlendMode::Additive) {
        m_animation->Blend(state.Name, 1, 0);
    } else {
        m_animation->CrossFade(state.Name, fadeLength, PlayMode::StopAll);
    }
}

void AbstractEntityAnimation::StartAnimation(Clip clip, float fadeLength) {
    const AnimationState* const state = GetAnimationState(clip);
    if (!state) return;
    StopRoutine(m_queuedFade);
    SetClipAsDefault(*state);
    StartWithoutStopping(*state, fadeLength);
}

void AbstractEntityAnimation::StartQueue(Clip clip, Clip next, float fadeLength) {
    if (!GetAnimationState(clip)) return StartAnimation(next, fadeLength);
    StartAnimation(clip, fadeLength);
    StartFadeAnimationQueued(next, clip);
}

void AbstractEntityAnimation::StartFadeAnimationQueued(Clip next, Clip waiting) {
    const AnimationState *const first = GetAnimationState(waiting), *const then = GetAnimationState(next);
    if (!then) return;
    SetClipAsDefault(*then);
    if (first && (first->Wrap == WrapMode::Loop || first->Wrap == WrapMode::PingPong)) {
        HVLogger::Error(
            fmt::format("Animation '{}' in queue cannot be looped (model='{}')", first->Name, Object().Name),
            "Animation in queue cannot be looped");
    }
    StopRoutine(m_queuedFade);
    if (!first || !first->IsPlaying()) return StartWithoutStopping(*then, FadeLength);
    m_queuedFade = StartRoutine(FadeAfter(*first, *then));
}

Routine AbstractEntityAnimation::FadeAfter(const AnimationState& waitingAnim,
                                           const AnimationState& nextAnim) {
    constexpr Seconds kLongestWait(30);
    constexpr std::string_view kTooLong = "Too long wait for the animation is finished";
    for (Seconds waited(0);;) {
        co_yield RoutineWait::EndOfFrame();
        const bool isPaused = ClientBattleContext::Run.IsGraphicPaused;
        if (!waitingAnim.IsPlaying() || (!isPaused && !m_animation->IsActiveAndEnabled())) break;
        waited = isPaused ? Seconds(0) : waited + FrameLoop::Current().Delta();
        if (waited < kLongestWait) continue;
        HVLogger::Error(fmt::format("{} (time={:.3f}, nextAnim='{}', waitingAnim='{}', model='{}', "
                                    "playedAnimations=[{}], enabled={}, activeInHierarchy={})",
                                    kTooLong, waited.count(), nextAnim.Name, waitingAnim.Name, Object().Name,
                                    GetPlayedAnimations(true), m_animation->IsEnabled(), Object().IsActive()),
                        kTooLong);
        break;
    }
    StartWithoutStopping(nextAnim, FadeLength);
}

void AbstractEntityAnimation::Blend(Clip clip, float multiplier, float startTime) {
    AnimationState* const state = GetAnimation(clip, multiplier);
    if (!state) return;
    m_animation->Stop(clip.Value);
    m_animation->Blend(clip.Value);
    state->Time = Wrapped(startTime, state->Length());
}

void AbstractEntityAnimation::StopAnimationSmooth(Clip clip, float length) {
    if (IsPlaying(clip)) m_animation->Blend(clip.Value, 0, length);
}

void AbstractEntityAnimation::Stop(Clip clip) {
    if (clip) m_animation->Stop(clip.Value);
}

void AbstractEntityAnimation::Stop(const AnimationPool& clips) {
    for (const AnimationProbability& clip : clips) Stop(clip.Value);
}

void AbstractEntityAnimation::StopAllAnimations() {
    StopRoutine(m_queuedFade);
    m_animation->Stop();
    m_animation->DefaultClip = nullptr;
    m_default = {};
}

std::string AbstractEntityAnimation::GetPlayedAnimations(bool getFullInfo) const {
    std::string played;
    for (const std::shared_ptr<AnimationState>& state : m_animation->States()) {
        if (!state->IsPlaying()) continue;
        played += (played.empty() ? "" : ", ") + state->Name;
        if (!getFullInfo) continue;
        played += fmt::format(
            "{{enabled=True, weight={:.3g}, time={:.3g}, ntime={:.3g}, speed={:.3g}, nspeed={:.3g}, "
            "wrapMode={}, "
            "blendMode={}, layer={}, length={:.3g}}}",
            state->Weight, state->Time, state->NormalizedTime(), state->Speed, state->NormalizedSpeed(),
            int(state->Wrap), int(state->BlendMode), state->Layer, state->Length());
    }
    return played;
}

}  // namespace zarn::view
