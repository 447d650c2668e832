/*
 * Groups the upgrade levels of the meta rules by the unit, building or scroll they belong to. The
 * source follows both dictionaries and rebuilds its three maps when one is set ready while the
 * other is. New maps replace the old ones, so nothing has to be cleared.
 */
#include "client/app/sources/UpgradesDataSource.h"

#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn {
namespace {

template <class Upgrade, class Type>
Map<Ref<Type>, Ref<Upgrade>> CreateDictionary(const List<Ref<Type>>& types,
                                              const List<Ref<UpgradeLevel>>& levels,
                                              UpgradeTypeEnum upgradeType) {
    const ById<Type> owners = IndexById(types);
    Map<Ref<Type>, Ref<Upgrade>> upgrades{Present};
    for (const Ref<UpgradeLevel>& level : levels) {
        // OwnerId is looked up among types of one kind, so rows of other kinds must be skipped
        // first.
        if (level->Type != upgradeType) continue;
        const Ref<Type>& owner = owners[level->OwnerId];
        // The owner's first row makes the entry: two rows for unit 9001 give one entry with two
        // levels, and a type without rows gets none.
        if (!upgrades.Contains(owner)) upgrades.Add(owner, New<Upgrade>(Present, owner));
        upgrades[owner]->UpgradeLevels.Add(level);
    }
    return upgrades;
}

}  // namespace

void UpgradesDataSource::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_entities, m_upgradeLevels);
}

void UpgradesDataSource::OnDataReady() {
    const List<Ref<UpgradeLevel>>& levels = m_upgradeLevels->UpgradeLevels();
    // Takes the full lists, since the lookup tables lack types whose feature is off.
    m_upgradeUnits = CreateDictionary<UpgradeUnit>(m_entities->UnitTypes(), levels, UpgradeTypeEnum::UNIT);
    m_upgradeBuildings =
        CreateDictionary<UpgradeBuilding>(m_entities->BuildingTypes(), levels, UpgradeTypeEnum::BUILDING);
    m_upgradeScrolls =
        CreateDictionary<UpgradeScroll>(m_entities->ScrollTypes(), levels, UpgradeTypeEnum::SCROLL);
    // Comes last, because followers read the maps at once.
    SetDataReady();
}

}  // namespace zarn
