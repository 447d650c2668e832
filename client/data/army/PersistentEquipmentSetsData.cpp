/*
 * Keeps the set information of what each unit and building wears, derived from the equipment data
 * and the set rules. Initialize fills in nothing: once the three sources are ready it only
 * announces readiness, and the entries come from calls to SetInitialData or UpdateSetInfo.
 * GetFullSetsData goes another way, computing from worn and stored items on each call and leaving
 * the kept entries alone.
 */
#include "client/data/army/PersistentEquipmentSetsData.h"

#include "core/collections/ListUtils.h"
#include "core/logging/HVLogger.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

void PersistentEquipmentSetsData::Initialize() {
    SubscribeToAllDataReady([this] { SetDataReady(); }, Cts.Token(), m.Equipment, m.Entities, m.Rules);
}

void PersistentEquipmentSetsData::SetInitialData() {
    m_sets.Clear();
    for (const Ref<UnitType>& unit : m.Entities->UnitTypes()) UpdateSetInfo(*unit);
    for (const Ref<BuildingType>& building : m.Entities->BuildingTypes()) UpdateSetInfo(*building);
}

void PersistentEquipmentSetsData::UpdateSetInfo(const EntityKey& wearer) {
    try {
        const EquipmentSlots* slots = m.Equipment->GetSlots(wearer);
        // The info is computed before Set runs, so a throw leaves the old entry in place. A wearer
        // without slots gets an empty info.
        m_sets.Set(wearer, slots ? EquipmentSets::GetSetInfo(wearer.EntityId, *slots, AllSetsDictionary())
                                 : EntitySetInfo());
    } catch (const Exception& failure) {
        HVLogger::Exception(failure);
    }
}

EquipmentSlots PersistentEquipmentSetsData::GetAllItemsForPrototype(const Entity& prototype) const {
    EquipmentSlots items = m.Equipment->GetEquippedItemsForPrototype(prototype);
    // The worn items are passed on so that the storage adds only categories that are still free.
    AddRangeWithNullCheck(items, m.Equipment->GetStorageItemsForPrototype(prototype, EquipmentSlots(items)));
    return items;
}

auto PersistentEquipmentSetsData::GetFullSetsData() const -> Map<EntityKey, Map<int, EquipmentSlots>> {
    Map<EntityKey, Map<int, EquipmentSlots>> completable{Present};
    for (const Ref<UnitType>& unit : m.Entities->UnitTypes()) {
        Map<int, EquipmentSlots> sets{Present};
        for (const auto& [setId, items] :
             EquipmentSets::GetEquippedItemsBySetId(unit->Id, GetAllItemsForPrototype(*unit))) {
            // Categories are counted, not items: where three are needed, two stored items of one
            // category and one of another count as two, and the set is left out.
            const auto categories = DistinctBy(items, [](const auto& item) { return item->Category->Id; });
            if (GetCollectionCount(categories) >= GetItemsCountNeedToEquipFromSetForEntity(*unit))
                sets.Add(setId, items);
        }
        if (!sets.IsEmpty()) completable.Add(*unit, std::move(sets));
    }
    return completable;
}

}  // namespace zarn
