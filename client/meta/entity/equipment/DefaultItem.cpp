/*
 * Keeps an item selected while the equipment tab is shown. Three sources drive it: a change of the
 * tab, a change of the entity, and the manipulator's event about changed items. The first two end
 * in TrySelectDefaultItem, the second after a short delay; the event sets the selection directly.
 * What the player or an event has already selected takes precedence, since the default is chosen
 * where no item is selected. The result lies in the shared screen model, where other controllers
 * read it.
 */
#include "client/meta/entity/equipment/DefaultItem.h"

#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::entity {
namespace {

/// The panel is on its way out then.
constexpr Seconds kDelayOfDefaultItem{0.25};

class EntityInfoEquipmentSelectionController final : public EntityInfoAbstractController {
 public:
    EntityInfoEquipmentSelectionController(std::shared_ptr<EntityInfoScreenModel> model,
                                           std::shared_ptr<PersistentEquipmentData> equipment,
                                           std::shared_ptr<PersistentEntitiesManipulator> manipulator)
        : EntityInfoAbstractController(std::move(model)),
          m_equipment(std::move(equipment)),
          m_manipulator(std::move(manipulator)) {}

 private:
    void Subscribe() override;

    Task<> ReplaceItem();
    void TrySelectDefaultItem() const;
    void OnItemsChanged(const EquipmentItemEventArgs& change) const;

    const std::shared_ptr<PersistentEquipmentData> m_equipment;
    const std::shared_ptr<PersistentEntitiesManipulator> m_manipulator;
};

void EntityInfoEquipmentSelectionController::Subscribe() {
    WhileOnScreen +=
        Model->TabSelection().Changes().Subscribe([this](EntityInfoTab) { TrySelectDefaultItem(); });
    WhileOnScreen += Model->Selection().Changes().Subscribe([this](const EntitySelectionInfo& selection) {
        if (selection.IsNewPrototype()) TaskUtils::HVForgetWithCancelling(ReplaceItem());
    });
    WhileOnScreen += m_manipulator->OnItemsChanged.Subscribe(
        [this](const EquipmentItemEventArgs& change) { OnItemsChanged(change); });
}

/// Whatever is selected meanwhile belongs to the new entity, and stays.
Task<> EntityInfoEquipmentSelectionController::ReplaceItem() {
    Changing.BeginAnew();
    // The selection is remembered before the wait. If it is still the same after 0.25 seconds, it
    // belongs to the former entity and is dropped; otherwise the default choice below finds an
    // item and leaves it.
    const EntityInfoEquipmentSelection former = Model->ItemSelection().Value();
    co_await Delay(kDelayOfDefaultItem, Changing.Token());
    if (Model->ItemSelection().Value() == former) Model->DeselectItem();
    TrySelectDefaultItem();
}

void EntityInfoEquipmentSelectionController::TrySelectDefaultItem() const {
    // On other tabs the selection is cleared, so that coming back to the equipment starts from the
    // first worn item.
    if (Model->TabSelection().Value() != EntityInfoTab::Equipment) return Model->DeselectItem();
    const EquipmentSlots* const slots = m_equipment->GetSlots(*Model->Selection().Value().Prototype);
    if (Model->ItemSelection().Value().Item || !slots) return;
    const auto worn = std::ranges::find_if(*slots, [](const auto& item) { return item != nullptr; });
    // The position in the slots is the slot index: with the first slot free and boots in the
    // second, the boots are selected with index 1.
    if (worn != slots->end()) Model->SelectItem(*worn, static_cast<int>(worn - slots->begin()));
}

void EntityInfoEquipmentSelectionController::OnItemsChanged(const EquipmentItemEventArgs& change) const {
    // A change that names no entity passes this test; one that names another entity must not move
    // the selection on this screen.
    if (change.OriginalEntity && change.OriginalEntity != Model->Selection().Value().Prototype) return;
    switch (change.ActionType) {
        case EquipmentActionType::PutOn:
        case EquipmentActionType::UpgradeInSlot:
            return Model->SelectItem(change.EquipmentLevelType, change.SlotIndex);
        case EquipmentActionType::PutOff:
        case EquipmentActionType::UpgradeInStorage:
            // No slot index marks an item that lies in the storage. The buttons read it that way
            // too.
            return Model->SelectItem(change.EquipmentLevelType, std::nullopt);
        case EquipmentActionType::Remove:
            return Model->DeselectItem();
    }
}

}  // namespace

void UseDefaultItem(Container& scene) { scene.BindInterfacesTo<EntityInfoEquipmentSelectionController>(); }

}  // namespace zarn::entity
