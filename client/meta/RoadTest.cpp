/*
 * Walks through the client as a player would, from the first start through battles and back to the
 * main screen. Expect is the step that the tests are built from: it runs the client until
 * something is there, draws it, or ends the test. Larger steps such as BeginFirstMission and
 * FightAndGiveUp are made of it and leave the client where the next one can begin.
 */
#include <malloc.h>

#include "client/app/config/ClientContext.h"
#include "client/app/shell/SceneUtils.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/HintFollower.h"
#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/net/logon/testing/TestLogon.h"
#include "platform/ui/TextLabel.h"

// The way of a player through the whole client, over real sockets and by pointer events alone.

/// The sanitizers bring it along, with an allocator of their own.
extern "C" [[gnu::weak]] std::size_t __sanitizer_get_current_allocated_bytes();

namespace zarn {
namespace {

using namespace std::chrono_literals;
using Battle = view::ClientBattleContext;

constexpr auto kTickLength = 20ms;

// The weak symbol has a null address in a build without sanitizers, and the count then comes from
// glibc's malloc.
std::size_t MemoryInUse() {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes()
                                                   : mallinfo2().uordblks;
}

class RoadTest : public net::TestLogon {
 protected:
    explicit RoadTest(server::Milliseconds waitForOpponent = 0ms)
        : TestLogon({.WaitForOpponent = waitForOpponent, .TickLength = kTickLength}) {
        // A static value, set to the servers' tick length of 20 before a client starts. The
        // destructor puts the default back for later tests.
        view::LogicExecutor::StartingProcessLogicTimeout = kTickLength.count();
    }
    ~RoadTest() override {
        // Checked here, it holds for every test of this fixture. The log belongs to the base class
        // and is still alive at this point.
        EXPECT_EQ(Logged(DebugLevel::Error), "");
        view::LogicExecutor::StartingProcessLogicTimeout = view::LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    }

    static bool IsLoading() {
        return UILoadingWindow::Instance() && UILoadingWindow::Instance()->Object().IsActive();
    }

    void Expect(const char* what, const std::function<bool()>& condition, Seconds patience = 90s) {
        // Throws instead of using ASSERT_TRUE, which would leave only this helper and let the test
        // go on.
        if (!RunUntil(condition, patience)) throw TimeoutException(fmt::format("There is no {}", what));
        LookAt(what);
    }
    void ExpectMainScreen() {
        Expect("main screen", [] { return IsInMain() && Find("Pvp") && !IsLoading(); });
    }
    void ExpectBattle() {
        Expect("battle", [] {
            // The state can be Run before a tick has been counted, so one tick is asked for as
            // well.
            return Battle::BattleState() == view::BattleState::Run && Battle::CurrentTick() > 0 &&
                   !IsLoading();
        });
    }

    void BeginFirstMission() {
        StartClient(&InstallMainScene);
        Expect("terms notice", [] { return IsInMain() && Find("Accept"); });
        Tap("Accept");
        ExpectBattle();
    }

    void Surrender() {
        // Each check that finds no button presses Escape for one frame. Looking for the button
        // first keeps a further Escape from going out once the question is open.
        Expect("question", [this] {
            if (Find("button_action")) return true;
            Client->Input.KeyDown(Key::Escape);
            Client->Loop.RunFrame();
            Client->Input.KeyUp(Key::Escape);
            return false;
        });
        Tap("button_action");
        ExpectMainScreen();
    }

    void FightAndGiveUp() {
        Tap("Pvp");
        ExpectBattle();
        Surrender();
    }
};

TEST_F(RoadTest, ANewPlayerWinsTheFirstMissionAndComesBackAsTheSame) {
    BeginFirstMission();
    const auto account = ClientContext::AccountId();
    view::HintFollower player([this] { RunFor(Seconds(0.001)); });
    // The comma runs the player's next step before each check, so waiting and playing are one
    // loop.
    Expect("victory", [&] { return player.Follow(), Find("Result") != nullptr; }, 400s);
    EXPECT_EQ(Find("Result")->GetComponentInChildren<TextLabel>()->GetText(),
              Localized(LocalizationStringIds::WIN_CAPS));
    ExpectMainScreen();

    // The new client uses the same data folder, so it must keep the account and not ask for the
    // terms again.
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    EXPECT_EQ(ClientContext::AccountId(), account);
    EXPECT_FALSE(Find("Accept"));
}

TEST_F(RoadTest, RoundsIntoABattleAndBackTakeNoMemory) {
    BeginFirstMission();
    Surrender();
    FightAndGiveUp();
    // Measured after one whole fight, so that what is loaded once and kept is already counted.
    const std::size_t afterFirst = MemoryInUse();
    for (int round = 2; round <= 10; ++round) FightAndGiveUp();
    // Nine more rounds may add less than a twentieth: from 200 MB, the end has to stay below 210
    // MB.
    EXPECT_LT(MemoryInUse(), afterFirst + afterFirst / 20);
}

class WaitingRoadTest : public RoadTest {
 protected:
    // The servers wait eight seconds for an opponent, which leaves time to cancel; with the
    // default of zero the matching could be over first.
    WaitingRoadTest() : RoadTest(8s) {}
};

TEST_F(WaitingRoadTest, AMatchingIsCancelledAndTheNextLeadsThroughABattleBackInTheSameSession) {
    BeginFirstMission();
    Surrender();
    const std::string session = ClientContext::SessionId();
    Tap("Pvp");
    Expect("matching", [] { return Find("CancelMatching"); });
    Tap("CancelMatching");
    Expect("end of the matching",
           [] { return IsInMain() && !Find("CancelMatching") && !Find("MatchingTitle"); });
    FightAndGiveUp();
    EXPECT_EQ(ClientContext::SessionId(), session);
}

}  // namespace
}  // namespace zarn
