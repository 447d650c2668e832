/*
 * Moves a card's picture and sets off the burst of light for an opened chest. The icon's state
 * lies in its scene objects and in one tween handle, which starting, cancelling, Create and
 * destruction share, so at most one pulse runs on a picture. The burst keeps no state of its own:
 * each call starts its waits and passes the token on to them.
 */
#include "client/meta/rewards/card/CardEffects.h"

#include "core/motion/MotionUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::rewards {
namespace {

const TemplateClass<UIMainCommonRewardIconView> kIcon;
const TemplateClass<UIMainCommonRewardGlowView> kGlow;
const TemplateClass<UIMainCommonRewardPulsatingGlowView> kPulsatingGlow;
const TemplateClass<UIMainCommonRewardOpenGlowView> kOpenGlow;

}  // namespace

void UIMainCommonRewardIconView::DataParts(DataFields& data) {
    data("Places", m_places);
    data("GrowingTime", m_pulsatingAnimationMinToMaxDuration);
    data("ShrinkingTime", m_pulsatingAnimationMaxToMinDuration);
    data("Interval", m_pulsatingAnimationIntervalDuration);
    data("MinScale", m_pulsatingAnimationMinScaleMultiplier);
    data("MaxScale", m_pulsatingAnimationMaxScaleMultiplier);
    data("GrowingEase", m_pulsatingAnimationMinToMaxEase);
    data("ShrinkingEase", m_pulsatingAnimationMaxToMinEase);
}

// Cancelling leaves the picture at a size in between, so the scale goes back to 1 only after the
// pulse is dead. Sprite and anchors stay as they were; the next card has to set them.
void UIMainCommonRewardIconView::Create() {
    SetAsGray(false);
    SetIconDarkToning(false);
    DisableAvatarFrames();
    CancelPulsatingAnimation();
    m_image->GetTransform().SetLocalScale(Vector3(1));
}

void UIMainCommonRewardIconView::SetPlace(IconPlace place) const {
    const Vector4 share = m_places[place];
    SetAnchors({share.x, share.y}, {share.z, share.w});
}

void UIMainCommonRewardIconView::SetAnchors(Vector2 min, Vector2 max) const {
    RectOf(*this).SetAnchors(min, max);
    RectOf(*this).SetAnchoredPosition({0, 0});
}

void UIMainCommonRewardIconView::SetAsGray(bool value) const {
    m_image->Grey = value ? std::optional(Color()) : std::nullopt;
}

// Also moves the icon to the avatar place. DisableAvatarFrames does not undo that, so an ordinary
// reward needs its own SetPlace.
void UIMainCommonRewardIconView::SetForAvatarElement(bool isAvatarImage) const {
    m_avatarFrame->SetActive(isAvatarImage);
    m_avatarFace->SetActive(!isAvatarImage);
    SetPlace(IconPlace::Avatar);
}

void UIMainCommonRewardIconView::DisableAvatarFrames() const {
    m_avatarFrame->SetActive(false);
    m_avatarFace->SetActive(false);
}

void UIMainCommonRewardIconView::PlayPulsatingAnimation() {
    CancelPulsatingAnimation();
    Transform& picture = m_image->GetTransform();
    const Vector3 smallest(m_pulsatingAnimationMinScaleMultiplier);
    const Vector3 largest(m_pulsatingAnimationMaxScaleMultiplier);
    // Each round ends at the smallest size, so starting there keeps the first round like the rest.
    picture.SetLocalScale(smallest);

    const Ref<Sequence> pulse = NewSequence({.Loops = kEndless, .Owner = &Object()});
    pulse
        ->Append(ScaleTo(picture, largest, m_pulsatingAnimationMinToMaxDuration,
                         {.Ease = m_pulsatingAnimationMinToMaxEase}))
        .Append(ScaleTo(picture, smallest, m_pulsatingAnimationMaxToMinDuration,
                        {.Ease = m_pulsatingAnimationMaxToMinEase}))
        .AppendInterval(m_pulsatingAnimationIntervalDuration);
    m_pulsating = pulse;
}

void UIMainCommonRewardIconView::CancelPulsatingAnimation() {
    if (m_pulsating) m_pulsating->Kill();
    m_pulsating = nullptr;
}

Task<> UIMainCommonRewardOpenGlowView::PlayEffect(int millisecondsDelay, std::function<void()> onOpenAction,
                                                  CancellationToken token) {
    // Not awaited, so both delays count from the same moment: with a delay of 200 and the default
    // 300, the burst comes at 200 ms and the action at 500.
    if (onOpenAction) {
        TaskUtils::HVForgetWithCancelling(
            LosslessDelayedInvokeAsync(std::move(onOpenAction), millisecondsDelay + m_openDelay, token));
    }
    // The particles can be gone when the wait ends, so they are checked then and not now.
    const auto play = [particles = Live(m_particles.Get()), token] {
        if (particles) TaskUtils::HVForgetWithCancelling(ActiveAndPlayAsync(*particles, token));
    };
    // Cancelling counts as a normal end for the caller; other exceptions pass through.
    try {
        co_await LosslessDelayedInvokeAsync(play, millisecondsDelay, token);
    } catch (const OperationCanceledException&) {
    }
}

}  // namespace zarn::rewards
