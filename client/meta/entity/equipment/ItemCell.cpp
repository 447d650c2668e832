/*
 * Shows one item in a cell and marks the cell as selected. The view holds the animation and the
 * press subscription of its cell; the customizer keeps no state of a cell and fills whichever view
 * it is given. A cell without an item keeps its frame and hides the part with the item.
 */
#include "client/meta/entity/equipment/ItemCell.h"

#include "client/data/ParamNames.h"
#include "client/gui/ParamNames.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::entity {
namespace {

const TemplateClass<EntityInfoEquipmentItemView> kEntityInfoEquipmentItemView;

}  // namespace

void EntityInfoEquipmentItemView::DataParts(DataFields& data) {
    data("ScaleWhenSelected", m_scaleWhenSelected);
    data("SelectionDuration", m_selectionDuration);
}

void EntityInfoEquipmentItemView::SetAsSelected(bool value, bool instantly) {
    // Stops the former animation first. Two of them would pull the same root towards different
    // sizes when the selection changes quickly.
    if (m_scaling) m_scaling->Kill();
    m_scaling = ScaleTo(*m_root, Vector3(value ? m_scaleWhenSelected : 1), m_selectionDuration);
    // Jumps to the final size for cells that should appear selected from the start. The glow has
    // no transition in either case.
    if (instantly) m_scaling->Complete();
    m_glowing->SetActive(value);
}

void EntityInfoEquipmentItemView::SetPressHandler(std::function<void()> handler) {
    UIButton& button = *Live(Object().GetComponent<UIButton>());
    // Assigning replaces the former subscription, so a cell that is used again has one handler. An
    // empty function leaves it with none.
    m_press = handler ? button.OnSinglePressEvent.Subscribe(std::move(handler)) : Subscription();
}

void EntityInfoEquipmentItemCustomizerUtil::CustomizeItem(const EntityInfoEquipmentItemView& view,
                                                          const Ref<EquipmentLevelType>& item,
                                                          int count) const {
    view.ItemInfoRoot->SetActive(item != nullptr);
    // The old texts and picture stay in the view but are hidden with their root, and are
    // overwritten with the next item.
    if (!item) return;
    view.LevelText->SetText(std::to_string(item->Level));
    view.RarityRecolorer->SetColor(item->Rarity);
    view.Picture->Sprite = FindSprite(*item);
    // A count of 0 or less hides the panel, which suits places where a number has no meaning.
    view.CountPanel->SetActive(count > 0);
    view.CountText->SetText(count > 0 ? std::to_string(count) : "");
}

std::shared_ptr<const Sprite> EntityInfoEquipmentItemCustomizerUtil::FindSprite(
    const EquipmentLevelType& item) const {
    try {
        return m_sprites->GetEquipmentSprite(item.Icon.Str());
    } catch (const SpritesCollectionException& failure) {
        HVLogger::Exception(
            "EntityInfoEquipmentItemCustomizerUtil.CustomizeItem::Can not get equipment sprite by name",
            {{CEParamNameS::IconName, item.Icon}, {CEParamNameS::EquipmentLevelType, item.ToString()}},
            failure);
        // A missing sprite costs the picture alone; the level, rarity and count are still shown.
        return nullptr;
    }
}

}  // namespace zarn::entity
