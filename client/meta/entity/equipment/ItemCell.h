#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/gui/widgets/RarityRecolorers.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {
class MainSpritesCollection;
}

namespace zarn::entity {

/// The place of one item, in a slot or in the storage. Template "Entity/ItemCell".
class EntityInfoEquipmentItemView final : public UIElement {
 public:
    Part<CommonTutorialSlotView> TutorialSlotView{this, "TutorialSlot"};
    /// All that an empty cell does not have.
    Part<SceneObject> ItemInfoRoot{this, "Item"};
    Part<UIArmyInventoryItemRecolorer> RarityRecolorer{this, "Item"};
    Part<Image> Picture{this, "Icon"};
    Part<TextLabel> LevelText{this, "Level"}, CountText{this, "Count"};
    Part<SceneObject> CountPanel{this, "CountPanel"};

    /// A selected item is larger, and glows.
    void SetAsSelected(bool value, bool instantly);
    void SetAsNew(bool isNew) const { m_newLabel->SetActive(isNew); }
    /// While the item may make room for the one that is put on.
    void PlayAnimation(bool play) const { m_available->SetActive(play); }
    /// In the place of what a press did before.
    void SetPressHandler(std::function<void()> handler);
    void DataParts(DataFields& data);

 private:
    Part<RectTransform> m_root{this, "Root"};
    Part<SceneObject> m_glowing{this, "Glowing"}, m_available{this, "Available"}, m_newLabel{this, "New"};

    float m_scaleWhenSelected = 1.15f;
    Seconds m_selectionDuration{0.2};
    NotCopied<Ref<Tween>> m_scaling;
    NotCopied<Subscription> m_press;
};

/// Shows items in cells.
class EntityInfoEquipmentItemCustomizerUtil {
 public:
    explicit EntityInfoEquipmentItemCustomizerUtil(std::shared_ptr<MainSpritesCollection> sprites)
        : m_sprites(std::move(sprites)) {}

    /// Null empties the cell. The badge shows any count above 0.
    void CustomizeItem(const EntityInfoEquipmentItemView& view, const Ref<EquipmentLevelType>& item,
                       int count = 0) const;
    /// Null, and an error in the log, where there is none.
    std::shared_ptr<const Sprite> FindSprite(const EquipmentLevelType& item) const;

 private:
    const std::shared_ptr<MainSpritesCollection> m_sprites;
};

}  // namespace zarn::entity
