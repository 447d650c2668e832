/*
 * Works out from the account how far each entity with upgrades has come, and passes on which
 * entities are open or in preview. It waits for the rules, the account and the upgrades, rebuilds
 * its map of levels, stores the states and then reports itself ready. After that, single levels
 * are changed from outside through TrySetCurrentUpgradeLevel.
 */
#include "client/data/army/PersistentEntitiesLevelModel.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentUpgradesRepository.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn {

PersistentEntitiesLevelModel::PersistentEntitiesLevelModel(Needs needs)
    : IAsyncDataSource({.OnPostReset = [this] { m.States->ForgetEntityStates(); }}), m(std::move(needs)) {}

void PersistentEntitiesLevelModel::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Entities, m.Account, m.Upgrades);
}

void PersistentEntitiesLevelModel::OnDataReady() {
    m_currentLevels.Clear();
    // Each entity with upgrades gets an entry, even at its start, so that whoever walks through
    // CurrentLevels meets it too.
    for (const auto& [entity, levels] : m.Upgrades->GetAllUpgrades())
        m_currentLevels.Add(entity, std::nullopt);

    const auto reach = [this](int entityType, const Set<Ref<UpgradeLevel>>& levels) {
        for (const Ref<UpgradeLevel>& level : levels) {
            const EntityKey owner(entityType, level->OwnerId);
            // Keeps the highest level, in whatever order the set gives them. None is less than any
            // number, so levels 1, 3, 2 store 1, then 3, and pass over 2.
            if (GetLastAppliedUpgradeLevel(owner) < level->Level)
                TrySetCurrentUpgradeLevel(owner, level->Level);
        }
    };
    const Account& account = *m.Account->Account();
    reach(UnitType::Record.Id, account.Units->Units);
    reach(BuildingType::Record.Id, account.Buildings->Buildings);
    reach(ScrollType::Record.Id, account.Scrolls->Scrolls);

    // A later call overwrites an earlier one: a unit listed both as preview and as open ends as
    // Open.
    const auto set = [this](const auto& entities, EntityAvailabilityState state) {
        for (const auto& entity : entities) m.States->SetEntityState(*entity, state);
    };
    set(account.Units->PreviewUnits, EntityAvailabilityState::Preview);
    set(account.Units->OpenUnits, EntityAvailabilityState::Open);
    set(account.Buildings->OpenBuildings, EntityAvailabilityState::Open);
    set(account.Scrolls->OpenScrolls, EntityAvailabilityState::Open);
    // Comes last, since those who wait for this source read the levels and states as soon as it is
    // ready.
    SetDataReady();
}

void PersistentEntitiesLevelModel::TrySetCurrentUpgradeLevel(const EntityKey& entity,
                                                             std::optional<int> level) {
    if (m.Upgrades->EntityHasUpgrades(entity)) m_currentLevels.Set(entity, level);
}

}  // namespace zarn
