/*
 * Animates the parts of the entity screen and colours it by faction. Views built on
 * EntityInfoHidableViewAbstract are activated before they appear and deactivated after they have
 * gone, and those two moments raise the shared events unless the player did the hiding. A
 * cancelled animation jumps to its end, so the steps after it still run. The overlay buttons are
 * not deactivated and switch their button off instead.
 */
#include "client/meta/entity/EntityInfoView.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::entity {
namespace {

constexpr Seconds kFadeDuration{0.25}, kBackswing{0.075}, kSlide{0.375};

/// A cancellation brings it to its end at once.
Task<> FadeGroup(const UIElement& view, float alpha, Seconds duration, CancellationToken token) {
    return FadeTo(CanvasGroupOf(view), alpha, duration)
        ->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

const TemplateClass<EntityInfoScreenVignetteView> kEntityInfoScreenVignetteView;
const TemplateClass<EntityInfoScreenOverlayButtonsView> kEntityInfoScreenOverlayButtonsView;
const TemplateClass<EntityInfoView> kEntityInfoView;

}  // namespace

void EntityInfoHidableViewAbstract::OnEnabled() {
    UIElement::OnEnabled();
    if (!m_isHiddenByUser) ShownForPrototype.Raise(*this);
}

void EntityInfoHidableViewAbstract::OnDisabled() {
    UIElement::OnDisabled();
    if (!m_isHiddenByUser) HiddenForPrototype.Raise(*this);
}

Task<> EntityInfoHidableViewAbstract::ShowWithFadeByUser(CancellationToken token) {
    const Live self(this);
    co_await ShowWithFadeInternalAsync(std::move(token));
    // Cleared after the wait, since activating the view runs OnEnabled, which must still find the
    // flag set to keep the event quiet.
    if (self) m_isHiddenByUser = false;
}

Task<> EntityInfoHidableViewAbstract::HideWithFadeByUser(CancellationToken token) {
    // Set first, because the view is deactivated at the end of the hide and OnDisabled reads the
    // flag then.
    m_isHiddenByUser = true;
    co_await HideWithFadeInternalAsync(std::move(token));
}

// The x the view is created with is the place a slide in returns to, so it must be read before
// anything moves the view.
void EntityInfoSlidingViewAbstract::OnCreated() { m_placeX = RectOf(*this).AnchoredPosition().x; }

void EntityInfoSlidingViewAbstract::RestoreTargetVisualState() const {
    CanvasGroupOf(*this).Alpha = 0;
    RectOf(*this).SetAnchoredPosition({m_awayX, RectOf(*this).AnchoredPosition().y});
}

Task<> EntityInfoSlidingViewAbstract::ShowWithFadeInternalAsync(CancellationToken token) {
    Show();
    // Undoes what the hide switched off.
    CanvasGroupOf(*this).BlocksHits = true;
    const Ref<Sequence> slide = NewSequence({.Owner = &Object()});
    slide->Append(MoveAnchoredTo(RectOf(*this), Axis::X, m_placeX, kSlide));
    slide->Join(FadeTo(CanvasGroupOf(*this), 1, FadeAnimationDuration));
    co_await slide->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

Task<> EntityInfoSlidingViewAbstract::HideWithFadeInternalAsync(CancellationToken token) {
    const Live self(this);
    CanvasGroupOf(*this).BlocksHits = false;  // it may show what belongs to the entity before
    const Ref<Sequence> slide = NewSequence({.Owner = &Object()});
    // Both targets are positions, not offsets. The right panel goes to -30 in 0.075 s and then to
    // 439 in 0.375 s, so leaving takes 0.45 s.
    slide->Append(MoveAnchoredTo(RectOf(*this), Axis::X, m_backswingX, kBackswing));
    slide->Append(MoveAnchoredTo(RectOf(*this), Axis::X, m_awayX, kSlide));
    slide->Join(FadeTo(CanvasGroupOf(*this), 0, FadeAnimationDuration));
    co_await slide->Ended(std::move(token), TweenCancel::CompleteQuietly);
    if (self) Hide();
}

Task<> EntityInfoScreenVignetteView::ShowWithFadeInternalAsync(CancellationToken token) {
    Show();
    // Nothing follows the fade, so its task is handed on without a coroutine here.
    return FadeGroup(*this, 1, kFadeDuration, std::move(token));
}

Task<> EntityInfoScreenVignetteView::HideWithFadeInternalAsync(CancellationToken token) {
    const Live self(this);
    co_await FadeGroup(*this, 0, kFadeDuration, std::move(token));
    if (self) Hide();
}

Task<> EntityInfoScreenOverlayButtonsView::ShowWithFade(CancellationToken token) {
    const Live self(this);
    co_await FadeGroup(*this, 1, m_animationDuration, std::move(token));
    if (self) ModelPreviewButton->SetInteractive(true);
}

Task<> EntityInfoScreenOverlayButtonsView::HideWithFade(CancellationToken token) {
    const Live self(this);
    co_await FadeGroup(*this, 0, m_animationDuration, std::move(token));
    // The view stays active at alpha 0, so its button has to be switched off separately.
    if (self) ModelPreviewButton->SetInteractive(false);
}

void EntityInfoView::SetGlowEnabled(bool isEnabled) {
    // Otherwise an older fade could still pull the alpha towards the other value.
    if (m_glowing) m_glowing->Kill();
    m_glowing = FadeTo(*m_upgradeGlow, isEnabled ? 1 : 0, kFadeDuration);
}

void EntityInfoView::SetBackgroundFaction(FactionEnum faction) const {
    SetColorOfParts(*this, "PrimaryBackground", m_background.Of(faction).Primary);
    SetColorOfParts(*this, "SecondaryBackground", m_background.Of(faction).Secondary);
}

void EntityInfoView::BackgroundColors::DataParts(DataFields& data) {
    data("Primary", Primary);
    data("Secondary", Secondary);
}

void EntityInfoView::DataParts(DataFields& data) {
    data("BottomFader", m_bottomFader);
    data("Background", m_background);
}

}  // namespace zarn::entity
