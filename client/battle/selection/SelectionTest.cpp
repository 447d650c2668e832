/*
 * Plays small scripted scenes and checks which entity a point on the screen picks, and what
 * becomes of the selection and the groups when a worker goes into a mine. Points are computed
 * after the screen is sized and the camera is turned to the place, since they depend on both. The
 * scripts name kinds of troops, whereas OwnUnits takes the names of units: a dropped \"Melee\" is
 * found as \"Footman\", a \"Worker\" as \"Peasant\".
 */
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/gestures/GestureManager.h"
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
    // Whoever is slotted in is left out of a selection, so choosing him any sooner would leave
    // nobody to save as a group.
    Client.RunUntil([&] { return !worker.IsSlotIn(); });
    selection.SetSelection(worker);
    selection.SaveSelectionAsGroup(4);
    ASSERT_FALSE(selection.GetGroup(4).IsEmpty());
    Watch({11, 6});
    Click(ScreenPointOf(**Entities().GoldMines.begin()));
    Client.RunUntil([&] { return worker.IsSlotIn(); });
    // Going in costs him his place in the selection, but not the one in his group.
    EXPECT_TRUE(selection.IsEmpty());
    EXPECT_THAT(selection.GetGroup(4).Units(), ElementsAre(&worker));
    // The group has a member, so this does not end as the clearing of an empty group would; he is
    // filtered out because he is slotted in.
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
    // Four pixels below the ground point of the one behind, where the body of the archer, a cell
    // nearer to the viewer, is drawn.
    const Vector2 feet = ScreenPointOf(behind.Position()) - Vector2(0, 4);  // under his soles
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(feet), &before);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(behind)), &behind);
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(before)), &before);
}

TEST_F(SelectionTest, AShipIsSelectedByItsSailToo) {
    Play(R"([
        {"Do": "TroopDrop", "X": 32, "Y": 14, "Units": [["Galley", 1]]},
        {"Do": "TroopDrop", "X": 32, "Y": 12, "Units": [["Galley", 1]]}
    ])");
    Watch({32, 13});
    ClientUnit& before = *OwnUnits("Galley").at(1);
    // The point lies well above the ship's own position, towards the other galley two cells behind
    // it.
    const Vector2 sail = ScreenPointOf(before.Position()) + Vector2(-5, 34.5f);  // its top
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(sail), &before);
}

TEST_F(SelectionTest, AnAircraftIsTappedBeforeWhoeverIsNearerToTheFinger) {
    Play(R"([
        {"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Melee", 1]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 14, "Y": 12, "Units": [["Copter", 1]]}]}
    ])");
    Watch({14, 14});
    const ClientUnit &footman = *OwnUnits("Footman").at(0), &copter = *Entities().Side(2).Units().at(0);
    const Vector2 on = ScreenPointOf(footman), up = ScreenPointOf(copter) - on;
    // A fifth of the way from the footman to the aircraft: four times nearer to him, and still the
    // aircraft is picked.
    EXPECT_EQ(EntitySelectionHelper::EntityAt(on + 0.2f * up), &copter);
    const float spot = Gestures().Settings.UnitSelectionSpotRadiusInPixels();
    // On the side away from the aircraft and at nine tenths of the spot's radius, so the point is
    // still within the footman's spot.
    EXPECT_EQ(EntitySelectionHelper::EntityAt(on - 0.9f * spot * glm::normalize(up)), &footman);
}

TEST_F(SelectionTest, OfAllThatLiesUnderTheFingerTheSelectionChooses) {
    Play(R"([
        {"Do": "TroopDrop", "X": 23, "Y": 20, "Units": [["Knight", 1], ["Worker", 1]]},
        {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Supply", "X": 23, "Y": 22}]}
    ])");
    Client.Platform.Screen.Resize(3840, 2160);  // or he would be met by the spot
    Watch({23, 22});
    ClientUnit& knight = *OwnUnits("Knight").at(0);
    const ClientEntity* const farm = Entities().Side(2).Buildings().at(1);
    const Vector2 head = ScreenPointOf(knight) + Vector2(0, 24);
    // One point, asked three times: with nobody or the peasant selected it means the knight, but
    // with the knight himself selected it means the enemy's farm behind him.
    EXPECT_EQ(EntitySelectionHelper::EntityAt(head), &knight);
    PlayerSelection().SetSelection(knight);
    EXPECT_EQ(EntitySelectionHelper::EntityAt(head), farm);
    PlayerSelection().SetSelection(*OwnUnits("Peasant").at(0));
    EXPECT_EQ(EntitySelectionHelper::EntityAt(head), &knight);
}

TEST_F(SelectionTest, SoldiersAttackTheEnemyWhoIsSeenBehindAComradeBeforeHim) {
    Play(R"([
        {"Do": "TroopDrop", "X": 14, "Y": 13, "Units": [["Knight", 1]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Melee", 1]]}]}
    ])");
    Client.Platform.Screen.Resize(1920, 1080);  // or his middle would be near enough
    Watch({14, 14});
    PlayerSelection().SetSelection(*OwnUnits("Knight").at(0));
    const ClientUnit* const enemy = Entities().Side(2).Units().at(0);
    // The knight stands one cell nearer to the viewer on the same column, so the enemy's middle is
    // where his body can get in the way.
    EXPECT_EQ(EntitySelectionHelper::EntityAt(ScreenPointOf(*enemy)), enemy);
}

TEST_F(SelectionTest, ASoldierIsSelectedWhoIsSeenBehindANarrowTower) {
    Play(R"([
        {"Do": "TroopDrop", "X": 15, "Y": 15, "Units": [["Melee", 1]]},
        {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Obelisk", "X": 14, "Y": 13}]}
    ])");
    Watch({14, 14});
    ClientUnit& footman = *OwnUnits("Footman").at(0);
    // The tower is an enemy's and stands nearer to the viewer, yet a tap on the middle of the
    // footman has to find him.
    EXPECT_EQ(EntitySelectionHelper::GetUnitByPoint(ScreenPointOf(footman)), &footman);
}

}  // namespace
}  // namespace zarn::view
