/*
 * Lays out the army list, keeps the group headers in view and plays the entrance of the cards.
 * Pressing a tab scrolls to its group, and each scroll movement clamps the headers again.
 * Recalculate must run after the cards change and before an entrance, since the moving one reads
 * the laid-out positions as the places where cards come to rest.
 */
#include "client/meta/army/ArmyListView.h"

#include "client/layout/ManualLayout.h"
#include "client/layout/UIHelper.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::army {
namespace {

constexpr Seconds kFadeIn{0.7}, kFadeWhileMoving{0.5};
constexpr Seconds kDelay{0.2}, kFirstMove{0.45}, kLongerForEach{0.1};
constexpr float kFurtherForEach = 90;
/// How far to the right the first card of each line begins.
constexpr float kStartOfLines[] = {1232, 2032};

const TemplateClass<ArmyGroupView> kArmyGroupView;
const TemplateClass<ArmyListView> kArmyListView;
const TemplateClass<ArmyCurrencyCountView> kArmyCurrencyCountView;

}  // namespace

void ArmyCurrencyCountView::DataParts(DataFields& data) {
    data("AlphaEnabled", m_alphaEnabled);
    data("AlphaDisabled", m_alphaDisabled);
}

void ArmyListView::OnCreated() {
    for (const ArmyItemType group : kArmyGroups) {
        Tab(group).Button().OnSinglePressEvent.Add(this, [this, group] { Scroller->ScrollTo(Group(group)); });
    }
    Scroller->ScrollRect().ValueChanged.Add(this, [this](Vector2) { KeepHeadersInSight(); });
}

ArmyListView::Parts ArmyListView::Of(ArmyItemType group) const {
    // Indexed by the numeric value of the group, so the rows must stay in the order of the values
    // of ArmyItemType.
    const Parts parts[] = {{&m_heroes, &m_heroesTab},
                           {&m_units, &m_unitsTab},
                           {&m_buildings, &m_buildingsTab},
                           {&m_scrolls, &m_scrollsTab}};
    return parts[static_cast<int>(group)];
}

void ArmyListView::Recalculate() const {
    // Groups without cards are switched off before the layout runs, so they are out of the way
    // when it does. The headers follow last, as they depend on the new positions.
    for (const ArmyItemType group : kArmyGroups) Group(group).Object().SetActive(!Group(group).Shown.empty());
    RecalculateLayoutsAround(m_heroes->Cards->Object());
    KeepHeadersInSight();
}

void ArmyListView::KeepHeadersInSight() const {
    for (const ArmyItemType group : kArmyGroups) {
        UIHelper::ClampHorizontalPositionWithinParentAndViewport(*Group(group).Header, RectOf(Group(group)),
                                                                 Scroller->ScrollRect().Viewport());
    }
}

Task<> ArmyListView::AnimateCardsFadeAsync(CancellationToken token) const {
    ScrollListAlphaGroup->Alpha = 0;
    return FadeTo(*ScrollListAlphaGroup, 1, kFadeIn)->Ended(std::move(token));
}

Task<> ArmyListView::AnimateCardsMoveAsync(bool withDelay, CancellationToken token) const {
    const Ref<Sequence> entrance =
        NewSequence({.Delay = withDelay ? kDelay : Seconds(0), .Owner = &Object()});
    entrance->Append(FadeTo(*ScrollListAlphaGroup, 1, kFadeWhileMoving));
    int cardsInLine[] = {0, 0};
    for (const ArmyItemType group : kArmyGroups) {
        for (const Live<Card>& card : Group(group).Shown) {
            RectTransform& place = RectOf(*card);
            const float x = place.AnchoredPosition().x, y = place.AnchoredPosition().y;
            // A card that lies lower than the first of its group belongs to the second line. Cards
            // are numbered per line across all groups, so the delay grows along the whole row.
            const int line = y < RectOf(*Group(group).Shown.front()).AnchoredPosition().y;
            const int number = cardsInLine[line]++;
            // The fourth card of the first line has number 3: it starts 1232 + 3 * 90 = 1502 to
            // the right of its place and needs 0.45 + 3 * 0.1 = 0.75 seconds.
            place.SetAnchoredPosition({x + kStartOfLines[line] + kFurtherForEach * number, y});
            // All moves start together with the fade; the cards arrive one after the other only
            // because later ones take longer.
            entrance->Insert(Seconds(0),
                             MoveAnchoredTo(place, Axis::X, x, kFirstMove + number * kLongerForEach));
        }
    }
    co_await entrance->Ended(std::move(token), TweenCancel::Complete);
}

}  // namespace zarn::army
