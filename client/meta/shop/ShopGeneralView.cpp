/*
 * Runs the shop's long row of goods as it is drawn: it keeps group headers in view and slides the
 * cards in. Scrolling and a recalculation end in the same step, which clamps the headers anew. The
 * entrance takes the cards' current positions as its targets, so the layout must be settled before
 * it starts.
 */
#include "client/meta/shop/ShopGeneralView.h"

#include "client/layout/ManualLayout.h"
#include "client/layout/UIHelper.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::shop {
namespace {

constexpr float kMainOffset = 1232, kCardAdditionalOffset = 90;
constexpr Seconds kCardRestorePositionDuration{0.45}, kCardRestorePositionDurationDelta{0.1},
    kAnimationDelay{0.1}, kFadeIn{0.5};

const TemplateClass<ShopGroupView> kShopGroupView;
const TemplateClass<ShopGeneralView> kShopGeneralView;

}  // namespace

void ClientShopGroup::DataParts(DataFields& data) {
    data("Type", Type);
    data("Sprite", Sprite);
    data("DebugCurrencyId", DebugCurrencyId);
}

void ClientShopGroupsConfig::DataParts(DataFields& data) { data("Groups", Groups); }

void ShopGroupView::SetHeader(std::string text) const {
    m_name->SetText(std::move(text));
    ArrangeHeader();
}

void ShopGroupView::ShowBonusPanel(bool isShown) const {
    m_bonusPanel->SetActive(isShown);
    ArrangeHeader();
}

// The length of the name and the bonus panel both change the room that the header's parts need, so
// both setters end here.
void ShopGroupView::ArrangeHeader() const { LayoutOf(Header->Object())->Recalculate(); }

void ShopGeneralView::OnCreated() {
    Scroller->ScrollRect().ValueChanged.Add(this, [this](Vector2) { KeepHeadersInSight(); });
}

void ShopGeneralView::Recalculate() const {
    RecalculateLayoutsAround(Groups().Object());
    RecalculateLayoutsAround(Tabs->Object());
    // Comes last, because the headers are clamped to group rectangles that the two calls above may
    // have changed.
    KeepHeadersInSight();
}

void ShopGeneralView::KeepHeadersInSight() const {
    for (const ShopGroupView* group : Groups().Object().GetComponentsInChildren<ShopGroupView>()) {
        UIHelper::ClampHorizontalPositionWithinParentAndViewport(*group->Header, RectOf(*group),
                                                                 Scroller->ScrollRect().Viewport());
    }
}

Task<> ShopGeneralView::AnimateGoodsMoveAsync(CancellationToken token) const {
    m_scrollCanvasGroup->Alpha = 0;
    const Ref<Sequence> entrance = NewSequence({.Delay = kAnimationDelay, .Owner = &Object()});
    entrance->Append(FadeTo(*m_scrollCanvasGroup, 1, kFadeIn));
    int number = 0;
    for (const ShopGroupView* group : Groups().Object().GetComponentsInChildren<ShopGroupView>()) {
        for (int i = 0; i < group->Cards->ChildCount(); ++i, ++number) {
            auto& card = static_cast<RectTransform&>(group->Cards->Child(i));
            const Vector2 place = card.AnchoredPosition();
            // The number runs on across the groups. Card 0 starts 1232 to the right and takes 0.45
            // s; card 3 starts 1232 + 3 * 90 = 1502 away and takes 0.75 s, so it arrives later
            // although both set off together.
            card.SetAnchoredPosition({place.x + kMainOffset + kCardAdditionalOffset * number, place.y});
            entrance->Insert(Seconds(0), MoveAnchoredTo(card, Axis::X, place.x,
                                                        kCardRestorePositionDuration +
                                                            number * kCardRestorePositionDurationDelta));
        }
    }
    // The fade is part of the same sequence, so a cancellation also leaves the list opaque and not
    // half faded.
    co_await entrance->Ended(std::move(token), TweenCancel::Complete);
}

}  // namespace zarn::shop
