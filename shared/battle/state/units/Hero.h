#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct AbilityType;
struct Aura;
struct Weapon;

/// What a hero can do, and how far it is with it.
struct Ability : IObject {
    RECORD_CLASS(Ability)

    /// The values of State.
    static constexpr std::int8_t STATE_TAKING_POSITION = 0;
    static constexpr std::int8_t STATE_DIDNT_SHOOT_YET = 1;
    static constexpr std::int8_t STATE_ALREADY_SHOT = 2;

    Ref<AbilityType> AbType;
    Ref<zarn::Weapon> Weapon;
    std::int8_t State{};
    int TickAvailable{};   // when it can be used again
    int TickActive{};      // the last tick of its effect; -1 when it does not run
    int TickActivation{};  // nothing happens before
};

/// A shield that takes the damage to a hero until it is used up or its time is over.
struct DamageConsumer : IObject {
    RECORD_CLASS(DamageConsumer)
    int Life{};
    int MaxLife{};
    int Tick{};
};

/// The wisps that a dryad shoots.
struct DriadInfo : IObject {
    RECORD_CLASS(DriadInfo)
    int WispAmount{};
    int WispRegenTick{};  // when the next one comes back

    DriadInfo() = default;
    DriadInfo(int wispAmount, int wispRegenTick) : WispAmount(wispAmount), WispRegenTick(wispRegenTick) {}
};

/// What a unit has that is a hero.
struct Hero : IObject {
    RECORD_CLASS(Hero)
    List<Ref<Ability>> HeroAbilities;  // all; the next three are among them
    Ref<Ability> HeroAbilityActive;
    Ref<Ability> HeroAbilityPassive;
    Ref<Ability> HeroAbilityAura;
    int PassiveTriggeredUntil{};
    Ref<zarn::Aura> Aura;
    Ref<zarn::DamageConsumer> DamageConsumer;
    Ref<zarn::DriadInfo> DriadInfo;

    /// Lets go of all that it holds.
    void erase();
};

}  // namespace zarn::inline battle
