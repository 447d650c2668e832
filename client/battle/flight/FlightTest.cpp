#include <gmock/gmock.h>

#include "client/battle/animation/UnitAnimation.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/flight/OrientationEngines.h"
#include "client/battle/testing/UnitViewTest.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/UnitMoveEngine.h"

namespace zarn::view {

namespace {

using testing::IsEmpty;

using FlightTest = UnitViewTest;

TEST_F(FlightTest, AGliderClimbsAndLands) {
    ClientUnit& glider = Make("Glider");
    const float ground = glider.Position().y;
    glider.TranslateToSpecState(5);
    Client.RunToTick(ClientBattleContext::CurrentTick() + 7);
    Client.RunFrame();
    EXPECT_NEAR(glider.Position().y, ground + 4, 0.001f);

    glider.TranslateFromSpecState(0);
    Client.RunFrame();
    EXPECT_NEAR(glider.Position().y, ground, 0.001f);
}

TEST_F(FlightTest, AGliderThatIsInTheAirClimbsFromThere) {
    const Subscription held = HoldBattle();
    ClientUnit& glider = Make("Glider");
    const float ground = glider.Position().y;
    glider.TranslateToSpecState(0);
    Pass(Seconds(0.1));
    const float height = glider.Position().y;
    ASSERT_GT(height, ground + 1);

    glider.MoveEngine().MoveAltitudeStart(400, 100);
    glider.MoveEngine().MoveEngineStart(glider.Position() + kRight, glider.Cell() + Point2I{1, 0}, 100);
    EXPECT_NEAR(glider.Position().y, height, 0.1f);
}

TEST_F(FlightTest, WhoIsBroughtDownRisesAgainToItsHeight) {
    using enum UnitOccupationEnum;
    const Subscription held = HoldBattle();
    const auto heightOnceIn = [this](ClientUnit& flyer, UnitOccupationEnum layer) {
        flyer.SetOccupation(layer);
        Pass(Seconds(1));
        return flyer.Position().y;
    };
    for (const auto& [model, layer] : {std::pair{"Copter", AIR_HELICOPTER}, {"Glider", AIR_FIGHTER}}) {
        ClientUnit& flyer = Make(model);
        if (flyer.Prototype().Plane()) flyer.TranslateToSpecState(0);
        Pass(Seconds(0.1));
        flyer.GetTransform().SetPosition(flyer.Position() + Vector3(0, 3, 0));
        const float height = heightOnceIn(flyer, layer);
        for (int worker = 0; worker < 2; ++worker)
            EXPECT_LT(heightOnceIn(flyer, GROUND), height - 1) << model;
        EXPECT_FLOAT_EQ(heightOnceIn(flyer, layer), height) << model;
    }

    ClientUnit& landed = Make("Glider");
    const float ground = landed.Position().y;
    EXPECT_FLOAT_EQ(heightOnceIn(landed, GROUND), ground);
}

TEST_F(FlightTest, ACopterBanksByItsTurn) {
    const Subscription held = HoldBattle();
    for (const auto& [turn, roll] : {std::pair{3.0f, 12.0f}, {90, 20}, {-90, -20}}) {
        auto& engine = *Make("Copter").Object().GetComponent<UnitRollOrientationEngine>();
        engine.ToRotate(turn);
        Client.Platform.Loop.RunFrame(Seconds(0.3));
        EXPECT_FLOAT_EQ(engine.Roll(), roll);
    }
}

TEST_F(FlightTest, AGliderBanksOnlyInTheAir) {
    const Subscription held = HoldBattle();
    ClientUnit& glider = Make("Glider");
    auto& engine = *glider.Object().GetComponent<UnitRollOrientationEngine>();
    engine.ToRotate(90);
    Pass(Seconds(0.3));
    EXPECT_EQ(engine.Roll(), 0);

    glider.TranslateToSpecState(0);
    engine.ToRotate(90);
    Pass(Seconds(0.3));
    EXPECT_FLOAT_EQ(engine.Roll(), 20);

    glider.TranslateFromSpecState(0);
    Pass(Seconds(0.5));
    EXPECT_EQ(engine.Roll(), 0);
}

TEST_F(FlightTest, ARecruitRisesFromTheDoorOfItsAirfield) {
    for (const auto& [airfield, model] : {std::pair{"Hangar", "Copter"}, {"Roost", "DreadWing"}}) {
        Subscription held = HoldBattle();
        ClientBuilding& trainer = MakeBuilding(airfield);
        trainer.ProcessCompleted();
        const UnitType& type = *Find(&ClientBattleSide::UnitPrototypes, model).second;
        trainer.UnitTrainingStart(type, UnitTrainEnum::TRAIN);
        const ClientUnit& recruit = *trainer.Object().GetComponentInChildren<ClientUnit>(Inactive::Include);
        const float ground = recruit.Position().y;

        trainer.UnitTrainingCompleted(type);
        Client.RunFrame();
        EXPECT_LT(recruit.Position().y, ground + 1) << model;
        held.Dispose();
        Client.RunToTick(ClientBattleContext::CurrentTick() + type.TickFromSpec + 2);
        Client.RunFrame();
        EXPECT_NEAR(recruit.Position().y, ground + 3, 0.1f) << model;
    }
    EXPECT_THAT(Client.Errors(), IsEmpty());
}

TEST_F(FlightTest, EveryKindOfUnitGoesThroughItsMotions) {
    for (const int side : {1, 2}) {
        for (const auto& [id, type] : Entities().Side(side).UnitPrototypes) {
            if (type->Scroll()) continue;
            ClientUnit& unit = Make(Entities().Side(side), *type);
            unit.TranslateToMoveState(false, UnitMoveEnum::SPURT);
            if (type->States.Count() > 1) unit.TranslateToSpecState(1);
            if (!unit.Weapons().empty()) unit.WeaponShoot(0, 1);
            unit.LoadCargo(ClientUnitCargoType::Gold, 5);
            unit.TranslateToIdleState();
            EXPECT_NE(unit.Animation().GetPlayedAnimations(false), "") << type->ModelName;
            unit.Kill({});
            EXPECT_THAT(unit.Animation().GetPlayedAnimations(false), testing::HasSubstr("Death"))
                << type->ModelName;
        }
    }
    Pass(Seconds(0.2));
    EXPECT_THAT(Client.Errors(), IsEmpty());
}

}  // namespace

}  // namespace zarn::view
