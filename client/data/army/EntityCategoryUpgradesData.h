// Ready, but the game does not use it yet.
#pragma once
#include <functional>

#include "core/logging/HVLogger.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn {

/// The last level that each prototype of one kind has reached: `EntityCategoryUpgradesData<UnitType,
/// UpgradeUnit>`. PersistentEntitiesLevelModel knows it of all kinds.
template <class TPrototype, class TUpgrade>
class EntityCategoryUpgradesData {
 public:
    using Prototypes = Map<int, Ref<TPrototype>>;
    using Upgrades = Map<Ref<TPrototype>, Ref<TUpgrade>>;
    using Levels = Set<Ref<UpgradeLevel>>;

    /// `getOriginalEntity` gives the prototype that counts for an id.
    explicit EntityCategoryUpgradesData(std::function<Ref<TPrototype>(int id)> getOriginalEntity)
        : m_getOriginalEntity(std::move(getOriginalEntity)) {}

    /// Null where none has been reached yet.
    const Map<Ref<TPrototype>, Ref<UpgradeLevel>>& LastAppliedUpgrades() const {
        return m_lastAppliedUpgrades;
    }
    const Upgrades& AllUpgrades() const { return m_allUpgrades; }
    void SetAllUpgrades(Upgrades upgrades) { m_allUpgrades = std::move(upgrades); }

    void SetInitialData(const Levels& levels, const Prototypes& prototypes, Upgrades upgrades) {
        SetAllUpgrades(std::move(upgrades));
        FillAppliedUpgradesWithNulls(prototypes);
        SetAppliedUpgrades(levels, prototypes);
    }
    void Reset() { m_lastAppliedUpgrades.Clear(); }
    void FillAppliedUpgradesWithNulls(const Prototypes& prototypes) {
        Reset();
        for (const auto& [id, prototype] : prototypes) {
            if (m_allUpgrades.Contains(prototype)) m_lastAppliedUpgrades.Set(prototype, nullptr);
        }
    }
    /// The highest one of each owner counts. Throws for an owner that is not among the prototypes.
    void SetAppliedUpgrades(const Levels& levels, const Prototypes& prototypes) {
        for (const Ref<UpgradeLevel>& level : levels) {
            const Ref<TPrototype>& owner = prototypes[level->OwnerId];
            const Ref<UpgradeLevel> reached = m_lastAppliedUpgrades.GetOr(owner, nullptr);
            if (!reached || reached->Lvl < level->Lvl) m_lastAppliedUpgrades.Set(owner, level);
        }
    }

    void AddAppliedUpgrade(const TPrototype& prototype, Ref<UpgradeLevel> level) {
        m_lastAppliedUpgrades.Set(m_getOriginalEntity(prototype.Id), std::move(level));
    }
    /// Back to the level before that one. Throws for a prototype that cannot be improved.
    void Downgrade(const TPrototype& entity, const Ref<UpgradeLevel>& upgradeToDelete) {
        const Ref<TPrototype> original = m_getOriginalEntity(entity.Id);
        const List<Ref<UpgradeLevel>>& levels = m_allUpgrades[original]->UpgradeLevels;
        const int index = levels.IndexOf(upgradeToDelete);
        if (index < 0) return HVLogger::Error("Can not find upgrade level in upgrade!");
        m_lastAppliedUpgrades.Set(original, index > 0 ? levels[index - 1] : nullptr);
    }

 private:
    Map<Ref<TPrototype>, Ref<UpgradeLevel>> m_lastAppliedUpgrades;
    Upgrades m_allUpgrades;
    const std::function<Ref<TPrototype>(int id)> m_getOriginalEntity;
};

}  // namespace zarn
