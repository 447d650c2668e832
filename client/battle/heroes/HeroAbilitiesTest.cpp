#include <gmock/gmock.h>

#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/heroes/BasicHeroAbility.h"
#include "client/battle/testing/Listening.h"
#include "client/battle/testing/UnitViewTest.h"
#include "platform/animation/Animator.h"

namespace zarn::view {

namespace {

using testing::IsEmpty;
using HeroAbilitiesTest = UnitViewTest;

BasicHeroAbility& AbilityOf(const ClientUnit& hero) {
    return *Live(hero.Object().GetComponent<BasicHeroAbility>());
}

int WorkingShields() {
    const auto animators =
        ClientBattleContext::Screen->EffectsNode().Object().GetComponentsInChildren<Animator>();
    return std::ranges::count_if(
        animators, [](const Animator* animator) { return animator->GetBool(AnimatorHash("IsWorking")); });
}

TEST_F(HeroAbilitiesTest, EveryHeroShowsAllItsAbilities) {
    for (const int side : {1, 2}) {
        for (const auto& [id, type] : Entities().Side(side).UnitPrototypes) {
            if (!type->Hero()) continue;
            ClientUnit& hero = Make(Entities().Side(side), *type);
            hero.SetFogVisible(ClientUnitVisibleState::Visible);
            BasicHeroAbility& ability = AbilityOf(hero);
            ability.AbilityAuraActivate();
            ability.AbilityPassiveActivate(5);
            ability.AbilityActiveActivate(5);
            ability.AbilityActivePostActivate();
            Client.Platform.Loop.RunFrames(3, Seconds(0.3));
            hero.SetStunned(true);
            ability.AbilityActiveDeactivate();
            hero.Kill({});
        }
    }
    EXPECT_THAT(Client.Errors(), IsEmpty());
}

TEST_F(HeroAbilitiesTest, APaladinHasOneShieldWhileHeIsSeen) {
    ClientUnit& paladin = Make("Paladin");
    AbilityOf(paladin).AbilityActivePostActivate();
    for (const bool isSeen : {true, false, true}) {
        paladin.SetCameraVisible(isSeen);
        EXPECT_EQ(WorkingShields(), isSeen);
    }
    paladin.Kill({});
    EXPECT_EQ(WorkingShields(), 0);
}

TEST_F(HeroAbilitiesTest, AnEnemysFumesAreHeardOnlyWhileHeIsSeen) {
    ClientUnit& alchemist = Make("Alchemist");
    const Listening listening;
    AbilityOf(alchemist).AbilityAuraActivate();
    for (const bool isSeen : {true, false, true, false}) {
        alchemist.SetFogVisible(isSeen ? ClientUnitVisibleState::Visible : ClientUnitVisibleState::Invisible);
        EXPECT_EQ(std::ranges::count(listening.NotStopped() | std::views::values,
                                     SoundEventType::BulletAuraAbilityStart,
                                     &ISoundSystem::Request::SoundEventType),
                  isSeen);
    }
}

}  // namespace

}  // namespace zarn::view
