/*
 * Holds what each wearer has in its slots and how many pieces of each item lie in the storage. The
 * storage is loaded from the account when the data is ready, but the slots are not: FillEmptySlots
 * has to create them, and ItemPutOnFromData then fills them. After that, an item moves between
 * slot and storage by paired calls that change both sides. It also works out which item is the
 * next level of another.
 */
#include "client/data/army/PersistentEquipmentData.h"

#include "client/app/sources/SessionDataSources.h"
#include "core/collections/DictionaryUtils.h"
#include "core/collections/ListUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

PersistentEquipmentData::PersistentEquipmentData(std::shared_ptr<EquipDictionaryDataSource> equipment,
                                                 std::shared_ptr<AccountDataSource> account)
    : IAsyncDataSource({.OnPostReset =
                            [this] {
                                // The next levels are not cleared here, as OnDataReady builds them
                                // anew.
                                m_equippedItems.Clear();
                                m_equipmentStorage.Clear();
                            }}),
      m_equipment(std::move(equipment)),
      m_account(std::move(account)) {}

void PersistentEquipmentData::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_equipment, m_account);
}

void PersistentEquipmentData::OnDataReady() {
    m_equipmentStorage.Clear();
    for (const auto& [item, count] : m_account->Account()->Equipment->Equipments) {
        // Keeps the rule that an item is a key only while there is at least one piece of it, which
        // lets Contains answer whether it can be used.
        if (count > 0) m_equipmentStorage.Add(item, count);
    }
    m_nextLevels.Clear();
    for (const auto& [id, item] : AllEquipment()) {
        const Item* below = AllEquipment().Find(item->UpgradeRequirement);
        // Links an item to the one it requires if it is exactly one level higher. An item of level
        // 3 that requires item 6 of level 2 is stored under 6. If several items fit, the first one
        // found stays.
        if (below && item->Level == (*below)->Level + 1 && !m_nextLevels.Contains((*below)->Id))
            m_nextLevels.Add((*below)->Id, item);
    }
    SetDataReady();
}

auto PersistentEquipmentData::GetNextEquipment(const EquipmentLevelType& item) const -> Item {
    return m_nextLevels.GetOr(item.Id, nullptr);
}

EquipmentSlots PersistentEquipmentData::GetStorageItemsForPrototype(
    const Entity& prototype, const EquipmentSlots& equippedItems) const {
    EquipmentSlots items{Present};
    for (const auto& [item, count] : m_equipmentStorage) {
        // Leaves out items of a category that is already worn; a negative index means that no slot
        // has it. An item is listed once, however many pieces there are.
        if (WornEquipment::CanEquipItem(prototype, *item) &&
            WornEquipment::GetSlotWithTheSameCategory(equippedItems, *item) < 0)
            items.Add(item);
    }
    return items;
}

// Gives a list of its own, so that the caller can change it without touching the slots. It is
// empty for a wearer without slots.
EquipmentSlots PersistentEquipmentData::GetEquippedItemsForPrototype(const EntityKey& prototype) const {
    EquipmentSlots items{Present};
    if (const EquipmentSlots* slots = GetSlots(prototype)) AddRangeIfNotNull(items, *slots);
    return items;
}

std::optional<int> PersistentEquipmentData::TryGetItemSlotIndex(const EntityKey& prototype,
                                                                const Item& item) const {
    const EquipmentSlots* slots = GetSlots(prototype);
    // A wearer without slots and an item that is not worn both end as -1, and so as none.
    const int index = slots ? slots->IndexOf(item) : -1;
    return index < 0 ? std::nullopt : std::optional(index);
}

void PersistentEquipmentData::FillEmptySlots(const List<Ref<UnitType>>& units,
                                             const List<Ref<BuildingType>>& buildings) {
    const auto fill = [this](const auto& wearers) {
        for (const auto& wearer : wearers) {
            // Made anew for each wearer and put in place of the old slots, so whatever was worn
            // before is forgotten without going back to the storage.
            EquipmentSlots slots;
            slots.Make(GetSlotsCountByPrototype(*wearer));
            m_equippedItems.Set(*wearer, slots);
        }
    };
    fill(buildings);
    fill(units);
}

// Returns a reference into m_equippedItems, so assigning to it changes what is worn. It must not
// be kept over a call that replaces the slots.
auto PersistentEquipmentData::SlotOf(const EntityKey& wearer, int slotIndex) -> Item& {
    return GetValueEx(GetValueEx(m_equippedItems, wearer), slotIndex);
}

// Takes nothing from the storage, unlike ItemPutOn, because the account lists worn items apart
// from the stored ones.
void PersistentEquipmentData::ItemPutOnFromData(const EntityKey& wearer, const Item& item, int slotIndex) {
    SlotOf(wearer, slotIndex) = item;
}

void PersistentEquipmentData::ItemPutOn(const EntityKey& wearer, const Item& item, int slotIndex) {
    Item& slot = SlotOf(wearer, slotIndex);
    // Checked before the slot is written, so that a refused item leaves both sides as they were.
    // An item still in the slot would be overwritten and lost, which is why the manipulator takes
    // it off first.
    if (!m_equipmentStorage.Contains(item))
        throw InvalidOperationException("Attempt to equip item that doesn't present in the storage");
    slot = item;
    RemoveItemFromStorage(item);
}

void PersistentEquipmentData::ItemPutOff(const EntityKey& wearer, const Item& item, int slotIndex) {
    Item& slot = SlotOf(wearer, slotIndex);
    if (!slot) throw InvalidOperationException("Attempt to put off item from an empty slot");
    // The slot is emptied before the item is stored, so the caller must pass a Ref of its own and
    // not a reference to this slot.
    slot = nullptr;
    AddEquipmentItemToStorage(item, false);
}

// The storage stays untouched: the old item turns into the next one and does not come back.
void PersistentEquipmentData::UpgradeItemInSlot(const EntityKey& wearer, const Item& next, int slotIndex) {
    Item& slot = SlotOf(wearer, slotIndex);
    if (!slot) throw InvalidOperationException("Trying to upgrade item but slot is empty!");
    slot = next;
}

void PersistentEquipmentData::RemoveItemFromSlot(const EntityKey& wearer, int slotIndex) {
    SlotOf(wearer, slotIndex) = nullptr;
}

void PersistentEquipmentData::AddEquipmentItemToStorage(const Item& item, bool isNew) {
    // Raised before the count goes up, so a listener that looks into the storage does not find the
    // new piece yet. Items that come back from a slot or are upgraded pass false and raise
    // nothing.
    if (isNew) HVSafeInvoke([&] { OnNewItemAdded.Raise(item); });
    DictionaryUtils::IncrementSafe(m_equipmentStorage, item);
}

void PersistentEquipmentData::RemoveItemFromStorage(const Item& item) {
    if (!m_equipmentStorage.Contains(item))
        throw HVKeyNotFoundException("The key is not found in the dictionary", item->Id);
    // Takes away one piece: a count of 2 becomes 1, and the next call deletes the key.
    DictionaryUtils::DecrementAndDeleteIfLessThanOne(m_equipmentStorage, item);
}

void PersistentEquipmentData::ClearItems() {
    // Wearers keep their number of slots, so items can be put on again without FillEmptySlots. No
    // event is raised, and bonuses held elsewhere are not changed.
    for (auto [wearer, slots] : m_equippedItems) slots.Make(slots.Count());
    m_equipmentStorage.Clear();
}

}  // namespace zarn
