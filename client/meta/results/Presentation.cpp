#include "client/meta/results/Presentation.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/sound/SoundSystem.h"
#include "core/motion/MotionUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::results {
namespace {

const TemplateClass<PostcombatFlashView> kFlashView;

constexpr Seconds kSlide{0.3};
constexpr Vector2 kSlideFrom{0, -60};

}  // namespace

void StartEffect(Task<> effect) { TaskUtils::HVForgetWithCancelling(std::move(effect)); }

Task<> Pause(Pace pace, Seconds time) {
    try {
        co_await Delay(time, pace.Skipped);
    } catch (const OperationCanceledException&) {
        if (!pace.Skipped.IsCancellationRequested()) throw;  // the game itself ends
    }
    pace.Closed.ThrowIfCancellationRequested();
}

Task<> CountUp(Pace pace, const UIElement& view, Seconds duration, std::function<void(float share)> show,
               SoundEventType sound) {
    if (const auto* const sounds = SoundSystemLocator::Instance();
        sounds && !pace.Skipped.IsCancellationRequested())
        sounds->SoundSystem().RaiseLoopedEventForDuration(sound, static_cast<float>(duration.count()),
                                                          pace.Skipped);
    const auto counting = TweenValue(
        view.Object(), [](SceneObject&) { return 0.0f; },
        [show = std::move(show)](SceneObject&, float share) { show(share); }, 1.0f, duration,
        {.Ease = Ease::Linear});
    return counting->Ended(pace.Skipped, TweenCancel::CompleteQuietly);
}

void PrepareToSlideIn(const RectTransform& element) { CanvasGroupOf(element.Object()).Alpha = 0; }

Task<> SlideIn(Pace pace, RectTransform& element) {
    const Vector2 place = element.AnchoredPosition();
    element.SetAnchoredPosition(place + kSlideFrom);
    const Ref<Sequence> sliding = NewSequence({.Owner = &element.Object()});
    sliding->Append(MoveAnchoredTo(element, place, kSlide, {.Ease = Ease::OutBack}))
        .Join(FadeTo(CanvasGroupOf(element.Object()), 1, kSlide));
    return sliding->Ended(pace.Skipped, TweenCancel::CompleteQuietly);
}

Task<> PostcombatFlashView::PlayAsync(Pace pace, std::function<void()> onMaxEffect) const {
    if (!pace.Skipped.IsCancellationRequested()) StartEffect(ActiveAndPlayAsync(*m_particles, pace.Closed));
    co_await Pause(pace, m_maxEffectDelay);
    onMaxEffect();
}

void PostcombatFlashView::DataParts(DataFields& data) { data("Delay", m_maxEffectDelay); }

}  // namespace zarn::results
