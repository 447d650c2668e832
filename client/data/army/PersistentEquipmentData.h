#pragma once
#include <optional>

#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "shared/protocol/equipment/EquipmentSets.h"

namespace zarn {

class AccountDataSource;

ENUM(EquipmentActionType, PutOn, PutOff, Remove, UpgradeInSlot, UpgradeInStorage)

/// What has happened to an item.
struct EquipmentItemEventArgs {
    static constexpr int kStorage = -1;

    Ref<Entity> OriginalEntity;  // whose item it is, or who was on show
    Ref<zarn::EquipmentLevelType> EquipmentLevelType;
    int SlotIndex = kStorage;
    EquipmentActionType ActionType{};
};

/// The equipment that the player owns: on its wearers, and in the storage. Only PersistentEntitiesManipulator
/// changes it.
class PersistentEquipmentData : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Item = Ref<EquipmentLevelType>;

    PersistentEquipmentData(std::shared_ptr<EquipDictionaryDataSource> equipment,
                            std::shared_ptr<AccountDataSource> account);

    void Initialize() override;

    static int GetSlotsCountByPrototype(const Entity& prototype) {
        return WornEquipment::GetSlotsCount(WornEquipment::GetCardTypeEnumByEntityId(prototype));
    }

    const ById<EquipmentLevelType>& AllEquipment() const { return m_equipment->Equipments(); }
    /// None at the last level.
    Item GetNextEquipment(const EquipmentLevelType& item) const;

    /// How many of each item lie in the storage, which has no entry for none; for reading and observing only.
    ReactiveDictionary<Item, int>& EquipmentStorage() { return m_equipmentStorage; }
    /// Those that the prototype can wear, without the categories that it wears already.
    EquipmentSlots GetStorageItemsForPrototype(const Entity& prototype,
                                               const EquipmentSlots& equippedItems) const;
    /// Called before a newly received item is in the storage.
    Event<const Item&> OnNewItemAdded;

    /// Null for who has none. PersistentEntitiesManipulator tells the changes.
    const EquipmentSlots* GetSlots(const EntityKey& prototype) const {
        return m_equippedItems.Find(prototype);
    }
    /// Without the empty slots.
    EquipmentSlots GetEquippedItemsForPrototype(const EntityKey& prototype) const;
    std::optional<int> TryGetItemSlotIndex(const EntityKey& prototype, const Item& item) const;
    bool IsItemEquipped(const Item& item, const EntityKey& prototype) const {
        return TryGetItemSlotIndex(prototype, item).has_value();
    }

    // Changes. What cannot be done throws, and leaves everything as it was.

    /// Everybody gets empty slots.
    void FillEmptySlots(const List<Ref<UnitType>>& units, const List<Ref<BuildingType>>& buildings);
    /// Leaves the storage alone.
    void ItemPutOnFromData(const EntityKey& wearer, const Item& item, int slotIndex);
    void ItemPutOn(const EntityKey& wearer, const Item& item, int slotIndex);
    void ItemPutOff(const EntityKey& wearer, const Item& item, int slotIndex);
    void UpgradeItemInSlot(const EntityKey& wearer, const Item& next, int slotIndex);
    void RemoveItemFromSlot(const EntityKey& wearer, int slotIndex);
    void AddEquipmentItemToStorage(const Item& item, bool isNew);
    void RemoveItemFromStorage(const Item& item);
    /// For the debug tools.
    void ClearItems();

 private:
    void OnDataReady();
    Item& SlotOf(const EntityKey& wearer, int slotIndex);

    const std::shared_ptr<EquipDictionaryDataSource> m_equipment;
    const std::shared_ptr<AccountDataSource> m_account;
    Map<EntityKey, EquipmentSlots> m_equippedItems{Present};
    ReactiveDictionary<Item, int> m_equipmentStorage;
    ById<EquipmentLevelType> m_nextLevels;  // by the id of the level below
};

}  // namespace zarn
