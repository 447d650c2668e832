/*
 * Applies changes of levels and items to the models in a fixed order: first the equipment or the
 * level, then the numbers added to fields, then the set bonuses, and the event at the end. When
 * the data sources are ready, RebuildAll replays the whole account through the same models. Later
 * changes come one at a time through the public methods. The equipment model goes first because it
 * is the one that refuses a bad move by throwing, before any bonus has changed.
 */
#include "client/data/army/PersistentEntitiesManipulator.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/army/PersistentUpgradesRepository.h"
#include "client/sound/ParamNames.h"
#include "core/collections/ListUtils.h"
#include "core/logging/HVLogger.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn {

constexpr int kStorage = EquipmentItemEventArgs::kStorage;

void PersistentEntitiesManipulator::Initialize() {
    SubscribeToAllDataReady([this] { RebuildAll(); }, Cts.Token(), m.Entities, m.Account, m.Sets, m.Upgrades,
                            m.Levels, m.Equipment);
}

void PersistentEntitiesManipulator::RebuildAll() {
    // Bonuses are added on top of what is there, so without this a second run would count them
    // twice.
    m.States->Reset();
    SetEquippedItems(*m.Account->Account()->Equipment);
    // The old level is none for each entity, because the reset has just taken away whatever its
    // levels had added.
    for (const auto& [entity, level] : m.Levels->CurrentLevels())
        ApplyUpgrade(m.Resolver->GetEntity(entity.EntityType, entity.EntityId), std::nullopt, level);
}

void PersistentEntitiesManipulator::SetEquippedItems(const AccountEquipment& equipment) {
    std::vector<EquipmentItemEventArgs> changes;
    // Collects the worn items without applying them yet. Wearers unknown to the rules are passed
    // over, and so are empty slots, while the index still counts them: an item after one empty
    // slot keeps index 1.
    const auto putOn = [&](const auto& wearers, const Map<int, EquipmentSlots>& slotsByWearer) {
        for (const auto& [wearerId, slots] : slotsByWearer) {
            const auto* wearer = wearers.Find(wearerId);
            for (int index = 0; wearer && index < slots.Count(); ++index) {
                if (slots[index])
                    changes.push_back({*wearer, slots[index], index, EquipmentActionType::PutOn});
            }
        }
    };
    for (const auto& [type, slotsByWearer] : equipment.EquipmentsOnByTypeAndEntityId) {
        // Heroes are looked up in the same dictionary as units.
        if (type == CardTypeEnum::UNIT || type == CardTypeEnum::HERO)
            putOn(m.Entities->UnitTypesDictionary(), slotsByWearer);
        if (type == CardTypeEnum::BUILDING) putOn(m.Entities->BuildingTypesDictionary(), slotsByWearer);
    }

    // Must come before the items are put on, as they go into the slots made here.
    m.Equipment->FillEmptySlots(m.Entities->UnitTypes(), m.Entities->BuildingTypes());
    // The predicate does the work itself: it puts the item on and says whether that failed. A
    // failed item is logged and dropped from the list, so the others still go on and no event is
    // raised for it.
    std::erase_if(changes, [this](const EquipmentItemEventArgs& change) {
        try {
            m.States->ItemPutOn(*change.OriginalEntity, *change.EquipmentLevelType);
            m.Equipment->ItemPutOnFromData(*change.OriginalEntity, change.EquipmentLevelType,
                                           change.SlotIndex);
            return false;
        } catch (const Exception& failure) {
            HVLogger::Exception(
                "PersistentEntitiesManipulator.SetEquippedItems::Exception during equipment data "
                "initialization",
                failure);
            return true;
        }
    });
    m.Sets->SetInitialData();
    for (const auto& [wearer, sets] : m.Sets->SetsDictionary()) m.States->UpdateItemSetBonuses(sets);
    // Raised after all items and set bonuses are in place, so that no listener sees a half-dressed
    // wearer.
    for (const EquipmentItemEventArgs& change : changes) OnItemsChanged.Raise(change);
}

void PersistentEntitiesManipulator::ItemPutOn(const Ref<Entity>& wearer, const Item& item, int slotIndex) {
    const EquipmentSlots* slots = m.Equipment->GetSlots(*wearer);
    // A copy of the Ref, since ItemPutOff empties the slot before it uses the item. An index
    // outside the slots gives null here and is left for the equipment model to deal with.
    const Item worn = slots ? GetValueExSafe(*slots, slotIndex, nullptr) : nullptr;
    // The worn item comes off only if the new one is in the storage. Otherwise the call below
    // throws, and the wearer would already have lost what it wore. Taking it off raises a PutOff
    // event of its own before the PutOn event.
    if (worn && m.Equipment->EquipmentStorage().Contains(item)) ItemPutOff(wearer, worn, slotIndex);
    m.Equipment->ItemPutOn(*wearer, item, slotIndex);
    m.States->ItemPutOn(*wearer, *item);
    RecalculateOnItemsChanged({wearer, item, slotIndex, EquipmentActionType::PutOn});
}

// The item must be the one that the slot holds: it is what goes back to the storage and what has
// its bonuses subtracted.
void PersistentEntitiesManipulator::ItemPutOff(const Ref<Entity>& wearer, const Item& item, int slotIndex) {
    m.Equipment->ItemPutOff(*wearer, item, slotIndex);
    m.States->ItemPutOff(*wearer, *item);
    RecalculateOnItemsChanged({wearer, item, slotIndex, EquipmentActionType::PutOff});
}

// The item must not be a reference into the slot itself, because the slot already holds the next
// one when the old bonuses are subtracted. If the old item gives 5 and the next one 8, the field
// ends 3 higher.
void PersistentEntitiesManipulator::UpgradeItemInSlot(const Ref<Entity>& wearer, const Item& item,
                                                      const Item& next, int slotIndex) {
    m.Equipment->UpgradeItemInSlot(*wearer, next, slotIndex);
    m.States->ItemPutOff(*wearer, *item);
    m.States->ItemPutOn(*wearer, *next);
    RecalculateOnItemsChanged({wearer, next, slotIndex, EquipmentActionType::UpgradeInSlot});
}

void PersistentEntitiesManipulator::UpgradeItemInStorage(const Ref<Entity>& entity, const Item& item,
                                                         const Item& next) {
    // Removal comes first, as it throws when the item is not there, and then nothing has been
    // added. Fields stay as they are, because items in the storage give no bonus.
    m.Equipment->RemoveItemFromStorage(item);
    m.Equipment->AddEquipmentItemToStorage(next, false);
    RecalculateOnItemsChanged({entity, next, kStorage, EquipmentActionType::UpgradeInStorage});
}

void PersistentEntitiesManipulator::RemoveItem(const Ref<Entity>& entity, const Item& item, int slotIndex) {
    // The entity is not read on this path and may be null. An item removed from a slot is gone and
    // does not return to the storage.
    if (slotIndex == kStorage) {
        m.Equipment->RemoveItemFromStorage(item);
    } else {
        m.Equipment->RemoveItemFromSlot(*entity, slotIndex);
        m.States->ItemPutOff(*entity, *item);
    }
    RecalculateOnItemsChanged({entity, item, slotIndex, EquipmentActionType::Remove});
}

void PersistentEntitiesManipulator::AddNewEquipmentItemToStorage(const Item& item) {
    m.Equipment->AddEquipmentItemToStorage(item, true);
}

void PersistentEntitiesManipulator::RecalculateOnItemsChanged(const EquipmentItemEventArgs& change) {
    // Moves within the storage change nobody's sets, and their entity may be null, so it must not
    // be dereferenced here.
    if (change.SlotIndex != kStorage) {
        m.Sets->UpdateSetInfo(*change.OriginalEntity);
        m.States->UpdateItemSetBonuses(m.Sets->SetsDictionary()[*change.OriginalEntity]);
    }
    OnItemsChanged.Raise(change);
}

void PersistentEntitiesManipulator::AddAppliedUpgrade(const Ref<Entity>& prototype,
                                                      std::optional<int> newLevel) {
    // Has to be read before the next line overwrites it, as the difference between the two levels
    // decides what is applied.
    const std::optional<int> oldLevel = m.Levels->GetLastAppliedUpgradeLevel(*prototype);
    m.Levels->TrySetCurrentUpgradeLevel(*prototype, newLevel);
    ApplyUpgrade(prototype, oldLevel, newLevel);
}

void PersistentEntitiesManipulator::ApplyUpgrade(const Ref<Entity>& entity, std::optional<int> oldLevel,
                                                 std::optional<int> newLevel) {
    try {
        ApplyUpgradesForEntity(*entity, oldLevel, newLevel);
    } catch (const FunctionsApplierException& failure) {
        HVLogger::Exception("PersistentEntitiesManipulator.ApplyUpgrade::Can not recalculate applied upgrade",
                            failure);
        for (const std::exception_ptr& inner : failure.InnerExceptions) HVLogger::Exception(inner);
        return;
    }
    OnUpgradeChanged.Raise({entity, oldLevel, newLevel});
}

void PersistentEntitiesManipulator::ApplyUpgradesForEntity(const Entity& entity, std::optional<int> oldLevel,
                                                           std::optional<int> newLevel) {
    const PersistentUpgradesRepository::Levels* chain = m.Upgrades->GetAllUpgradesForEntity(entity);
    if (!chain) {
        HVLogger::Error(
            "PersistentEntitiesManipulator.ApplyUpgradesForEntity::An attempt was made to apply upgrades to "
            "an "
            "entity that has no upgrades",
            {{CEParamNameI::EntityType, entity.EntityType()},
             {CEParamNameI::EntityId, entity.Id},
             {CEParamNameS::UpgradeLevelOld, ToStringNullable(oldLevel)},
             {CEParamNameS::UpgradeLevelNew, ToStringNullable(newLevel)}});
        return;
    }
    const std::span levels(chain->data(), chain->Count());
    // How many levels that is, from the first one.
    const auto countTo = [&](std::optional<int> level) {
        // A level that is not in the chain, or none, counts as 0. With levels 1, 2, 3 in the
        // chain, level 2 counts as 2.
        return 1 + FindIndex(levels, [&](const auto& one) { return one->Level == level; });
    };
    const int before = countTo(oldLevel), after = countTo(newLevel);
    // The number of levels whose bonuses can stay. Going from level 1 to 3 keeps one and adds the
    // second and third. Going from 3 to 1 clears all three and adds the first again, because
    // clearing drops whole fields and cannot take off a single level. With equal levels nothing is
    // done.
    const int kept = after < before ? 0 : before;
    try {
        if (after < before) m.States->ClearUpgradesForEntity(levels.first(before));
        if (after > kept) m.States->AddUpgradesForEntity(levels.subspan(kept, after - kept));
    } catch (const DiffConverterException&) {
        // Carries the original exception along, so that ApplyUpgrade can log the cause as well.
        throw FunctionsApplierException(
            "The actions of a level can not be applied",
            {{CEParamNameI::EntityType, entity.EntityType()}, {CEParamNameI::EntityId, entity.Id}},
            {std::current_exception()});
    }
}

}  // namespace zarn
