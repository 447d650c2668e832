#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {
namespace {

using testing::ElementsAre;
using SelectionTest = PlayerTest;

TEST_F(SelectionTest, WhoGoesIntoAMineStaysInHisGroup) {
    Play(R"([{"Do": "TroopDrop", "At": "Workers", "Units": [["Worker", 1]]}])");
    UnitSelection& selection = PlayerSelection();
    ClientUnit& worker = *OwnUnits("Peasant").at(0);
    Client.RunUntil([&] { return !worker.IsSlotIn(); });
    selection.SetSelection(worker);
    selection.SaveSelectionAsGroup(4);
    ASSERT_FALSE(selection.GetGroup(4).IsEmpty());
    Watch({11, 6});
    Click(ScreenPointOf(**Entities().GoldMines.begin()));
    Client.RunUntil([&] { return worker.IsSlotIn(); });
    EXPECT_TRUE(selection.IsEmpty());
    EXPECT_THAT(selection.GetGroup(4).Units(), ElementsAre(&worker));
    selection.SetSelection(4);
    EXPECT_TRUE(selection.IsEmpty()) << "nobody sees him";
    Client.RunUntil([&] { return !worker.IsSlotIn(); });
    selection.SetSelection(4);
    EXPECT_THAT(selection.SelectedUnits(), ElementsAre(&worker));
}

TEST_F(SelectionTest, WhoeverIsSeenUnderTheMouseIsSelectedAndNotWhoStandsBehindHim) {
    Play(R"([
        {"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Melee", 1]]},
        {"Do": "TroopDrop", "X": 14, "Y": 13, "Units": [["Ranged", 1]]}
    ])");
    Watch({14, 14});
    ClientUnit &behind = *OwnUnits("Footman").at(0), &before = *OwnUnits("Archer").at(0);
    const Vector2 feet = ScreenPointOf(behind.Position()) - Vector2(0, 4);  // under his soles
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(feet), &before);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(behind)), &behind);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(before)), &before);
    EXPECT_EQ(EntitySelectionHelper::PickAmong([](const ClientEntity&) { return true; }, feet), &before);
    EXPECT_EQ(
        EntitySelectionHelper::PickAmong([&](const ClientEntity& one) { return &one != &before; }, feet),
        &behind);
}

TEST_F(SelectionTest, AShipIsSelectedByItsSailToo) {
    Play(R"([
        {"Do": "TroopDrop", "X": 32, "Y": 14, "Units": [["Galley", 1]]},
        {"Do": "TroopDrop", "X": 32, "Y": 12, "Units": [["Galley", 1]]}
    ])");
    Watch({32, 13});
    ClientUnit& before = *OwnUnits("Galley").at(1);
    const Vector2 sail = ScreenPointOf(before.Position()) + Vector2(-5, 34.5f);  // its top
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(sail), &before);
}

TEST_F(SelectionTest, SoldiersAttackTheEnemyUnderTheMouseEvenIfAComradeStandsBehindHim) {
    Play(R"([
        {"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Melee", 1]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 14, "Y": 13, "Units": [["Melee", 1]]}]}
    ])");
    Watch({14, 14});
    ClientUnit& behind = *OwnUnits("Footman").at(0);
    const ClientUnit* const enemy = Entities().Side(2).Units().at(0);
    const Vector2 feet = ScreenPointOf(behind.Position());
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(feet), &behind) << "an empty hand cannot use the enemy";
    EXPECT_EQ(EntitySelectionHelper::PickAmong([](const ClientEntity&) { return true; }, feet), enemy)
        << "a scroll for either side";
    PlayerSelection().SetSelection(behind);
    EXPECT_EQ(EntitySelectionHelper::TryGetEntity(feet).value().Entity, enemy);
}

TEST_F(SelectionTest, SoldiersAttackTheEnemyWhoIsSeenBehindAComradeBeforeHim) {
    Play(R"([
        {"Do": "TroopDrop", "X": 14, "Y": 13, "Units": [["Knight", 1]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Melee", 1]]}]}
    ])");
    Client.Platform.Screen.Resize(1920, 1080);  // or his feet would be near enough
    Watch({14, 14});
    PlayerSelection().SetSelection(*OwnUnits("Knight").at(0));
    const ClientUnit* const enemy = Entities().Side(2).Units().at(0);
    EXPECT_EQ(EntitySelectionHelper::TryGetEntity(ScreenPointOf(*enemy)).value().Entity, enemy);
}

TEST_F(SelectionTest, ASoldierIsSelectedWhoIsSeenBehindANarrowTower) {
    Play(R"([
        {"Do": "TroopDrop", "X": 15, "Y": 15, "Units": [["Melee", 1]]},
        {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Obelisk", "X": 14, "Y": 13}]}
    ])");
    Watch({14, 14});
    ClientUnit& footman = *OwnUnits("Footman").at(0);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(footman)), &footman);
}

TEST_F(SelectionTest, ATapOnAFarmsRoofMeansTheFarmAndNotWhoStandsBehindIt) {
    Play(R"([
        {"Do": "TroopDrop", "X": 23, "Y": 25, "Units": [["Melee", 1]]},
        {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Supply", "X": 23, "Y": 23}]}
    ])");
    Watch({23, 23});
    ClientUnit& footman = *OwnUnits("Footman").at(0);
    const Vector2 roof = ScreenPointOf(footman.Position()) - Vector2(0, 4);
    const ClientEntity* const farm = Entities().Side(2).Buildings().at(1);
    EXPECT_EQ(EntitySelectionHelper::TryGetEntity(roof).value().Entity, farm);
    PlayerSelection().SetSelection(footman);
    EXPECT_EQ(EntitySelectionHelper::TryGetEntity(roof).value().Entity, farm);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(footman)), &footman);
}

}  // namespace
}  // namespace zarn::view
