/*
 * Plays through the battle history as a player would, by taps on named scene objects, against a
 * game server whose state the tests can reach. Battles are either made up as outcomes and handed
 * to the server within Servers->Within, or really fought when a replay is needed. Expect then
 * waits until the client shows the result. The steps of a test build on one another: counts and
 * positions in the list depend on the battles added before, and a window left open would change
 * what the next tap finds.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/battle/entry/matching/ReplayBattleStarter.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/data/history/ReplaySearch.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/history/BattleHistoryView.h"
#include "client/meta/history/SideViews.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"
#include "server/content/missions/Mission.h"
#include "server/game/History.h"
#include "server/game/Residents.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/history/BattleHistory.h"
#include "shared/script/Script.h"
#include "shared/script/commands/goals/QuestCommands.h"

namespace zarn::history {
namespace {

class HistoryTest : public TestMainScene {
 protected:
    explicit HistoryTest(bool hasTesters = false) : TestMainScene({}, hasTesters) {}

    static server::Outcome OutcomeOf(server::GameServer& server, const char* mission, bool hasWon) {
        const server::Player& player = *server.PlayerOf(ClientContext::AccountId());
        server::Outcome outcome = server::MakeOutcome<PvpBattleResult>(player, mission, hasWon);
        outcome.Result->BaseResult->SideStatistics[1]->AccountId = server::Residents(server).front();
        return outcome;
    }
    static BattleSideStatistics& AddThird(server::Outcome& outcome) {
        const auto& lines = outcome.Result->BaseResult->SideStatistics;
        const Ref<BattleSideStatistics> third = New<BattleSideStatistics>(*lines[1]);
        third->Side = 3;
        third->Alliance = 2;
        outcome.Result->BaseResult->SideStatistics.Add(third);
        // Unlike the line above, this adds the same object again: the second and third sides share
        // their extended statistics, and a change to one shows in both.
        outcome.Result->ExtendedStatistics.Add(outcome.Result->ExtendedStatistics[1]);
        return *third;
    }
    // Takes the goal from the mission's own script, so the test follows a change of the mission.
    // The first counter quest decides; without one the result is 0.
    static int PointsThatWin(const char* mission) {
        for (const Ref<GAICommand>& command : server::Mission(mission).Script()->Commands) {
            const auto* quest = dynamic_cast<const GAICommandQuest*>(&*command);
            if (quest && quest->Mission == QuestCondition::COUNTER) return quest->Amount;
        }
        return 0;
    }
    /// Won by the banner against two others, of whom one gives up.
    static void FightInArena(server::GameServer& server) {
        const server::Player& player = *server.PlayerOf(ClientContext::AccountId());
        server::Outcome outcome = server::MakeOutcome<PvpBattleResult>(player, "Trident-arena_pvp", true);
        // With exactly the winning number of points, the slider in the sheet is expected to be
        // full.
        outcome.Result->ExtendedStatistics[0]->HistorySideStatistics->FlagPoints =
            PointsThatWin("Trident-arena_pvp");
        AddThird(outcome).AliveState = AliveEnum::FLEE;
        const auto& lines = outcome.Result->BaseResult->SideStatistics;
        // Set after AddThird, so the third side keeps FLEE while the second one surrenders.
        lines[1]->AliveState = AliveEnum::SURRENDER;
        // The third line was copied with the second one's account, so both get accounts of their
        // own here. The server needs at least three residents for this.
        for (int side = 1; side < 3; ++side) lines[side]->AccountId = server::Residents(server)[side];
        server.TakeOutcome(outcome);
    }
    static int CountOf(std::string_view name) {
        int count = 0;
        // Inactive objects are skipped, so this counts what is active on the whole canvas, in
        // whichever window it stands.
        UI::Canvas().Object().ForEachObject(Inactive::Skip,
                                            [&](SceneObject& object) { count += object.Name == name; });
        return count;
    }
    static float MiddleOfWidth(const SceneObject& object) {
        // Titles and figures hang under different parents, so their middles can be compared only
        // in screen coordinates.
        return Canvas::LocalToScreen(RectOf(object), RectOf(object).LocalRect().Center()).x;
    }
    static void ExpectTitlesAboveTheirFigures(std::string_view columns) {
        // One row is enough to compare with, and the first one found is taken. The sheet must be
        // open, or there is nothing to dereference.
        const UIMainReplaySideView& row =
            *UI::Canvas().Object().GetComponentInChildren<UIMainReplaySideView>();
        for (const UIButton* title : Find(columns)->GetComponentsInChildren<UIButton>()) {
            // A title is named after its figure with "Title" at the end; cutting those five
            // characters gives the name of the row's child. A button under the columns that breaks
            // this naming fails the test.
            std::string name = title->Object().Name;
            name.resize(name.size() - std::string_view("Title").size());
            const Transform* const figure = row.GetTransform().FindChild(name);
            ASSERT_TRUE(figure) << name;
            EXPECT_NEAR(MiddleOfWidth(title->Object()), MiddleOfWidth(figure->Object()), 3) << name;
        }
    }
};

TEST_F(HistoryTest, APlayerLooksBackOnBattlesModeByModeAndAtTheSheetOfOne) {
    StartAtMainScreen();
    Servers->Within([](server::GameServer& server) {
        // Eleven duels, of which the six with an even i are won. With the two team battles and the
        // arena below that makes 14, the arena being the newest.
        for (int i = 0; i < 11; ++i) server.TakeOutcome(OutcomeOf(server, "duel", i % 2 == 0));
        const server::Outcome leftEarly = OutcomeOf(server, "team", false);
        // The opponent is still alive in this battle, which makes it one that still runs although
        // the player has lost.
        leftEarly.Result->BaseResult->SideStatistics[1]->AliveState = AliveEnum::OK;
        server.TakeOutcome(leftEarly);
        server.TakeOutcome(OutcomeOf(server, "team", true));
        FightInArena(server);
        // Pending rewards are paid out and then removed, so the client starts with none waiting.
        // Removal comes after the loop, which still reads them.
        server.Step([&] {
            const int accountId = ClientContext::AccountId();
            for (const server::PendingReward& reward :
                 server.Kept.Find<server::KeptRewards>(accountId)->Items) {
                if (reward.Brings) server.PurseOf(accountId).Grant(*reward.Brings, reward.Reason);
            }
            server.Kept.Remove<server::KeptRewards>(accountId);
        });
    });
    StartClient([] { InstallMainScene(); });
    ExpectMainScreen();
    Tap("OpenAvatar");
    Expect("profile", [] { return Find("BattlesTab") != nullptr; }, Seconds(40));
    Tap("BattlesTab");
    Expect("battles", [] { return CountOf("RightPlayers") > 0; });
    Settle();
    LookAtScreen(*Client, "history");
    EXPECT_EQ(CountOf("Place1"), 1) << "the winner's place stands beside the mark of who has given up";
    EXPECT_EQ(CountOf("Place2"), 0);
    // Many rows have such a button; the one meant is at the top, where the newest battle, the
    // arena, stands.
    Tap("Open");
    Expect("sheet of the arena", [] { return Find("Watch") != nullptr; });
    Settle();
    LookAtScreen(*Client, "arena-sheet");
    ExpectTitlesAboveTheirFigures("ArenaColumns");
    EXPECT_EQ(Find("FlagPoints")->GetComponentInChildren<Slider>()->Value(), 1) << "who has won has them all";
    Tap("Close");
    Settle();

    Tap("ModeFilter");
    Settle();
    LookAtScreen(*Client, "history-modes");
    // The options stand in the order of kFilters, so the third button is index 2, C2x2. The
    // counter goes up only for objects with the right name, as the name is compared first.
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&, seen = 0](SceneObject& object) mutable {
        if (object.Name == "Choose" && ++seen == 3) Tap(&object);  // teams of two
    });
    Tap("Confirm");
    Expect("two battles", [] { return CountOf("RightPlayers") == 2; });
    // The won battle brings one Win for the player and one Lose for the opponent. The running one
    // adds a Lose for the player and nothing for the other side, hence 1 and 2.
    EXPECT_EQ(CountOf("Win"), 1);
    EXPECT_EQ(CountOf("Lose"), 2) << "nobody has won the battle that still runs, nor has the opponent lost";
    Tap("Open");
    Expect("sheet", [] { return Find("Watch") != nullptr; });
    Settle();
    LookAtScreen(*Client, "history-sheet");
    ExpectTitlesAboveTheirFigures("PvpColumns");
    EXPECT_EQ(CountOf("DestroyedUnits"), 2);
    // This battle was made up as an outcome and never fought, so there is no replay to be had.
    Tap("Watch");
    EXPECT_THAT(ShownTexts(), testing::Contains("Could not load the replay"));
    Settle();
    Tap("Close");
    Settle();
    EXPECT_FALSE(Find("Watch"));
    // The filtered list has the won battle first and the running one, handed over before it,
    // second.
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&, seen = 0](SceneObject& object) mutable {
        if (object.Name == "Open" && ++seen == 2) Tap(&object);  // the one that still runs
    });
    Expect("its sheet", [] { return Find("Watch") != nullptr; });
    Settle();
    Tap("Watch");
    EXPECT_THAT(ShownTexts(), testing::Contains("The battle still goes on"));
    LookAtScreen(*Client, "history-running");
    Settle();
    Tap("Close");
    Settle();

    Tap("Back");
    ExpectMainScreen();
    Servers->Within([this](server::GameServer& server) {
        const auto& battles = server.Kept.Find<server::KeptHistory>(ClientContext::AccountId())->Battles;
        // Stands in for a return from a replay. Replacing the whole model also puts ModeFilter
        // back to its default, and the list must be unfiltered for the check below to hold.
        Get<PersistentBattleHistoryModel>() = {.Watched = battles.front().BattleId};
    });
    Tap("OpenAvatar");
    Expect("profile", [] { return Find("BattlesTab") != nullptr; });
    Tap("BattlesTab");
    Expect("the first battle, whose replay was watched", [] {
        const SceneObject* const list = Find("Battles");
        // The server keeps the oldest battle in front while the list shows the newest first, so
        // the first of 14 battles is at index 13. It is visible only if the list has moved down to
        // it.
        return list && list->GetComponent<BattleHistoryAdapter>()->HolderIfVisible(13);
    });
    Tap("Back");
    ExpectMainScreen();
    // Turns the new profile screen off while the client runs, so the next tap opens the profile's
    // window with the earlier tab.
    Get<ClientRemoteParams>().SetParams(
        R"({"parameter_list": [{"id": "7", "name": "Profile_UseProfileScreen", "data": false}]})");
    Tap("OpenAvatar");
    Expect("window", [] { return Find("BattlesTab") != nullptr; });
    Settle();
    Tap("BattlesTab");
    Expect("battles", [] { return CountOf("RightPlayers") > 0; });
    Settle();
    LookAtScreen(*Client, "history-old");
    Tap("Close");
    Settle();

    Servers->Within([](server::GameServer& server) {
        server::Outcome outcome = OutcomeOf(server, "team", true);
        outcome.IsTraining = true;
        outcome.Result->BaseResult->SideStatistics[1]->AliveState = AliveEnum::OK;
        server.TakeOutcome(outcome);
    });
    // Nothing is tapped here: the sheet comes by itself once the server has taken the outcome. It
    // has LeaveSheet where a sheet from the history has Close, and no replay is offered.
    Expect("sheet of a lobby's battle", [] { return Find("LeaveSheet") != nullptr; });
    EXPECT_THAT(ShownTexts(), testing::Contains("DEFEAT")) << "for who was left when his ally gave up";
    EXPECT_FALSE(Find("Watch"));
    Settle();
    Tap("LeaveSheet");
    Settle();

    Servers->Within([](server::GameServer& server) {
        server::Outcome outcome = OutcomeOf(server, "Trident-arena_pvp", false);
        outcome.IsTraining = true;
        const auto& lines = outcome.Result->BaseResult->SideStatistics;
        // Positions are copied before AddThird, whose new side shares the second one's extended
        // statistics.
        for (int side = 0; side < 2; ++side)
            outcome.Result->ExtendedStatistics[side]->HistorySideStatistics->Position = lines[side]->Position;
        lines[0]->AliveState = AliveEnum::SURRENDER;
        // Also set before AddThird, so the third side is alive too and two opponents are left when
        // the player surrenders.
        lines[1]->AliveState = AliveEnum::OK;
        AddThird(outcome);
        // With one faction for all three sides, the faction can't be what tells their colors
        // apart.
        for (const Ref<BattleSideStatistics>& line : lines) line->Faction = FactionEnum::LIGHT;
        server.TakeOutcome(outcome);
    });
    Expect("sheet of the arena", [] { return Find("LeaveSheet") != nullptr; });
    std::vector<Color> colors;
    // Colors are gathered in the order of the rows, so the last one belongs to the lowest row of
    // the sheet.
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
        if (object.GetComponent<UIMainReplaySideView>())
            colors.push_back(object.GetTransform().FindChild("Color")->Object().GetComponent<Image>()->Color);
    });
    const auto& appearances = ClientBattleAppearanceSettings::Current().SideAppearances;
    const auto blue =
        std::ranges::find(appearances, BattleSideColor::TeamBlue1, &ClientBattleSideAppearance::ColorId);
    // An assertion and not an expectation, because back() on an empty vector is undefined.
    ASSERT_EQ(colors.size(), 3);
    EXPECT_EQ(colors.back(), blue->OtherColor) << "who was the first in battle is the last in the sheet";
    EXPECT_THAT(ShownTexts(), testing::Not(testing::Contains("In battle"))) << "bots do not play on alone";
}

class ReplayTest : public HistoryTest {
 protected:
    ReplayTest() : HistoryTest(/*hasTesters=*/true) {}

    // Expects the replays tab to be open, since the input field is used without a check.
    void Search(const std::string& battleId) {
        Find("BattleId")->GetComponent<InputField>()->SetText(battleId);
        Tap("Find");
    }
};

TEST_F(ReplayTest, ABattleIsWatchedFromTheHistoryOrFoundByItsId) {
    StartAtMainScreen();
    // A battle that is really fought, since its replay is watched below.
    FightAndGiveUp();
    Tap("OpenAvatar");
    Expect("profile", [] { return Find("BattlesTab") != nullptr; });
    Tap("BattlesTab");
    Expect("battle", [] { return CountOf("RightPlayers") == 1; });
    Settle();
    // Reads the label anew at each call. The test compares these texts with each other and so
    // depends on no language.
    const auto mode = [] { return Find("ModeFilterName")->GetComponent<TextLabel>()->ParsedText(); };
    const std::string all = mode();
    Tap("ModeFilter");
    Settle();
    // The second option is index 1 of kFilters, C1x1. The battle was a duel, so the filtered list
    // still has its one row.
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&, seen = 0](SceneObject& object) mutable {
        if (object.Name == "Choose" && ++seen == 2) Tap(&object);  // duels
    });
    Tap("Confirm");
    Settle();
    const std::string chosen = mode();
    EXPECT_NE(chosen, all);
    Expect("battle", [] { return CountOf("RightPlayers") == 1; });
    Tap("Open");
    Expect("sheet", [] { return Find("Watch") != nullptr; });
    Settle();
    Tap("Watch");
    ExpectBattle();
    Servers->Within([](server::GameServer& server) {
        EXPECT_FALSE(server.PlayerOf(ClientContext::AccountId())->IsConnected());
        EXPECT_TRUE(server.IsOnline(ClientContext::AccountId())) << "friends know that he is in a battle";
    });
    LeaveBattle();
    // No tap leads here: leaving the replay must bring the player back to the list by itself, with
    // the chosen mode kept.
    Expect("list of battles", [] { return Find("ModeFilterName") != nullptr; });
    Settle();
    EXPECT_EQ(mode(), chosen);
    Tap("Back");
    ExpectMainScreen();

    std::string id;
    Servers->Within([&](server::GameServer& server) {
        id = server.Kept.Find<server::KeptHistory>(ClientContext::AccountId())->Battles.back().BattleId;
    });
    // The condition itself taps, and does so again at each try until the tab is there.
    Expect("tab", [this] {
        if (!Find("ReplaysTab")) Tap("Settings");  // what the client waits for comes first
        return Find("ReplaysTab") != nullptr;
    });
    Settle();
    Tap("ReplaysTab");
    // An unknown id must give a warning and nothing to run. The search for the real id then has to
    // take that warning away.
    Search("nowhere");
    Expect("warning", [] { return Find("Warning") != nullptr; });
    EXPECT_FALSE(Find("Run"));
    Search(id);
    Expect("found battle", [] { return Find("Run") != nullptr; });
    EXPECT_FALSE(Find("Warning"));
    Settle();
    LookAtScreen(*Client, "replay-search");
    // The dropdown counts from 0 and sides from 1, so value 1 is expected to start the replay as
    // side 2.
    Find("Side")->GetComponent<Dropdown>()->SetValue(1);
    Tap("Run");
    ExpectBattle();
    EXPECT_EQ(view::ClientBattleContext::Run.OwnSide.Id, 2);
    LeaveBattle();
    // Coming from a search, the player returns to the search and not to the list of battles, with
    // the id and the side still filled in.
    Expect("same battle", [] { return Find("Run") != nullptr; }, Seconds(20));
    EXPECT_EQ(Find("BattleId")->GetComponent<InputField>()->GetText(), id);
    EXPECT_EQ(Find("Side")->GetComponent<Dropdown>()->Value(), 1);

    const auto card = New<PublicBattleCard>();  // as of a battle of which nothing else is known
    card->BattleId = id;
    // The id and the replay's address are all the card gets; the replay must start without any
    // sides on it.
    Servers->Within([&](server::GameServer& server) { card->ReplayUrls = {server.ReplayOf(id)}; });
    card->Sides.Clear();
    Get<view::ReplayBattleStarter>().StartBattle(card, {}, 1);
    ExpectBattle();
    LeaveReplay();
}

TEST_F(HistoryTest, AnEarlierBattlesSheetComesOverThatOfANewOneAndTheQueueGoesOn) {
    StartAtMainScreen();
    // With the new profile screen off, the profile opens as a window that can lie over a sheet.
    Get<ClientRemoteParams>().SetParams(
        R"({"parameter_list": [{"id": "7", "name": "Profile_UseProfileScreen", "data": false}]})");
    const auto fight = [](server::GameServer& server) {
        server.TakeOutcome(OutcomeOf(server, "team", true));
    };
    Servers->Within(fight);
    Expect("sheet of a new battle", [] { return Find("LeaveSheet") != nullptr; });
    Settle();
    // Tapping a side in the new battle's sheet opens a profile while that sheet stays open
    // beneath.
    Tap(&Find("PvpSide")->GetComponentInChildren<UIButton>()->Object());
    Expect("window", [] { return Find("BattlesTab") != nullptr; });
    Settle();
    Tap("BattlesTab");
    Expect("battles", [] { return CountOf("RightPlayers") > 0; });
    Settle();
    Tap("Open");
    Expect("sheet of the earlier battle", [] { return Find("Watch") != nullptr; });
    Settle();
    // Closes whatever lies open, sheets of new battles first. The limit of five turns a window
    // that will not close into a failed check below instead of an endless loop.
    for (int window = 0; window < 5 && (Find("Close") || Find("LeaveSheet")); ++window) {
        Tap(Find("LeaveSheet") ? "LeaveSheet" : "Close");
        Settle();
    }
    // The next sheet can come only if the one opened from the history has not blocked the queue of
    // new ones.
    Servers->Within(fight);
    Expect("sheet of the next battle", [] { return Find("LeaveSheet") != nullptr; }, Seconds(20));
}

}  // namespace
}  // namespace zarn::history
