#pragma once
#include <optional>

#include "client/app/sources/UpgradesDataSource.h"
#include "core/collections/BidirectionalDictionary.h"
#include "shared/protocol/economy/DiffConverter.h"

namespace zarn {

/// The levels that units, heroes, buildings and scrolls can reach, the lowest first. Those without a card for
/// their first level cannot be improved at all.
class PersistentUpgradesRepository : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    using Levels = List<Ref<UpgradeLevel>>;

    explicit PersistentUpgradesRepository(std::shared_ptr<UpgradesDataSource> upgrades);

    void Initialize() override;

    const Map<EntityKey, Levels>& GetAllUpgrades() const { return m_allUpgrades; }
    /// Null for what cannot be improved.
    const Levels* GetAllUpgradesForEntity(const EntityKey& entity) const {
        return m_allUpgrades.Find(entity);
    }
    bool EntityHasUpgrades(const EntityKey& entity) const { return m_allUpgrades.Contains(entity); }
    /// The levels up to that number; none without one. Throws for what cannot be improved.
    Levels GetAllUpgradesToLevel(const EntityKey& entity, std::optional<int> to) const;

    const BidirectionalDictionary<EntityKey, int>& CardIdByPrototype() const { return m_cardIdByPrototype; }
    /// Units that are raised by others, by the ids of those.
    const BidirectionalDictionary<int, int>& MastersAndPuppets() const { return m_mastersAndPuppets; }

 private:
    void OnDataReady();
    void AddAll(const auto& upgrades);

    const std::shared_ptr<UpgradesDataSource> m_upgrades;
    BidirectionalDictionary<int, int> m_mastersAndPuppets;
    Map<EntityKey, Levels> m_allUpgrades;
    BidirectionalDictionary<EntityKey, int> m_cardIdByPrototype;
};

}  // namespace zarn
