#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "client/data/army/ArmyFacts.h"
#include "client/data/army/PersistentUpgradesRepository.h"

namespace zarn {

class EntityResolver;
class PersistentAccountScrollsRepository;
class PersistentEntitiesLevelModel;
class PersistentEntityStatesModel;

/// Answers what screens ask about a unit, a hero, a building or a scroll.
class ClientUpgradesUtils {
 public:
    using Levels = PersistentUpgradesRepository::Levels;
    struct Needs {
        std::shared_ptr<PersistentUpgradesRepository> Upgrades;
        std::shared_ptr<EntityResolver> Resolver;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<PersistentEntitiesLevelModel> Levels;
        std::shared_ptr<PersistentEntityStatesModel> States;
    };

    explicit ClientUpgradesUtils(Needs needs) : m(std::move(needs)) {}

    // Whether the player can use it

    EntityAvailabilityState GetPrototypeAvailabilityState(const Entity& prototype) const;
    /// What the account alone says: without what the rules open to everybody.
    EntityAvailabilityState GetStoredAvailabilityState(const EntityKey& prototype) const;
    bool IsEntityOpened(const Entity& prototype) const {
        return GetPrototypeAvailabilityState(prototype) == EntityAvailabilityState::Open;
    }
    /// A preview counts.
    bool IsEntityNotBlocked(const Entity& prototype) const {
        return GetPrototypeAvailabilityState(prototype) != EntityAvailabilityState::Blocked;
    }

    // Its levels; none for what cannot be improved

    std::optional<int> GetLastAppliedUpgradeLevel(const EntityKey& prototype) const;
    const Levels* GetUpgradesChainForOwnerId(const EntityKey& prototype) const {
        return m.Upgrades->GetAllUpgradesForEntity(prototype);
    }
    Ref<UpgradeLevel> GetFirstUpgrade(const EntityKey& prototype) const;
    Ref<UpgradeLevel> GetUpgrade(const EntityKey& prototype, std::optional<int> level) const;
    /// The one after the player's own; none at the last.
    Ref<UpgradeLevel> GetNextUpgrade(const EntityKey& prototype) const;
    /// The one after that; none for a level that does not exist.
    Ref<UpgradeLevel> GetNextUpgrade(const EntityKey& prototype, int level) const;
    Ref<CardType> GetCardTypeByEntity(const EntityKey& prototype) const;
    Levels GetAllUpgradesToLevel(const EntityKey& prototype, std::optional<int> level) const {
        return m.Upgrades->GetAllUpgradesToLevel(prototype, level);
    }
    /// Throws where no level is reached.
    Levels GetAllUpgradesToCurrentLevel(const EntityKey& prototype) const;
    static int ParseLevel(int level) { return level % 10; }

    struct Experience {
        int Gained;  // since the level was reached
        int Span;    // from there to the next level; at the last one as much as is gained
        friend bool operator==(const Experience&, const Experience&) = default;
    };
    Experience GetScrollExperience(const ScrollType& scroll) const;

    // How it is shown

    std::string GetPrototypeName(const Entity& prototype) const {
        return GetPrototypeNameAndDescription(prototype).first;
    }
    std::pair<std::string, std::string> GetPrototypeNameAndDescription(const Entity& prototype) const;
    /// Absent for anything else.
    Text GetSpriteName(const Entity& prototype) const;

    // A master is a unit that raises another one, its puppet, and has the levels of both.

    /// Of a puppet; everything else is its own.
    Ref<Entity> GetMasterPrototype(const Ref<Entity>& prototype) const;
    /// None for whatever is no master.
    Ref<Entity> GetSlavePrototype(const EntityKey& prototype) const;
    /// The master of a puppet or the puppet of a master; none for everything else.
    Ref<Entity> GetRelatedPrototype(const EntityKey& prototype) const;
    bool IsRelatedPrototypePuppet(const EntityKey& prototype) const {
        return GetSlavePrototype(prototype) != nullptr;
    }

    /// Logs what it does not know, and gives none.
    Ref<Entity> GetPrototypeById(int entityType, int entityId) const;
    /// None for cards that stand for a random one.
    Ref<Entity> GetEntityByCard(const CardType& card) const;

 private:
    const Needs m;
};

}  // namespace zarn
