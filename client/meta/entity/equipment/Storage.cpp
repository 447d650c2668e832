/*
 * Shows the items from the storage that the selected entity can wear, and passes a press on one to
 * the model as a selection without a slot. SortedItems chooses and orders them, ShowItems puts
 * them into cells, and m_shown remembers which item stands in which cell. Its indices match those
 * of m_cells, so marks can change later without a new filling. Changes of the storage refill the
 * list at once, a new entity after a short delay. An item that is new and gets selected is also
 * reported to the server as seen.
 */
#include "client/meta/entity/equipment/Storage.h"

#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/equipment/ItemCell.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/DictionaryOrder.h"
#include "client/texts/Localization.h"
#include "core/memory/LowMemory.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/ScrollView.h"
#include "shared/protocol/equipment/EquipmentMessages.h"

namespace zarn::entity {
namespace {

/// The panel is out of sight then.
constexpr Seconds kDelayOfStorage{0.225};

class EntityInfoEquipmentTabView final : public UIElement {
 public:
    Part<ScrollView> Storage{this, "Storage"};

    /// Fewer items are followed by empty cells.
    int EmptyCellsMinCount = 21;

    // Movement is stopped first, or a list that is still gliding would move on from the position
    // set here.
    void SetDefaultInventoryPosition() const {
        Storage->StopMovement();
        Storage->SetScrolled(Vector2(0));
    }
    void DataParts(DataFields& data) { data("EmptyCellsMinCount", EmptyCellsMinCount); }
};
const TemplateClass<EntityInfoEquipmentTabView> kEntityInfoEquipmentTabView;

class EntityInfoEquipmentStorageController final : public EntityInfoAbstractController,
                                                   public IMemoryPrepareable,
                                                   public IMemoryCleanable {
 public:
    using Item = Ref<EquipmentLevelType>;
    using Interfaces = Types<IMemoryPrepareable, IMemoryCleanable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentArmyNewSystemRepository> News;
        std::shared_ptr<EntityInfoEquipmentItemCustomizerUtil> Customizer;
        std::shared_ptr<net::IServerMessagesService> Messages;
    };

    explicit EntityInfoEquipmentStorageController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_view(&m.View->Element<EntityInfoEquipmentTabView>()) {}

    // An empty list is padded to the least number of cells, so these exist before the first items
    // are shown.
    void Prepare() override { ShowItems({}); }
    void FreeMemory() override {
        // While the screen is on, the cells are in use and have to stay.
        if (Model->IsOnScreenNow().Value()) return;
        // Cleared together with m_cells: the handlers index the cells by positions in m_shown and
        // would otherwise reach past the end.
        m_shown.clear();
        // The member is empty before the first object is destroyed, so it does not refer to
        // destroyed cells.
        for (const auto& cell : std::exchange(m_cells, {})) cell->Object().Destroy();
    }

 private:
    void Subscribe() override;

    Task<> FillForNewPrototype();
    void Fill() { ShowItems(SortedItems()); }
    /// By their names, and then by their levels.
    std::vector<Item> SortedItems() const;
    void ShowItems(std::vector<Item> items);
    void ShowItem(EntityInfoEquipmentItemView& cell, const Item& item) const;
    // The same item may be both worn and stored, so equality is not enough: the selection must
    // have no slot. The check for null keeps empty cells from matching an empty selection.
    bool IsSelected(const Item& item) const {
        const EntityInfoEquipmentSelection& selection = Model->ItemSelection().Value();
        return item && selection.Item == item && !selection.SlotIndex;
    }
    void OnItemSelectionChanged(const EntityInfoEquipmentSelection& selection);
    void SetAsNew(const Item& item, bool isNew) const;
    Task<> MarkItemAsOld(Item item);

    const Needs m;
    const Live<EntityInfoEquipmentTabView> m_view;
    std::vector<Item> m_shown;  // null for the empty cells
    std::vector<Live<EntityInfoEquipmentItemView>> m_cells;
};

void EntityInfoEquipmentStorageController::Subscribe() {
    m_view->SetDefaultInventoryPosition();
    // Comes before the handlers below, which expect the cells and m_shown to match the current
    // entity.
    Fill();
    WhileOnScreen += Model->Selection().Changes().Subscribe([this](const EntitySelectionInfo& selection) {
        if (selection.IsNewPrototype()) TaskUtils::HVForgetWithCancelling(FillForNewPrototype());
    });
    WhileOnScreen += Model->ItemSelection().Subscribe(
        [this](const EntityInfoEquipmentSelection& selection) { OnItemSelectionChanged(selection); });
    auto& storage = m.Equipment->EquipmentStorage();
    const auto fill = [this](const auto&) { Fill(); };
    WhileOnScreen += storage.ObserveAdd().Subscribe(fill);
    // A changed count keeps its key and only replaces the value, and the badge has to follow it.
    WhileOnScreen += storage.ObserveReplace().Subscribe(fill);
    WhileOnScreen += storage.ObserveRemove().Subscribe(fill);
    // For news only the label of one cell changes, so the list is not filled again and keeps its
    // place.
    WhileOnScreen += m.News->NewEquipment().ObserveAdd().Subscribe(
        [this](const auto& change) { SetAsNew(change.Value, true); });
    WhileOnScreen += m.News->NewEquipment().ObserveRemove().Subscribe(
        [this](const auto& change) { SetAsNew(change.Value, false); });
}

/// Only the last of several that come quickly.
Task<> EntityInfoEquipmentStorageController::FillForNewPrototype() {
    // A further change within the delay cancels this wait, and the filling after it does not
    // happen.
    co_await Delay(kDelayOfStorage, Changing.BeginAnew());
    m_view->SetDefaultInventoryPosition();
    Fill();
}

auto EntityInfoEquipmentStorageController::SortedItems() const -> std::vector<Item> {
    const Prototype& wearer = *Model->Selection().Value().Prototype;
    std::vector<std::pair<std::string, Item>> items;
    for (const auto& [item, count] : m.Equipment->EquipmentStorage()) {
        // Names are parsed once for each item here, and not again in each comparison of the sort.
        if (WornEquipment::CanEquipItem(wearer, *item))
            items.emplace_back(Localization::Instance().ParseLocalizationString(item->ItemName), item);
    }
    std::ranges::stable_sort(items, [compare = DictionaryOrder()](const auto& one, const auto& other) {
        // The comparison gives a number below, at or above 0. A "Sword" of level 2, an "Axe" of
        // level 3 and an "Axe" of level 1 end up as Axe 1, Axe 3, Sword 2; items equal in both
        // keep their order from the storage.
        const int names = compare(one.first, other.first);
        return names < 0 || (names == 0 && one.second->Level < other.second->Level);
    });
    std::vector<Item> sorted;
    for (auto& [name, item] : items) sorted.push_back(std::move(item));
    return sorted;
}

void EntityInfoEquipmentStorageController::ShowItems(std::vector<Item> items) {
    m_shown = std::move(items);
    // With a minimum of 21, 5 items are followed by 16 nulls, while 30 items get none. The minimum
    // must not be negative, since it is converted to an unsigned size.
    m_shown.resize(std::max<std::size_t>(m_shown.size(), m_view->EmptyCellsMinCount));
    FillRow("Entity/ItemCell", m_shown, m_cells, m_view->Storage->Content(),
            [this](const Item& item, EntityInfoEquipmentItemView& cell) { ShowItem(cell, item); });
}

// Sets each property for items and empty cells alike, because FillRow may hand over a cell that
// showed something else before.
void EntityInfoEquipmentStorageController::ShowItem(EntityInfoEquipmentItemView& cell,
                                                    const Item& item) const {
    cell.SetAsSelected(IsSelected(item), /*instantly=*/true);
    cell.SetAsNew(item && m.News->NewEquipment().Contains(item));
    cell.TutorialSlotView->SetActive(item != nullptr);
    // The storage is asked for a count only when there is an item; an empty cell gets 0 and thus
    // no badge.
    m.Customizer->CustomizeItem(cell, item, item ? m.Equipment->EquipmentStorage()[item] : 0);
    if (!item) {
        cell.Object().Name = "inventory_item_empty";
        // Takes away the handler of a former item, which an empty cell would otherwise still
        // select.
        return cell.SetPressHandler(nullptr);
    }
    cell.Object().Name = fmt::format("inventory_item_{}", item->Id);
    // The name contains both ids, so the same item has a different slot name for each wearer.
    cell.TutorialSlotView->SetSlotName(
        fmt::format(SlotNames::EQUIPMENT_SLOT_NAME, Model->Selection().Value().Prototype->Id, item->Id));
    // The handler holds its own reference to the item, as m_shown may be replaced before the
    // press.
    cell.SetPressHandler([this, item] { Model->SelectItem(item, std::nullopt); });
}

void EntityInfoEquipmentStorageController::OnItemSelectionChanged(
    const EntityInfoEquipmentSelection& selection) {
    for (std::size_t i = 0; i < m_shown.size(); ++i)
        m_cells[i]->SetAsSelected(IsSelected(m_shown[i]), /*instantly=*/false);
    // Only a selection from the storage counts as having seen the item; the same item selected in
    // a slot keeps its label.
    if (selection.Item && !selection.SlotIndex && m.News->NewEquipment().Contains(selection.Item))
        TaskUtils::HVForgetWithCancelling(MarkItemAsOld(selection.Item));
}

void EntityInfoEquipmentStorageController::SetAsNew(const Item& item, bool isNew) const {
    // New items that this entity cannot wear are not in the list and are passed over. ShowItem
    // asks for the news itself when they are shown later.
    const auto shown = std::ranges::find(m_shown, item);
    if (shown != m_shown.end()) m_cells[shown - m_shown.begin()]->SetAsNew(isNew);
}

// Takes the item by value, so that the coroutine owns a reference while it waits for the answer.
Task<> EntityInfoEquipmentStorageController::MarkItemAsOld(Item item) {
    // Done before the request, so the label does not wait for the server.
    m.News->MarkItemAsOld(item);
    const auto request = New<EquipmentCheckNewRequest>();
    request->EquipmentLevelTypes.Add(item);
    const auto answer = co_await m.Messages->Ask(request, Cts.Token());
    // An answer that does not confirm becomes an exception of this type.
    MessageHelper::ThrowIfNotConfirmed<HVEquipmentCheckNewException>(*answer);
}

}  // namespace

void UseEquipmentStorage(Container& scene) { scene.BindInterfacesTo<EntityInfoEquipmentStorageController>(); }

}  // namespace zarn::entity
