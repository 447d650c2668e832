/*
 * Switches optional pieces of the top bar and slides the whole bar out of view and back. Both
 * moves share Slide, which shifts the bar by a multiple of its own height from wherever it stands,
 * so a move up has to be matched by one move down.
 */
#include "client/meta/frame/TopBar.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/UiTweens.h"

namespace zarn::frame {
namespace {

const TemplateClass<ProfileMainScreenView> kProfileMainScreenView;
const TemplateClass<UIMainDefaultTopBar> kUIMainDefaultTopBar;

}  // namespace

void ProfileMainScreenView::SetPremiumPanel(bool isPremiumFeatureToggleEnabled) const {
    m_premiumPanel->SetActive(isPremiumFeatureToggleEnabled);
    RectTransform& block = RectOf(*this);
    // Only the width changes; the height is read back and kept.
    block.SetSizeDelta(
        {isPremiumFeatureToggleEnabled ? m_widthWithPremium : m_widthWithoutPremium, block.SizeDelta().y});
}

void ProfileMainScreenView::DataParts(DataFields& data) {
    data("Background", m_backgroundPanel);
    data("WidthWithoutPremium", m_widthWithoutPremium);
    data("WidthWithPremium", m_widthWithPremium);
}

void UIMainDefaultTopBar::SetMainSubSectionViewElementsEnabled(MainSubSectionViewElements element,
                                                               bool enabled) const {
    // The value is compared whole, not bit by bit: FullTopBar (7) contains both pieces, yet it
    // matches neither and throws.
    if (element == MainSubSectionViewElements::BackButton) return BackButton->Object().SetActive(enabled);
    if (element == MainSubSectionViewElements::FactionSelector) return m_factionSelector->SetActive(enabled);
    throw ArgumentOutOfRangeException(fmt::format("elements: {}", element));
}

Task<> UIMainDefaultTopBar::MoveUpAndHideWithFadeAsync(CancellationToken token) {
    // The bar may be gone by the time the slide ends, so it is checked before hiding.
    const Live<UIMainDefaultTopBar> self = this;
    co_await Slide(1, 0, std::move(token));
    if (self) Hide();
}

Task<> UIMainDefaultTopBar::MoveDownAndShowWithFadeAsync(CancellationToken token) {
    Show();
    return Slide(-1, 1, std::move(token));
}

Task<> UIMainDefaultTopBar::Slide(float heights, float alpha, CancellationToken token) {
    RectTransform& rect = RectOf(*this);
    const Ref<Sequence> slide = NewSequence({.Owner = &Object()});
    // With a height of 80, heights of 1 moves the bar by +80 and -1 by -80, while the fade runs
    // alongside.
    slide->Append(MoveAnchoredBy(rect, {0, heights * rect.Size().y}, m_animationDuration))
        .Join(FadeTo(CanvasGroupOf(*this), alpha, m_animationDuration));
    co_await slide->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

}  // namespace zarn::frame
