/*
 * Indexes the upgrade levels of units, buildings and scrolls by their owner, and pairs each owner
 * with the card of its first level. Both maps are emptied and refilled when the source reports its
 * data, and readiness is announced only after all three kinds are in. The pair of master and
 * puppet is set in the constructor and is not touched by that.
 */
#include "client/data/army/PersistentUpgradesRepository.h"

#include "core/collections/DictionaryUtils.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn {

PersistentUpgradesRepository::PersistentUpgradesRepository(std::shared_ptr<UpgradesDataSource> upgrades)
    : m_upgrades(std::move(upgrades)) {
    m_mastersAndPuppets.Add(UnitType::NECROMANT_ID, UnitType::SCELETON_ID);
}

void PersistentUpgradesRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_upgrades);
}

void PersistentUpgradesRepository::OnDataReady() {
    m_allUpgrades.Clear();
    m_cardIdByPrototype.Clear();
    AddAll(m_upgrades->UpgradeUnits());
    AddAll(m_upgrades->UpgradeBuildings());
    AddAll(m_upgrades->UpgradeScrolls());
    SetDataReady();
}

void PersistentUpgradesRepository::AddAll(const auto& upgrades) {
    for (const auto& [owner, upgrade] : upgrades) {
        const Levels& levels = upgrade->UpgradeLevels;
        // An owner skipped here is in neither map, so both lookups treat it as not improvable.
        if (levels.IsEmpty() || !levels[0]->Card) continue;
        m_allUpgrades.Set(*owner, levels);
        m_cardIdByPrototype.Set(*owner, levels[0]->Card->Id);
    }
}

auto PersistentUpgradesRepository::GetAllUpgradesToLevel(const EntityKey& entity, std::optional<int> to) const
    -> Levels {
    Levels reached{Present};
    // This comes before the lookup, so without a number even an unknown entity does not throw.
    if (!to) return reached;
    for (const Ref<UpgradeLevel>& level : GetValueEx(m_allUpgrades, entity)) {
        if (level->Level <= *to) reached.Add(level);
    }
    return reached;
}

}  // namespace zarn
