/*
 * Shows what the selected unit or hero wears, and gives a press on a slot one of two meanings:
 * normally it selects the item there, in the dressing state it puts the item chosen from the
 * storage into that slot. A new prototype, or a change of the upgrade screen, runs Renew, which
 * fades the row out, fills it and fades it in. A change of the worn items refills the cells
 * without a fade. Cells, marks and presses all go by the slot index, and Slots() is asked anew
 * each time, as the entity may have changed in between.
 */
#include "client/meta/entity/equipment/Slots.h"

#include <ranges>

#include "client/data/army/ClientUpgradesUtils.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/equipment/Dressing.h"
#include "client/meta/entity/equipment/ItemCell.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::entity {
namespace {

const TemplateClass<EntityInfoEquipmentSlotsView> kEntityInfoEquipmentSlotsView;

class EntityInfoEquipmentSlotsController final : public EntityInfoAbstractController {
 public:
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<EntityInfoEquipmentItemCustomizerUtil> Customizer;
        std::shared_ptr<EntityInfoEquipmentDressUtil> Dressing;
    };

    explicit EntityInfoEquipmentSlotsController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_view(&m.View->Element<EntityInfoEquipmentSlotsView>()) {}

 private:
    void Subscribe() override;

    /// Null for who wears nothing.
    const EquipmentSlots* Slots() const;
    Task<> Renew();
    void CustomizeSlots();
    bool IsSelected(int slot) const { return Model->ItemSelection().Value().SlotIndex == slot; }
    /// Whether the item to put on may go there: it replaces one of its own category, or else any.
    bool IsAvailable(int slot) const;
    void ShowAvailableSlots() const;
    void OnClick(int slot);
    Task<> TrySetItemInSlotAsync(int slot);

    const Needs m;
    const Live<EntityInfoEquipmentSlotsView> m_view;
    std::vector<Live<EntityInfoEquipmentItemView>> m_cells;
};

void EntityInfoEquipmentSlotsController::Subscribe() {
    m_view->Hide();
    m_view->RestoreTargetVisualState();
    const auto renew = [this](const auto&) { TaskUtils::HVForgetWithCancelling(Renew()); };
    WhileOnScreen += Model->Selection().Subscribe([this, renew](const EntitySelectionInfo& selection) {
        // The selection may also change while the prototype stays the same; the slots then need no
        // renewal.
        if (!selection.IsNewPrototype()) return;
        // The item to put on was chosen for the former entity, so dressing ends before the new
        // slots appear.
        Model->IsInDressingState = false;
        renew(selection);
    });
    WhileOnScreen += Model->IsOnUpgradeMajorLvlScreenNow().Changes().Subscribe(renew);
    WhileOnScreen += Model->TabSelection().Changes().Subscribe([this](EntityInfoTab tab) {
        if (tab != EntityInfoTab::Equipment) Model->IsInDressingState = false;
    });
    WhileOnScreen += Model->IsInDressingState.Subscribe([this](bool) { ShowAvailableSlots(); });
    WhileOnScreen += Model->ItemSelection().Changes().Subscribe([this](const auto&) {
        // Goes through every cell, because the slot that loses the selection has to change as well
        // as the one that gains it.
        for (int slot = 0; slot < std::ssize(m_cells); ++slot)
            m_cells[slot]->SetAsSelected(IsSelected(slot), /*instantly=*/false);
        // Which slots are available depends on the selected item too, not just on the dressing
        // state.
        ShowAvailableSlots();
    });
    WhileOnScreen += m.Manipulator->OnItemsChanged.Subscribe([this](const EquipmentItemEventArgs& change) {
        // Changes in the storage and on other entities do not touch these cells.
        if (change.SlotIndex != EquipmentItemEventArgs::kStorage &&
            change.OriginalEntity == Model->Selection().Value().Prototype)
            CustomizeSlots();
    });
}

const EquipmentSlots* EntityInfoEquipmentSlotsController::Slots() const {
    const Ref<Prototype>& wearer = Model->Selection().Value().Prototype;
    // The cast gives null for a prototype that is no UnitType, and the order of the conditions
    // then keeps the other two calls from being made for it.
    return dynamic_cast<const UnitType*>(&*wearer) && m.Upgrades->IsEntityOpened(*wearer)
               ? m.Equipment->GetSlots(*wearer)
               : nullptr;
}

/// They go, and come back with what is worn now, unless the player reads of a new level.
Task<> EntityInfoEquipmentSlotsController::Renew() {
    // Starting anew cancels the run before, so after several quick changes only the last one goes
    // on to fill the cells.
    const CancellationToken token = Changing.BeginAnew();
    // Held in a local variable, it is released however the coroutine ends: at its end, at the
    // early return or by an exception.
    const Subscription playing = m_view->AnimationState().PlayForNow();
    if (m_view->IsActive()) co_await m_view->HideWithFadeAsync(token);
    // Checked again after the fade, so that a run that is no longer wanted does not fill the
    // cells.
    token.ThrowIfCancellationRequested();
    // Whoever has no slots leaves the row hidden, as the fade above has already taken it away.
    if (!Slots()) co_return;
    CustomizeSlots();
    // On the upgrade screen the cells are filled but stay hidden; leaving it changes the value,
    // which runs Renew again and brings them back.
    if (!Model->IsOnUpgradeMajorLvlScreenNow().Value()) co_await m_view->ShowWithFadeAsync(token);
}

void EntityInfoEquipmentSlotsController::CustomizeSlots() {
    const EquipmentSlots* const slots = Slots();
    if (!slots) return;
    FillRow("Entity/SlotCell", std::views::iota(0, slots->Count()), m_cells, *m_view->ItemsLocation,
            [&](int slot, EntityInfoEquipmentItemView& cell) {
                const Ref<EquipmentLevelType>& item = (*slots)[slot];
                cell.Object().Name = item ? fmt::format("slot_item_{}", item->Id) : "slot_item_empty";
                m.Customizer->CustomizeItem(cell, item);
                cell.SetAsSelected(IsSelected(slot), /*instantly=*/true);
                // The handler outlives this call, so it keeps the index by value and no pointer to
                // the slots.
                cell.SetPressHandler([this, slot] { OnClick(slot); });
            });
    ShowAvailableSlots();
}

bool EntityInfoEquipmentSlotsController::IsAvailable(int slot) const {
    const EntityInfoEquipmentSelection& selection = Model->ItemSelection().Value();
    const EquipmentSlots* const slots = Slots();
    // A selection with a slot index is an item already worn, so there is nothing to put on.
    if (!Model->IsInDressingState.Value() || !selection.Item || selection.SlotIndex || !slots ||
        slot >= slots->Count())
        return false;
    // If the result is 1, slot 1 alone is available. If it is negative, every slot that holds an
    // item is, and the empty ones are not.
    const int same = WornEquipment::GetSlotWithTheSameCategory(*slots, *selection.Item);
    return same >= 0 ? same == slot : (*slots)[slot] != nullptr;
}

void EntityInfoEquipmentSlotsController::ShowAvailableSlots() const {
    for (int slot = 0; slot < std::ssize(m_cells); ++slot) m_cells[slot]->PlayAnimation(IsAvailable(slot));
}

void EntityInfoEquipmentSlotsController::OnClick(int slot) {
    const EquipmentSlots* const slots = Slots();
    if (!slots || slot >= slots->Count()) return;  // the finger has come from another entity
    if (Model->IsInDressingState.Value()) {
        // In the dressing state a press on an unavailable slot does nothing; it does not select
        // the item there.
        if (IsAvailable(slot)) TaskUtils::HVForgetWithCancelling(TrySetItemInSlotAsync(slot));
    } else if (const Ref<EquipmentLevelType> item = (*slots)[slot]) {
        Model->SelectItem(item, slot);
    }
}

Task<> EntityInfoEquipmentSlotsController::TrySetItemInSlotAsync(int slot) {
    // Ends the dressing state when the coroutine is left, whether the item was put on, refused or
    // the wait was cancelled. It captures the model itself and not this.
    const Subscription whenOver([model = Model] { model->IsInDressingState = false; });
    co_await m.Dressing->ItemPutOnAsync(Model->Selection().Value().Prototype,
                                        Model->ItemSelection().Value().Item, slot, Cts.Token());
}

}  // namespace

void UseEquipmentSlots(Container& scene) { scene.BindInterfacesTo<EntityInfoEquipmentSlotsController>(); }

}  // namespace zarn::entity
