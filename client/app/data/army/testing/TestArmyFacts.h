/*
 * Answers the army's interfaces from public fields that a test fills in, so that one object can be
 * passed in several roles. It declares its data ready on construction, before the fields are
 * filled.
 */
#pragma once
#include "client/app/data/army/ArmyFacts.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

/// For tests: an army in which every item fits the same wearers, and nobody wears one.
struct TestArmyFacts : IEntityResolver,
                       IPersistentEntityStatesModel,
                       IPersistentEquipmentData,
                       IArmyRelations {
    TYPE_NAME("TestArmyFacts")
    TestArmyFacts() { SetDataReady(); }

    Ref<Entity> GetEntity(int entityType, int id) const override {
        for (const Ref<Entity>& entity : Entities) {
            // The type must match as well as the id; an entity with the right id but another type
            // is passed over.
            if (entity->EntityType() == entityType && entity->Id == id) return entity;
        }
        return nullptr;
    }
    EntityAvailabilityState GetEntityState(const Entity&) const override { return State; }
    // The test and the code it tests share this dictionary, so a later Set or Remove reaches both.
    ReactiveDictionary<Ref<EquipmentLevelType>, int>& EquipmentStorage() override { return Storage; }
    List<Ref<EquipmentLevelType>> GetEquippedItems(const Prototype&) const override { return Present; }
    // The object is its own scroll source, so the scrolls are ready when the facts are.
    const IAsyncDataSource& AccountScrolls() const override { return *this; }
    std::vector<Ref<Entity>> GetPrototypesThatFit(const EquipmentLevelType&) const override {
        return Wearers;
    }
    Ref<Entity> GetRelatedUnit(const Entity&) const override { return nullptr; }

    std::vector<Ref<Entity>> Entities, Wearers;
    EntityAvailabilityState State = EntityAvailabilityState::Open;
    ReactiveDictionary<Ref<EquipmentLevelType>, int> Storage;
};

}  // namespace zarn
