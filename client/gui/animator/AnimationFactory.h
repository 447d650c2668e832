#pragma once
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

class DataFields;

/// What an element of an HVTweener moves. The first is another tweener, played as a whole.
ENUM(AnimationType, HVAnimator, Scale, Fade, Move, Size, Rotate, Fill, Shine, Color)

/// When a motion begins and how often it is played.
struct AnimationRepeat {
    NESTED_ENUM(LoopTypes, Restart, ThereAndBack, Incremental)

    Seconds Delay{0};
    bool UseEndlessLoop = false;
    int NumberOfLoops = 1;
    LoopTypes LoopType = LoopTypes::Restart;

    void ApplyTo(TweenSettings& settings) const;
    void DataParts(DataFields& data);
};

/// One motion. A file gives its values as a number, a list of numbers or a colour.
struct AnimationSettingsFactory : AnimationRepeat {
    /// As many numbers count as the kind needs. Without a value, the kind has a usual one.
    std::optional<Vector4> StartValue, EndValue;
    Seconds Duration{1};
    zarn::Ease Ease = Ease::Linear;
    /// Takes the place of the ease. A file gives it as a list of [time, value].
    std::optional<zarn::AnimationCurve> AnimationCurve;
    /// For a fade: that of the target's CanvasGroup, not of its graphic.
    bool UseCanvasGroup = false;

    void DataParts(DataFields& data);
};

class IAnimationFactory {
 public:
    virtual ~IAnimationFactory() = default;

    /// It begins wherever the value then is.
    virtual Ref<Tween> CreateTween() = 0;
    /// These jump to the start value and to the end value.
    virtual void Reset() = 0;
    virtual void Complete() = 0;
};

/// The settings are read anew at every use, which throws NullReferenceException for a target that lacks what
/// is moved.
std::shared_ptr<IAnimationFactory> MakeAnimationFactory(
    AnimationType type, SceneObject& target, std::shared_ptr<const AnimationSettingsFactory> settings);

}  // namespace zarn
