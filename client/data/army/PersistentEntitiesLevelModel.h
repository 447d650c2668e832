#pragma once
#include <optional>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/economy/DiffConverter.h"

namespace zarn {

class AccountDataSource;
class BattleDictionaryDataSource;
class PersistentEntityStatesModel;
class PersistentUpgradesRepository;

/// The level that the player has reached with each unit, hero, building and scroll that can be improved. It
/// also brings what the account can use, or only look at, to PersistentEntityStatesModel.
class PersistentEntitiesLevelModel : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentUpgradesRepository> Upgrades;
        std::shared_ptr<PersistentEntityStatesModel> States;
    };

    explicit PersistentEntitiesLevelModel(Needs needs);

    void Initialize() override;

    const Map<EntityKey, std::optional<int>>& CurrentLevels() const { return m_currentLevels; }
    /// None for what is at its start, or cannot be improved.
    std::optional<int> GetLastAppliedUpgradeLevel(const EntityKey& entity) const {
        return m_currentLevels.GetOr(entity, std::nullopt);
    }
    /// Passes over what cannot be improved.
    void TrySetCurrentUpgradeLevel(const EntityKey& entity, std::optional<int> level);

 private:
    void OnDataReady();

    const Needs m;
    Map<EntityKey, std::optional<int>> m_currentLevels{Present};
};

}  // namespace zarn
