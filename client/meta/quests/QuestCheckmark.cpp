/*
 * Runs the landing of a done quest's mark as one tween sequence. PlayAnimationAsync puts the
 * scale, both alphas and the shine at their start values, lets the sequence carry them to the end
 * values and returns without waiting for it. The numbers are fields of the view, which DataParts
 * ties to named data.
 */
#include "client/meta/quests/QuestCheckmark.h"

#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::quests {
namespace {
const TemplateClass<MainScreenQuestCheckmarkView> kMainScreenQuestCheckmarkView;
}

void MainScreenQuestCheckmarkView::PlayAnimationAsync(CancellationToken token) {
    RectTransform& mark = RectOf(*m_checkmark);
    // The tweens are told only where to end, so the start has to be set here, also when the
    // animation plays again.
    mark.SetLocalScale(Vector3(m_scale.Start));
    m_checkmark->Color.A = m_checkmarkAlpha.Start;
    m_background->Color.A = m_backgroundAlpha.Start;
    m_shine->EffectFactor = m_shining.Start;
    m_shine->Duration = m_shining.Duration;

    const auto fade = [](Image& image, const Change& alpha) {
        return FadeTo(image, alpha.End, alpha.Duration, {.Ease = alpha.Ease});
    };
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    // Joined tweens run beside the one before them, appended ones after it. With the default
    // durations that is 0.5 s of falling and fading, 0.5 s of shaking and 0.5 s of shining.
    sequence->Append(ScaleTo(mark, Vector3(m_scale.End), m_scale.Duration, {.Ease = m_scale.Ease}))
        .Join(fade(*m_checkmark, m_checkmarkAlpha))
        .Join(fade(*m_background, m_backgroundAlpha))
        .Append(ShakeLocalPosition(RectOf(*m_background), Vector3(m_shakeStrength, 0), m_shakeDuration,
                                   m_shakePower))
        .Append(TweenValue(*m_shine, &ShineEffect::EffectFactor, m_shining.End, m_shining.Duration,
                           {.Ease = m_shining.Ease}));
    TaskUtils::HVForgetWithCancelling(sequence->Ended(std::move(token)));
}

void MainScreenQuestCheckmarkView::Change::DataParts(DataFields& data) {
    data("Start", Start);
    data("End", End);
    data("Duration", Duration);
    data("Ease", Ease);
}

void MainScreenQuestCheckmarkView::DataParts(DataFields& data) {
    data("Scale", m_scale);
    data("MarkAlpha", m_checkmarkAlpha);
    data("SealAlpha", m_backgroundAlpha);
    data("Shining", m_shining);
    data("ShakeStrength", m_shakeStrength);
    data("ShakePower", m_shakePower);
    data("ShakeDuration", m_shakeDuration);
}

}  // namespace zarn::quests
