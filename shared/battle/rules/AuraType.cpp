/*
 * Turns the numbered effect fields of an aura into the packed arrays that the rules read, and
 * answers whom the aura reaches. `init` gathers the enemy slots and then the ally slots, takes the
 * widest target of each side, and derives the two reach flags last because one of them reads the
 * fresh arrays. Similarity is decided apart from all this, by the buffs alone. The records of
 * AuraType and BuffType are described here too.
 */
#include "shared/battle/rules/AuraType.h"

#include <algorithm>

#include "shared/battle/rules/TypeIds.h"

namespace zarn::inline battle {

// The gathered arrays, the sums and both flags have numbers of their own beside the slots they
// come from, so a change to the slots calls for a new `init` to keep the two in step.
RECORD(AuraType, Battle, "com.holmvik.zarn.entities.battle", 233,
       {
           FIELD(1, AllyBuff),
           FIELD(2, AllyEffect1),
           FIELD(3, AllyEffect2),
           FIELD(4, AllyTarget1),
           FIELD(5, AllyTarget2),
           FIELD(6, AllyValue1),
           FIELD(7, AllyValue2),
           FIELD(8, Duration),
           FIELD(9, EnemyBuff),
           FIELD(10, EnemyEffect1),
           FIELD(11, EnemyEffect2),
           FIELD(12, EnemyEffect3),
           FIELD(13, EnemyTarget1),
           FIELD(14, EnemyTarget2),
           FIELD(15, EnemyTarget3),
           FIELD(16, EnemyValue1),
           FIELD(17, EnemyValue2),
           FIELD(18, EnemyValue3),
           FIELD(20, ViewTemplate),
           FIELD(21, Radius),
           FIELD(22, StuckAmount),
           FIELD(23, BuApplicable),
           FIELD(24, UnApplicable),
           FIELD(25, AllyEffects),
           FIELD(26, AllyTargetSum),
           FIELD(27, AllyTargets),
           FIELD(28, AllyValues),
           FIELD(29, EnemyEffects),
           FIELD(30, EnemyTargetSum),
           FIELD(31, EnemyTargets),
           FIELD(32, EnemyValues),
           FIELD(33, BuffDuration),
           FIELD(34, Flags),
           FIELD(35, AllyEffect3),
           FIELD(36, AllyTarget3),
           FIELD(37, AllyValue3),
           TEXT("AuraType{viewTemplate='<ViewTemplate>', radius=<Radius>, duration=<Duration>, "
                "buffDuration=<BuffDuration>, stuckAmount=<StuckAmount>, enemyEffect1=<EnemyEffect1>, "
                "enemyTarget1=<EnemyTarget1>, enemyValue1=<EnemyValue1>, enemyEffect2=<EnemyEffect2>, "
                "enemyTarget2=<EnemyTarget2>, enemyValue2=<EnemyValue2>, enemyEffect3=<EnemyEffect3>, "
                "enemyTarget3=<EnemyTarget3>, enemyValue3=<EnemyValue3>, allyEffect1=<AllyEffect1>, "
                "allyTarget1=<AllyTarget1>, allyValue1=<AllyValue1>, allyEffect2=<AllyEffect2>, "
                "allyTarget2=<AllyTarget2>, allyValue2=<AllyValue2>, allyEffect3=<AllyEffect3>, "
                "allyTarget3=<AllyTarget3>, allyValue3=<AllyValue3>, enemyBuff=<EnemyBuff:id>, "
                "allyBuff=<AllyBuff:id>, flags=<Flags>, enemyValues=<EnemyValues>, allyValues=<AllyValues>, "
                "buApplicable=<BuApplicable>, unApplicable=<UnApplicable>} <Prototype>"),
       })

RECORD(BuffType, Battle, "com.holmvik.zarn.entities.battle", 232,
       {
           FIELD(1, Icon),
           FIELD(3, Positive),
           FIELD(4, Priority),
           FIELD(5, ViewTemplate),
           FIELD(6, Effect),
           FIELD(7, Animations),
           FIELD(8, Universal),
           FIELD(9, RendererEffect),
       })

namespace {

struct AuraSlot {
    AuraEffectEnum Effect;
    AuraTargetEnum Target;
    int Value;
};

/// Puts the slots that are set into the arrays; without any the arrays stay as they are.
AuraTargetEnum Gather(std::initializer_list<AuraSlot> slots, Array<AuraEffectEnum>& effects,
                      Array<AuraTargetEnum>& targets, Array<int>& values) {
    // The effect alone decides: a slot with a target or value but effect NONE is left out.
    const auto isSet = [](const AuraSlot& slot) { return slot.Effect != AuraEffectEnum::NONE; };
    // Counted ahead of the copying, since the arrays are made at their final length.
    const int count = static_cast<int>(std::ranges::count_if(slots, isSet));
    if (count == 0) return AuraTargetEnum::NONE;

    effects.Make(count);
    targets.Make(count);
    values.Make(count);
    int place = 0;
    for (const AuraSlot& slot : slots) {
        // Skipping without moving `place` closes the gaps: slots 1 and 3 land at indexes 0 and 1,
        // in slot order.
        if (!isSet(slot)) continue;
        effects[place] = slot.Effect;
        targets[place] = slot.Target;
        // `place` moves on after the third write, so one index means the same slot in all three
        // arrays.
        values[place++] = slot.Value;
    }
    return AuraType::calcTargetSum(targets);
}

bool BuildingsOnly(AuraTargetEnum target) {
    return target == AuraTargetEnum::BU_ONLY || target == AuraTargetEnum::BU_ACTIVE_OR_UPGRADE_ONLY;
}

// ALL does not count as reaching buildings; it takes ALL_PLUS_BU or one of the two building
// targets.
bool ReachesBuildings(AuraTargetEnum target) {
    return target == AuraTargetEnum::ALL_PLUS_BU || BuildingsOnly(target);
}

// A missing buff matches nothing, so two auras without buffs are not similar.
bool SameBuff(const Ref<BuffType>& one, const Ref<BuffType>& other) {
    return one && other && BattleAct::compareTypeId(one->Id, other->Id, false);
}

}  // namespace

// In a new AuraType the target sums are zero, which is ALL and not NONE (-1); they mean something
// once this has run.
void AuraType::init() {
    EnemyTargetSum = Gather({{EnemyEffect1, EnemyTarget1, EnemyValue1},
                             {EnemyEffect2, EnemyTarget2, EnemyValue2},
                             {EnemyEffect3, EnemyTarget3, EnemyValue3}},
                            EnemyEffects, EnemyTargets, EnemyValues);
    AllyTargetSum = Gather({{AllyEffect1, AllyTarget1, AllyValue1},
                            {AllyEffect2, AllyTarget2, AllyValue2},
                            {AllyEffect3, AllyTarget3, AllyValue3}},
                           AllyEffects, AllyTargets, AllyValues);
    // Must follow both Gather calls, as AuraBuApplicable looks through the arrays they fill.
    BuApplicable = AuraBuApplicable();
    UnApplicable = AuraUnApplicable();
}

// Compares enemy buff with enemy buff and ally buff with ally buff, never across; one matching
// pair is enough.
bool AuraType::isSimilar(const AuraType& aura) const {
    return SameBuff(EnemyBuff, aura.EnemyBuff) || SameBuff(AllyBuff, aura.AllyBuff);
}

// Looks at each target and not at the sums: ALL with BU_ONLY sums up to ALL, which would hide the
// buildings.
bool AuraType::AuraBuApplicable() const {
    return std::ranges::any_of(AllyTargets, ReachesBuildings) ||
           std::ranges::any_of(EnemyTargets, ReachesBuildings);
}

// Reads the first slot of each side straight from the numbered fields, so it does not depend on
// `init`, and slots 2 and 3 have no say.
bool AuraType::AuraUnApplicable() const {
    const auto reachesUnits = [](AuraEffectEnum effect, AuraTargetEnum target) {
        // The effect has to be checked as well: an unset slot has target NONE, which is not a
        // building target and would pass for units.
        return effect != AuraEffectEnum::NONE && !BuildingsOnly(target);
    };
    return reachesUnits(EnemyEffect1, EnemyTarget1) || reachesUnits(AllyEffect1, AllyTarget1);
}

// Only ALL and ALL_PLUS_BU rank above the rest. Among other targets the first one stays: AIR,
// GROUND gives AIR.
AuraTargetEnum AuraType::calcTargetSum(const Array<AuraTargetEnum>& targets) {
    auto sum = AuraTargetEnum::NONE;
    for (const AuraTargetEnum target : targets) {
        // ALL must not replace ALL_PLUS_BU, or a later ALL would drop the buildings again.
        const bool isWider = target == AuraTargetEnum::ALL_PLUS_BU ||
                             (target == AuraTargetEnum::ALL && sum != AuraTargetEnum::ALL_PLUS_BU);
        // NONE here means that nothing has been taken yet, so the first target is accepted
        // whatever it is.
        if (sum == AuraTargetEnum::NONE || isWider) sum = target;
    }
    return sum;
}

}  // namespace zarn::inline battle
