/*
 * Turns the settings of one motion into a tween on one target. Each sort of motion is a constant
 * Kind, with usual values and two functions, one that jumps to a value and one that makes the
 * tween; KindOf picks it when a factory is made. TargetAnimationFactory then feeds it the start
 * and end values, which travel as a Vector4 whatever the motion needs. The functions at the end
 * read the settings from data and carry delay and loops over to a tween.
 */
#include "client/gui/animator/AnimationFactory.h"

#include <nlohmann/json.hpp>

#include "platform/motion/TransformTweens.h"
#include "platform/motion/ValueTween.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/View.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/ShineEffect.h"

namespace zarn {
namespace {

// Finds the part at each use and keeps no pointer to it, so a part that is added after the factory
// was made is found too. The message names the target, as a template may hold many.
template <class T>
T& The(SceneObject& target) {
    T* const part = PartOf<T>(target);
    if (!part)
        throw NullReferenceException(
            fmt::format("'{}' has nothing that this animation could move", target.Name));
    return *part;
}

Color ColorOf(Vector4 value) { return {value.x, value.y, value.z, value.w}; }
// Only the first number counts, kept within 0 and 1: an end value of 7 fades to 1.
float Share(Vector4 value) { return std::clamp(value.x, 0.f, 1.f); }

// A table of plain function pointers, which lambdas without captures turn into. That lets the
// kinds be constants that live as long as the program, so a factory can hold a reference to one.
struct Kind {
    float UsualStart, UsualEnd;
    void (*Set)(SceneObject& target, Vector4 value);
    Ref<Tween> (*Play)(SceneObject& target, Vector4 end, Seconds duration);
};

// clang-format off
constexpr Kind kScale{0, 1,
    [](SceneObject& target, Vector4 value) { target.GetTransform().SetLocalScale(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return ScaleTo(target.GetTransform(), end, time); }};
constexpr Kind kFade{0, 1,
    [](SceneObject& target, Vector4 value) { The<Graphic>(target).Color.A = Share(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return FadeTo(The<Graphic>(target), Share(end), time); }};
// Fades what the CanvasGroup covers and leaves the colour of the target's own graphic as it is.
constexpr Kind kGroupFade{0, 1,
    [](SceneObject& target, Vector4 value) { The<CanvasGroup>(target).Alpha = Share(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return FadeTo(The<CanvasGroup>(target), Share(end), time); }};
constexpr Kind kMove{0, 100,
    [](SceneObject& target, Vector4 value) { target.GetTransform().SetLocalPosition(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return MoveLocalTo(target.GetTransform(), end, time); }};
constexpr Kind kSize{0, 100,
    [](SceneObject& target, Vector4 value) { The<RectTransform>(target).SetSizeDelta(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return ResizeTo(The<RectTransform>(target), end, time); }};
/// Its tween turns by the end value, so that a whole turn can be told from none.
constexpr Kind kRotate{0, 0,
    [](SceneObject& target, Vector4 value) { target.GetTransform().SetLocalEulerAngles(value); },
    [](SceneObject& target, Vector4 end, Seconds time) { return RotateBy(target.GetTransform(), end, time); }};
constexpr Kind kFill{0, 1,
    [](SceneObject& target, Vector4 value) { The<Image>(target).FillAmount = Share(value); },
    [](SceneObject& target, Vector4 end, Seconds time) {
        return TweenValue(The<Image>(target), &Image::FillAmount, Share(end), time); }};
// Unlike the fades and the fill, the factor is passed on without being clamped.
constexpr Kind kShine{0, 1,
    [](SceneObject& target, Vector4 value) { The<ShineEffect>(target).EffectFactor = value.x; },
    [](SceneObject& target, Vector4 end, Seconds time) {
        return TweenValue(The<ShineEffect>(target), &ShineEffect::EffectFactor, end.x, time); }};
// The usual values stand for all four channels, so without values of its own this goes from
// transparent black to opaque white.
constexpr Kind kColor{0, 1,
    [](SceneObject& target, Vector4 value) { The<Graphic>(target).Color = ColorOf(value); },
    [](SceneObject& target, Vector4 end, Seconds time) {
        return TweenValue(The<Graphic>(target), &Graphic::Color, ColorOf(end), time); }};
// clang-format on

const Kind& KindOf(AnimationType type, const AnimationSettingsFactory& settings) {
    switch (type) {
        case AnimationType::Scale:
            return kScale;
        case AnimationType::Fade:
            // The choice is made once, when the factory is made. A later change of UseCanvasGroup
            // counts after the factory has been made anew, while a change of the duration or the
            // values counts at the next use.
            return settings.UseCanvasGroup ? kGroupFade : kFade;
        case AnimationType::Move:
            return kMove;
        case AnimationType::Size:
            return kSize;
        case AnimationType::Rotate:
            return kRotate;
        case AnimationType::Fill:
            return kFill;
        case AnimationType::Shine:
            return kShine;
        case AnimationType::Color:
            return kColor;
        default:
            // AnimationType::HVAnimator ends up here too, since it has no Kind: the caller has to
            // use the other tweener itself as the factory.
            throw ArgumentOutOfRangeException(fmt::format("AnimationType: {}", type));
    }
}

// Shares the settings instead of copying them, so a change made through another pointer to them is
// seen at the next use. The target is held as Live and not kept alive by the factory.
class TargetAnimationFactory final : public IAnimationFactory {
 public:
    TargetAnimationFactory(AnimationType type, SceneObject& target,
                           std::shared_ptr<const AnimationSettingsFactory> settings)
        : m_kind(KindOf(type, *settings)), m_target(&target), m_settings(std::move(settings)) {}

    Ref<Tween> CreateTween() override {
        const Ref<Tween> tween = m_kind.Play(*m_target, EndValue(), m_settings->Duration);
        m_settings->ApplyTo(tween->Settings);
        const auto& curve = m_settings->AnimationCurve;
        // Set after the tween is made, because the functions of a Kind take no ease. A curve,
        // where there is one, hides the ease.
        tween->Settings.Ease = curve ? EaseFunction(*curve) : EaseFunction(m_settings->Ease);
        return tween;
    }
    // Without a StartValue the kind's usual one is taken for each component: a move is put back to
    // 0 and completed at 100.
    void Reset() override { Set(m_settings->StartValue.value_or(Vector4(m_kind.UsualStart))); }
    void Complete() override { Set(EndValue()); }

 private:
    Vector4 EndValue() const { return m_settings->EndValue.value_or(Vector4(m_kind.UsualEnd)); }
    /// A tweener is completed when it is hidden, also on its way out with its targets.
    void Set(Vector4 value) const {
        if (m_target) m_kind.Set(*m_target, value);
    }

    const Kind& m_kind;
    const Live<SceneObject> m_target;
    const std::shared_ptr<const AnimationSettingsFactory> m_settings;
};

void ReadValue(DataFields& data, std::string_view name, std::optional<Vector4>& value) {
    // A field that is absent leaves the value as it was, so the usual one of the kind still
    // applies if nothing else has set it.
    const DataFields::Json* const json = data.Take(name);
    if (!json) return;
    DataFields::Within(name, [&] {
        if (json->is_string()) {
            Color color;
            DataFields::Convert(*json, color);
            value = Vector4(color.R, color.G, color.B, color.A);
        } else if (json->is_array()) {
            std::vector<float> numbers;
            DataFields::Convert(*json, numbers);
            // Missing numbers become 0 and those after the fourth are dropped: [0, 20] gives (0,
            // 20, 0, 0). For a scale, a list of two therefore flattens z, whereas the single
            // number 2 scales each axis by 2.
            numbers.resize(4);
            value = Vector4(numbers[0], numbers[1], numbers[2], numbers[3]);
        } else {
            float number = 0;
            DataFields::Convert(*json, number);
            value = Vector4(number);
        }
    });
}

/// Straight from point to point.
AnimationCurve CurveThrough(const std::vector<Vector2>& points) {
    AnimationCurve curve;
    // Begins at the second point, since a line needs the one before it: (0, 0), (0.5, 0.5), (1, 1)
    // give two lines. A list of fewer than two points gives a curve without keys.
    for (std::size_t i = 1; i < points.size(); ++i) {
        const AnimationCurve line =
            AnimationCurve::Linear(points[i - 1].x, points[i - 1].y, points[i].x, points[i].y);
        curve.Keys.insert(curve.Keys.end(), line.Keys.begin(), line.Keys.end());
    }
    return curve;
}

}  // namespace

// Brings odd values into range: a negative delay becomes 0, and 0 or fewer loops become 1.
// UseEndlessLoop wins over the number.
void AnimationRepeat::ApplyTo(TweenSettings& settings) const {
    settings.Delay = std::max(Delay, Seconds(0));
    settings.Loops = UseEndlessLoop ? kEndless : std::max(NumberOfLoops, 1);
    // The cast goes by number, so LoopTypes and LoopKind have to keep the same order.
    settings.Loop = static_cast<LoopKind>(LoopType);
}

void AnimationRepeat::DataParts(DataFields& data) {
    data("Delay", Delay);
    data("UseEndlessLoop", UseEndlessLoop);
    data("NumberOfLoops", NumberOfLoops);
    data("LoopType", LoopType);
}

void AnimationSettingsFactory::DataParts(DataFields& data) {
    AnimationRepeat::DataParts(data);
    ReadValue(data, "StartValue", StartValue);
    ReadValue(data, "EndValue", EndValue);
    data("Duration", Duration);
    data("Ease", Ease);
    // Points in the data replace the whole curve; without them, one that is already set stays.
    if (const auto points = data.Get<std::vector<Vector2>>("AnimationCurve"))
        AnimationCurve = CurveThrough(*points);
    data("UseCanvasGroup", UseCanvasGroup);
}

// An unknown type throws here, but a target that lacks the needed part is noticed only when the
// factory is used.
std::shared_ptr<IAnimationFactory> MakeAnimationFactory(
    AnimationType type, SceneObject& target, std::shared_ptr<const AnimationSettingsFactory> settings) {
    return std::make_shared<TargetAnimationFactory>(type, target, std::move(settings));
}

}  // namespace zarn
