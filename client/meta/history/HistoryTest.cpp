#include "client/app/config/ClientContext.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/Residents.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"

namespace zarn::history {
namespace {

class HistoryTest : public TestMainScene {
 protected:
    void Settle() { Client->Loop.RunFrames(15, Seconds(0.1)); }
    static void Fight(server::GameServer& server, const char* mission, bool hasWon) {
        const server::Player& player = *server.PlayerOf(ClientContext::AccountId());
        server::Outcome outcome = server::MakeOutcome<PvpBattleResult>(player, mission, hasWon);
        outcome.Result->BaseResult->SideStatistics[1]->AccountId = server::Residents(server).front();
        server.TakeOutcome(outcome);
    }
    static int CountOf(std::string_view name) {
        int count = 0;
        UI::Canvas().Object().ForEachObject(Inactive::Skip,
                                            [&](SceneObject& object) { count += object.Name == name; });
        return count;
    }
};

TEST_F(HistoryTest, APlayerLooksBackOnBattlesModeByModeAndAtTheSheetOfOne) {
    StartAtMainScreen();
    Servers->Within([](server::GameServer& server) {
        for (int i = 0; i < 11; ++i) Fight(server, "duel", i % 2 == 0);
        Fight(server, "team", true);
        server.Step([&] { server.Kept.Remove<server::KeptRewards>(ClientContext::AccountId()); });
    });
    StartClient([] { InstallMainScene(); });
    ExpectMainScreen();
    Tap("OpenAvatar");
    Expect("profile", [] { return Find("BattlesTab") != nullptr; }, Seconds(40));
    Tap("BattlesTab");
    Expect("battles", [] { return CountOf("RightPlayers") > 0; });
    Settle();
    LookAtScreen(*Client, "history");

    Tap("ModeFilter");
    Settle();
    LookAtScreen(*Client, "history-modes");
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&, seen = 0](SceneObject& object) mutable {
        if (object.Name == "Choose" && ++seen == 3) Tap(&object);  // teams of two
    });
    Tap("Confirm");
    Expect("one battle", [] { return CountOf("RightPlayers") == 1; });
    Tap("Open");
    Expect("sheet", [] { return Find("Watch") != nullptr; });
    Settle();
    LookAtScreen(*Client, "history-sheet");
    EXPECT_EQ(CountOf("DestroyedUnits"), 2);
    Tap("Close");
    Settle();
    EXPECT_FALSE(Find("Watch"));

    Servers->Within([](server::GameServer& server) { Fight(server, "team", true); });
    Expect("sheet of a new battle", [] { return Find("LeaveSheet") != nullptr; });
    EXPECT_FALSE(Find("Watch"));
}

}  // namespace
}  // namespace zarn::history
