#include <random>
#include <thread>

#include "client/gui/testing/Pressable.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/road/testing/HandsTest.h"
#include "platform/testing/SettingOr.h"

// A player who waits for nothing: he presses on while requests are under way, with servers that take their
// time, a phone that is short of memory, and a game that is left or closed at any moment.
//
//     HASTE_SEED=7 HASTE_ACTS=1000 build/test/client_road_tests --gtest_filter=HastyHandsTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr std::string_view kSlow = "(the servers take their time)";
constexpr std::string_view kLowMemory = "(memory runs low)";
constexpr std::string_view kLeave = "(the game is left, or the player comes back)";

class HastyHandsTest : public HandsTest {
 protected:
    bool Perform(const std::string& act) override {
        Application& application = Client->Application;
        if (act == kSlow) {
            Interfere({.OnMessage = [](server::Connection&, Message&) {
                std::this_thread::sleep_for(50ms);
                return false;
            }});
        } else if (act == kLowMemory) {
            application.ReportLowMemory();
        } else if (act == kLeave) {
            m_isAway = !m_isAway;
            application.SetPaused(m_isAway);
        } else {
            return HandsTest::Perform(act);
        }
        return true;
    }

    void Hurry(std::mt19937& chance) {
        std::string act;
        Expect("something to do", [&] { return !(act = Choose(chance)).empty(); });
        Note(act);
        Perform(act);
        for (unsigned frame = chance() % 6; frame > 0; --frame) {
            Client->Loop.RunFrame(Seconds(0.05));
            std::this_thread::sleep_for(2ms);
        }
        if (!Client->Application.IsQuitting()) return;
        m_isAway = false;
        StartClient(&InstallMainScene);
    }

    /// Empty while there is nothing to press.
    std::string Choose(std::mt19937& chance) const {
        if (m_isAway) return std::string(kLeave);
        std::vector<Pressable> all = AllPressable();
        std::erase_if(all, [](const Pressable& one) { return one.Object->GetComponent<UIWaitingWindow>(); });
        const Pressable* const target = AnyReachable(all, chance);
        constexpr std::string_view kEvents[] = {kSlow, kSlow, kLowMemory, kLeave, kCut, kClient};
        const int dice = static_cast<int>(chance() % 200);
        if (dice < std::ssize(kEvents) && (target || chance() % 50 == 0)) return std::string(kEvents[dice]);
        if (!target) return "";
        return dice < 25 ? std::string(kBack) : std::string(dice < 50 ? kTwice : "") + target->Name;
    }

    /// Back from wherever the haste has led.
    void Calm() override {
        Interfere();
        if (m_isAway) Perform(std::string(kLeave));
        Do(std::string(kBack));
    }

    bool m_isAway = false;
};

TEST_F(HastyHandsTest, WhoeverWaitsForNothingLeavesTheGameSound) {
    std::mt19937 chance = PlayerOf("HASTE_SEED");
    Play(SettingOr("HASTE_ACTS", 120), 40, [&](int) { Hurry(chance); });
}

}  // namespace
}  // namespace zarn
