#include <gmock/gmock.h>

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/objects/ClientMine.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/render/Renderer.h"
#include "server/content/Content.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {

namespace {

using testing::IsEmpty;

constexpr Point2I kNearChest{19, 22};

ClientFlag& FlagOf(ClientFlagType kind) {
    return **std::ranges::find(Entities().Flags, kind, &ClientFlag::Kind);
}

TEST(MapObjectsTest, SoldiersCaptureWhatStandsBesideThem) {
    TestBattleClient client;
    std::vector<ClientFlagType> announced;
    const Subscription flags =
        Buses::Common.FlagCaptured.Subscribe([&](ClientFlag& flag) { announced.push_back(flag.Kind()); });
    Live<ClientBonusBox> taken;
    const Subscription boxes = Buses::Common.ChestTaken.Subscribe([&](ClientBonusBox& box) {
        EXPECT_TRUE(Entities().Map.Cell(kNearChest).CheckByMask(ClientBattleCell::BARRIER_MASK));
        taken = &box;
    });
    client.StartOffline("heroes");

    client.RunToTick(100);
    EXPECT_THAT(announced, testing::UnorderedElementsAre(ClientFlagType::Obelisk, ClientFlagType::GoldIdol));
    EXPECT_EQ(FlagOf(ClientFlagType::Obelisk).Side(), &Entities().OwnSide());
    EXPECT_FALSE(FlagOf(ClientFlagType::Obelisk).InProgress());
    EXPECT_EQ(FlagOf(ClientFlagType::ManaWell).Side(), nullptr);
    EXPECT_EQ(Entities().BonusBoxes.Count(), 2);
    client.RunUntil([&] { return !taken; });

    client.RunToTick(210);
    EXPECT_TRUE(std::ranges::none_of(Entities().BonusBoxes, &ClientBonusBox::IsInPreviewState));
    EXPECT_THAT(client.Errors(), IsEmpty());
}

TEST(MapObjectsTest, AnEnemysMineSpringsUpOnlyWhenItIsFirstFound) {
    TestBattleClient client;
    client.StartOffline("heroes");
    client.RunToTick(2);
    Transform& node = ClientBattleContext::Screen->MinesNode();
    const MineType& keg = (*Entities().Mines.begin())->Prototype();
    auto& mine = SceneObject::Create("mine", &node).AddComponent<ClientMine>();
    const int objects = node.ChildCount();

    mine.Initiate(-2, Entities().Side(2), keg, true);
    EXPECT_FALSE(mine.Object().IsActive());
    for (const bool visible : {true, false, true}) mine.SetFogVisible(visible);
    EXPECT_TRUE(mine.Object().IsActive());
    EXPECT_EQ(node.ChildCount(), objects + 1);
    client.RunUntil([&] { return node.ChildCount() <= objects; });
    EXPECT_THAT(client.Errors(), IsEmpty());
}

TEST(MapObjectsTest, ARingShowsHowFarAUnitClearsMines) {
    TestBattleClient client;
    // No unit of the rules can.
    UnitType& knight =
        *server::Content::Standard().Find<UnitType>(server::Content::Standard().IdOf<UnitType>("Knight"));
    knight.DemineRadius = 3;
    const Subscription restoring([&] { knight.DemineRadius = 0; });
    client.StartOffline("heroes");
    client.RunToTick(5);
    ClientUnit& unit = **std::ranges::find_if(Entities().Units,
                                              [](ClientUnit* one) { return one->Prototype().DemineRadius; });
    const Transform& ring = unit.GetTransform().FindChild("Sweep")->Child(0);
    EXPECT_FALSE(ring.Object().IsActive());

    unit.SetTaskType(ClientUnitTaskType::Demining);
    client.RunUntil([&] { return glm::distance(ring.TransformPoint({1, 0, 0}), ring.Position()) > 6.99f; });
    EXPECT_TRUE(ring.Object().IsActive());
    unit.SetTaskType(ClientUnitTaskType::None);
    client.RunUntil([&] { return !ring.Object().IsActive(); });
    EXPECT_THAT(client.Errors(), IsEmpty());
}

TEST(MapObjectsTest, AFlagThatIsTakenUnseenIsNotAnnounced) {
    TestBattleClient client;
    client.StartOffline("siege");
    client.RunToTick(2);
    ClientFlag& flag = **Entities().Flags.begin();
    int announced = 0;
    const Subscription captured = Buses::Common.FlagCaptured.Subscribe([&](ClientFlag&) { ++announced; });
    for (const auto& [sideId, lastSeen, announcements] :
         {std::tuple(1, 0.0f, 0), {2, 0.9f, 0}, {1, 0.9f, 1}}) {
        flag.SetTimerProgress(0.3f);
        flag.SetTimerProgress(lastSeen);
        flag.Capture(Entities().Side(sideId));
        EXPECT_EQ(announced, announcements);
    }
}

TEST(MapObjectsTest, AnArrowHangsOverABoxForAsLongAsAFriendIsThere) {
    TestBattleClient client;
    client.StartOffline("heroes");
    client.RunToTick(2);
    ClientBonusBox& box = **Entities().BonusBoxes.begin();
    ClientBattleSide &own = Entities().OwnSide(), &enemy = Entities().Side(2);
    box.SetPresence(own, true);
    box.SetPresence(enemy, true);
    box.SetPresence(enemy, false);
    EXPECT_TRUE(box.IsTakeable());
    box.SetPresence(own, false);
    box.SetPresence(enemy, true);
    EXPECT_FALSE(box.IsTakeable());
}

TEST(MapObjectsTest, ABoxThatThePlayerOpensHidesUntilTheBattleLetsItGo) {
    TestBattleClient client;
    client.StartOffline("heroes");
    client.RunToTick(2);
    const Live<ClientBonusBox> box = *std::ranges::find(
        Entities().BonusBoxes, ClientEventObjectModelType::SummonStone, &ClientBonusBox::Model);

    box->Capture(false);
    box->SetTakeable(true);
    EXPECT_FALSE(box->IsTakeable());
    client.RunUntil([&] { return box->Object().GetComponentsInChildren<Renderer>().empty(); });
    box->FreeAndWaitCapture();
    client.RunUntil([&] { return !box; });
    EXPECT_THAT(client.Errors(), IsEmpty());
}

}  // namespace

}  // namespace zarn::view
