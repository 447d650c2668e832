#pragma once

#include "client/battle/hud/menus/UnitCards.h"
#include "client/battle/hud/widgets/SmallWidgets.h"

namespace zarn::view {

/// Upgrades a building, or takes the running upgrade back.
class UIBattleBuildingButtonUpgrade final : public UIElement {
 public:
    /// In every frame. It hides itself where there is nothing to show.
    void Follow(ClientBuilding& building);

 private:
    void OnCreated() override;
    void OnClick();

    Part<UIBattleCost> m_gold{this, "Gold"}, m_lumber{this, "Lumber"};
    Part<SceneObject> m_maxUpgrade{this, "Max"}, m_resources{this, "Price"};
    Part<SceneObject> m_upgrade{this, "Icon"}, m_upgradeCancel{this, "CancelIcon"};
    Part<FlatBar> m_progress{this, "Progress"};
    Live<ClientBuilding> m_building;
};

/// The panel of the selected building: its name, what can be done with it, and the units that it trains.
class UIBattleBuildingSpecs final : public UIElement {
 public:
    void EnterMenu(ClientBuilding& building);
    void Reset();
    /// For the rest of the battle, or until the mission says otherwise.
    void SetHiringEnabled(bool hiringEnabled);

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void ListUnits();
    void OnRepairClick();

    Part<TextLabel> m_labelName{this, "Title"};
    Part<SceneObject> m_buttonSetRallyPoint{this, "Rally"}, m_buttonRemove{this, "Remove"};
    Part<SceneObject> m_iconRallyPoint{this, "GroundIcon"}, m_iconWaterRallyPoint{this, "WaterIcon"};
    Part<UIBattleBuildingButtonUpgrade> m_buttonUpgrade{this, "Upgrade"};
    Part<UIButton> m_buttonRepair{this, "Repair"};
    Part<SceneObject> m_repairCancel{this, "RepairCancel"};
    Part<RectTransform> m_content{this, "Units"};

    Live<ClientBuilding> m_building;
    Subscription m_changes;
    std::vector<Live<UIBattleBuildingUnitEntity>> m_typePooledItems;
    bool m_hiringEnabled = true;
};

}  // namespace zarn::view
