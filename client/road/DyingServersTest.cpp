#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/battle/entry/connector/BattleConnector.h"
#include "client/battle/entry/connector/BattleRun.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/elements/UI.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/net/messages/IServerMessagesService.h"
#include "platform/testing/SettingOr.h"
#include "shared/protocol/inbox/InboxMessages.h"

// The servers die while a player is on the way into the game, into a battle or back, and start again with
// what they have kept. Whoever then presses what the screen offers must come to a main screen that works.
//
//     DEATHS=99 build/test/client_road_tests --gtest_filter=DyingServersTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;
using Context = view::ClientBattleContext;

/// Where the player is when he sets out.
enum class From { MainScreen, Logon, UnfinishedBattle };

struct Death {
    const char* Name;
    std::function<bool()> IsDue;
    From Start = From::MainScreen;
};

/// At a step that the loading screen shows.
Death At(const char* state, From start = From::MainScreen) {
    return {state, [state] { return ClientContext::LoadingStatus().CurrentStateFullName() == state; }, start};
}

bool IsInBattle() { return Context::BattleState() == view::BattleState::Run && Context::CurrentTick() > 5; }

/// The views have seen the end, and wait for the servers to say so, too.
bool HasJustEnded() {
    if (!IsInBattle() || !Context::NetworkConnector || !Context::NetworkConnector->BattleRun) return false;
    Context::NetworkConnector->BattleRun->ClientLogicBattleFinishNotify();
    return true;
}

const Death kDeaths[] = {
    // What has gone wrong once comes first.
    {"at the end of a battle", &HasJustEnded},
    {"while the victory is shown", [] { return UI::Instance() && net::TestLogon::Find("Result"); }},
    At("ClientLogonLoadingStatus.OnlineProfile", From::Logon),
    {"in a battle", &IsInBattle},
    At("ClientReturnFromBattleLoadingStatus.ReturnFromBattle"),

    At("ClientLogonLoadingStatus.ChooseRegion", From::Logon),
    At("ClientLogonLoadingStatus.ConnectToPrivateServer", From::Logon),
    At("ClientLogonLoadingStatus.Login", From::Logon),
    At("ClientLogonLoadingStatus.LoadAllDictionaries", From::Logon),
    At("ClientLogonLoadingStatus.Localization", From::Logon),
    At("ClientLogonLoadingStatus.TimeSynchronization", From::Logon),
    At("ClientLogonLoadingStatus.PingBattleHosts", From::Logon),
    At("ClientLogonLoadingStatus.ReadyToAct", From::Logon),
    {"while an opponent is looked for",
     [] { return UI::Instance() && net::TestLogon::Find("CancelMatching"); }},
    At("ClientBattleLoadingStatus.LoadingBattleEntity"),
    At("ClientBattleLoadingStatus.Connection"),
    At("ClientBattleLoadingStatus.Login"),
    At("ClientBattleLoadingStatus.LoadBattleSnapshotResource", From::UnfinishedBattle),
    At("ClientBattleLoadingStatus.WaitConnectionOtherPlayers"),
    At("ClientBattleLoadingStatus.TimeSynchronization"),
    At("ClientBattleLoadingStatus.BattleSceneAwake"),
    At("ClientBattleLoadingStatus.WaitForServerReadiness"),
    At("ClientBattleLoadingStatus.WaitToSynchroStartBattle"),
    At("ClientReturnFromBattleLoadingStatus.SwitchToMainScene"),
    At("ClientReturnFromBattleLoadingStatus.MainSceneAwake"),
};

class DyingServersTest : public TestMainScene {
 protected:
    DyingServersTest() { ExpectedErrors = testing::_; }

    /// Presses what leads on, if there is anything: through dialogs, into a battle where one is wanted, and
    /// out of it.
    bool PressOn(bool wantsBattle) {
        if (!UI::Instance()) return false;
        for (const char* name : {"button_action", "LeaveSheet", "Accept", "Continue"}) {
            if (Press(PathTo(name))) return true;
        }
        if (IsInBattle()) return PressBack(), true;
        return wantsBattle && IsInMain() && !Find("CancelMatching") && Press(PathTo("Pvp"));
    }

    /// Time passes faster where nothing happens, so that the client's longest waits come to their end.
    void PressOnUntil(const char* what, bool wantsBattle, const std::function<bool()>& isReached) {
        constexpr Seconds kQuiet(3), kJump(5);
        Seconds lastAct = Client->Loop.Now(FrameClock::Real);
        Expect(what, [&] {
            const Seconds now = Client->Loop.Now(FrameClock::Real);
            if (PressOn(wantsBattle)) lastAct = now;
            if (now - lastAct > kQuiet) {
                Skip(kJump);
                lastAct = Client->Loop.Now(FrameClock::Real);
            }
            return isReached();
        });
    }

    /// False where the moment has passed between two frames, and the player is at rest.
    bool Meet(const Death& death) {
        const bool wantsBattle = death.Start == From::MainScreen;
        if (death.Start == From::UnfinishedBattle) PressOnUntil("battle", true, &IsInBattle);
        if (!wantsBattle) StartClient(&InstallMainScene);
        bool isDue = false;
        PressOnUntil(death.Name, wantsBattle, [&] {
            isDue = death.IsDue();
            return isDue || (!wantsBattle && IsMainScreenFree());
        });
        return isDue;
    }

    /// For some seconds of the client's time there are none.
    void LetServersDie(Seconds time) {
        constexpr Seconds kStep(0.5);
        Servers.reset();
        for (Seconds passed(0); passed < time; passed += kStep) {
            RunFor(30ms);
            PressOn(false);
            Skip(kStep);
        }
        RestartServers();
    }

    bool IsMainScreenFree() {
        const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene();
        return IsInMain() && !PathTo("Settings").empty() && !UILoadingWindow::Instance() &&
               !(waiting && waiting->Object().IsActive()) &&
               !Get<queue::ReactiveRewardsStorage>().IsDequeuingNow().Value();
    }

    void ExpectUsableMainScreen() {
        PressOnUntil("free main screen", false, [this] { return IsMainScreenFree(); });
        const auto answer =
            Get<net::IServerMessagesService>().SendNotMandatoryAndReceiveAsync<GetInboxAnswer>(
                New<GetInboxRequest>(), {});
        Expect("answer", [&] { return answer.IsDone(); });
        EXPECT_NO_THROW(answer.Result());
        Tap("Settings");
        Expect("settings", [] { return Find("Close"); });
        Tap("Close");
    }
};

TEST_F(DyingServersTest, WhoeverPressesOnComesToAMainScreenThatWorks) {
    constexpr int kUsual = 3;
    StartAtMainScreen();
    for (const Death& death :
         std::span(kDeaths).first(std::min<std::size_t>(SettingOr("DEATHS", kUsual), std::size(kDeaths)))) {
        SCOPED_TRACE(death.Name);
        for (int misses = 0; !Meet(death);) ASSERT_LT(++misses, 10);
        LetServersDie(Seconds(5));
        ExpectUsableMainScreen();
        if (HasFailure()) return;
    }
}

}  // namespace
}  // namespace zarn
