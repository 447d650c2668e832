#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/animation/Pose.h"

namespace zarn {

enum class AnimationBlendMode { Blend, Additive };

/// Which other clips stop for the one that begins.
enum class PlayMode { StopSameLayer, StopAll };

/// How a clip of an Animation stands. Setting these values changes what is shown in the next frame.
class AnimationState {
 public:
    AnimationState(std::string name, ClipRef clip) : Name(std::move(name)), Clip(std::move(clip)) {}

    std::string Name;
    ClipRef Clip;
    float Time = 0;
    float Speed = 1;
    float Weight = 1;
    int Layer = 0;
    AnimationBlendMode BlendMode = AnimationBlendMode::Blend;
    WrapMode Wrap = WrapMode::Default;

    bool IsPlaying() const { return m_isPlaying; }
    float Length() const { return Clip->Length; }
    float NormalizedTime() const { return Length() > 0 ? Time / Length() : 0; }
    void SetNormalizedTime(float time) { Time = time * Length(); }
    float NormalizedSpeed() const { return Length() > 0 ? Speed / Length() : 0; }

 private:
    friend class Animation;
    WrapMode EffectiveWrap() const { return Wrap == WrapMode::Default ? Clip->Wrap : Wrap; }
    void FadeTo(float weight, float length);
    void Fade(float elapsed);

    float m_targetWeight = 1, m_fadePerSecond = 0;
    bool m_isPlaying = false, m_hasBegun = false;
    int m_beganInFrame = -1;
};

/// Plays clips by name on its object, also when nobody sees it. Clips of one layer replace each other or fade
/// over; a clip that has come to its end shows its last frame once, stops and is rewound.
class Animation final : public Component {
 public:
    static constexpr float kFadeLength = 0.3f;

    Animation() = default;
    Animation(const Animation& other);

    ClipRef DefaultClip;
    /// Plays the default clip in the first frame, unless something else plays by then.
    bool PlaysAutomatically = true;

    /// Under the clip's own name, or another. It replaces the clip of that name.
    AnimationState& AddClip(ClipRef clip, std::string name = "");
    void RemoveClip(std::string_view name);
    /// Null when there is no such clip.
    AnimationState* Find(std::string_view name) const { return Shared(name).get(); }
    const std::vector<std::shared_ptr<AnimationState>>& States() const { return m_states; }

    // These do nothing and answer false for a name that is not there. A clip that is playing already goes on
    // from where it is.
    bool Play(std::string_view name, PlayMode mode = PlayMode::StopSameLayer) {
        return CrossFade(name, 0, mode);
    }
    bool Play();  // the default clip
    bool CrossFade(std::string_view name, float length = kFadeLength,
                   PlayMode mode = PlayMode::StopSameLayer);
    /// Starts when nothing else plays any more.
    bool PlayQueued(std::string_view name) { return CrossFadeQueued(name, 0); }
    bool CrossFadeQueued(std::string_view name, float length = kFadeLength);
    /// Fades one clip in or out and leaves the others alone; one that fades to 0 stops.
    bool Blend(std::string_view name, float weight = 1, float length = kFadeLength);

    /// Stops and rewinds.
    void Stop(std::string_view name);
    void Stop();
    bool IsPlaying(std::string_view name) const;
    bool IsPlaying() const { return !m_playing.empty(); }
    /// Shows the playing clips as they stand now.
    void Sample();
    /// Puts the parts back as they were before any clip moved them.
    void Rest() { m_pose.Rest(); }

 protected:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnDisabled() override { m_step.Dispose(); }

 private:
    struct Queued {
        std::shared_ptr<AnimationState> State;
        float FadeLength;
    };

    std::shared_ptr<AnimationState> Shared(std::string_view name) const;
    void Begin(AnimationState& state, float fadeLength, PlayMode mode);
    void Halt(AnimationState& state);
    void Advance();
    void AdvanceTime(AnimationState& state, float elapsed);

    std::vector<std::shared_ptr<AnimationState>> m_states, m_playing;
    std::vector<Queued> m_queue;
    Pose m_pose;
    Subscription m_step;
};

}  // namespace zarn
