#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BuffType;

/// What an aura changes. ABS is an amount, PERC per cent, PROM per mille.
ENUM(AuraEffectEnum, NONE, ARMOR_BONUS_ABS, ATTACK_BONUS_PROM, ROUND_LEN_PERC, REGEN_STOP, REGEN,
     DAMAGE_DECR_PERC, MAGIC_COMPLEX_BONUS_PERC, CRIT_CHANCE_ABS, CRIT_BONUS_PERC, SPEED_ABS, SPEED_PERC,
     ENSNARE, STUN, LIFE_BONUS_PERC, MAGIC_BONUS_PERC, ARMOR_BONUS_PERC, LIFE_BONUS_ABS, RESIST_BONUS_PERC,
     UNIT_TRAIN_HASTE_PERC, DOT_CUT, DOT_PIERCE, DOT_SMASH, DOT_EXPLODE, DOT_MAGIC,
     GOLD_HARVEST_INC_PER_TURN_ABS, LUMBER_HARVEST_INC_PER_TURN_ABS, HARVEST_HASTE_ABS, SIGHT_BONUS_ABS,
     RANGE_BONUS_ABS, GOLD_HARVEST_HASTE_ABS, LUMBER_HARVEST_HASTE_ABS, INCOME_DAMAGE_ABS,
     INCOME_CRIT_CHANCE_ABS, INCOME_CRIT_BONUS_PERC, RANGE_LIMIT_ABS, REBORN_LIFE_PERC = 100, REBORN_TIME,
     REBORN_DELAY, SHADE_LIFE_PERC, SHADE_TIME, UNDEAD_RAISE_TIME, UNDEAD_RAISE_AMOUNT)
/// BU stands for buildings.
ENUM(AuraTargetEnum, NONE = -1, ALL, ALIVE, UNDEAD, GROUND, ALL_PLUS_BU, BU_ONLY, AIR, VEHICLE,
     BU_ACTIVE_OR_UPGRADE_ONLY, PEASANTS, ALIVE_GROUND, UNDEAD_GROUND, VEHICLE_GROUND, ALIVE_AIR, UNDEAD_AIR,
     VEHICLE_AIR, ALIVE_AND_UNDEAD, ALIVE_AND_UNDEAD_GROUND)

ENUM(BuffEffectEnum, NONE, HEAD, BODY, GROUND, GHOST, SPECIAL)
ENUM(BuffAnimationsEnum, NONE, STUN)
ENUM(BuffUniversalEnum, NONE, STUN, SNOWSTORM_FREEZE)

/// The bits of AuraType::Flags.
struct AuraFlagValues {
    CONSTANTS(BUFF_RENEW = 1,            // a repeated aura is reported like a new one
              EFFECT_MULTIPLY_PROM = 2,  // several at once multiply instead of adding up
              SHADE_NOT_APPLICABLE = 4)
};

/// An aura: up to three effects on enemies and three on allies, and whom they reach. The rules read the
/// arrays, which hold the effects that are set; `init` fills them from the numbered fields.
struct AuraType : Prototype {
    RECORD_CLASS(AuraType)

    static constexpr int SNOWSTORM_ID = 310;

    int Radius{};        // logic units
    int Duration{};      // ticks
    int BuffDuration{};  // ticks that the effect stays once its object is out of reach
    int StuckAmount{};   // similar auras that one object can carry
    int Flags{};         // bits of AuraFlagValues
    Text ViewTemplate;

    AuraEffectEnum EnemyEffect1{};
    AuraTargetEnum EnemyTarget1 = AuraTargetEnum::NONE;
    int EnemyValue1{};
    AuraEffectEnum EnemyEffect2{};
    AuraTargetEnum EnemyTarget2 = AuraTargetEnum::NONE;
    int EnemyValue2{};
    AuraEffectEnum EnemyEffect3{};
    AuraTargetEnum EnemyTarget3 = AuraTargetEnum::NONE;
    int EnemyValue3{};
    Ref<BuffType> EnemyBuff;  // without it the aura does nothing to enemies

    AuraEffectEnum AllyEffect1{};
    AuraTargetEnum AllyTarget1 = AuraTargetEnum::NONE;
    int AllyValue1{};
    AuraEffectEnum AllyEffect2{};
    AuraTargetEnum AllyTarget2 = AuraTargetEnum::NONE;
    int AllyValue2{};
    AuraEffectEnum AllyEffect3{};
    AuraTargetEnum AllyTarget3 = AuraTargetEnum::NONE;
    int AllyValue3{};
    Ref<BuffType> AllyBuff;

    // What init makes of them
    Array<AuraEffectEnum> EnemyEffects;
    Array<AuraTargetEnum> EnemyTargets;
    Array<int> EnemyValues;
    AuraTargetEnum EnemyTargetSum{};
    Array<AuraEffectEnum> AllyEffects;
    Array<AuraTargetEnum> AllyTargets;
    Array<int> AllyValues;
    AuraTargetEnum AllyTargetSum{};
    bool BuApplicable{};  // reaches buildings
    bool UnApplicable{};  // reaches units

    /// To be called once the numbered fields are set. Records that come from a dictionary are complete.
    void init();
    /// Whether both leave the same buff on enemies, or on allies.
    bool isSimilar(const AuraType& aura) const;
    bool enemyApplicable() const { return EnemyBuff != nullptr; }
    bool allyApplicable() const { return AllyBuff != nullptr; }
    bool AuraBuApplicable() const;
    bool AuraUnApplicable() const;
    /// The widest of the targets.
    static AuraTargetEnum calcTargetSum(const Array<AuraTargetEnum>& targets);
};

/// The mark that an aura leaves on an object.
struct BuffType : Prototype {
    RECORD_CLASS(BuffType)

    static constexpr int ID_REGEN = 314;

    BuffUniversalEnum Universal{};
    std::int8_t Positive{};  // 1 or more: good for its object
    std::int8_t Priority{};
    BuffEffectEnum Effect{};
    BuffAnimationsEnum Animations{};
    Text Icon;
    Text ViewTemplate;
    Text RendererEffect;
};

}  // namespace zarn::inline battle
