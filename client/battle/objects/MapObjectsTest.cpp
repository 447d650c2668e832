#include <gmock/gmock.h>

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/objects/ClientMine.h"
#include "client/battle/testing/TestBattleClient.h"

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

}  // namespace

}  // namespace zarn::view
