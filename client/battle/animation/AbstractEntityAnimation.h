#pragma once

#include <map>
#include <span>
#include <string>

#include "core/pools/SceneObjectPool.h"
#include "platform/animation/Animation.h"

namespace zarn::view {

/// A clip of the model, by its name. Without a name it is absent, and whatever is asked of it does nothing.
struct AnimationData {
    std::string Value;
    float Speed = 1;

    explicit operator bool() const { return !Value.empty(); }
};

struct AnimationProbability {
    float Probability = 1;
    AnimationData Value;
};

using AnimationPool = std::vector<AnimationProbability>;

/// The means with which an entity plays the clips of its model. It remembers the speed of each, so that all
/// can be frozen and thawed, and the one to go back to when the model is shown again.
class AbstractEntityAnimation : public Component, public IReusable {
 public:
    using Clip = const AnimationData&;

    float FadeLength = 0.25f;  // seconds

    zarn::Animation& Animation() const { return *m_animation; }
    /// Multiplies the speed of every clip.
    void SetGlobalModifier(float modifier);
    /// A model that nobody sees is not moved.
    void SetShown(bool shown);
    bool IsPlaying(Clip clip) const { return clip && m_animation->IsPlaying(clip.Value); }
    /// Absent for a clip that the model lacks.
    std::optional<float> LengthOf(Clip clip) const;
    /// "Idle, Attack", for the log.
    std::string GetPlayedAnimations(bool getFullInfo) const;

    void Free() { StopAllRoutines(); }
    void Create() override {}
    void Destroy() override;

 protected:
    void OnCreated() override;
    /// The model is about to move again.
    virtual void AnimationOnEnable() {}

    void TuneAnimation(Clip clip, WrapMode wrap, int layer = 0,
                       AnimationBlendMode blend = AnimationBlendMode::Blend);
    void TuneAnimations(const AnimationPool& clips, WrapMode wrap, int layer = 0,
                        AnimationBlendMode blend = AnimationBlendMode::Blend);
    void SetRandomTimeForAnimation(Clip clip);

    // These replace what plays on the clip's layer; the last clip named becomes the default.
    void Play(Clip clip) { CrossFade(clip, 1, 0.0f); }
    void CrossFade(Clip clip, float speedModifier = 1, std::optional<float> fadeLength = {});
    /// Without a fade, from that second of the clip.
    void CrossFadeInstantly(Clip clip, float speedModifier = 1, std::optional<float> time = {});
    void CrossFadeMultiQueued(Clip clip, Clip next);
    /// Which of the two follows depends on IsMoving by then.
    void CrossFadeMultiQueuedMoving(Clip clip, Clip idle, Clip moving);

    // `next` fades in when the clip is over, or as soon as the model rests. One fade waits at a time.
    void StartQueueAnimations(Clip clip, Clip next) { StartQueue(clip, next, 0); }
    void StartQueueFadeAnimations(Clip clip, Clip next) { StartQueue(clip, next, FadeLength); }
    /// As StartQueueFadeAnimations, behind a clip that has been started in another way.
    void StartFadeAnimationQueued(Clip next, Clip waiting);
    /// In place of all that plays or waits.
    void StartAnimation(Clip clip, float fadeLength = 0);

    // These lay a clip over the others, from its start or from that second.
    void Blend(Clip clip, float multiplier = 1, float startTime = 0);
    void StopAnimationSmooth(Clip clip, float length);
    void Stop(Clip clip);
    void Stop(const AnimationPool& clips);
    void StopAllAnimations();

    /// Null for an absent clip, and with an error for one that the model lacks.
    AnimationState* GetAnimationState(Clip clip) const;

    bool IsMoving = false;

 private:
    AnimationState* GetAnimation(Clip clip, float speedModifier);
    void SetClipAsDefault(const AnimationState& state);
    void StartWithoutStopping(const AnimationState& state, float fadeLength);
    void StartQueue(Clip clip, Clip next, float fadeLength);
    Routine FadeAfter(const AnimationState& waitingAnim, const AnimationState& nextAnim);

    Routine GoOnAfter(Seconds length, AnimationData idle, AnimationData moving);

    RoutineHandle m_queuedFade;
    zarn::Animation* m_animation = nullptr;
    bool m_animationIsFake = false;
    float m_globalModifier = 1;
    AnimationData m_default;
    std::map<std::string, float> m_clipSpeeds;
};

}  // namespace zarn::view
