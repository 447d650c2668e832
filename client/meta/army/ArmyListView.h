#pragma once
#include <array>

#include "client/gui/lists/UIMainFastScroller.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/frame/buttons/BottomTabs.h"
#include "client/meta/rewards/card/UIMainCommonRewardDirector.h"

namespace zarn::army {

using Card = rewards::UIMainCommonRewardView;

/// The cards of one group. Its header stays in sight while the cards scroll past.
class ArmyGroupView final : public View {
 public:
    Part<RectTransform> Header{this, "Header"}, Cards{this, "Cards"};
    /// In their places.
    NotCopied<std::vector<Live<Card>>> Shown;
};

/// Behind the books in the top bar, which only improve scrolls: dimmed while the player looks at others.
class ArmyCurrencyCountView final : public UIElement {
 public:
    void SetActiveCurrencyPanel(bool isActive) const {
        SetAlphaLevel(*m_panelBackground, isActive ? m_alphaEnabled : m_alphaDisabled);
    }
    void EnableCurrencyPanel() const { SetActiveCurrencyPanel(true); }
    void DisableCurrencyPanel() const { SetActiveCurrencyPanel(false); }
    void DataParts(DataFields& data);

 private:
    static void SetAlphaLevel(Image& image, float alpha) { image.Color.A = alpha; }

    Part<Image> m_panelBackground{this, "Back"};
    float m_alphaEnabled = 1, m_alphaDisabled = 0.5f;
};

/// One long row with the whole army of a faction, in two lines, and a tab for each group.
class ArmyListView final : public UIElement {
 public:
    Part<UIMainFastScroller> Scroller{this, "List"};
    Part<UIMainScrollTabsChecker> TabsChecker{this, "List"};
    Part<CanvasGroup> ScrollListAlphaGroup{this, "List"};
    Part<RectTransform> Arrow{this, "Arrow"};

    ArmyGroupView& Group(ArmyItemType group) const { return **Of(group).Cards; }
    frame::BottomToggleView& Tab(ArmyItemType group) const { return **Of(group).Tab; }
    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }

    /// Makes room for the cards that are there now.
    void Recalculate() const;

    // Both begin with hidden cards. A cancellation ends them as cancelled.
    Task<> AnimateCardsFadeAsync(CancellationToken token) const;
    /// They come in from the right, one after the other.
    Task<> AnimateCardsMoveAsync(bool withDelay, CancellationToken token) const;

 private:
    struct Parts {
        const Part<ArmyGroupView>* Cards;
        const Part<frame::BottomToggleView>* Tab;
    };

    void OnCreated() override;
    void KeepHeadersInSight() const;
    Parts Of(ArmyItemType group) const;

    Part<ArmyGroupView> m_heroes{this, "Heroes"}, m_units{this, "Units"}, m_buildings{this, "Buildings"},
        m_scrolls{this, "Scrolls"};
    Part<frame::BottomToggleView> m_heroesTab{this, "HeroesTab"}, m_unitsTab{this, "UnitsTab"},
        m_buildingsTab{this, "BuildingsTab"}, m_scrollsTab{this, "ScrollsTab"};
};

}  // namespace zarn::army
