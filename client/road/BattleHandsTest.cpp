#include <random>
#include <thread>

#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/testing/Pressable.h"
#include "client/road/testing/HandsTest.h"
#include "platform/testing/SettingOr.h"

// A player who does anything in his battles: presses whatever can be pressed, taps and drags on the map,
// gives up, leaves the game for a moment, or loses the line.
//
//     BATTLE_SEED=7 BATTLE_ACTS=1000 build/test/client_road_tests --gtest_filter=BattleHandsTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;

class BattleHandsTest : public HandsTest {
 protected:
    static bool IsInBattle() { return view::ClientBattleContext::BattleState() == view::BattleState::Run; }

    void EnterBattle() {
        GoHome();
        const bool isDuel = m_chance() % 2 == 0;
        Note(isDuel ? "(a duel)" : "(a mission)");
        // News may come first.
        const auto buttons = isDuel ? std::vector{"button_action", "Continue", "Take", "Pvp"}
                                    : std::vector{"button_action", "Continue", "Take", "Start", "Campaign"};
        Expect("battle", [&] {
            if (IsInMain() && !Find("CancelMatching"))
                std::ranges::any_of(buttons, [this](const char* button) { return Press(PathTo(button)); });
            return IsInBattle();
        });
    }

    Vector2 AnyPoint() {
        const auto within = [&](int size) { return static_cast<float>(m_chance() % size); };
        return {within(Client->Screen.Width()), within(Client->Screen.Height())};
    }

    void Drag(Vector2 from, Vector2 to, int frames) {
        Client->Input.PointerDown(0, from);
        RunFrames(1);
        for (int frame = 1; frame <= frames; ++frame) {
            Client->Input.PointerMove(0, Mix(from, to, static_cast<float>(frame) / frames));
            RunFrames(1);
        }
        Client->Input.PointerUp(0, to);
        RunFrames(1);
    }
    void RunFrames(int count) {
        for (int frame = 0; frame < count; ++frame) {
            Client->Loop.RunFrame(Seconds(0.03));
            std::this_thread::sleep_for(2ms);
        }
    }

    void Act() {
        const int dice = static_cast<int>(m_chance() % 100);
        if (dice < 55) {
            std::vector<Pressable> all = AllPressable();
            const Pressable* const target = AnyReachable(all, m_chance);
            if (!target) return RunFrames(5);
            Note(target->Name);
            Press(std::string(target->Name));
        } else if (dice < 58) {
            Note(std::string(kBack));
            PressBack();
        } else if (dice < 60) {
            Note(std::string(kCut));
            Perform(std::string(kCut));
        } else if (dice < 62) {
            Note("(the game is left for a moment)");
            Client->Application.SetPaused(true);
            RunFrames(static_cast<int>(m_chance() % 30));
            Client->Application.SetPaused(false);
        } else {
            const Vector2 from = AnyPoint();
            const bool isTap = dice < 82;
            const Vector2 to = isTap ? from : AnyPoint();
            Note(fmt::format("({} {:.0f},{:.0f} {:.0f},{:.0f})", isTap ? "tap" : "drag", from.x, from.y, to.x,
                             to.y));
            Drag(from, to, isTap ? 0 : 4);
        }
        RunFrames(static_cast<int>(m_chance() % 8));
    }

    std::mt19937 m_chance{static_cast<unsigned>(SettingOr("BATTLE_SEED", 1))};
};

TEST_F(BattleHandsTest, WhateverIsDoneInABattleLeavesTheGameSound) {
    const int acts = SettingOr("BATTLE_ACTS", 80);
    Play(acts, acts, [&](int) {
        if (Client->Application.IsQuitting() || IsInMain()) EnterBattle();
        Act();
    });
}

}  // namespace
}  // namespace zarn
