/*
 * Checks how AuraType packs its slots, sums up targets, derives its reach flags and compares
 * buffs. The auras are built by hand, so each test that needs the arrays or flags calls `init`
 * itself.
 */
#include "shared/battle/rules/AuraType.h"

#include <gtest/gtest.h>

namespace zarn::inline battle {
namespace {

TEST(AuraTypeTest, InitGathersTheEffectsThatAreSet) {
    AuraType aura;
    aura.EnemyEffect2 = AuraEffectEnum::SPEED_PERC;
    aura.EnemyTarget2 = AuraTargetEnum::GROUND;
    aura.EnemyValue2 = -30;
    aura.AllyEffect1 = AuraEffectEnum::REGEN;
    aura.AllyTarget1 = AuraTargetEnum::ALL;
    aura.AllyValue1 = 5;
    // AllyValue3 stays unset, so its 0 must still take a place beside STUN in the values.
    aura.AllyEffect3 = AuraEffectEnum::STUN;
    aura.AllyTarget3 = AuraTargetEnum::BU_ONLY;
    aura.init();

    EXPECT_EQ(aura.EnemyEffects, Array{AuraEffectEnum::SPEED_PERC});
    EXPECT_EQ(aura.EnemyTargets, Array{AuraTargetEnum::GROUND});
    EXPECT_EQ(aura.EnemyValues, Array{-30});
    EXPECT_EQ(aura.EnemyTargetSum, AuraTargetEnum::GROUND);
    // The extra parentheses keep the macro from splitting its arguments at the comma inside the
    // braces.
    EXPECT_EQ(aura.AllyEffects, (Array{AuraEffectEnum::REGEN, AuraEffectEnum::STUN}));
    EXPECT_EQ(aura.AllyValues, (Array{5, 0}));
    // BU_ONLY comes after ALL and does not widen it, yet the flag below still finds the buildings.
    EXPECT_EQ(aura.AllyTargetSum, AuraTargetEnum::ALL);
    EXPECT_TRUE(aura.BuApplicable);
    EXPECT_TRUE(aura.UnApplicable);
}

TEST(AuraTypeTest, OnlyTheFirstEffectsSayWhetherItReachesUnits) {
    AuraType aura;
    aura.EnemyEffect2 = AuraEffectEnum::STUN;
    aura.EnemyTarget2 = AuraTargetEnum::ALL;
    aura.init();
    EXPECT_FALSE(aura.UnApplicable);
    // ALL on the enemy side covers no buildings.
    EXPECT_FALSE(aura.BuApplicable);
    // With no ally slot set, Gather returns before it makes the arrays.
    EXPECT_FALSE(aura.AllyEffects.IsPresent());
    EXPECT_EQ(aura.AllyTargetSum, AuraTargetEnum::NONE);

    aura.EnemyEffect1 = AuraEffectEnum::STUN;
    aura.EnemyTarget1 = AuraTargetEnum::BU_ONLY;
    // Asks the method and not the flag, which keeps its value from the last `init`.
    EXPECT_FALSE(aura.AuraUnApplicable());
    aura.AllyEffect1 = AuraEffectEnum::REGEN;
    aura.AllyTarget1 = AuraTargetEnum::ALL;
    EXPECT_TRUE(aura.AuraUnApplicable());
}

TEST(AuraTypeTest, TheSumIsTheWidestTarget) {
    using enum AuraTargetEnum;
    EXPECT_EQ(AuraType::calcTargetSum({GROUND, ALL, AIR}), ALL);
    EXPECT_EQ(AuraType::calcTargetSum({ALL, ALL_PLUS_BU, ALL}), ALL_PLUS_BU);
    EXPECT_EQ(AuraType::calcTargetSum({AIR, GROUND}), AIR);
    EXPECT_EQ(AuraType::calcTargetSum(Present), NONE);
}

TEST(AuraTypeTest, AurasAreSimilarByTheBuffsOfOneKind) {
    // Makes a new object each time, so a match has to come from the ids.
    const auto buff = [](int id) {
        const auto made = New<BuffType>();
        made->Id = id;
        return made;
    };
    AuraType one;
    AuraType other;
    one.EnemyBuff = buff(1405);
    other.AllyBuff = buff(1405);
    // The ids are equal, but one buff is for enemies and the other for allies.
    EXPECT_FALSE(one.isSimilar(other));
    // 1405 and 21405 differ as numbers and still count as the same buff.
    other.EnemyBuff = buff(21405);
    EXPECT_TRUE(one.isSimilar(other));
}

}  // namespace
}  // namespace zarn::inline battle
