#pragma once
#include "client/gui/lists/UIMainFastScroller.h"
#include "client/meta/frame/buttons/BottomTabs.h"
#include "shared/protocol/shop/ShopGroupType.h"

namespace zarn::shop {

/// A group's place in the shop is that in the list.
struct ClientShopGroup {
    ShopGroupType Type{};
    std::shared_ptr<const zarn::Sprite> Sprite;  // of the tab
    int DebugCurrencyId = 0;                     // that testers can have here; 0 for none
    void DataParts(DataFields& data);
};

struct ClientShopGroupsConfig {
    static constexpr const char* NAME = "ClientShopGroupsConfig";
    std::vector<ClientShopGroup> Groups;
    void DataParts(DataFields& data);
};

/// The cells of one group. The header stays in sight while they scroll past.
class ShopGroupView final : public UIElement {
 public:
    Part<RectTransform> Header{this, "Header"}, Cards{this, "Cards"};

    void SetHeader(std::string text) const;
    /// Tells that something in the group comes with more.
    void ShowBonusPanel(bool isShown) const;

 private:
    /// By itself: the cells below may still be on their way in.
    void ArrangeHeader() const;

    Part<TextLabel> m_name{this, "Name"};
    Part<SceneObject> m_bonusPanel{this, "Bonus"};
};

/// One long row with all groups, and a tab for each.
class ShopGeneralView final : public UIElement {
 public:
    Part<UIMainFastScroller> Scroller{this, "List"};
    Part<UIMainScrollTabsChecker> TabsChecker{this, "List"};
    Part<RectTransform> Arrow{this, "Arrow"}, Tabs{this, "Tabs"};

    RectTransform& Groups() const { return Scroller->ScrollRect().Content(); }
    /// Makes room for what is there now.
    void Recalculate() const;

    /// The cells come in from the right, one after the other. A cancellation puts them in their places.
    Task<> AnimateGoodsMoveAsync(CancellationToken token) const;

 private:
    void OnCreated() override;
    void KeepHeadersInSight() const;

    Part<CanvasGroup> m_scrollCanvasGroup{this, "List"};
};

}  // namespace zarn::shop
