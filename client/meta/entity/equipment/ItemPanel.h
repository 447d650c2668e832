#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CostButton.h"
#include "client/gui/widgets/RarityRecolorers.h"
#include "client/meta/entity/info/EquipmentLines.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/UiParticles.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// The selected item: what it is, what it does for the one on show, and what can be done with it. Template
/// "Entity/ItemPanel".
class EntityInfoEquipmentInfoCommonView final : public UIElement {
 public:
    /// Either of the two is shown.
    Part<SceneObject> Root{this, "Item"}, SelectItemFromInventoryText{this, "ChooseItem"};

    Part<TextLabel> LevelText{this, "Level"}, NameText{this, "Name"}, RarityText{this, "Rarity"},
        DescriptionText{this, "Description"};
    Part<Image> EquipmentImage{this, "Icon"};
    Part<DeltaFieldsEquipmentView> Lines{this, "Lines"};
    Part<UIArmyStatsPanelRecolorer> RarityRecolorer{this, "Item"};

    Part<UIButton> PutOnAndOffButton{this, "PutOn"}, SellButton{this, "Sell"};
    Part<CostButtonView> UpgradeButton{this, "UpgradeItem"};
    /// The price of the next level.
    Part<TextLabel> CostText{this, "UpgradeCost"};

    void PlayUpgradeVfx() const { m_equipmentUpgradeVfx->Play(); }

 private:
    Part<UiParticles> m_equipmentUpgradeVfx{this, "UpgradeEffect"};
};

void UseItemPanel(Container& scene);

}  // namespace zarn::entity
