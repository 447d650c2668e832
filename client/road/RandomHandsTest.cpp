#include <fstream>
#include <random>

#include "client/app/config/ClientContext.h"
#include "client/gui/testing/Pressable.h"
#include "client/road/testing/HandsTest.h"
#include "platform/testing/SettingOr.h"
#include "server/game/GameServer.h"

// A player who presses whatever can be pressed, in the whole main scene and against the real servers. Now and
// then he presses it twice, or something else at the same moment with the other thumb.
//
//     HANDS_SEED=7 HANDS_ACTS=1000 build/test/client_road_tests --gtest_filter=RandomHandsTest.*
//
// A failure tells what was done, one act after the other. HANDS_LIST=FILE does just that again, and then
// looks whether all is well: leave out acts as long as it still fails. In a release build that is more than
// five acts a second.

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr std::string_view kNextDay = "(a day passes)";
constexpr std::string_view kServers = "(the servers start again)";

/// What is to be done; nothing leaves it to chance.
std::vector<std::string> ListToRepeat() {
    const char* const file = std::getenv("HANDS_LIST");
    std::vector<std::string> acts;
    if (!file) return acts;
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) acts.push_back(line);
    return acts;
}

class RandomHandsTest : public HandsTest {
 protected:
    bool Perform(const std::string& act) override {
        if (act == kNextDay) {
            // The game is closed meanwhile: its clock cannot follow such a jump.
            Client->Application.Quit();
            Servers->Within([](server::GameServer& server) { server.Calendar.MoveOn(24h); });
        } else if (act == kServers) {
            PressOnWithOtherServers();
        } else {
            return HandsTest::Perform(act);
        }
        return true;
    }

    /// They know no session any more, and the player logs on again.
    void PressOnWithOtherServers() {
        const std::string session = ClientContext::SessionId();
        RestartServers();
        Expect("next session", [&] {
            Press(PathTo("button_action"));
            const bool isNew = IsInMain() && ClientContext::SessionId() != session;
            return isNew || Client->Application.IsQuitting();  // a dialog had asked about that
        });
        ForgetLog();
    }

    std::string Choose(std::mt19937& chance) {
        switch (const int dice = static_cast<int>(chance() % 300)) {
            case 0:
                return std::string(kCut);
            case 1:
                return std::string(kNextDay);
            case 2:
                return std::string(kServers);
            case 3:
                return std::string(kClient);
            default:
                std::vector<Pressable> all = AllPressable();
                const Pressable* const target = dice < 30 ? nullptr : AnyReachable(all, chance);
                if (!target) return std::string(kBack);
                const std::string name = target->Name;
                if (dice < 45) return std::string(kTwice) + name;
                return dice < 60 ? name + std::string(kWith) + AnyReachable(all, chance)->Name : name;
        }
    }
};

TEST_F(RandomHandsTest, WhateverIsPressedLeavesTheGameSound) {
    // The way home is on the list, too.
    if (const std::vector<std::string> list = ListToRepeat(); !list.empty())
        return Play(std::ssize(list), std::ssize(list), [&](int act) { Do(list[act]); });
    std::mt19937 chance = PlayerOf("HANDS_SEED");
    Play(SettingOr("HANDS_ACTS", 40), 25, [&](int) { Do(Choose(chance)); });
}

TEST_F(RandomHandsTest, WhatWentWrongOnceIsRight) {
    static constexpr std::string_view kRegressions[] = {
        // The game ends while the shop comes in.
        "Root/TopLayer/BottomBar/Buttons/Shop", kClient,
        // Two taps ask for an advertisement.
        "Root/TopLayer/BottomBar/Buttons/BattlePass",
        "twice Root/BottomLayer/Screen/Progress/WatchAd/Button"};
    Play(std::size(kRegressions), std::size(kRegressions), [this](int act) {
        // What is to be pressed may still be on its way.
        Expect("button", [&] { return Do(std::string(kRegressions[act])); });
    });
}

}  // namespace
}  // namespace zarn
