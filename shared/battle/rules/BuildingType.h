#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BuildingLevelType;
struct Fraction;

ENUM(BuildingTypeEnum, NONE, HQ, LUMBER_MILL, COMMON, FARM, BARRACKS, SPECIAL_BARRACKS, ASSAULT_FACTORY,
     ALTAR_HUMAN, AIR_FACTORY, ALTAR_ELF, SHIPYARD, MANA_TOWER, HERO_ALTAR, ALTAR_ORC = 18, ALTAR_GOBLIN,
     ALTAR_UNDEAD, TOWER_UNDEAD)
ENUM(BuildingCategoryEnum, ECONOMY = 1, PRODUCTION, ALTAR, DEFENCE, TURRET = 8, UNKNOWN, BARRIER)

/// A kind of building: what is the same on all its levels.
struct BuildingType : Prototype {
    RECORD_CLASS(BuildingType)

    static constexpr int BU_ID_FARM = 3;
    static constexpr std::int8_t BU_ID_WALL = 15;
    static constexpr int BU_ID_HERO_ALTAR = 30;
    static constexpr int BU_ID_GOLD_MINE = 99;
    static constexpr std::int8_t CONSTR_ARMOR_DIVIDER = 1;

    // What it is
    BuildingTypeEnum Type{};
    BuildingCategoryEnum Category{};
    Ref<zarn::Fraction> Fraction;
    List<Ref<BuildingLevelType>> Levels;

    // Place
    std::int8_t W{};  // cells
    std::int8_t H{};
    std::int16_t WCollider{};  // logic units, around the middle of the cells
    std::int16_t HCollider{};
    Array<std::int8_t> Exit;

    // Construction and training
    int LifeInitPerc{};            // life at the start of the construction
    std::int8_t CostMultiplier{};  // above 10: each further building costs that many tenths of the last
    std::int8_t TrainAcc{};        // per cent that it trains faster
    int TrainDelay{};              // ticks that a trained unit waits inside

    // Availability and looks
    EntityAvailableEnum AvailableEnum{};
    std::int8_t Available{};
    int FeatureToggle{};  // the feature that must be on
    Text ModelName;
    std::int16_t Name{};  // this and the next are ids of localized texts
    std::int16_t Description{};
    std::int8_t Order{};  // in menus

    bool Shipyard() const { return Type == BuildingTypeEnum::SHIPYARD; }
    /// The battle keeps a list of these.
    bool AltarForList() const {
        return Type == BuildingTypeEnum::ALTAR_ELF || Type == BuildingTypeEnum::ALTAR_UNDEAD;
    }

    /// What the rules know and no kind of building is.
    static constexpr bool Airport = false;
    static constexpr bool Superweapon = false;
    static constexpr bool Wall = false;
    static constexpr bool AntiAir = false;
    static constexpr bool MostPriorForAttack = false;
};

}  // namespace zarn::inline battle
