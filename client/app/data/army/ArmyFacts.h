#pragma once
#include <vector>

#include "client/app/data/AsyncDataSource.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "shared/wire/records/Record.h"

// What the data of the session needs of the army's features, which stand above it.

namespace zarn {

struct EquipmentLevelType;

ENUM(ArmyItemType, Hero, Unit, Building, Scroll)
ENUM(EntityAvailabilityState, Blocked, Preview, Open)

class IEntityResolver {
 public:
    virtual ~IEntityResolver() = default;
    /// The one of the session's rules; none where there is none.
    virtual Ref<Entity> GetEntity(int entityType, int id) const = 0;
};

class IPersistentEntityStatesModel {
 public:
    virtual ~IPersistentEntityStatesModel() = default;
    virtual EntityAvailabilityState GetEntityState(const Entity& entity) const = 0;
};

class IPersistentEquipmentData : public IAsyncDataSource {
 public:
    /// How many of each item nobody wears.
    virtual ReactiveDictionary<Ref<EquipmentLevelType>, int>& EquipmentStorage() = 0;
    /// An empty slot is none.
    virtual List<Ref<EquipmentLevelType>> GetEquippedItems(const Prototype& prototype) const = 0;

    Event<const Ref<EquipmentLevelType>&> OnNewItemAdded;
};

/// How the members of the army belong to each other and to equipment.
class IArmyRelations {
 public:
    virtual ~IArmyRelations() = default;
    /// Ready when the account's scrolls are known.
    virtual const IAsyncDataSource& AccountScrolls() const = 0;
    virtual std::vector<Ref<Entity>> GetPrototypesThatFit(const EquipmentLevelType& item) const = 0;
    /// The master of a puppet or the puppet of a master; none for other units.
    virtual Ref<Entity> GetRelatedUnit(const Entity& unit) const = 0;
};

}  // namespace zarn
