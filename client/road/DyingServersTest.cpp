#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/battle/entry/connector/BattleConnector.h"
#include "client/battle/entry/connector/BattleRun.h"
#include "client/battle/logic/ClientBattleContext.h"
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
// This visits all steps of those ways, or all from the twentieth on:
//
//     DEATHS=99 build/test/client_road_tests --gtest_filter=DyingServersTest.*
//     DEATHS=99 FIRST_DEATH=20 build/test/client_road_tests --gtest_filter=DyingServersTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;
using Context = view::ClientBattleContext;

/// What the player is up to. Who resumes a battle has closed the game in the middle of it.
ENUM(Way, Duel, Mission, Logon, Resumption)

/// What the main scene has for it, the last button first.
std::vector<const char*> ButtonsOf(Way way) {
    if (way == Way::Duel) return {"Pvp"};
    if (way == Way::Mission) return {"Start", "Campaign"};
    return {};
}

struct Death {
    std::string Name;
    std::function<bool()> IsDue;
    Way On = Way::Duel;
};

std::string CurrentStep() { return ClientContext::LoadingStatus().CurrentStateFullName(); }
/// At a step that the loading screen shows.
Death At(const std::string& step, Way way) {
    return {step, [step] { return CurrentStep() == step; }, way};
}

bool IsInBattle() { return Context::BattleState() == view::BattleState::Run && Context::CurrentTick() > 5; }

/// The views have seen the end, and wait for the servers to say so, too.
bool HasJustEnded() {
    if (!IsInBattle() || !Context::NetworkConnector || !Context::NetworkConnector->BattleRun) return false;
    Context::NetworkConnector->BattleRun->ClientLogicBattleFinishNotify();
    return true;
}

/// What has gone wrong once.
const Death kDeaths[] = {
    {"at the end of a battle", &HasJustEnded},
    {"while the victory is shown", [] { return net::TestLogon::Find("Result") != nullptr; }},
    At("ClientLogonLoadingStatus.OnlineProfile", Way::Logon),
    At("ClientBattleLoadingStatus.TimeSynchronization", Way::Mission),
};

/// To meet one.
constexpr int kTries = 10;

class DyingServersTest : public TestMainScene {
 protected:
    DyingServersTest() { ExpectedErrors = testing::_; }

    /// Presses what leads on, if there is anything: through dialogs, into a battle where one is wanted, and
    /// out of it.
    bool PressOn(std::optional<Way> way) {
        for (const char* name : {"button_action", "LeaveSheet", "Accept", "Continue"}) {
            if (Press(PathTo(name))) return true;
        }
        if (Find("button_action")) return false;  // the dialog is still opening, and back would close it
        if (IsInBattle()) return PressBack(), true;
        if (!way || !IsInMain() || Find("CancelMatching")) return false;
        return std::ranges::any_of(ButtonsOf(*way), [this](const char* name) { return Press(PathTo(name)); });
    }

    /// Time passes faster where nothing happens, so that the client's longest waits come to their end.
    void PressOnUntil(const std::string& what, std::optional<Way> way,
                      const std::function<bool()>& isReached) {
        constexpr Seconds kQuiet(3), kJump(5);
        Seconds lastAct = Client->Loop.Now(FrameClock::Real);
        Expect(what.c_str(), [&] {
            if (isReached()) return true;
            const Seconds now = Client->Loop.Now(FrameClock::Real);
            if (PressOn(way)) lastAct = now;
            if (now - lastAct > kQuiet) {
                Skip(kJump);
                lastAct = Client->Loop.Now(FrameClock::Real);
            }
            return false;
        });
    }

    void SetOut(Way way) {
        if (way == Way::Resumption) PressOnUntil("battle", Way::Duel, &IsInBattle);
        if (way == Way::Resumption || way == Way::Logon) StartClient(&InstallMainScene);
    }

    /// From the first step to the free main screen, or to where `isEnough`, which is asked after each frame.
    void Go(Way way, const std::string& what, const std::function<bool()>& isEnough) {
        SetOut(way);
        bool hasFought = way == Way::Logon;
        PressOnUntil(what, way, [&] {
            if (isEnough()) return true;
            hasFought = hasFought || IsInBattle();
            return hasFought && IsMainScreenFree();
        });
    }

    /// False where the moment has passed between two frames.
    bool Meet(const Death& death) {
        bool isDue = false;
        Go(death.On, death.Name, [&] { return isDue = death.IsDue(); });
        return isDue;
    }

    /// Those at which frames end.
    std::vector<std::string> StepsOf(Way way) {
        std::vector<std::string> steps;
        Go(way, "end of the way", [&] {
            if (std::ranges::count(steps, CurrentStep()) == 0) steps.push_back(CurrentStep());
            return false;
        });
        return steps;
    }

    std::vector<Death> Deaths(int count) {
        std::vector<Death> deaths(std::begin(kDeaths), std::end(kDeaths));
        if (count > std::ssize(deaths)) {
            for (const Way way : {Way::Duel, Way::Mission, Way::Logon, Way::Resumption}) {
                for (const std::string& step : StepsOf(way)) deaths.push_back(At(step, way));
            }
        }
        deaths.resize(std::min<std::size_t>(count, deaths.size()));
        return deaths;
    }

    /// For some seconds of the client's time there are none.
    void LetServersDie(Seconds time) {
        constexpr Seconds kStep(0.5);
        Servers.reset();
        for (Seconds passed(0); passed < time; passed += kStep) {
            RunFor(30ms);
            PressOn(std::nullopt);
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
        PressOnUntil("free main screen", std::nullopt, [this] { return IsMainScreenFree(); });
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
    StartAtMainScreen();
    const std::vector<Death> deaths = Deaths(SettingOr("DEATHS", std::size(kDeaths)));
    for (std::size_t i = SettingOr("FIRST_DEATH", 0); i < deaths.size() && !HasFailure(); ++i) {
        SCOPED_TRACE(fmt::format("{}: {}", i, deaths[i].Name));
        if (deaths.size() > std::size(kDeaths)) {
            fmt::print("{}: {} ({})\n", i, deaths[i].Name, deaths[i].On);
            std::fflush(stdout);
        }
        bool isMet = false;
        for (int tries = 0; tries < kTries && !isMet; ++tries) isMet = Meet(deaths[i]);
        if (!isMet && i >= std::size(kDeaths)) continue;  // a step that is shorter than most frames
        ASSERT_TRUE(isMet);
        LetServersDie(Seconds(5));
        ExpectUsableMainScreen();
    }
}

}  // namespace
}  // namespace zarn
