#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "client/battle/units/ClientUnitStates.h"
#include "platform/reactive/Event.h"

namespace zarn::inline script {
struct BattleUISwitcher;
}

namespace zarn::view {

FLAGS(ClientUIEventSwitchers, Nothing = 0, Common = 0, Important = 1, All = 1)

/// What a mission's script has hidden or locked of the HUD. A name keeps what it was last given; one that
/// was never given anything is visible and free.
class GUIBattleSwitcher {
 public:
    /// The orders that may have a button, and the notices that may be shown.
    ClientUnitStateSpecType UnitSpecs = ClientUnitStateSpecTypeEx::ALL;
    ClientUIEventSwitchers UIEvents = ClientUIEventSwitchers::Important;

    /// After these two.
    Event<const GUIBattleSwitcher&> ValuesChanged;
    void SetValues(const BattleUISwitcher& battleUISwitcher);
    void Clear();

    void SetVisible(const std::string& name, bool value);
    bool GetVisible(std::string_view name) const { return !m_notVisibleItems.contains(name); }
    /// What is locked already keeps its hint.
    void SetInteractableSafe(const std::string& name, bool nonInteractable, int hintStringId);
    /// The hint of what is locked.
    std::optional<int> GetNotInteractable(std::string_view name) const;

    bool PanelIndicators() const { return GetVisible("panel_indicators"); }
    bool PanelIndicatorsDevice() const { return GetVisible("panel_indicators_device"); }
    bool PanelIndicatorGold() const { return GetVisible("panel_indicator_gold"); }
    bool PanelIndicatorLumber() const { return GetVisible("panel_indicator_lumber"); }
    bool PanelIndicatorFood() const { return GetVisible("panel_indicator_food"); }
    bool PanelIndicatorMana() const { return GetVisible("panel_indicator_mana"); }
    bool PanelIndicatorTimer() const { return GetVisible("panel_indicator_timer"); }
    bool PanelMinimap() const { return GetVisible("panel_minimap"); }
    bool PanelObjectives() const { return GetVisible("panel_objectives"); }
    bool PanelInfoMessage() const { return GetVisible("panel_info_message"); }
    bool PanelGroups() const { return GetVisible("panel_groups"); }
    bool PanelHeroes() const { return GetVisible("panel_heroes"); }
    bool PanelHeroesAbilities() const { return GetVisible("panel_heroes_abilities"); }
    bool PanelEntities() const { return GetVisible("panel_entities"); }
    bool ButtonObjectives() const { return GetVisible("button_menu"); }
    bool ButtonMarkers() const { return GetVisible("button_marker"); }
    bool ButtonSelectArmy() const { return GetVisible("button_select_army"); }
    bool ButtonSelectFleet() const { return GetVisible("button_select_fleet"); }
    bool ButtonUnits() const { return GetVisible("button_units"); }
    bool ButtonBuildings() const { return GetVisible("button_buildings"); }
    bool ButtonScrolls() const { return GetVisible("button_scrolls"); }
    bool ButtonDeselect() const { return GetVisible("button_deselect"); }
    bool ButtonCancel() const { return GetVisible("button_cancel"); }
    bool ButtonCancelEnter() const { return GetVisible("button_cancel_enter"); }
    bool ButtonBuildingRemove() const { return GetVisible("button_building_remove"); }
    bool ButtonBuildingRallyPoint() const { return GetVisible("button_building_rallypoint"); }
    bool ButtonBuildingUpgrade() const { return GetVisible("button_building_upgrade"); }
    bool ButtonBuildingUpgradeCancel() const { return GetVisible("button_building_upgrade_cancel"); }
    bool ButtonBuildingRepair() const { return GetVisible("button_building_repair"); }
    bool ButtonBuildingBuildCancel() const { return GetVisible("button_building_build_cancel"); }
    bool ButtonBuildingPlanCancel() const { return GetVisible("button_building_plan_cancel"); }
    bool ButtonUnitCancel() const { return GetVisible("button_unit_cancel"); }
    bool BuildingSetDragEnable() const { return GetVisible("building_set_drag_enable"); }
    bool BuilderUnitScrollingEnable() const { return GetVisible("builder_unit_scrolling_enable"); }
    bool BuilderBuildScrollingEnable() const { return GetVisible("builder_build_scrolling_enable"); }
    bool BuilderScrollScrollingEnable() const { return GetVisible("builder_scroll_scrolling_enable"); }
    bool PanelElementSelector() const { return GetVisible("panel_element_selector"); }
    bool PanelProgressBars() const { return GetVisible("panel_progress_bars"); }
    bool EventsCommon() const { return GetVisible("ui_events_common"); }
    bool EventsImportant() const { return GetVisible("ui_events_important"); }
    /// The slots count from 1.
    bool PanelHeroesByIndex(int i) const { return GetVisible("panel_heroes_" + std::to_string(i)); }

 private:
    std::set<std::string, std::less<>> m_notVisibleItems;
    std::map<std::string, int, std::less<>> m_nonInteractableItems;
};

/// That of the battle scene's HUD.
GUIBattleSwitcher& UISwitcher();

}  // namespace zarn::view
