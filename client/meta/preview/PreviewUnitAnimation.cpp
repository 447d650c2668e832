/*
 * Alternates a looping idle clip with single gestures by counting down one timer. OnLateUpdate
 * takes the frame's time off m_secondsLeft, and once that is below zero it starts the other kind
 * of clip through Play, which sets the timer anew. Play reads m_isIdling to choose the wrap mode,
 * so the flag has to be set before the call.
 */
#include "client/meta/preview/PreviewUnitAnimation.h"

#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/values/RandomChoice.h"
#include "platform/animation/Animation.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::preview {
namespace {
const TemplateClass<PreviewUnitAnimation> kPreviewUnitAnimation;
}

void PreviewUnitAnimation::OnLateUpdate() {
    m_secondsLeft -= static_cast<float>(FrameLoop::Current().Delta().count());
    if (m_secondsLeft >= 0) return;
    m_isIdling ? PlaySubIdle() : PlayIdle();
}

void PreviewUnitAnimation::PlayIdle() {
    m_isIdling = true;
    Play(Idle, Random::Range(LeastIdleLoops, IdleLoopsLimit));
}

void PreviewUnitAnimation::PlaySubIdle() {
    const std::string* const clip = EngineUtils::RandomProbabilityObject(SubIdles);
    if (!clip) return PlayIdle();
    m_isIdling = false;
    Play(*clip, 1);
}

void PreviewUnitAnimation::Play(const std::string& clip, int loops) {
    Animation* const animation = Object().GetComponent<Animation>();
    AnimationState* const state = animation ? animation->Find(clip) : nullptr;
    if (!state) {
        // A missing clip leaves the timer as it was, so once that is below zero the next late
        // update moves on to the other kind of clip.
        if (m_missing.insert(clip).second)
            HVLogger::Error(
                "PreviewUnitAnimation::The model has no such clip",
                {{CEParamNameS::SceneObjectName, Object().Name}, {CEParamNameS::ElementKey, clip}});
        return;
    }
    state->Layer = 0;
    state->BlendMode = AnimationBlendMode::Blend;
    state->Wrap = m_isIdling ? WrapMode::Loop : WrapMode::Default;
    animation->CrossFade(clip, FadeLength);
    // The fade is taken off every round: three rounds of a 2 second clip with a fade of 0.25 give
    // 3 * 1.75 = 5.25 seconds.
    m_secondsLeft = static_cast<float>(loops) * (state->Length() - FadeLength);
}

void PreviewUnitAnimation::SubIdle::DataParts(DataFields& data) {
    data("Clip", Value);
    data("Probability", Probability);
}

void PreviewUnitAnimation::DataParts(DataFields& data) {
    data("Idle", Idle);
    data("SubIdles", SubIdles);
    data("LeastIdleLoops", LeastIdleLoops);
    data("IdleLoopsLimit", IdleLoopsLimit);
    data("FadeLength", FadeLength);
}

}  // namespace zarn::preview
