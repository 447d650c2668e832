#include <gmock/gmock.h>

#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/battle/setup/BattleInitSystem.h"

namespace zarn::inline battle {
namespace {

using testing::ElementsAre;

constexpr int kGround = 1, kHelicopters = 2;

Ref<WeaponType> MakeWeapon(int distance, int aiming = kGround, int distanceMin = 0) {
    const auto weapon = New<WeaponType>();
    weapon->Distance = distance;
    weapon->Aiming = aiming;
    weapon->DistanceMin = distanceMin;
    weapon->RotateDiap = 180;
    return weapon;
}

Ref<UnitStateType> MakeState(List<Ref<WeaponType>> weapons) {
    const auto state = New<UnitStateType>();
    state->Weapons = std::move(weapons);
    return state;
}

TEST(RuleInit, AWeaponsReachIsWidenedAndSquaredOnce) {
    for (const auto [given, reach] : {std::pair(400, 420), {1000, 1050}, {1001, 1051}}) {
        const auto weapon = MakeWeapon(given);
        BattleInitSystem::init(*weapon);
        BattleInitSystem::init(*weapon);
        EXPECT_EQ(weapon->DistanceOriginal, reach);
        EXPECT_EQ(weapon->Distance, reach * reach);
    }
}

TEST(RuleInit, ArmoursAreOrderedAsPeersOrderThem) {
    using enum ArmorTypeEnum;
    const auto priority = [](int light, int medium, int heavy) {
        WeaponType weapon;
        weapon.DamageLight = light;
        weapon.DamageMedium = medium;
        weapon.DamageHeavy = heavy;
        BattleInitSystem::init(weapon);
        return weapon.DamagePriority;
    };
    EXPECT_THAT(priority(10, 30, 20), ElementsAre(HEAVY, LIGHT, MEDIUM));
    EXPECT_THAT(priority(20, 10, 30), ElementsAre(HEAVY, MEDIUM, LIGHT));
    EXPECT_THAT(priority(10, 10, 10), ElementsAre(LIGHT, MEDIUM, HEAVY));
}

TEST(RuleInit, AStateGoesAsNearAsItsShortestWeaponNeeds) {
    const auto state =
        MakeState({MakeWeapon(1950, kGround | kHelicopters, 150), MakeWeapon(400, kGround, 150)});
    state->Approach = 50;
    state->Flight = 10;
    state->Rotate = 12;
    BattleInitSystem::init(*state, 144);
    EXPECT_THAT(state->UndergoOriginal, ElementsAre(420, 2000, 0, 0, 0, 0));
    EXPECT_THAT(state->Undergo, ElementsAre(210 * 210, 1000 * 1000, 0, 0, 0, 0));
    EXPECT_EQ(state->FlightRadius, 47);
    EXPECT_EQ(state->MinUndergo, 150);

    BattleInitSystem::init(*state, 145);
    EXPECT_EQ(state->MinUndergo, -2);
}

TEST(RuleInit, ASniperLooksForTargetsWithTheWeaponsOfItsOtherState) {
    UnitType sniper;
    sniper.Spec = SpecEnum::SNIPER;
    sniper.States = {MakeState({MakeWeapon(200), MakeWeapon(200)}),
                     MakeState({MakeWeapon(1000, kHelicopters, 300), MakeWeapon(800)})};
    sniper.States[1]->Weapons[0]->RotateDiap = 30;
    BattleInitSystem::init(sniper, 143);

    const UnitStateType& walking = *sniper.States[0];
    EXPECT_EQ(walking.Aiming, kGround | kHelicopters);
    EXPECT_THAT(walking.UndergoOriginal, ElementsAre(840, 1050, 0, 0, 0, 0));
    EXPECT_EQ(walking.MinWeaponDistanceByOccupation[1], 300);
    EXPECT_EQ(walking.WeaponImmobile, -1);
    EXPECT_EQ(sniper.States[1]->WeaponImmobile, 2);
}

}  // namespace
}  // namespace zarn::inline battle
