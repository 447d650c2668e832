#pragma once
#include <memory>
#include <string>
#include <utility>

#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class ClientUpgradesUtils;
class EquipmentConfigurationDataSource;
struct EquipmentLevelType;
class PersistentCardsRepository;
class PersistentCurrencyRepository;
class PersistentFeatureToggleRepository;
class PersistentLeaguesRepository;
class PersistentSelectedFactionRepository;
class TalentsRepository;
struct UpgradeLevel;

/// What the next level of an entity or an item takes, and whether the player has it.
class EntityInfoUtils {
 public:
    struct Needs {
        std::shared_ptr<PersistentCardsRepository> Cards;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<EquipmentConfigurationDataSource> Equipment;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<TalentsRepository> Talents;
    };

    explicit EntityInfoUtils(Needs needs) : m(std::move(needs)) {}

    // A level of a unit, a hero, a building or a scroll

    bool HasEnoughSoftToUpgrade(const Prototype& prototype, const UpgradeLevel& next) const;
    bool HasEnoughBooksToUpgrade(const UpgradeLevel& next) const;
    bool HasEnoughCardsToUpgrade(const UpgradeLevel& next) const;
    /// In the card's faction; a scroll needs the league in both.
    bool HasRequiredLeagueToUpgrade(const UpgradeLevel& next) const;
    /// For a level that lacks its league. Scrolls need it with both factions, so the one that is behind is
    /// named.
    std::string GetRequiredLeagueHint(const UpgradeLevel& level) const;

    // A level of an item: its wearer has to be good enough, and there is a last one for each rarity

    bool CanUpgradeEquipmentToThisLevel(const EquipmentLevelType& next, const Ref<Entity>& wearer) const;
    bool CanUpgradeEquipmentToThisLevel(const EquipmentLevelType& next, int wearerLevel) const;
    bool IsEquipmentInMaxLevelLimits(int level, RarityEnum rarity) const;
    std::string GetLockedEquipmentUpgradeText(const Ref<Entity>& wearer,
                                              const EquipmentLevelType& next) const;
    /// The wearer's highest level where none is enough.
    int GetRequiredLevelForEquipmentUpgrade(const Ref<Entity>& wearer, const EquipmentLevelType& next) const;
    /// "hero" and "Paladin", as the text above has them.
    std::pair<std::string, std::string> GetUnitTypeAndNameGenitive(const Entity& prototype) const;

    // Prices with the discount of the player's talents. The server computes them alike: what serves both
    // factions gets the larger discount.

    int CalculateDiscountedGoldCost(const Prototype& prototype, int cost) const;
    int CalculateDiscountedGoldCostForEquipment(int cost, FactionEnum faction) const;

    /// The selected one for what serves both.
    FactionEnum GetPrototypeFaction(const Prototype& prototype) const;
    FactionEnum GetOppositeFactionOfPrototype(const Prototype& prototype) const;

 private:
    const Needs m;
};

}  // namespace zarn
