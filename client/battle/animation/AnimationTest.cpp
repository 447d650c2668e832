/*
 * Puts units and buildings on a held battle, gives them the commands that the game would give,
 * lets measured game time pass and checks which clips play, which joints are switched on and how
 * high they stand. Most checks ask for one clip by name; those with GetPlayedAnimations compare
 * the whole list, so a clip that lingers fails them too. The waits matter: a fade or a routine
 * needs game time to pass before its result can be seen. The fixture also fails a test whose
 * client has logged an error.
 */
#include <gmock/gmock.h>

#include "client/art/Models.h"
#include "client/battle/animation/TweenBuildingAnimation.h"
#include "client/battle/animation/UnitKindAnimations.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/testing/UnitViewTest.h"

namespace zarn::view {
namespace {

/// The battle stands still; only game time passes.
class EntityAnimationTest : public UnitViewTest {
 protected:
    // It runs as the fixture is torn down, while m_held still holds the battle, since members go
    // after this body. An error logged on the way, such as one for a clip that the model lacks,
    // fails the test even if its own checks pass.
    ~EntityAnimationTest() override { EXPECT_THAT(Client.Errors(), testing::IsEmpty()); }

    // The component is asked directly, so a clip can be named that the view has no field for. The
    // entity must carry an Animation on its own object, as the result is used without a null
    // check.
    static bool Plays(const Component& entity, const char* clip) {
        return entity.Object().GetComponent<Animation>()->IsPlaying(clip);
    }
    static bool Shows(const Component& entity, const char* joint) {
        return art::FindJoint(entity.Object(), joint)->Object().IsActiveSelf();
    }

    /// Whoever owns it, and whatever the fog says.
    ClientUnit& MakeShown(std::string_view model) {
        ClientUnit& unit = Make(model);
        // The time passes after the unit is made visible, as a model that nobody sees is not
        // moved.
        unit.SetFogVisible(ClientUnitVisibleState::Visible);
        Pass(Seconds(0.2));
        return unit;
    }

    // A member, so that the hold lasts as long as the test.
    const Subscription m_held = HoldBattle();
};

TEST_F(EntityAnimationTest, APriestChannelsUntilHisTargetIsGone) {
    ClientUnit& priest = MakeShown("Priest");
    auto& clips = *priest.Object().GetComponent<LineAttackerAnimation>();
    clips.PlayAttackIn();
    Pass(Seconds(0.6));
    // Nothing here asks for the loop. It has to follow the lead-in by itself within 0.6 s.
    EXPECT_TRUE(Plays(priest, "AttackLoop"));

    clips.PlayAttackOut();
    Pass(Seconds(0.6));
    EXPECT_EQ(clips.GetPlayedAnimations(false), "Idle");
}

TEST_F(EntityAnimationTest, NoTwoSoldiersFallAtOneSpeedAndNoneReelsOn) {
    std::set<float> speeds;
    for (int fallen = 0; fallen < 4; ++fallen) {
        ClientUnit& worker = MakeShown("Peasant");
        // The four cases differ: 0 is empty-handed, 1 carries gold, 2 is frozen, 3 is frozen and
        // carries gold. All four are stunned before they die.
        if (fallen % 2 != 0) worker.LoadCargo(ClientUnitCargoType::Gold, 10);
        worker.SetStunned(true);
        worker.SetFrozen(fallen > 1);
        worker.Kill({});
        Pass(Seconds(0.1));
        EXPECT_FALSE(Plays(worker, "Stunned"));
        // Equal speeds fall together in the set, so two soldiers who die alike leave it short of
        // four. The ending "Death" also takes in clips with something before that word in their
        // name.
        for (const auto& state : worker.Object().GetComponent<Animation>()->States()) {
            if (state->Name.ends_with("Death") && state->IsPlaying()) speeds.insert(state->Speed);
        }
    }
    EXPECT_EQ(speeds.size(), 4u);
}

TEST_F(EntityAnimationTest, AFlyersSubIdleFollowsItsBridgeAndEndsWithAMove) {
    ClientUnit& flyer = MakeShown("DreadWing");
    flyer.Animation().PlaySubIdle();
    // No time has passed yet: the bridge starts within the call, and the sub-idle comes from a
    // routine once the bridge is over.
    EXPECT_TRUE(Plays(flyer, "PreSubIdle"));
    Pass(Seconds(1));
    EXPECT_TRUE(Plays(flyer, "SubIdle"));

    flyer.TranslateToMoveState(false, UnitMoveEnum::WALK);
    // Longer than the default fade of 0.25 s, so what the move replaces has had time to fade out.
    Pass(Seconds(0.4));
    EXPECT_EQ(flyer.Animation().GetPlayedAnimations(false), "Move");
}

TEST_F(EntityAnimationTest, ASniperKeepsTheStanceThatItIsIn) {
    ClientUnit& sniper = MakeShown("Ranger");
    sniper.WeaponShoot(0, 1);
    Pass(Seconds(2.5));
    EXPECT_EQ(sniper.Animation().GetPlayedAnimations(false), "Idle");

    // From here the ordinary Idle is the wrong stance. A sub-idle that fell back to it when over
    // would be caught after the 3 s.
    sniper.TranslateToSpecState(1);
    Pass(Seconds(1));
    sniper.Animation().PlaySubIdle();
    Pass(Seconds(3));
    EXPECT_FALSE(Plays(sniper, "Idle"));
}

TEST_F(EntityAnimationTest, ASniperWhoTakesAStepWhileHeReloadsStandsStillAfterwards) {
    ClientUnit& sniper = MakeShown("Ranger");
    sniper.WeaponShoot(0, 1);
    // The step falls into the reload and lasts 0.1 s. A clip still queued from the shot must not
    // come in after the unit has gone back to idle.
    Pass(Seconds(0.6));
    sniper.TranslateToMoveState(false, UnitMoveEnum::WALK);
    Pass(Seconds(0.1));
    sniper.TranslateToIdleState();
    Pass(Seconds(1));
    EXPECT_EQ(sniper.Animation().GetPlayedAnimations(false), "Idle");
}

TEST_F(EntityAnimationTest, WhoeverStrikesAsHeRidesIsSeenToSwing) {
    // The shot comes first and the move second. The move must leave the swing of the two riders
    // running and end that of the Footman, while Move plays for all three.
    for (const auto& [soldier, goesOn] :
         {std::pair{"Knight", true}, {"BoarRider", true}, {"Footman", false}}) {
        ClientUnit& unit = MakeShown(soldier);
        unit.WeaponShoot(0, 1);
        unit.TranslateToMoveState(false, UnitMoveEnum::WALK);
        Pass(Seconds(0.2));
        EXPECT_EQ(Plays(unit, "Attack"), goesOn) << soldier;
        EXPECT_TRUE(Plays(unit, "Move")) << soldier;
    }
}

TEST_F(EntityAnimationTest, AnyKindOfUnitStandsAsAMirrorImageBeforeItIsInitiated) {
    int id = -1000;
    for (const auto& [typeId, type] : Entities().OwnSide().UnitPrototypes) {
        if (type->Scroll()) continue;
        ClientUnit& image = BattleTemplateHelper::CreateUnit(
            *type, {&Stage().UnitsNode, Entities().Map.CenterCellWorldPoint({18, 19})});
        // The ids count down from -1001, so no two images share one.
        image.PreCreate(--id, UnitPreCreateTypeEnum::SCROLL_MIRROR_IMAGE);
        // Checked between PreCreate and PreInitiate, because the state before initiation is the
        // one in question.
        EXPECT_TRUE(Plays(image, "Idle")) << type->ModelName;
        image.PreInitiate(Entities().OwnSide(), 0, *type, false);
    }
}

TEST_F(EntityAnimationTest, AnIroncladAimsItsGunsWithoutTurning) {
    ClientUnit& ship = MakeShown("Ironclad");
    const Transform& muzzle = *ship.Weapon(0)->GetNextMuzzle();
    // The angles are relative to the ship. The last one, 0, makes the guns come back from 200 and
    // not merely turn away.
    for (const float aim : {90, 200, 0}) {
        ship.Weapon(0)->SetAngle(ship.Angle() + aim);
        Pass(Seconds(0.5));
        const Vector3 wanted = BattleMap3DUtils::Orientate(aim) * ship.GetTransform().Right();
        // For unit vectors a dot product of 0.99 allows about 8 degrees between the muzzle and the
        // wanted direction.
        EXPECT_GT(glm::dot(muzzle.Right(), wanted), 0.99f) << aim;
    }
}

TEST_F(EntityAnimationTest, ATurretSwivelsOnceForEachTurnAndLosesItsCrystalWhenItFalls) {
    ClientBuilding& turret = MakeBuilding("SunTurret");
    // The turret is still being built, so a turn of its weapon must not start the clip.
    turret.Weapon(0)->SetAngle(10);
    EXPECT_FALSE(Plays(turret, "Rotation"));

    turret.ProcessCompleted();
    turret.Weapon(0)->SetAngle(20);
    Pass(Seconds(0.5));
    // The first swivel has had 0.5 s. This turn must start the clip anew, and another 0.5 s later
    // it must be over, so it neither loops nor stays silent the second time.
    turret.Weapon(0)->SetAngle(30);
    EXPECT_TRUE(Plays(turret, "Rotation"));
    Pass(Seconds(0.5));
    EXPECT_FALSE(Plays(turret, "Rotation"));

    EXPECT_TRUE(Shows(turret, "Spin"));
    turret.Kill({});
    // No time passes after the kill: the joint has to be switched off within the call.
    EXPECT_FALSE(Shows(turret, "Spin"));
}

TEST_F(EntityAnimationTest, WhatIsBuiltOrUpgradedOutOfSightStandsAtItsFullHeight) {
    ClientBuilding& garrison = MakeBuilding("Garrison");
    const auto heightOf = [&](const char* joint) {
        return art::FindJoint(garrison.Object(), joint)->LocalScale().y;
    };
    // The part must be low while the work runs, then the work is completed in the fog. Had the
    // clip merely been left where it was, the part would still be low when the building is shown
    // again.
    const auto finishUnseen = [&](const char* joint) {
        Pass(Seconds(0.2));
        EXPECT_LT(heightOf(joint), 0.5f) << joint;
        garrison.SetFogVisible(ClientBuildingVisibleState::Invisible);
        garrison.ProcessCompleted();
        Pass(Seconds(0.5));
        garrison.SetFogVisible(ClientBuildingVisibleState::Visible);
        Pass(Seconds(0.5));
        EXPECT_NEAR(heightOf(joint), 1, 0.01f) << joint;
    };
    // The first run leaves the garrison complete and visible, which the upgrade in the second one
    // starts from.
    finishUnseen("Body");
    garrison.UpgradingStart(10);
    finishUnseen("Level2");
}

TEST_F(EntityAnimationTest, AnUpgradeGoesOnWhenTheRecruitThatItHoldsUpIsTakenBack) {
    ClientBuilding& garrison = MakeBuilding("Garrison");
    garrison.ProcessCompleted();
    const UnitType& recruit = *Find(&ClientBattleSide::UnitPrototypes, "Footman").second;
    garrison.UnitTrainingStart(recruit, UnitTrainEnum::TRAIN);
    garrison.UpgradingStart(10);
    garrison.SetProgress(0.4f);
    Pass(Seconds(0.5));
    // Taking back the recruit ends the work while the upgrade runs. If that faded to Idle, the
    // upgrade's clip would no longer play, and the progress of 0.9 would have nothing to move.
    garrison.UnitTrainingQueueRemove(recruit);
    garrison.SetProgress(0.9f);
    Pass(Seconds(0.5));
    EXPECT_GT(art::FindJoint(garrison.Object(), "Level2")->LocalScale().y, 0.8f);
}

TEST_F(EntityAnimationTest, OnlyAWallThatIsBegunHasAFooting) {
    const ClientBuilding& wall = MakeBuilding("StoneWall");
    EXPECT_TRUE(Shows(wall, "Footing"));
    // Made straight from the template, without a construction being begun, so its footing must be
    // hidden.
    const SceneObject& plan =
        BattleTemplateHelper::CreateBuilding(wall.Prototype(), {2, 2}, 0, Stage().BuildingsNode).Object;
    EXPECT_FALSE(art::FindJoint(plan, "Footing")->Object().IsActiveSelf());
}

}  // namespace
}  // namespace zarn::view
