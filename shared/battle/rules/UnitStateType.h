#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct WeaponType;

/// What a unit can do in a state: the bits of UnitStateType::Spec.
struct UnitStateSpecType {
    CONSTANTS(SPEC_MOVABLE = 1, SPEC_PATROL = 2, SPEC_BOMBARD = 4, SPEC_BOMBER = 8, SPEC_TO_SIEGE = 16,
              SPEC_FROM_SIEGE = 32, SPEC_TO_SHIELD = 64, SPEC_FROM_SHIELD = 128, SPEC_TO_FOG = 256,
              SPEC_FROM_FOG = 512, SPEC_REPAIR = 1024, SPEC_RETURN_RES = 2048, SPEC_MINE_GROUND = 4096,
              SPEC_MINE_BUILDING = 8192, SPEC_FIGHTERS_GUARD = 16384, SPEC_AIRCRAFT_REBASE = 32768,
              SPEC_HOLD_POSITION = 65536, SPEC_HIDE = 131072, SPEC_UNHIDE = 262144, SPEC_DEMINE = 524288,
              SPEC_DONT_SHOOT = 1048576, SPEC_CAN_SHOOT = 2097152, SPEC_TAKE_POSITIONS = 4194304,
              SPEC_SAME_SPEED = 8388608)
};

/// Whether a unit leans with the ground: the values of UnitStateType::Vertical.
struct UnitStateVerticalType {
    CONSTANTS(TILT_ALLOWED = 0, TILT_PROHIBITED = 1)
};

/// What a kind of unit is in one of its states: its weapons, armour, sight and speed. Where a field has a
/// twin whose name ends in Init, boosts change the field and the twin keeps the value without them.
struct UnitStateType : Prototype {
    RECORD_CLASS(UnitStateType)

    /// Bits of Flags.
    static constexpr std::int8_t WARNED_BY_NEARBY_FRIENDS = 1;
    static constexpr std::int8_t FLAG_GROUND_RADIUS = 2;

    int Spec{};  // bits of UnitStateSpecType
    std::int8_t Flags{};
    bool Moving{};  // can walk: SPEC_MOVABLE
    std::int8_t Occupation{};
    std::int16_t Size{};

    // Weapons. The arrays have a place for each UnitOccupationEnum of a target.
    List<Ref<WeaponType>> Weapons;
    bool Armed{};
    std::int8_t WeaponImmobile{};  // place of the last weapon that cannot turn all round, or -1
    std::int8_t Aiming{};          // the occupations that the weapons reach, as bits
    int Approach{};                // percentage of the range at which the unit attacks
    Array<int> Undergo;            // attack distance with Approach, squared
    Array<int> UndergoOriginal;    // attack distance
    Array<int> UndergoOriginalInit;
    int MinUndergo{};
    Array<int> MinWeaponDistanceByOccupation;
    Array<ArmorTypeEnum> DamagePriority;
    bool AreaCover{};

    // Armour
    std::int16_t Armor{};
    std::int16_t ArmorBonus{};  // by boosts
    ArmorTypeEnum ArmorType{};
    std::int16_t ResistCut{};
    std::int16_t ResistPierce{};
    std::int16_t ResistSmash{};
    std::int16_t ResistExplode{};
    std::int16_t ResistMagic{};

    // Sight
    int Sight{};
    int SightInit{};
    int Engage{};       // cells within which it looks for enemies
    int CallFriends{};  // radius within which it tells others of its target
    std::int8_t Invisible{};
    std::int8_t OpenGround{};  // radii within which it uncovers hidden enemies
    std::int8_t OpenAir{};
    std::int8_t OpenWater{};
    Array<std::int8_t> Opens;  // the three in one
    int Radar{};

    // Movement
    std::int8_t Speed{};
    std::int8_t SpeedInit{};
    std::int8_t Accelerate{};
    std::int16_t Rotate{};  // degrees per tick
    std::int8_t Pass{};     // bits of the kinds of cells that it may enter
    std::int8_t JumpDist{};
    std::int16_t Altitude{};
    std::int16_t Flight{};  // speed of an aircraft
    std::int16_t FlightInit{};
    std::int16_t FlightRadius{};  // of its turns

    // Life and energy
    std::int16_t Regen{};  // life per step
    std::int16_t RegenInit{};
    int RegenDelay{};  // ticks without regeneration after a hit
    std::int16_t EnMax{};
    std::int16_t EnRegen{};
    std::int16_t EnRegenInit{};
    std::int16_t EnWaste{};

    // Death, in ticks
    std::int8_t DieTime{};
    std::int8_t CorpseTime{};        // until the corpse lies there
    std::int8_t CleanFromMapTime{};  // until the unit is gone

    // Looks
    Array<Text> Mesh;
    std::int8_t Vertical{};  // of UnitStateVerticalType

    /// Takes fighters and bombers out of what it can attack.
    void clearAirAiming();
};

}  // namespace zarn::inline battle
