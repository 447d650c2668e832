#include <gmock/gmock.h>

#include "client/art/Models.h"
#include "client/battle/animation/AbstractEntityAnimation.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/stage/BattleTemplateHelper.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

namespace {

struct SceneryTest : testing::Test {
    SceneryTest() {
        Client.StartOffline("duel");
        Client.RunToTick(5);
    }
    void TearDown() override { EXPECT_THAT(Client.Errors(), testing::IsEmpty()); }

    TestBattleClient Client{5, FrameLoop::RealTime::Frames};
};

TEST_F(SceneryTest, ATrunkIsLeftOutOnlyWhileItsNeighboursHideIt) {
    using enum TreeBodyStates;
    const auto inside = std::ranges::find(Entities().Trees, Simple, &ClientTree::TreeBodyState);
    ASSERT_NE(inside, Entities().Trees.end());
    const ClientTree& hidden = **inside;
    const Point2I place = hidden.Cell() + Point2I(0, -1);
    ClientBattleCell& cell = Entities().Map.Cell(place);
    ClientTree& front = *cell.Tree();

    cell.SetFoggyState(BattleCellFoggyState::Fogged);
    cell.TreeRemove();
    front.CutDown();
    ClientMapTreesOptimizator::UpdateTreeState(place);
    EXPECT_EQ(hidden.TreeBodyState(), Full);
    EXPECT_NE(front.TreeBodyState(), Cut);

    // Another grows there before anybody has seen the stump.
    constexpr int kNewId = 900'000;
    front.Initiate(kNewId, place, 100);
    ClientMapTreesOptimizator::UpdateTreeState(place);
    cell.SetFoggyState(BattleCellFoggyState::Clear);
    EXPECT_EQ(hidden.TreeBodyState(), Simple);
    EXPECT_NE(front.TreeBodyState(), Cut);
    EXPECT_EQ(Entities().Trees.GetValueOrNull(kNewId), &front);
}

TEST_F(SceneryTest, AWallRisesWithItsProgressAndSinksWhenDestroyed) {
    ClientBattleSide& side = Entities().OwnSide();
    BuildingBirthData data{.Id = 900'000,
                           .SideId = side.Id,
                           .Cell = {2, 2},
                           .VisibleState = ClientBuildingVisibleState::Visible,
                           .ConstructionStyle = BuConstrEnum::NORMAL,
                           .Duration = 10};
    for (const auto& [id, type] : side.BuildingPrototypes) {
        if (type->Category == BuildingCategoryEnum::BARRIER) data.Prototype = type.get();
    }
    ASSERT_TRUE(data.Prototype);
    auto& wall = BattleTemplateHelper::CreateBuilding(*data.Prototype, data.Cell, 0, Stage().BuildingsNode)
                     .Object.AddComponent<ClientBuilding>();
    const auto height = [&] {
        Client.RunFrame();
        return art::FindJoint(wall.Object(), "Body")->LocalPosition().y;
    };
    wall.Initiate(data);
    wall.Birth(data);
    const float buried = height();
    EXPECT_LT(buried, -0.3f);
    wall.SetProgress(0.5f);
    EXPECT_FLOAT_EQ(height(), buried / 2);
    wall.ProcessCompleted();
    EXPECT_FLOAT_EQ(height(), 0);
    wall.Kill(DestroyBuildingEnum::NORMAL);
    Client.RunUntil([&] { return height() < buried; });
}

TEST_F(SceneryTest, TheRecruitAtTheDoorBecomesTheUnit) {
    const ClientBuilding& keep = *Entities().OwnSide().SeniorHeadquarter();
    const ClientUnit *recruit = nullptr, *born = nullptr;
    const Subscription mustered = Buses::Unit.UnitPreInitiated.Subscribe([&](ClientUnit& unit) {
        if (keep.Object().GetComponentInChildren<ClientUnit>(Inactive::Include) == &unit) recruit = &unit;
    });
    const Subscription trained =
        Buses::Unit.UnitBorn.Subscribe([&](ClientUnit& unit, ClientBuilding* trainer) {
            if (trainer == &keep) born = &unit;
        });
    AICommandHelper::SendBuildingBuyUnit({keep.Id(), keep.Side().Id}, keep.PrototypeLevel().Barracks[0]->Id);
    Client.RunUntil([&] { return born != nullptr; });
    EXPECT_EQ(born, recruit);
    EXPECT_EQ(born->GetTransform().Parent(), &Stage().UnitsNode);
}

TEST_F(SceneryTest, AQueuedClipFollowsTheOneThatItWaitsFor) {
    SceneObject& object = SceneObject::Create("Trap", &Stage().UnitsNode);
    object.SetActive(false);
    art::Models::Standard().Dress(object, "FootTrap");
    struct Trap : AbstractEntityAnimation {
        using AbstractEntityAnimation::StartQueueFadeAnimations;
    };
    Trap& trap = object.AddComponent<Trap>();
    object.SetActive(true);

    trap.StartQueueFadeAnimations({"Found"}, {"Work"});
    EXPECT_FALSE(trap.IsPlaying({"Work"}));
    Client.RunUntil([&] { return trap.IsPlaying({"Work"}); });
    EXPECT_FALSE(trap.IsPlaying({"Found"}));
}

}  // namespace

}  // namespace zarn::view
