#pragma once
#include <algorithm>
#include <array>

#include "shared/battle/rules/UnitType.h"

// What makes each hero special: a row for each kind, and a column for each trait. The rules ask for a trait,
// never for a hero by name. What numbers can say, such as durations and weapons, stands in the content.

namespace zarn::inline battle {

/// What a hero does on the order to use its active ability.
enum class ActiveUse : std::uint8_t {
    Shot,    // comes within range of the point, and fires one round of the ability's weapon
    Strike,  // fires it where it stands
    Sweep,   // strikes all around it, for as long as the ability lasts
    Charge   // runs down what stands between it and the point
};

/// What lets a hero's next round be one of its passive ability.
enum class PassiveTrigger : std::uint8_t {
    None,
    EnemiesAround,
    Kill,
    CriticalWound,  // a critical blow in close fight, when it has little life left
    WeakVictim,     // which that round finishes off; while the active ability lasts, anybody
    CriticalHit     // needs no round: the hit itself sets it off
};

/// When a hero's aura is on.
enum class AuraTime : std::uint8_t {
    Always,
    WhileRecharging,  // from a use of the active ability until the next can follow
    EndOfActive       // once, when the active ability ends
};

struct HeroTraits {
    UnitTypeEnum Kind{};

    // The active ability
    ActiveUse Active{};
    bool BreaksOffRounds{};  // of its other weapons, which else fire their shots first
    bool ResumesAttack{};    // afterwards, on the target that it had been ordered to attack
    bool RaisesShield{};     // with the shot
    bool HasSecondBolt{};    // the weapon of its aura ability, which fires along
    bool RisesMeanwhile{};   // into the air

    // The passive ability
    PassiveTrigger Passive{};
    bool PassiveStrikesAround{};  // instead of at the target
    bool PassiveGivesAura{};      // to the hero, after its round
    bool PassiveIsFrenzy{};       // after a pause the hero's usual shots come quicker and truer
    bool PassiveDevours{};        // the victim, which gives the hero an aura

    // The aura
    AuraTime Aura{};
    bool AuraCoversHero{};  // and not only its friends

    // Its usual attacks
    bool LeapsAtEnemies{};
    bool ShootsWisps{};  // which come back one by one; an enemy gets one at a time
};

inline constexpr std::array kHeroTraits{
    HeroTraits{.Kind = UnitTypeEnum::PALADIN,
               .Active = ActiveUse::Strike,
               .BreaksOffRounds = true,
               .ResumesAttack = true,
               .RaisesShield = true},
    HeroTraits{.Kind = UnitTypeEnum::ORC_CHIEF,
               .Passive = PassiveTrigger::EnemiesAround,
               .PassiveStrikesAround = true,
               .PassiveGivesAura = true,
               .Aura = AuraTime::EndOfActive},
    HeroTraits{.Kind = UnitTypeEnum::DWARF_BOMBARDIER,
               .BreaksOffRounds = true,
               .Passive = PassiveTrigger::Kill,
               .PassiveGivesAura = true,
               .PassiveIsFrenzy = true},
    HeroTraits{
        .Kind = UnitTypeEnum::ELF_RIDER, .BreaksOffRounds = true, .Passive = PassiveTrigger::CriticalHit},
    HeroTraits{
        .Kind = UnitTypeEnum::GOBLIN_ALCHEMIST, .Aura = AuraTime::WhileRecharging, .AuraCoversHero = true},
    HeroTraits{.Kind = UnitTypeEnum::UNDEAD_REAPER,
               .Active = ActiveUse::Sweep,
               .ResumesAttack = true,
               .Passive = PassiveTrigger::WeakVictim,
               .PassiveDevours = true},
    HeroTraits{.Kind = UnitTypeEnum::DEATH_QUEEN},
    HeroTraits{.Kind = UnitTypeEnum::STONEHORN,
               .Active = ActiveUse::Charge,
               .Passive = PassiveTrigger::CriticalWound,
               .PassiveStrikesAround = true},
    HeroTraits{.Kind = UnitTypeEnum::FIREBAT, .RisesMeanwhile = true, .LeapsAtEnemies = true},
    HeroTraits{.Kind = UnitTypeEnum::DRIAD, .ShootsWisps = true},
    HeroTraits{.Kind = UnitTypeEnum::HAMMER_TANK,
               .Active = ActiveUse::Strike,
               .Passive = PassiveTrigger::WeakVictim},
    HeroTraits{.Kind = UnitTypeEnum::LIGHTNING_MAGE, .HasSecondBolt = true},
    HeroTraits{},  // all who are no heroes
};

/// Those of a kind that is no hero are all off.
constexpr const HeroTraits& TraitsOf(UnitTypeEnum kind) {
    const auto row = static_cast<std::size_t>(static_cast<int>(kind) - static_cast<int>(kHeroTraits[0].Kind));
    return kHeroTraits[std::min(row, kHeroTraits.size() - 1)];
}

constexpr bool IsHeroKind(UnitTypeEnum kind) { return TraitsOf(kind).Kind != UnitTypeEnum::NONE; }

static_assert(std::ranges::all_of(kHeroTraits,
                                  [](const HeroTraits& row) { return &TraitsOf(row.Kind) == &row; }),
              "The rows stand in the order of the kinds.");

}  // namespace zarn::inline battle
