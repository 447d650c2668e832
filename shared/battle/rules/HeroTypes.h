#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct AuraType;
struct SelectorType;
struct WeaponType;

ENUM(AbilityTypeEnum, ACTIVE = 1, PASSIVE, AURA)
ENUM(HeroTypeEnum, NONE)

/// An ability of a hero.
struct AbilityType : Prototype {
    RECORD_CLASS(AbilityType)
    AbilityTypeEnum Type{};
    int Cooldown{};  // ticks
    int Duration{};  // ticks
    int Radius{};
    int Effect{};  // its meaning differs by ability
    Ref<AuraType> Aura;
    Ref<WeaponType> Weapon;

    std::int8_t Target{};  // above 0: the player picks a target first
    Ref<SelectorType> Selector;
    Text Name;
    Text Desc;
    Text Icon;
};

/// A side's values for particular heroes.
struct HeroParam : Entity {
    RECORD_CLASS(HeroParam)
    int EnergyMax{};
    int EnergyRegen{};
    int OrcChiefUnitCheckCount{};  // enemies around it that start its passive ability
    int BombardierAccuracyBonus{};
    int ElfRiderCritProbability{};
    int ElfRiderCritDamage{};
    int UndeadReaperActiveAngleFrom{};  // the sector of its active ability
    int UndeadReaperActiveAngleTo{};
    std::int16_t UndeadReaperActivePreDuration{};  // ticks before it strikes
    std::int16_t UndeadReaperActiveSpeedInc{};     // taken off its speed
    std::int16_t DeathQueenRebornDuration{};
    std::int16_t DriadWispAmount{};
    std::int16_t DriadWispRegenDuration{};  // ticks until the next wisp is back
    std::int8_t FirebatOpenAir{};           // uncovering radius while its ability works
};

/// Known to peers, used by nothing.
struct HeroType : Prototype {
    RECORD_CLASS(HeroType)
    HeroTypeEnum Type{};
};

}  // namespace zarn::inline battle
