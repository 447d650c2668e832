/*
 * Turns the downloaded rules into lookup tables whenever a source is given a dictionary. The base
 * class stores the dictionary, calls ProcessDictionary and only then sets the source ready, so a
 * throw here leaves that step undone. Tables are either replaced whole or cleared and refilled, so
 * that nothing from an earlier logon remains.
 */
#include "client/app/sources/DictionaryDataSources.h"

#include "client/app/config/FeatureToggles.h"
#include "core/collections/DictionaryUtils.h"
#include "shared/battle/rules/Battery.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/PeasantType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentSets.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn {
namespace {

/// The place of the racial building in a unit's `Barracks`.
constexpr int kRacialBuilding = 1;

// Without features everything is taken. With them, a type that is off is skipped before its id is
// added, so it cannot clash with another.
template <class T>
ById<T> IndexEnabled(const List<Ref<T>>& types, const PersistentFeatureToggleRepository* features) {
    ById<T> table{Present};
    for (const Ref<T>& type : types) {
        if (!features || features->IsFeatureEnabled(static_cast<CommonFeature>(type->FeatureToggle)))
            table.Add(type->Id, type);
    }
    return table;
}

}  // namespace

// Buildings come first, because units look up their racial building among the levels collected
// here. A throw part way leaves later tables as they were: with a unit id twice, m_buildings is
// new and m_units still old.
void BattleDictionaryDataSource::ProcessDictionary(const PersistentFeatureToggleRepository* features) {
    m_buildings = IndexEnabled(BuildingTypes(), features);
    // Add refuses a key that is already there, so without clearing, a second logon with the same
    // ids would throw.
    m_buildingLevels.Clear();
    m_buildingsByLevel.Clear();
    for (const auto& [id, building] : m_buildings) {
        for (const Ref<BuildingLevelType>& level : building->Levels) {
            m_buildingsByLevel.Add(level, building);
            m_buildingLevels.Add(level->Id, level);
        }
    }

    m_units = IndexEnabled(UnitTypes(), features);
    m_unitsByRacialBuilding.Clear();
    for (const auto& [id, unit] : m_units) {
        // Place 1 exists only from length 2 on: {0, 17} goes on to the lookup, {0} is skipped.
        if (unit->Barracks.Length() <= kRacialBuilding) continue;
        DictionaryUtils::AddToInnerList(m_unitsByRacialBuilding,
                                        m_buildingLevels[unit->Barracks[kRacialBuilding]], unit);
    }

    m_scrolls = IndexEnabled(ScrollTypes(), features);
    // Peasants and batteries are taken whatever the features say.
    m_peasants = IndexById(PeasantTypes());
    m_batteries = IndexById(Dictionary().Batteries);
}

void MetaDictionaryDataSource::ProcessDictionary(const PersistentFeatureToggleRepository*) {
    m_featurePackTypes = IndexById(Dictionary().FeaturePackTypes);
    m_chestTypes = IndexById(Dictionary().ChestTypes);
    m_divisions = IndexById(Divisions());
    // The inner lists grow by adding, so without this a second logon would list elements twice.
    m_avatarElements.Clear();
    for (const Ref<AvatarElement>& element : Dictionary().AvatarElements)
        DictionaryUtils::AddToInnerList(m_avatarElements, element->Type, element);
}

void EquipDictionaryDataSource::ProcessDictionary(const PersistentFeatureToggleRepository*) {
    m_equipments = IndexById(Dictionary().EquipmentLevelTypes);
    m_sets = EquipmentSets::GetLevels(Dictionary().EquipmentLevelSets);
    m_actions.Clear();
    for (const Ref<EquipmentActions>& actions : Dictionary().EquipmentActions) {
        DictionaryUtils::AddWithReplace(m_actions, actions->TypeId, actions->Id, actions);
    }
}

void ShopDictionaryDataSource::ProcessDictionary(const PersistentFeatureToggleRepository*) {
    m_currencies = IndexById(Dictionary().Currencies);
}

}  // namespace zarn
