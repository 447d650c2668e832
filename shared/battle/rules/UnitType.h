#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct AbilityType;
struct CorpseType;
struct Fraction;
struct UnitStateType;

/// The hero kinds are those from 100 to 111.
ENUM(UnitTypeEnum, NONE = 0, PEASANT = 10, FOOTMAN = 11, ARCHER_SKELETON = 13, RIDER, SUICIDER, COPTER,
     AERONAUT, HEALER, NECROMANCER, BALLISTA, AXE_THROWER, WIND_MAGE, CHAMPION, SHIELD_ORC, WINGS_OF_DEATH,
     DRILL, PLANE, GHOST_RIDER, HUMAN_BOAT, DWARF_IRONCLAD, CARRIER, INTERCEPTOR, PALADIN = 100, ORC_CHIEF,
     DWARF_BOMBARDIER, ELF_RIDER, GOBLIN_ALCHEMIST, UNDEAD_REAPER, DEATH_QUEEN, STONEHORN, FIREBAT, DRIAD,
     HAMMER_TANK, LIGHTNING_MAGE, SCROLL = 200)
/// Whether a unit may use the cross cells, which lie between four cells of the grid.
ENUM(CrossEnum, UNKNOWN, NO, YES)
ENUM(NatureEnum, ALIVE, UNDEAD, VEHICLE, GHOST, MAGIC)
ENUM(RaceEnum, NEUTRAL, HUMAN, DWARF, ELF, ORC, GOBLIN, UNDEAD, NEUTRAL1, NEUTRAL2, NEUTRAL3)
/// What a unit's special state does.
ENUM(SpecEnum, NOTHING, SIEGE, SNIPER, VULNERABLE_TO_PIKEMEN, GRENADEER, SUBMARINE, SIEGE_AIR_AIMING)
/// A skirted unit takes 3 x 3 cells.
ENUM(SizeLogicEnum, SMALL, MEDIUM, SKIRTED)

/// A kind of unit: footman, plane, hero, or the unit that stands for a scroll. Each side has its own table of
/// them, which its boosts may change.
struct UnitType : Prototype {
    RECORD_CLASS(UnitType)

    /// Bits of Flags.
    static constexpr std::int8_t FLAGS_FOLLOWER = 1;             // goes along with the others of its group
    static constexpr std::int8_t FLAGS_HARSH_SHOOTING_STOP = 2;  // stops shooting at once for a new target
    static constexpr std::int8_t FLAGS_SIDE_WEAPONS = 4;         // has its weapons on its sides
    static constexpr std::int8_t FLAGS_BACK_WEAPON = 8;          // weapon 1 points backwards
    static constexpr std::int8_t FLAGS_BACK_MOVING = 16;         // can drive backwards
    static constexpr std::int8_t FLAGS_AMPHIBIAN_SIEGE = 32;
    static constexpr std::int8_t FLAGS_SIEGE_ON_WALK = 64;      // is in its special state while it walks
    static constexpr std::int16_t FLAGS_NO_MIRROR_IMAGE = 128;  // the sign bit of Flags
    /// Bits of Flags2.
    static constexpr std::int8_t FLAGS2_DONT_ATTACK_UNITS = 1;
    static constexpr std::int8_t FLAGS2_ATTACK_CLOSEST_ONLY = 2;
    static constexpr std::int8_t FLAGS2_ATTACK_PEASANTS_HIDDEN = 4;  // even inside a gold mine

    /// With this WeaponPriority a weapon takes no target while another one could fire.
    static constexpr std::int8_t WEAPON_PRIORITY_EXCLUSIVE = 2;

    static constexpr int NECROMANT_ID = 1015;
    static constexpr int SCELETON_ID = 1090;  // raised by a necromancer
    static constexpr int SUMMONED_ELEMENTAL_ID = 553;

    // What it is
    UnitTypeEnum Type{};
    UnitCategoryEnum Category{};
    NatureEnum Nature{};
    RaceEnum Race{};
    SizeLogicEnum SizeLogic{};
    Ref<zarn::Fraction> Fraction;
    std::int8_t Flags{};
    std::int8_t Flags2{};

    // Heroes
    List<Ref<AbilityType>> Ability;  // other units have none
    int Tier{};
    int HeroSlot{};

    // States
    List<Ref<UnitStateType>> States;  // the normal one and, where it exists, the special one
    SpecEnum Spec{};
    std::int8_t TickToSpec{};
    std::int8_t TickFromSpec{};  // to leave the special state

    // Life and movement
    int Life{};
    CrossEnum Cross{};
    Ref<zarn::CorpseType> CorpseType;
    std::int8_t WeaponPriority{};  // the highest of all its weapons
    bool Torpedo{};                // has a torpedo weapon

    // Availability and price
    EntityAvailableEnum AvailableEnum{};
    std::int8_t Available{};
    int FeatureToggle{};  // the feature that must be on
    Array<int> Barracks;  // the building levels it needs, from place 1 on
    int Gold{};
    int Lumber{};
    std::int8_t Food{};
    std::int8_t Silver{};  // portal energy for a drop in the arena
    int Upkeep{};
    int TimeTrain{};      // ticks, as the side's boosts have it now
    int TimeTrainInit{};  // without boosts
    int EnergyToActivate{};
    int Score{};
    int RankPvp{};

    // Mines
    std::int8_t DemineRadius{};  // cells
    std::int8_t DemineSpeedReduce{};
    std::int16_t DemineTime{};  // ticks for one mine

    // Looks
    Text ModelName;
    std::int16_t Name{};  // this and the next two are ids of localized texts
    std::int16_t NameLong{};
    std::int16_t Description{};
    std::int8_t Order{};  // in menus

    bool Scroll() const { return Type == UnitTypeEnum::SCROLL; }
    bool Hero() const { return !Ability.IsEmpty(); }
    bool Skirted() const { return SizeLogic == SizeLogicEnum::SKIRTED; }
    bool Fighter() const { return Type == UnitTypeEnum::PLANE; }
    bool Interceptor() const { return Type == UnitTypeEnum::INTERCEPTOR; }
    bool Plane() const { return Fighter() || Interceptor(); }
    bool Helicopter() const { return Category == UnitCategoryEnum::AIRCRAFT && !Plane(); }
    bool Carrier() const { return Type == UnitTypeEnum::CARRIER; }
    bool DrillOrGhostRider() const {
        return Type == UnitTypeEnum::DRILL || Type == UnitTypeEnum::GHOST_RIDER;
    }
    /// Whether the hero goes back to the target it was ordered to attack after its active ability.
    bool continueAttackingForcedObjOnActiveAbility() const;
    /// The kind that raises this one, or that this one raises; 0 when there is none.
    int ParentUnitIfExist() const { return Id == SCELETON_ID ? NECROMANT_ID : 0; }
    int ChildUnitIfExist() const { return Id == NECROMANT_ID ? SCELETON_ID : 0; }

    /// Abilities that the rules know and no kind of unit has.
    static constexpr bool Bomber = false;
    static constexpr bool AntiAir = false;
    static constexpr bool Artillery = false;
    static constexpr bool Amphibian = false;
    static constexpr bool Superweapon = false;
    static constexpr bool Miner = false, MinerLand = false, MinerWater = false;
    static constexpr bool MineDetector = false, MineDetectorLand = false, MineDetectorWater = false;
};

/// What a dead unit leaves behind.
struct CorpseType : Prototype {
    RECORD_CLASS(CorpseType)
    int Decay{};  // ticks that it lies there
    Text Model;
};

}  // namespace zarn::inline battle
