#pragma once

#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/battle/hud/widgets/UnitTile.h"

namespace zarn::view {

/// The panel of the selected units: a tile for each type among them, and the orders that they can take.
class UIBattleUnitSpecs final : public UIElement {
 public:
    void UpdateCommands();

 private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnSelectionChanged();
    void ListTypes();
    void OnTypeClick(int typeId);

    Part<RectTransform> m_content{this, "Types"};
    Part<SceneObject> m_stop{this, "Stop"}, m_patrol{this, "Patrol"}, m_holdPosition{this, "HoldPosition"},
        m_bombard{this, "Bombard"};
    Part<UIButton> m_repair{this, "Repair"}, m_returnRes{this, "ReturnRes"};
    Part<SceneObject> m_repairCancel{this, "RepairCancel"};

    std::vector<Live<UnitTile>> m_typePooledItems;
    Subscription m_selection;
};

}  // namespace zarn::view
