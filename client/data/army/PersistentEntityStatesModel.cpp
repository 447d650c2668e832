/*
 * Stores which entities are available, and sums up what upgrades, worn items and item sets add to
 * single fields. The three sums are kept apart, so that one can be cleared without touching the
 * others. Changes arrive as levels, items or sets, are converted to differences per field, and are
 * then added to a sum or cleared from it.
 */
#include "client/data/army/PersistentEntityStatesModel.h"

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {
namespace {

using enum EntityAvailabilityState;

// None means that the sum has no entry for the field, which is not the same as an entry of 0.
std::optional<int> FindIn(const FieldDifferences& fields, const EntityField& field) {
    const int* difference = fields.Find(field);
    return difference ? std::optional(*difference) : std::nullopt;
}

// A sign of -1 takes back what was added before. The entry stays even when it reaches 0: after 5
// is put on and off again, the field reads 0 and not none.
void Add(FieldDifferences& fields, const FieldDifferences& added, int sign, const char* message) {
    for (const auto& [field, difference] : added)
        fields.Set(field, fields.GetOr(field, 0) + sign * difference);
    HVLogger::Info(message, {{CEParamNameI::Count, added.Count()}});
}

// Removes the whole entry whatever its value, so the differences serve just to name the fields. A
// field that stands at 12 is gone even if the levels passed in account for 4 of it.
void Clear(FieldDifferences& fields, const FieldDifferences& cleared, const char* message) {
    for (const auto& [field, difference] : cleared) fields.RemoveUnordered(field);
    HVLogger::Info(message, {{CEParamNameI::Count, cleared.Count()}});
}

}  // namespace

void PersistentEntityStatesModel::SetEntityState(const EntityKey& entity, EntityAvailabilityState state) {
    // Stored before the event, so that a listener that asks for the state gets the new one.
    m_states.Set(entity, state);
    EntityStateUpdated.Raise(entity);
}

EntityAvailabilityState PersistentEntityStatesModel::GetEntityState(const Entity& entity) const {
    const EntityAvailabilityState stored = GetStoredEntityState(entity);
    // A stored Blocked is treated like no entry at all, so it does not close what the rules open
    // to everybody.
    if (stored != Blocked) return stored;

    const auto byRules = [](const auto& type) {
        return type.AvailableEnum == EntityAvailableEnum::AVAILABLE ? Open : Blocked;
    };
    if (const auto* unit = dynamic_cast<const UnitType*>(&entity)) return byRules(*unit);
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&entity)) return byRules(*scroll);
    if (const auto* level = dynamic_cast<const BuildingLevelType*>(&entity)) return byRules(*level);
    if (const auto* building = dynamic_cast<const BuildingType*>(&entity)) {
        // The order of the levels decides: with Blocked, Preview, Open the building is Preview. A
        // building without levels is Blocked.
        for (const Ref<BuildingLevelType>& level : building->Levels) {
            if (const EntityAvailabilityState state = GetEntityState(*level); state != Blocked) return state;
        }
        return Blocked;
    }
    HVLogger::ErrorFmt("{0}.{1}:: Entity type not suitable! {2}", "PersistentEntityStatesModel",
                       "GetEntityState", entity.ToString());
    return Blocked;
}

std::optional<int> PersistentEntityStatesModel::GetEquipmentField(const EntityField& field) const {
    return FindIn(m_equipmentFields, field);
}
std::optional<int> PersistentEntityStatesModel::GetEquipmentSetField(const EntityField& field) const {
    return FindIn(m_equipmentSetFields, field);
}

void PersistentEntityStatesModel::AddUpgradesForEntity(std::span<const Ref<UpgradeLevel>> levels) {
    Add(m_upgradedFields, DiffConverter::Convert(levels), 1, "Entity State Changed (Add Upgrades)");
}
void PersistentEntityStatesModel::ClearUpgradesForEntity(std::span<const Ref<UpgradeLevel>> levels) {
    Clear(m_upgradedFields, DiffConverter::Convert(levels), "Entity State Changed (Clear Upgrades)");
}

void PersistentEntityStatesModel::ItemPutOn(const Entity& wearer, const EquipmentLevelType& item) {
    Add(m_equipmentFields, DiffConverter::Convert(item, wearer.Id), 1,
        "Entity Equipment State Changed (Put On)");
}
// Needs the same wearer and item as the call of ItemPutOn, since the differences are converted
// anew and must cancel out exactly.
void PersistentEntityStatesModel::ItemPutOff(const Entity& wearer, const EquipmentLevelType& item) {
    Add(m_equipmentFields, DiffConverter::Convert(item, wearer.Id), -1,
        "Entity Equipment State Changed (Put Off)");
}

void PersistentEntityStatesModel::UpdateItemSetBonuses(const EntitySetInfo& sets) {
    for (const auto& [setId, worn] : sets.EquippedItemsBySet) {
        // Any item of the set leads to its info, so the first will do. The list of worn items must
        // not be empty.
        const EntitySetInfoByItem& set = sets.SetInfosByItems[worn[0]->Id];
        // Clears the fields of all levels of the set, not just of the one reached, as it is not
        // known here which bonus was added last. Without this, a bonus of 10 would become 20 at
        // the next update.
        for (const Ref<EquipmentLevelSet>& level : set.SetLevels) {
            Clear(m_equipmentSetFields, DiffConverter::Convert(level->Actions),
                  "Entity Equipment Changed (Clear Set Bonus)");
        }
        Add(m_equipmentSetFields, EquipmentSets::GetBonus(set), 1,
            "Entity Equipment Changed (Set Bonus Added)");
    }
}

// The availability states must survive this. PersistentEntitiesLevelModel fills them before it
// reports ready, and the manipulator calls this method after that.
void PersistentEntityStatesModel::Reset() {
    HVLogger::Info("PersistentEntityStatesModel.Reset");
    m_upgradedFields.Clear();
    m_equipmentFields.Clear();
    m_equipmentSetFields.Clear();
}

}  // namespace zarn
