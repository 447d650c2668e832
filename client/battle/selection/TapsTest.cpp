/*
 * Measures how often an imprecise tap picks the entity it was aimed at. Each test plays a scene
 * and hands ExpectMeant a table of rows; that sizes the screen for a thumb and then for a mouse,
 * selects the row's units and has CountMeant scatter taps around a point on each entity of the
 * crowd. The share that EntityAt answers as meant is compared with the row's least percentage for
 * that hand.
 */
#include <random>

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/layout/ScreenFitting.h"
#include "platform/render/Figure.h"

namespace zarn::view {
namespace {

using Crowd = std::vector<const ClientEntity*>;

// Takes a side's units as well as the result of OwnUnits. Whoever cannot be selected at that
// moment is left out, as no tap could be expected to find him.
Crowd Selectable(const auto& units) {
    Crowd found;
    for (const ClientUnit* one : units) {
        if (one->IsCanSelectable()) found.push_back(one);
    }
    return found;
}

Crowd Flyers(const ClientBattleSide& side) {
    Crowd found = Selectable(side.Units());
    // The downcast holds because Selectable has put nothing but units into this list.
    std::erase_if(found, [](const ClientEntity* one) {
        return !ClientUnitHelper::IsAirAndFlying(static_cast<const ClientUnit&>(*one));
    });
    return found;
}

/// What a player taps while these units are selected, and how many of a hundred taps have to mean it. That is
/// some fifteen less than usual, as soldiers stand otherwise where a busy machine holds the battle a tick
/// later.
struct Row {
    std::string_view What, Selected;
    // A function and not a list, so that the crowd is gathered when its row is tapped and not
    // while the table is written.
    std::function<Crowd()> Tapped;
    int LeastByThumb, LeastByMouse;
};

/// The bodies of units, buildings and trees, the spot around a unit's middle and the player's selection all
/// play into each figure: whoever changes one of them to help one row sees here what the others pay for it.
class TapsTest : public PlayerTest {
 protected:
    /// As long as a player's ticks: in a faster battle, a slow machine would see another scene.
    TapsTest() { LogicExecutor::StartingProcessLogicTimeout = 100; }

    // The place is the cell that the camera watches; a scene that plays elsewhere has to pass its
    // own.
    void ExpectMeant(const std::vector<Row>& rows, Point2I place = {20, 20}) {
        // Least points to the column of Row that belongs to the hand, so one loop serves both.
        const struct {
            const char* Name;
            float Width, Height, Tremor;  // in inches
            int Row::* Least;
        } hands[] = {{"thumb", 6, 2.7f, 0.047f, &Row::LeastByThumb},
                     {"mouse", 20, 11.25f, 0.012f, &Row::LeastByMouse}};
        const float inch = GUIUtils::GetTargetDpi();
        // Kept until the function returns, so it spans both hands and all rows.
        const Subscription held = ClientBattleContext::LogicExecutor->AddWaitHandle();
        Client.RunToTick(ClientBattleContext::LogicExecutor->LogicTick());
        for (const auto& hand : hands) {
            // Inches become pixels here. At 160 dots per inch the thumb's screen would be 960 by
            // 432 pixels and its tremor about 7.5 pixels.
            Client.Platform.Screen.Resize(std::lround(hand.Width * inch), std::lround(hand.Height * inch));
            // The camera is turned after the resize, because where a thing appears depends on the
            // size of the screen.
            Watch(place);
            for (const Row& row : rows) {
                // A name that finds no units gives an empty list, which SetSelection treats as
                // clearing the selection.
                PlayerSelection().SetSelection(OwnUnits(row.Selected));
                const int meant = CountMeant(row.Tapped(), hand.Tremor * inch);
                // The member access binds first: hand.Least is read, then applied to the row.
                EXPECT_GE(meant, row.*hand.Least) << row.What << " by " << hand.Name;
            }
        }
    }

 private:
    int CountMeant(const Crowd& tapped, float tremor) {
        constexpr int kTaps = 60;
        std::normal_distribution<float> miss(0, tremor);
        int meant = 0;
        for (const ClientEntity* one : tapped) {
            for (int i = 0; i < kTaps; ++i) {
                // The miss is drawn separately for the two axes, around 0 and with the tremor as
                // its standard deviation, so small misses are frequent and large ones rare.
                const Vector2 point = PointOn(*one) + Vector2(miss(m_random), miss(m_random));
                // A tap that hits nothing gives null, which counts as not meant, for trees too.
                meant += IsAsGoodAs(*one, EntitySelectionHelper::EntityAt(point));
            }
        }
        // The percentage is cut, not rounded: 122 of the 180 taps on three entities give 67, which
        // would fail a least of 68. An empty crowd gives 0 and so fails its row instead of
        // dividing by zero.
        return 100 * meant / std::max<int>(kTaps * tapped.size(), 1);
    }

    /// One tree is as much work as the next.
    static bool IsAsGoodAs(const ClientEntity& meant, const ClientEntity* picked) {
        return picked == &meant ||
               (dynamic_cast<const ClientTree*>(&meant) && dynamic_cast<const ClientTree*>(picked));
    }

    // The box around the figure's vertices as the camera shows them now, so it has to be measured
    // anew after a resize or a turn.
    static Rect OnScreen(const ClientEntity& entity) {
        // Starts inside out, so that the first vertex sets both corners.
        Vector2 low(1e9f), high(-1e9f);
        for (const Vector3 vertex : entity.Object().GetComponentInChildren<Figure>()->VerticesInWorld()) {
            if (vertex == Vector3(0)) continue;  // of a part that is hidden
            low = glm::min(low, ScreenPointOf(vertex));
            high = glm::max(high, ScreenPointOf(vertex));
        }
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }

    /// The middle of what is drawn; of a building, anywhere on it where nobody stands.
    Vector2 PointOn(const ClientEntity& entity) {
        // A building is aimed at between a fifth and four fifths of its box: one that is 100
        // pixels wide is tapped from 20 to 80.
        const Rect whole = OnScreen(entity);
        if (!dynamic_cast<const ClientBuilding*>(&entity)) return whole.Center();
        std::vector<Rect> people;
        for (const ClientUnit* unit : Entities().Units) people.push_back(OnScreen(*unit));
        std::uniform_real_distribution<float> share(0.2f, 0.8f);
        // Tries again until the point is clear of the boxes of all units, also of those who stand
        // behind. A scene must therefore leave part of the building free, or this would not end.
        for (;;) {
            const Vector2 point(whole.X + share(m_random) * whole.Width,
                                whole.Y + share(m_random) * whole.Height);
            if (std::ranges::none_of(people, [=](const Rect& one) { return one.Contains(point); }))
                return point;
        }
    }

    // A fixed seed, begun anew with each test. The rows of a test draw from it in turn, so a row
    // that is added or moved changes the taps of those after it.
    std::mt19937 m_random{1};
};

constexpr const char* kNobody = "";

TEST_F(TapsTest, AtOnesOwnFarm) {
    Play(R"([
        {"Do": "Building", "TypeId": "Supply", "X": 20, "Y": 20},
        {"Do": "TroopDrop", "X": 8, "Y": 7, "Units": [["Melee", 3]]},
        {"For": [2], "Steps": [
            {"Do": "TroopDrop", "X": 20, "Y": 18, "Units": [["Melee", 3]]},
            {"Do": "TroopDrop", "X": 18, "Y": 20, "Units": [["Melee", 2]]},
            {"Do": "TroopDrop", "X": 23, "Y": 20, "Units": [["Melee", 2]]}]}
    ])");
    const auto farm = [] { return Crowd{OwnBuilding("Farm")}; };
    // The two numbers that end a row are the least percentages, by thumb first and then by mouse.
    ExpectMeant({{"the farm", kNobody, farm, 68, 83},
                 {"the farm, for soldiers", "Footman", farm, 66, 83},
                 {"an enemy, for soldiers", "Footman", [] { return Selectable(Entities().Side(2).Units()); },
                  59, 72}});
}

// The scene at the farm with a barracks in its place, and with the enemies on two sides one cell
// farther out.
TEST_F(TapsTest, AtTheWallOfOnesOwnGarrison) {
    Play(R"([
        {"Do": "Building", "TypeId": "Barracks", "X": 20, "Y": 20},
        {"Do": "TroopDrop", "X": 8, "Y": 7, "Units": [["Melee", 3]]},
        {"For": [2], "Steps": [
            {"Do": "TroopDrop", "X": 20, "Y": 17, "Units": [["Melee", 3]]},
            {"Do": "TroopDrop", "X": 17, "Y": 20, "Units": [["Melee", 2]]},
            {"Do": "TroopDrop", "X": 23, "Y": 20, "Units": [["Melee", 2]]}]}
    ])");
    ExpectMeant({{"an enemy, for soldiers", "Footman", [] { return Selectable(Entities().Side(2).Units()); },
                  62, 80}});
}

// Here one's own soldiers stand where the enemies stood around the farm in the first scene, so
// farm and soldiers compete for the same taps.
TEST_F(TapsTest, WhereOnesOwnSoldiersStandAtBuildings) {
    Play(R"([
        {"Do": "Building", "TypeId": "Supply", "X": 20, "Y": 20},
        {"Do": "TroopDrop", "X": 20, "Y": 18, "Units": [["Melee", 3]]},
        {"Do": "TroopDrop", "X": 18, "Y": 20, "Units": [["Melee", 2]]},
        {"Do": "TroopDrop", "X": 23, "Y": 20, "Units": [["Melee", 2]]},
        {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Barracks", "X": 20, "Y": 24}]}
    ])");
    const auto soldiers = [] { return Selectable(OwnUnits("Footman")); };
    // The enemy's building is taken from the end of the list, where the one that the script has
    // just built stands.
    ExpectMeant({{"a soldier", kNobody, soldiers, 61, 83},
                 {"a comrade, for soldiers", "Footman", soldiers, 61, 83},
                 {"the farm", kNobody, [] { return Crowd{OwnBuilding("Farm")}; }, 49, 76},
                 {"an enemy's garrison, for soldiers", "Footman",
                  [] { return Crowd{Entities().Side(2).Buildings().back()}; }, 81, 83}});
}

TEST_F(TapsTest, InABrawl) {
    Play(R"([
        {"Do": "TroopDrop", "X": 20, "Y": 20, "Units": [["Melee", 6], ["Ranged", 4]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 21, "Y": 21, "Units": [["Melee", 6], ["Ranged", 4]]}]}
    ])");
    // The two sides are dropped a cell apart and have until tick 40 to mingle; whoever cannot be
    // selected by then drops out of the crowds.
    Client.RunToTick(40);
    // These are footmen and archers alike, although the second row has the footmen alone selected.
    const auto own = [] { return Selectable(Entities().OwnSide().Units()); };
    ExpectMeant({{"a soldier", kNobody, own, 51, 80},
                 {"a comrade, for soldiers", "Footman", own, 49, 80},
                 {"an enemy, for soldiers", "Footman", [] { return Selectable(Entities().Side(2).Units()); },
                  45, 71}});
}

TEST_F(TapsTest, OnAircraftAboveABrawl) {
    Play(R"([
        {"Do": "TroopDrop", "X": 20, "Y": 20, "Units": [["Melee", 4], ["Copter", 2]]},
        {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 21, "Y": 21, "Units": [["Melee", 4], ["Copter", 2]]}]}
    ])");
    Client.RunToTick(40);
    // Flyers leaves out the soldiers below, and also an aircraft that is not flying when its row
    // is tapped.
    ExpectMeant({{"an aircraft", kNobody, [] { return Flyers(Entities().OwnSide()); }, 59, 83},
                 {"an enemy's, for soldiers", "Footman", [] { return Flyers(Entities().Side(2)); }, 63, 83}});
}

TEST_F(TapsTest, WhereWorkersWork) {
    constexpr Point2I kCamp{11, 8};
    Play(R"([{"Do": "TroopDrop", "At": "Workers", "Units": [["Worker", 6]]}])");
    const auto workers = [] { return Selectable(OwnUnits("Peasant")); };
    // Trees are measured from the cell that the camera watches, so those that are tapped lie near
    // the middle of the view.
    const auto trees = [=] {
        Crowd near;
        for (const ClientTree* tree : Entities().Trees) {
            const float distance =
                glm::distance(tree->Position(), Entities().Map.CenterCellWorldPoint(kCamp));
            if (tree->IsVisible() && distance < 7) near.push_back(tree);
        }
        return near;
    };
    // The camp replaces the default place, since the workers are dropped at their own spot and not
    // around (20, 20).
    ExpectMeant(
        {{"a worker", kNobody, workers, 63, 83},
         {"a worker, for workers", "Peasant", workers, 59, 83},
         {"a tree, for workers", "Peasant", trees, 78, 83},
         {"the mine, for workers", "Peasant", [] { return Crowd{*Entities().GoldMines.begin()}; }, 83, 83}},
        kCamp);
}

}  // namespace
}  // namespace zarn::view
