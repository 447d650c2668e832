#include "client/meta/entity/EntityInfoSection.h"

#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/DataToGo.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/ArmyListView.h"
#include "client/meta/main_screen/bars/ResourceIndicators.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::entity {

EntityInfoSectionUILayer::EntityInfoSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                                                   std::shared_ptr<EntityInfoView> view,
                                                   std::shared_ptr<EntityInfoScreenModel> model,
                                                   std::shared_ptr<PersistentEquipmentData> equipment,
                                                   std::shared_ptr<army::ArmyListAnimationModel> armyList)
    : MainSubSectionUILayer(
          std::move(frame), LocationType::EntityInfo,
          {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::ArmyView}),
      m_view(std::move(view)),
      m_model(std::move(model)),
      m_equipment(std::move(equipment)),
      m_armyList(std::move(armyList)) {}

EntityInfoSectionUILayer::~EntityInfoSectionUILayer() = default;

void EntityInfoSectionUILayer::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    m_wanted =
        data ? std::make_unique<EntityInfoDataToGo>(dynamic_cast<const EntityInfoDataToGo&>(*data)) : nullptr;
    if (IsShown()) SelectWanted();
}

void EntityInfoSectionUILayer::SelectWanted() {
    const auto wanted = std::exchange(m_wanted, nullptr);
    if (!wanted) return m_model->SelectTab(EntityInfoTab::Info);
    m_model->SelectPrototype(wanted->Prototype);
    if (!wanted->Equipment) return;
    m_model->SelectItem(wanted->Equipment,
                        m_equipment->TryGetItemSlotIndex(*wanted->Prototype, wanted->Equipment));
}

void EntityInfoSectionUILayer::OpenInternal() {
    ShowParts(true);
    SubLocationDatas = nullptr;
    const auto update = [this](const auto&) { UpdateSubLocationData(); };
    m_whileOpen += m_model->IsOnUpgradeMajorLvlScreenNow().Subscribe(
        [this](bool isVisible) { OnUpgradeMajorLvlScreen(isVisible); });
    m_whileOpen += m_model->Selection().Subscribe(update);
    m_whileOpen += m_model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
        Frame->TopBar->Element<army::ArmyCurrencyCountView>().SetActiveCurrencyPanel(
            dynamic_cast<const ScrollType*>(selection.Prototype.get()));
    });
    m_whileOpen += m_model->TabSelection().Subscribe(update);
    m_whileOpen += m_model->ItemSelection().Subscribe(update);
    SelectWanted();
}

void EntityInfoSectionUILayer::CloseInternal() {
    m_whileOpen.Clear();
    ShowParts(false);
    m_model->DeselectPrototype();
    m_model->DeselectItem();
    m_model->IsInDressingState = false;
}

void EntityInfoSectionUILayer::ShowParts(bool isShown) const {
    m_view->SetActive(isShown);
    Frame->TopBar->Element<main_screen::UIMainIndicatorsContainerView>().ShowBooks(isShown);
}

void EntityInfoSectionUILayer::Back() {
    if (m_model->IsOnUpgradeMajorLvlScreenNow().Value()) return;
    m_armyList->ArmyListCardsAnimationType = army::ArmyListCardsAnimationType::FadeAnimation;
    std::shared_ptr(Frame->Screens)->GoTo({LocationType::Army});
}

void EntityInfoSectionUILayer::UpdateSubLocationData() {
    const EntitySelectionInfo& selection = m_model->Selection().Value();
    if (!selection.Prototype) {
        SubLocationDatas = nullptr;
        return;
    }
    std::map<std::string, int> place{{ENTITY_TYPE_SUB_LOCATION_KEY, selection.Prototype->EntityType()},
                                     {ENTITY_ID_SUB_LOCATION_KEY, selection.Prototype->Id}};
    if (m_model->TabSelection().Value() == EntityInfoTab::Equipment) {
        place[ENTITY_INFO_TAB_SUB_LOCATION_KEY] = static_cast<int>(EntityInfoTab::Equipment);
        if (const auto& item = m_model->ItemSelection().Value().Item)
            place[EQUIPMENT_SUB_LOCATION_KEY] = item->Id;
    }
    if (m_model->IsOnUpgradeMajorLvlScreenNow().Value()) place[PANEL_NEW_LVL_SUB_LOCATION_KEY] = 0;
    SubLocationDatas = std::make_shared<const std::map<std::string, int>>(std::move(place));
}

void EntityInfoSectionUILayer::OnUpgradeMajorLvlScreen(bool isVisible) {
    Frame->TopBar->SetActive(!isVisible);
    UpdateSubLocationData();
}

}  // namespace zarn::entity
