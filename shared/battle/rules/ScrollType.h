#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn {
enum class FactionEnum : int;
enum class RarityEnum : int;
}  // namespace zarn

namespace zarn::inline battle {

struct AuraType;
struct SelectorType;
struct UnitType;
struct WeaponType;

ENUM(ScrollTypeEnum, ATTACK = 1, BUFF, UTILITY, ECONOMY, SUMMON, RANDOM = 9)
ENUM(ScrollActEnum, DEFAULT, ARMOR_INC_UNIT_PERC, ATTACK_INC_PERC, CRIT_CHANCE_INC_PERC,
     HP_MAX_INC_BUILDING_ABS, ARMOR_INC_BUILDING_PERC, ARMOR_DECR_UNIT_PERC, GOLD_HARVEST_INC_PER_TURN_ABS,
     LUMBER_HARVEST_INC_PER_TURN_ABS, LOCK_DOWN_BUILDING, UNIT_TRAIN_HASTE_PERC, FOG_OPENER, TELEPORT,
     RESURRECT_HERO_LIFE_PERC, MIRROR_IMAGE, MIRROR_IMAGE_UNIT_ARMOR_PERC, MIRROR_IMAGE_UNIT_ATTACK_PERC,
     TURRET_CREATE, ENSNARE_AIR_UNIT, TRAP, SPIKES, FIREFLY_CREATE)
/// The shape of the aid with which a player aims.
ENUM(SelectorTypeEnum, NONE, CIRCLE, CONE, POINT, TURRET, MIRROR, ENTITY)

struct ScrollFlagValues {
    CONSTANTS(ACT_THROUGH_TOWERS = 1,  // can be played near the enemy's mana towers
              TRAP = 2, TRAP_SHOOTING = 4)
};

/// A spell that a side plays on a point of the map, for mana.
struct ScrollType : Prototype {
    RECORD_CLASS(ScrollType)

    static constexpr int SCROLL_FIREFLY_ID = 9;
    static constexpr int UNIT_FIREFLY_ID = 32;

    ScrollTypeEnum Type{};
    RarityEnum Rarity{};
    FactionEnum Faction{};
    int Flags{};  // bits of ScrollFlagValues

    // What it does, in this order
    ScrollActEnum Act1{};
    int Effect1{};
    ScrollActEnum Act2{};
    int Effect2{};
    ScrollActEnum Act3{};
    int Effect3{};
    Ref<AuraType> Aura;
    Ref<UnitType> UnType;  // comes to the point
    Ref<WeaponType> WeType;
    int Duration{};  // ticks
    int Radius{};    // cells or logic units, as the act has it

    // Price and availability
    int ManaCost{};
    EntityAvailableEnum AvailableEnum{};
    std::int8_t Available{};
    int FeatureToggle{};  // the feature that must be on
    int Division{};

    // Looks
    int Order{};
    Text Name;
    Text Desc;
    Text Icon;
    Text ViewTemplate;
    Ref<SelectorType> Selector;

    bool Random() const { return Type == ScrollTypeEnum::RANDOM; }
    bool Trap() const { return Flags & ScrollFlagValues::TRAP; }
    /// A trap that strikes looks like a shot of the scroll's unit.
    bool TrapShooting() const { return Flags & ScrollFlagValues::TRAP_SHOOTING; }
    /// The unit kind that it creates; 0 when there is none.
    int SummonedUnit() const { return Id == SCROLL_FIREFLY_ID ? UNIT_FIREFLY_ID : 0; }
};

/// What a player can aim a scroll or an ability at.
struct SelectorType : Entity {
    RECORD_CLASS(SelectorType)

    /// Bits of Target. Units are those that are no heroes.
    static constexpr int TARGET_BUILDING = 1;
    static constexpr int TARGET_UNIT = 2;
    static constexpr int TARGET_TREE = 4;
    static constexpr int TARGET_GOLD_MINE = 8;
    static constexpr int TARGET_HEROES = 16;
    static constexpr int TARGET_GROUND = 32;
    static constexpr int TARGET_AIR = 64;
    static constexpr int TARGET_WATER = 128;
    static constexpr int TARGET_BARRACKS = 256;
    static constexpr int TARGET_NON_BARRACKS = 512;
    /// Bits of Relation.
    static constexpr int RELATION_FRIENDLY = 1;
    static constexpr int RELATION_HOSTILE = 2;
    static constexpr int RELATION_NEUTRAL = 4;

    SelectorTypeEnum Selector{};
    int Target{};
    int Relation{};
    Text ViewTemplate;
};

}  // namespace zarn::inline battle
