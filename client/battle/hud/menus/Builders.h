#pragma once

#include <set>

#include "client/battle/hud/menus/UnitCards.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::view {

/// A row of cards along the bottom, below tabs that filter it: "Filter0" lets all through. Template
/// "Hud/Menus/Menu".
class UIBattleMenu : public UIElement {
 protected:
    /// Fills the row. It runs when the menu opens, and when another tab is chosen.
    virtual void Initiate() = 0;
    virtual bool IsScrollingEnabled() const = 0;

    bool IsLetThrough(int kind) const { return m_filter == 0 || kind == m_filter; }
    /// Locks the tabs of the other kinds. With nothing to choose there are no tabs.
    void OfferFilters(const std::set<int>& kinds) const;
    RectTransform& Content() const { return m_scrollRect->Content(); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override { m_scrollRect->SetEnabled(IsScrollingEnabled()); }

 private:
    void OnToggleSelected(int filter);

    Part<ScrollView> m_scrollRect{this, "List"};
    Part<SceneObject> m_filters{this, "Filters"};
    int m_filter = 0;
};

/// Every unit that the side can train, by tiers, and the buttons for its common rally points.
class UIBattleUnitBuilder final : public UIBattleMenu {
 private:
    void Initiate() override;
    bool IsScrollingEnabled() const override;
    void OnCreated() override;
    void UpdateRallyPointButtonsInteractive();

    Part<UIButton> m_rallyPointGround{this, "RallyGround"}, m_rallyPointWater{this, "RallyWater"};
    std::vector<Live<UIBattleUnitEntity>> m_typePooledItems;
};

/// A type of building. A press begins to place one.
class UIBattleBuildEntity final : public UIBattleCard {
 public:
    void Initiate(const BuildingType& prototype);

 private:
    void Refresh() override;
    void OnClick() override;
    ResourceLack ShowCost() const;
    void ShowLimit() const;

    Part<TextLabel> m_limit{this, "Limit"};
    const BuildingType* m_prototype = nullptr;
};

/// Every building that the side can put up, by categories.
class UIBattleBuildingBuilder final : public UIBattleMenu {
 public:
    /// The ids of the types that the mission leaves out, from the next opening on.
    std::set<int> BuildingsFilter;

 private:
    void Initiate() override;
    bool IsScrollingEnabled() const override;

    std::vector<Live<UIBattleBuildEntity>> m_typePooledItems;
};

}  // namespace zarn::view
