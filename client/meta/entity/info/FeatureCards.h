#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/gui/elements/RichHintData.h"
#include "client/texts/TextOrId.h"
#include "platform/values/Containers.h"
#include "shared/protocol/economy/DeltaFieldUtils.h"
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class BattleDictionaryDataSource;
class ClientUpgradesUtils;
class DataFields;
class MainSpritesCollection;
class PersistentFeatureToggleRepository;
class Sprite;
inline namespace battle {
struct BuildingType;
struct UnitType;
}  // namespace battle
}  // namespace zarn

namespace zarn::entity {

struct ArmyEntityFeatureCardData {
    std::shared_ptr<const zarn::Sprite> Sprite;
    std::optional<RarityEnum> Rarity;  // none for what is no entity
    std::string Text;
    RichHintData Hint;
    bool IsLocked = false, IsHero = false;
};

struct ArmyEntityFeaturesListData {
    std::string Title;
    std::vector<ArmyEntityFeatureCardData> Cards;
};

/// The cards that tell what an entity is good for, in groups. Those of FactionEnum::NONE are for everybody;
/// otherwise the player chooses a faction.
struct FeatureCards {
    std::map<FactionEnum, std::map<GradeIndex, std::vector<ArmyEntityFeaturesListData>>> ByFaction;

    bool IsEmpty() const { return ByFaction.empty(); }
    bool IsFactionSpecific() const { return ByFaction.size() > 1 && !ByFaction.contains(FactionEnum::NONE); }
    /// Of the grade, and behind them those of all grades.
    std::vector<ArmyEntityFeaturesListData> Of(FactionEnum faction, GradeIndex grade) const;
};

/// Whom a unit beats, as a file has it: by the names of their models, or as one of the types below.
struct ArmyEntityFeatureCards {
    static constexpr const char* NAME = "Army/FeatureCards";
    struct FeatureType {
        std::shared_ptr<const zarn::Sprite> Sprite;
        LocalizationStringIds Title = kNoTextId, Hint = kNoTextId;
        void DataParts(DataFields& data);
    };

    Map<std::string, std::vector<std::string>> Strong;
    Map<std::string, FeatureType> Types;
    void DataParts(DataFields& data);
};

/// Units have whom they beat and who beats them, and buildings what they train or unlock. Everything else has
/// no cards.
class EntityInfoFeatureCardsModel {
 public:
    struct Needs {
        std::shared_ptr<ArmyEntityFeatureCards> Cards;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
    };

    explicit EntityInfoFeatureCardsModel(Needs needs) : m(std::move(needs)) {}

    FeatureCards GetFeatureCards(const Prototype& prototype) const;

 private:
    using Cards = std::vector<ArmyEntityFeatureCardData>;

    FeatureCards CardsOfUnit(const std::string& model) const;
    FeatureCards CardsOfBuilding(const BuildingType& building) const;
    Cards CardsOf(const List<Ref<UnitType>>& units) const;
    ArmyEntityFeatureCardData CardOf(const UnitType& unit, bool showLock) const;
    static ArmyEntityFeatureCardData CardOf(const ArmyEntityFeatureCards::FeatureType& type);

    const Needs m;
};

}  // namespace zarn::entity
