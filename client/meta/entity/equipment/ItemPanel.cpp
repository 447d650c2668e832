#include "client/meta/entity/equipment/ItemPanel.h"

#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/gui/texts/Localizators.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/equipment/ItemCell.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/equipment/WornEquipment.h"

namespace zarn::entity {
namespace {

const TemplateClass<EntityInfoEquipmentInfoCommonView> kEntityInfoEquipmentInfoCommonView;

LocalizationStringIds NameOf(RarityEnum rarity) {
    using enum LocalizationStringIds;
    switch (rarity) {
        case RarityEnum::NORMAL:
            return RARITY_NORMAL;
        case RarityEnum::RARE:
            return RARITY_RARE;
        case RarityEnum::UNIQUE:
            return RARITY_UNIQUE;
        default:
            throw ArgumentOutOfRangeException("rarity");
    }
}

class EntityInfoEquipmentInfoCommonController final : public EntityInfoAbstractController,
                                                      public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<EntityInfoEquipmentItemCustomizerUtil> Customizer;
    };

    explicit EntityInfoEquipmentInfoCommonController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_view(&m.View->Element<EntityInfoEquipmentInfoCommonView>()) {}

    void Localize() override {
        if (Model->IsOnScreenNow().Value()) Show(Model->ItemSelection().Value().Item);
    }

 private:
    void Subscribe() override {
        WhileOnScreen += Model->ItemSelection().Subscribe(
            [this](const EntityInfoEquipmentSelection& selection) { Show(selection.Item); });
    }

    void Show(const Ref<EquipmentLevelType>& item) const;

    const Needs m;
    const Live<EntityInfoEquipmentInfoCommonView> m_view;
};

void EntityInfoEquipmentInfoCommonController::Show(const Ref<EquipmentLevelType>& item) const {
    m_view->Root->SetActive(item != nullptr);
    m_view->SelectItemFromInventoryText->SetActive(!item);
    if (!item) return;
    Localization& texts = Localization::Instance();
    m_view->LevelText->SetText(std::to_string(item->Level));
    m_view->NameText->SetText(texts.ParseLocalizationString(item->ItemName));
    m_view->RarityText->SetText(Localized(NameOf(item->Rarity)));
    m_view->DescriptionText->SetText(texts.ParseLocalizationString(item->Desc));
    m_view->RarityRecolorer->SetColor(item->Rarity);
    m_view->EquipmentImage->Sprite = m.Customizer->FindSprite(*item);
}

}  // namespace

void UseItemPanel(Container& scene) { scene.BindInterfacesTo<EntityInfoEquipmentInfoCommonController>(); }

}  // namespace zarn::entity
