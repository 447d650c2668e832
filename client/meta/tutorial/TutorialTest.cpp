#include "client/app/config/ClientContext.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "server/testing/TestOutcome.h"

namespace zarn::tutorial {
namespace {

class TutorialTest : public TestMainScene {
 protected:
    void Settle(int seconds) { Client->Loop.RunFrames(seconds * 10, Seconds(0.1)); }
    std::string Task() {
        const TutorialTaskPtr task = Get<TutorialProgressRepository>().ActiveTask().Value();
        return task ? task->Name : "";
    }
    void WinMission(const char* name) {
        Servers->Within([&](server::GameServer& server) {
            server.TakeOutcome(
                server::MakeOutcomeOfMission(*server.PlayerOf(ClientContext::AccountId()), name, 3));
        });
    }
};

TEST_F(TutorialTest, ANewPlayerIsLedFromTheFirstMissionToTheFirstDuelAndTheArmy) {
    LooksAtResults = true;
    StartAtMainScreen();
    EXPECT_EQ(Task(), "task_1_first_mission");
    WinMission("tutorial");
    Expect("result", [] { return Find("Continue") != nullptr; }, Seconds(60));
    Expect("end of the counting", [] { return !Find("Skip"); });
    Tap("Continue");
    Expect("head", [this] {
        if (Find("Portrait")) return true;
        if (Find("Close")) Tap("Close");  // the gifts of the day come first
        return false;
    });
    Settle(3);
    LookAtScreen(*Client, "tutorial-head");
    for (int tap = 0; tap < 10 && Find("Portrait"); ++tap) {
        Tap("Next");
        Settle(2);
    }
    EXPECT_FALSE(Find("Portrait"));
    EXPECT_EQ(Task(), "task_3_first_duel");
    Expect("hand", [] { return Find("Hand") != nullptr; });
    Settle(1);
    LookAtScreen(*Client, "tutorial-hand");
}

}  // namespace
}  // namespace zarn::tutorial
