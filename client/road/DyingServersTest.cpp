#include "client/battle/entry/connector/BattleConnector.h"
#include "client/battle/entry/connector/BattleRun.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/road/testing/WaysTest.h"
#include "platform/testing/SettingOr.h"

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

class DyingServersTest : public WaysTest {
 protected:
    /// The views have seen the end, and wait for the servers to say so, too.
    static bool HasJustEnded() {
        if (!IsInBattle() || !Context::NetworkConnector || !Context::NetworkConnector->BattleRun)
            return false;
        Context::NetworkConnector->BattleRun->ClientLogicBattleFinishNotify();
        return true;
    }

    /// What has gone wrong once.
    static std::vector<Moment> KnownDeaths() {
        return {{"at the end of a battle", &HasJustEnded},
                {"while the victory is shown", [] { return net::TestLogon::Find("Result") != nullptr; }},
                At("ClientLogonLoadingStatus.OnlineProfile", Way::Logon),
                At("ClientBattleLoadingStatus.TimeSynchronization", Way::Mission)};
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
};

TEST_F(DyingServersTest, WhoeverPressesOnComesToAMainScreenThatWorks) {
    StartAtMainScreen();
    std::vector<Moment> deaths = KnownDeaths();
    const std::size_t known = deaths.size(), count = SettingOr("DEATHS", static_cast<int>(known));
    if (count > known) std::ranges::move(AllSteps(), std::back_inserter(deaths));
    for (std::size_t i = SettingOr("FIRST_DEATH", 0); i < std::min(count, deaths.size()) && !HasFailure();
         ++i) {
        SCOPED_TRACE(fmt::format("{}: {}", i, deaths[i].Name));
        if (count > known) {
            fmt::print("{}: {} ({})\n", i, deaths[i].Name, deaths[i].On);
            std::fflush(stdout);
        }
        const bool isMet = Meet(deaths[i]);
        if (!isMet && i >= known) continue;  // a step that is shorter than most frames
        ASSERT_TRUE(isMet);
        LetServersDie(Seconds(5));
        ExpectUsableMainScreen();
    }
}

}  // namespace
}  // namespace zarn
