#pragma once
#include <optional>

#include "client/data/army/ArmyFacts.h"
#include "platform/reactive/Event.h"
#include "shared/protocol/economy/DiffConverter.h"
#include "shared/protocol/equipment/EquipmentSets.h"

namespace zarn {

/// Which units, buildings and scrolls the player can use, and what upgrades and equipment add to the numbers
/// of rule records, which themselves never change. Only PersistentEntitiesLevelModel and
/// PersistentEntitiesManipulator write into it, and whoever shows a newly opened entity.
class PersistentEntityStatesModel {
 public:
    void SetEntityState(const EntityKey& entity, EntityAvailabilityState state);
    /// As it was stored; otherwise Blocked.
    EntityAvailabilityState GetStoredEntityState(const EntityKey& entity) const {
        return m_states.GetOr(entity, EntityAvailabilityState::Blocked);
    }
    /// What is not stored, or blocked, can still be open to everybody by the rules. A building is what the
    /// first of its levels is that is not blocked.
    EntityAvailabilityState GetEntityState(const Entity& entity) const;
    void ForgetEntityStates() { m_states.Clear(); }
    /// Also when the state is the same as before.
    Event<const EntityKey&> EntityStateUpdated;

    int GetUpgradedField(const EntityField& field) const { return m_upgradedFields.GetOr(field, 0); }
    std::optional<int> GetEquipmentField(const EntityField& field) const;
    std::optional<int> GetEquipmentSetField(const EntityField& field) const;
    const FieldDifferences& UpgradedFields() const { return m_upgradedFields; }
    const FieldDifferences& EquipmentFields() const { return m_equipmentFields; }

    void AddUpgradesForEntity(std::span<const Ref<UpgradeLevel>> levels);
    /// The fields that the levels change get nothing from any upgrade any more.
    void ClearUpgradesForEntity(std::span<const Ref<UpgradeLevel>> levels);
    void ItemPutOn(const Entity& wearer, const EquipmentLevelType& item);
    void ItemPutOff(const Entity& wearer, const EquipmentLevelType& item);
    /// Brings the bonuses of the wearer's sets in line with what it wears now.
    void UpdateItemSetBonuses(const EntitySetInfo& sets);

    /// Forgets all that is added to fields; what can be used stays.
    void Reset();

 private:
    Map<EntityKey, EntityAvailabilityState> m_states{Present};
    FieldDifferences m_upgradedFields{Present}, m_equipmentFields{Present}, m_equipmentSetFields{Present};
};

}  // namespace zarn
