/*
 * Lays out a row of rewards in a scroll view and keeps a label with the number of those cut off at
 * the right. Each scroll movement counts anew, and PrepareIfHasHiddenRewards sets everything up
 * again after the row has changed.
 */
#include "client/gui/lists/UnseenRewardsCountView.h"

#include "client/gui/lists/ScrollFading.h"
#include "client/gui/lists/UICollectionScroller.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn {
namespace {

using UICollectionScroller::Bound;

const TemplateClass<UnseenRewardsCountView> kUnseenRewardsCountView;

/// A reward counts as seen when no more than that is missing.
constexpr float MINIMAL_OFFSET_FOR_HAS_NOT_SEEN_REWARD = 10;
constexpr Seconds kFade{0.25};

}  // namespace

void UnseenRewardsCountView::OnCreated() {
    Scroll().ValueChanged.Add(this, [this](Vector2) { ShowCount(); });
}

void UnseenRewardsCountView::OnDisabled() {
    // The next showing then begins at the first reward.
    if (Scroll().HasContent()) Scroll().SetScrolled(Vector2(0));
}

bool UnseenRewardsCountView::PrepareIfHasHiddenRewards() {
    // The range and the sizes read below depend on the layout, so it has to be up to date first.
    LayoutOf(Scroll().Content().Object())->Recalculate();
    const bool hasHidden = Scroll().Range().x > MINIMAL_OFFSET_FOR_HAS_NOT_SEEN_REWARD;
    const float free = Scroll().Viewport().Size().x - Scroll().Content().Size().x;
    // With a viewport of 500 and a content of 300, 200 are free and the position becomes -100,
    // which leaves 100 on either side.
    Scroll().SetScrolled({hasHidden ? 0 : -free / 2, 0});
    Scroll().SetEnabled(hasHidden);
    ShowCount();
    // Undoes an earlier FadeOutCount, which leaves the panel transparent.
    if (m_panel) m_panel->Alpha = 1;
    if (auto* fading = Object().GetComponent<UIAbstractScrollFadingHandler>()) fading->ResetFadeAlpha();
    return hasHidden;
}

int UnseenRewardsCountView::RewardsPlusCount() const {
    const RectTransform& row = Scroll().Content();
    int count = 0;
    for (int i = 0; i < row.ChildCount(); ++i) {
        const RectTransform& reward = RectOf(row.Child(i).Object());
        // The sign is turned so that what sticks out is positive: a right edge at 530 in a
        // viewport that ends at 500 misses 30 and counts, one at 508 does not. Inactive children
        // are left out.
        const float missing =
            -UICollectionScroller::GetOffset(Scroll(), reward, Bound::Right, Bound::Right).x;
        count += reward.Object().IsActiveSelf() && missing > MINIMAL_OFFSET_FOR_HAS_NOT_SEEN_REWARD;
    }
    return count;
}

void UnseenRewardsCountView::FadeOutCount() const {
    if (m_panel) FadeTo(*m_panel, 0, kFade, {.Owner = &Object()});
}

void UnseenRewardsCountView::ShowCount() const {
    const int count = RewardsPlusCount();
    if (m_panel) m_panel->Object().SetActive(count > 0);
    if (m_plusCountText) m_plusCountText->SetText(fmt::format("+{}", count));
}

}  // namespace zarn
