#pragma once
#include "client/gui/animator/AnimationFactory.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class HVTweener;

/// After all that stands before it, or together with the one just before it.
ENUM(AnimationConnectionType, Append, Join)

struct HVAnimatorSettingsFactory : AnimationRepeat {
    NESTED_ENUM(UpdateTypes, Normal, Late, Fixed, Manual)

    bool PlayOnEnable = false, IgnoreEngineTimeScale = true, ResetOnPlay = true, CompleteOnCancel = true;
    UpdateTypes UpdateType = UpdateTypes::Normal;

    void DataParts(DataFields& data);
};

/// Settings of one's own, or a resource that several share, which a file names as "Preset".
template <class TFactory>
class FactoryWithPreset {
 public:
    FactoryWithPreset() = default;
    FactoryWithPreset(const FactoryWithPreset& other)
        : Preset(other.Preset), m_own(std::make_shared<TFactory>(*other.m_own)) {}

    std::shared_ptr<TFactory> Preset;
    const std::shared_ptr<TFactory>& CurrentFactory() const { return Preset ? Preset : m_own; }

    void DataParts(auto& data) {
        data("Preset", Preset);
        m_own->DataParts(data);
    }

 private:
    std::shared_ptr<TFactory> m_own = std::make_shared<TFactory>();
};

struct HVAnimatorElement {
    bool Enabled = true;
    zarn::AnimationType AnimationType{};
    zarn::AnimationConnectionType AnimationConnectionType{};
    Live<SceneObject> TargetObject;
    Live<HVTweener> HVAnimator;
    FactoryWithPreset<AnimationSettingsFactory> Settings;

    /// One that is not is left out.
    bool IsPrepared() const;
    void DataParts(DataFields& data);
};

/// An animation that a template describes, and that code only plays:
///
///     "HVTweener": {"Elements": [
///         {"Type": "Fade", "Target": "./Glow", "Duration": 0.3},
///         {"Type": "Scale", "Target": "./Icon", "Connection": "Join", "StartValue": 2, "Ease": "OutBack"}]}
///
/// Hiding it cancels. While it is hidden it neither plays, nor resets, nor completes.
class HVTweener final : public Component, public IAnimationFactory {
 public:
    FactoryWithPreset<HVAnimatorSettingsFactory> Settings;
    /// Changes of their settings count from the next play on; all others after UpdateAnimationFactories.
    std::vector<HVAnimatorElement> Elements;

    /// Ends with the play, whatever ends that. With ResetOnPlay it ends the play that runs, and the token
    /// does not count.
    Task<> PlayAsync(CancellationToken token = {});
    void Cancel();
    void Reset() override;
    void Complete() override;
    /// Also while it is hidden, and without stopping it.
    void ForceComplete();

    void UpdateAnimationFactories();
    Ref<Tween> CreateTween() override;
    void DataParts(DataFields& data);

 private:
    struct Step {
        AnimationConnectionType Connection;
        std::shared_ptr<IAnimationFactory> Factory;
    };
    struct Play {
        Period UntilStopped;
        bool IsRunning = false;
    };

    void OnEnabled() override;
    void OnDisabled() override { Cancel(); }
    void OnCopied(const CopyMap& copies) override;
    const HVAnimatorSettingsFactory& CurrentSettingsFactory() const { return *Settings.CurrentFactory(); }
    const std::vector<Step>& Steps();

    NotCopied<std::optional<std::vector<Step>>> m_animationFactories;
    NotCopied<Play> m_play;
};

}  // namespace zarn
