/*
 * Plays a list of elements as one sequence. Elements become steps, each with a factory, either for
 * a single motion or another HVTweener; the steps are built when first needed and kept. PlayAsync
 * has CreateTween string them together and waits for the end or for the stop, which comes through
 * the period in m_play that Cancel, Reset and Complete end. Because a play that is stopped may
 * itself complete the values, the order of stopping and setting matters throughout.
 */
#include "client/gui/animator/HVTweener.h"

#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {
const TemplateClass<HVTweener> kHVTweener;
}

void HVAnimatorSettingsFactory::DataParts(DataFields& data) {
    AnimationRepeat::DataParts(data);
    data("PlayOnEnable", PlayOnEnable);
    data("IgnoreEngineTimeScale", IgnoreEngineTimeScale);
    data("ResetOnPlay", ResetOnPlay);
    data("CompleteOnCancel", CompleteOnCancel);
    data("UpdateType", UpdateType);
}

// What has to be there depends on the type: the other tweener for HVAnimator, the target object
// for the rest.
bool HVAnimatorElement::IsPrepared() const {
    return Enabled && (AnimationType == AnimationType::HVAnimator ? bool(HVAnimator) : bool(TargetObject));
}

void HVAnimatorElement::DataParts(DataFields& data) {
    data("Enabled", Enabled);
    data("Type", AnimationType);
    data("Connection", AnimationConnectionType);
    data("Target", TargetObject);
    data("HVAnimator", HVAnimator);
    Settings.DataParts(data);
}

Task<> HVTweener::PlayAsync(CancellationToken token) {
    if (!IsActiveAndEnabled()) co_return;
    if (CurrentSettingsFactory().ResetOnPlay) Reset();
    // Reset has just ended an earlier play, which has cleared the flag by now. Without ResetOnPlay
    // the earlier play goes on and this call ends at once.
    if (m_play.IsRunning) co_return;
    // After a Reset the period is already on, so the token is not tied to it.
    if (!m_play.UntilStopped.IsOn()) m_play.UntilStopped.BeginAnew({token});

    // Keeps the tweener alive until the wait is over, as the lines after it use its members.
    const std::shared_ptr<HVTweener> self = Shared(*this);
    // A copy of this play's own token: by the time the wait ends, the period may have begun anew
    // for the next play.
    const CancellationToken stop = m_play.UntilStopped.Token();
    const Ref<Tween> tween = CreateTween();
    // Set after CreateTween, so that an exception from there does not leave the tweener marked as
    // running.
    m_play.IsRunning = true;
    co_await tween->Ended(stop, TweenCancel::KillQuietly);
    m_play.IsRunning = false;
    if (stop.IsCancellationRequested() && CurrentSettingsFactory().CompleteOnCancel) Complete();
}

void HVTweener::Cancel() {
    m_play.UntilStopped.End();
    // Not Complete, which does nothing on a hidden tweener, while OnDisabled comes here. It also
    // happens when nothing was playing, so hiding moves the values to their ends.
    if (CurrentSettingsFactory().CompleteOnCancel) ForceComplete();
}

void HVTweener::Reset() {
    if (!IsActiveAndEnabled()) return;
    // Comes before the start values are set: the play that this ends may jump to the end values,
    // which would otherwise overwrite them.
    m_play.UntilStopped.BeginAnew();
    // Where two move the same thing, it is to stand where the first begins.
    const std::vector<Step>& steps = Steps();
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) step->Factory->Reset();
}

void HVTweener::Complete() {
    if (!IsActiveAndEnabled()) return;
    m_play.UntilStopped.End();
    ForceComplete();
}

void HVTweener::ForceComplete() {
    for (const Step& step : Steps()) step.Factory->Complete();
}

void HVTweener::UpdateAnimationFactories() {
    // The old steps are dropped at once. The preset of an element is looked up here, so naming
    // another one counts after the next call.
    std::vector<Step>& steps = m_animationFactories.emplace();
    for (const HVAnimatorElement& element : Elements) {
        // A tweener that is its own element would call CreateTween without end.
        if (!element.IsPrepared() || element.HVAnimator == this) continue;
        steps.push_back({element.AnimationConnectionType,
                         element.AnimationType == AnimationType::HVAnimator
                             ? Shared(*element.HVAnimator)
                             : MakeAnimationFactory(element.AnimationType, *element.TargetObject,
                                                    element.Settings.CurrentFactory())});
    }
}

const std::vector<HVTweener::Step>& HVTweener::Steps() {
    if (!m_animationFactories) UpdateAnimationFactories();
    return *m_animationFactories;
}

Ref<Tween> HVTweener::CreateTween() {
    const HVAnimatorSettingsFactory& settings = CurrentSettingsFactory();
    const Ref<Sequence> sequence =
        NewSequence({.Clock = settings.IgnoreEngineTimeScale ? FrameClock::Unscaled : FrameClock::Game,
                     .Step = static_cast<TweenStep>(settings.UpdateType),
                     .Owner = &Object()});
    settings.ApplyTo(sequence->Settings);
    // Asks another tweener for its tween and not for a play, so its own PlayAsync and ResetOnPlay
    // take no part.
    for (const auto& [connection, factory] : Steps())
        connection == AnimationConnectionType::Join ? sequence->Join(factory->CreateTween())
                                                    : sequence->Append(factory->CreateTween());
    return sequence;
}

void HVTweener::OnEnabled() {
    if (CurrentSettingsFactory().PlayOnEnable) TaskUtils::HVForget(PlayAsync());
}

void HVTweener::OnCopied(const CopyMap& copies) {
    // References to objects within what was copied have to lead to the copies, or the copy would
    // move the original. The steps are not copied and so are built from the redirected elements.
    for (HVAnimatorElement& element : Elements) {
        copies.Redirect(element.TargetObject);
        copies.Redirect(element.HVAnimator);
    }
}

void HVTweener::DataParts(DataFields& data) {
    Settings.DataParts(data);
    data("Elements", Elements);
}

}  // namespace zarn
