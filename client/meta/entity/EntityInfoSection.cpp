/*
 * Runs the entity screen as a place the player can go to. SetDataToGo stores a request and
 * SelectWanted spends it, at once if the screen is shown and otherwise at the end of OpenInternal.
 * From then on the model holds what is shown, and its changes rebuild SubLocationDatas, the map
 * that says where in the screen the player is. CloseInternal remembers the prototype and empties
 * the model, so a later visit without a request can bring it back.
 */
#include "client/meta/entity/EntityInfoSection.h"

#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/DataToGo.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/ArmyListView.h"
#include "client/meta/main_screen/bars/ResourceIndicators.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::entity {

EntityInfoSectionUILayer::EntityInfoSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
    : MainSubSectionUILayer(
          std::move(frame), LocationType::EntityInfo,
          {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::ArmyView}),
      m(std::move(needs)) {}

EntityInfoSectionUILayer::~EntityInfoSectionUILayer() = default;

void EntityInfoSectionUILayer::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    // The cast is to a reference, so data of another type throws std::bad_cast. Null data drops a
    // request that still waits.
    m_wanted =
        data ? std::make_unique<EntityInfoDataToGo>(dynamic_cast<const EntityInfoDataToGo&>(*data)) : nullptr;
    if (IsShown()) SelectWanted();
}

void EntityInfoSectionUILayer::SelectWanted() {
    // Taken out as it is read, so one request cannot be applied again at the next opening.
    const auto wanted = std::exchange(m_wanted, nullptr);
    if (!wanted) {
        if (!m.Model->Selection().Value().Prototype && m_lastShown) m.Model->SelectPrototype(m_lastShown);
        return m.Model->SelectTab(EntityInfoTab::Info);
    }
    m.Model->SelectPrototype(wanted->Prototype);
    if (!wanted->Equipment) return;
    m.Model->SelectItem(wanted->Equipment,
                        m.Equipment->TryGetItemSlotIndex(*wanted->Prototype, wanted->Equipment));
}

void EntityInfoSectionUILayer::OpenInternal() {
    ShowParts(true);
    SubLocationDatas = nullptr;
    const auto update = [this](const auto&) { UpdateSubLocationData(); };
    WhileOpen += m.Model->IsOnUpgradeMajorLvlScreenNow().Subscribe(
        [this](bool isVisible) { OnUpgradeMajorLvlScreen(isVisible); });
    WhileOpen += m.Model->Selection().Subscribe(update);
    WhileOpen += m.Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
        Frame->TopBar->Element<army::ArmyCurrencyCountView>().SetActiveCurrencyPanel(
            dynamic_cast<const ScrollType*>(selection.Prototype.get()));
    });
    WhileOpen += m.Model->TabSelection().Subscribe(update);
    WhileOpen += m.Model->ItemSelection().Subscribe(update);
    // Comes last, so that the subscriptions above are there for the selection it makes.
    SelectWanted();
}

void EntityInfoSectionUILayer::CloseInternal() {
    ShowParts(false);
    // Read before DeselectPrototype, after which the model has no prototype to remember.
    m_lastShown = m.Model->Selection().Value().Prototype;
    m.Model->DeselectPrototype();
    m.Model->DeselectItem();
    m.Model->IsInDressingState = false;
}

void EntityInfoSectionUILayer::ShowParts(bool isShown) const {
    m.View->SetActive(isShown);
    Frame->TopBar->Element<main_screen::UIMainIndicatorsContainerView>().ShowBooks(isShown);
}

void EntityInfoSectionUILayer::Back() {
    if (m.Model->IsOnUpgradeMajorLvlScreenNow().Value()) return;
    m.ArmyList->ArmyListCardsAnimationType = army::ArmyListCardsAnimationType::FadeAnimation;
    // The local pointer holds the screens alive until GoTo returns.
    std::shared_ptr(Frame->Screens)->GoTo({LocationType::Army});
}

void EntityInfoSectionUILayer::UpdateSubLocationData() {
    const EntitySelectionInfo& selection = m.Model->Selection().Value();
    if (!selection.Prototype) {
        SubLocationDatas = nullptr;
        return;
    }
    std::map<std::string, int> place{{ENTITY_TYPE_SUB_LOCATION_KEY, selection.Prototype->EntityType()},
                                     {ENTITY_ID_SUB_LOCATION_KEY, selection.Prototype->Id}};
    // The other tabs add no key. A Footman on this tab with no item chosen gives EntityType,
    // EntityId and EntityInfoTab = 2.
    if (m.Model->TabSelection().Value() == EntityInfoTab::Equipment) {
        place[ENTITY_INFO_TAB_SUB_LOCATION_KEY] = static_cast<int>(EntityInfoTab::Equipment);
        if (const auto& item = m.Model->ItemSelection().Value().Item)
            place[EQUIPMENT_SUB_LOCATION_KEY] = item->Id;
    }
    // The value is 0 whenever the key is there, so its presence is the message.
    if (m.Model->IsOnUpgradeMajorLvlScreenNow().Value()) place[PANEL_NEW_LVL_SUB_LOCATION_KEY] = 0;
    SubLocationDatas = std::make_shared<const std::map<std::string, int>>(std::move(place));
}

void EntityInfoSectionUILayer::OnUpgradeMajorLvlScreen(bool isVisible) {
    Frame->TopBar->SetActive(!isVisible);
    UpdateSubLocationData();
}

}  // namespace zarn::entity
