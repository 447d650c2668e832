/*
 * Plays two scenes of a player's start with the real main scene installed. A new player is led
 * from the terms straight into the first mission, while one who has already started it reaches the
 * main screen and goes through matching, battle and back. Both tests end by asking that no error
 * was logged.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/shell/SceneUtils.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/net/logon/testing/TestLogon.h"

namespace zarn {
namespace {

using Battlefield = view::ClientBattleContext;

class MainSceneTest : public net::TestLogon {
 protected:
    /// On a busy machine, loading a battle takes longer than one wait.
    bool Reach(const std::function<bool()>& condition) {
        // Up to four waits of RunUntil's default patience; the first success ends them. A
        // condition that comes true in the third wait still gives true.
        for (int wait = 0; wait < 4; ++wait) {
            if (RunUntil(condition)) return true;
        }
        return false;
    }
    // The main scene alone is not enough: the loading window may still cover it, and the button is
    // needed for the next tap.
    static bool ShowsMainScreen() { return IsInMain() && !UILoadingWindow::Instance() && Find("Pvp"); }
    static bool ShowsBattle() {
        return SceneUtils::IsActiveScene(ZarnScene::Battle) &&
               Battlefield::BattleState() == view::BattleState::Run && !UILoadingWindow::Instance();
    }
    void AcceptTerms() {
        ASSERT_TRUE(Reach([] { return IsInMain() && Find("Accept"); }));
        Tap("Accept");
    }
};

TEST_F(MainSceneTest, ANewPlayerGoesFromTheTermsIntoTheFirstMission) {
    StartClient(&InstallMainScene);
    AcceptTerms();
    ASSERT_TRUE(Reach(&ShowsBattle)) << Logged(DebugLevel::Warning);
    LookAt("first-mission");
    EXPECT_TRUE(ClientPrefs::Instance().GetKey(PrefKeysB::FirstMissionStarted, false));
    EXPECT_EQ(Logged(DebugLevel::Error), "");
}

TEST_F(MainSceneTest, AMatchingIsCancelledAndTheNextLeadsThroughABattleBackToTheMainScreen) {
    StartClient([] {
        InstallMainScene();
        // Set before the first frame, so that accepting the terms leads to the main screen and not
        // into the first mission.
        ClientPrefs::Instance().SetKey(PrefKeysB::FirstMissionStarted, true);
    });
    AcceptTerms();
    ASSERT_TRUE(Reach([] { return ShowsMainScreen() && !Find("Accept"); })) << Logged(DebugLevel::Warning);
    const std::string session = ClientContext::SessionId();

    Tap("Pvp");
    ASSERT_TRUE(Find("CancelMatching")) << Logged(DebugLevel::Warning);
    Tap("CancelMatching");
    ASSERT_TRUE(Reach([] { return !Find("CancelMatching"); }));
    ASSERT_TRUE(ShowsMainScreen());
    Tap("Pvp");
    LookAt("matching");
    ASSERT_TRUE(Reach(&ShowsBattle)) << Logged(DebugLevel::Warning);

    // Ends the battle at once, without playing it.
    view::AICommandHelper::SendSideSurrender();
    ASSERT_TRUE(Reach(&ShowsMainScreen)) << Logged(DebugLevel::Warning);
    LookAt("back");
    // Coming back from a battle must not have logged the player in anew.
    EXPECT_EQ(ClientContext::SessionId(), session);
    EXPECT_EQ(Logged(DebugLevel::Error), "");
}

}  // namespace
}  // namespace zarn
