#include <random>
#include <regex>
#include <thread>

#include "client/battle/input/handlers/AICommandVisualizerHelper.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/gui/testing/Pressable.h"
#include "client/road/testing/HandsTest.h"
#include "platform/tasks/FrameTime.h"
#include "platform/testing/SettingOr.h"
#include "platform/ui/UiTree.h"

// A player who does anything in his battles: presses whatever can be pressed, taps and drags on the map,
// gives up, leaves the game for a moment, or loses the line. His hand is a person's: it rests on what it
// presses, rolls a little, and every fifth time it presses twice. Whatever it does,
//  - nobody gives an order but he, by a press of that moment,
//  - an order is for what he has pressed: the second press of two buys, casts and sends nobody, and neither
//    do two fingers that zoom,
//  - soldiers who are sent somewhere go at once.
//
//     BATTLE_SEED=7 BATTLE_ACTS=1000 build/test/client_road_tests --gtest_filter=BattleHandsTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;

class BattleHandsTest : public HandsTest {
 protected:
    static bool IsInBattle() { return view::ClientBattleContext::BattleState() == view::BattleState::Run; }
    float Chance(float from, float to) { return std::uniform_real_distribution(from, to)(m_chance); }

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
        m_orders = view::AICommandHelper::CommandSent.Subscribe(this, &BattleHandsTest::OnOrder);
    }

    /// What lies under the point, from the canvas down.
    static std::string PathAt(Vector2 point) {
        std::string path;
        const SceneObject* const topmost = TopmostAt(point);
        for (const Transform* at = topmost ? &topmost->GetTransform() : nullptr; at; at = at->Parent())
            path = at->Object().Name + "/" + path;
        return path;
    }

    /// Those that cost something, or send somebody: each with what the player can mean it by.
    void OnOrder(const AIComm& order) {
        static const std::pair<std::regex, std::regex> kMeans[] = {
            {std::regex("AICommScroll"), std::regex("Battlefield|ItemSelector")},
            {std::regex("AICommHeroAbility.*"), std::regex("Battlefield|HeroGroup")},
            {std::regex("AICommUnits(Move|Bombard|Patrol.*)"), std::regex("Battlefield|HeroGroup")},
            {std::regex("AICommBuSet"), std::regex("PlaceOk|BuildEntity")},
            {std::regex("AICommBuyUnit"), std::regex("UnitEntity|Hero")},
            {std::regex("AICommAdventureUnit.*"), std::regex("CardBuilder")},
        };
        const std::string name(order.recordType().Name);
        for (const auto& [kind, place] : kMeans) {
            if (!std::regex_match(name, kind)) continue;
            ++m_ordered;
            EXPECT_TRUE(std::regex_search(m_pressed, place)) << name << " after a press on " << m_pressed;
            EXPECT_LT(UnscaledTime() - m_released, Seconds(1)) << name << " long after " << m_pressed;
        }
    }

    Vector2 AnyPoint() {
        const auto within = [&](int size) { return static_cast<float>(m_chance() % size); };
        return {within(Client->Screen.Width()), within(Client->Screen.Height())};
    }

    /// The ground, with soldiers who would go there.
    static bool MeansToSendSomebody(Vector2 point) {
        if (!IsInBattle() || view::AICommandVisualizerHelper::ForcedMoveDisable ||
            !view::Dispatcher().IsActive(view::BattleLayout::FilterUnitSelection) ||
            view::PlayerSelection().SelectedUnits().empty() || !PathAt(point).ends_with("Battlefield/"))
            return false;
        const auto picked = view::EntitySelectionHelper::TryGetEntity(point);
        return picked && !picked->Entity;
    }

    void PressAsAPerson(Vector2 point) {
        const bool isTwice = m_chance() % 5 == 0, sendsSomebody = !isTwice && MeansToSendSomebody(point);
        const int ordered = m_ordered;
        m_pressed = PathAt(point);
        for (int press = 0; press <= int(isTwice) && !Client->Application.IsQuitting(); ++press) {
            const Vector2 rolled = point + Vector2(Chance(-3, 3), Chance(-3, 3));
            Client->Input.PointerDown(0, point);
            m_released = UnscaledTime();
            Run(Chance(0.05f, 0.8f) / float(1 + 3 * isTwice));
            Client->Input.PointerMove(0, rolled);
            Client->Input.PointerUp(0, rolled);
            m_released = UnscaledTime();
            Run(isTwice && press == 0 ? Chance(0.07f, 0.25f) : 0.4f);
        }
        if (sendsSomebody && IsInBattle()) EXPECT_GT(m_ordered, ordered) << "Nobody goes";
    }

    void Drag(Vector2 from, Vector2 to, int frames) {
        m_pressed = PathAt(from);
        Client->Input.PointerDown(0, from);
        RunFrames(1);
        for (int frame = 1; frame <= frames; ++frame) {
            Client->Input.PointerMove(0, Mix(from, to, static_cast<float>(frame) / frames));
            RunFrames(1);
        }
        Client->Input.PointerUp(0, to);
        m_released = UnscaledTime();
        RunFrames(1);
    }
    /// With two fingers, which come and go nearly together; one of them may rest.
    void Zoom() {
        const std::array from{AnyPoint(), AnyPoint()};
        const auto isOnMap = [](Vector2 point) { return PathAt(point).ends_with("Battlefield/"); };
        if (!IsInBattle() || !std::ranges::all_of(from, isOnMap)) return;
        Note(fmt::format("(two fingers {:.0f},{:.0f} {:.0f},{:.0f})", from[0].x, from[0].y, from[1].x,
                         from[1].y));
        m_pressed = "two fingers";
        std::array to{AnyPoint(), AnyPoint()};
        if (m_chance() % 2 == 0) to[0] = from[0];
        for (const int finger : {0, 1}) {
            Client->Input.PointerDown(finger, from[finger]);
            Run(Chance(0, 0.1f));
        }
        const auto frames = static_cast<int>(5 + m_chance() % 30);
        for (int frame = 1; frame <= frames; ++frame) {
            for (const int finger : {0, 1})
                Client->Input.PointerMove(finger,
                                          Mix(from[finger], to[finger], static_cast<float>(frame) / frames));
            RunFrames(1);
        }
        for (const int finger : {1, 0}) {
            Client->Input.PointerUp(finger, to[finger]);
            Run(Chance(0, 0.1f));
        }
        m_released = UnscaledTime();
    }
    void Run(float seconds) { RunFrames(static_cast<int>(std::ceil(seconds / kFrame.count()))); }
    void RunFrames(int count) {
        for (int frame = 0; frame < count; ++frame) {
            Client->Loop.RunFrame(kFrame);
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
            PressAsAPerson(target->Middle());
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
        } else if (dice < 67) {
            Zoom();
        } else {
            const Vector2 from = AnyPoint();
            const bool isTap = dice < 85;
            const Vector2 to = isTap ? from : AnyPoint();
            Note(fmt::format("({} {:.0f},{:.0f} {:.0f},{:.0f})", isTap ? "tap" : "drag", from.x, from.y, to.x,
                             to.y));
            isTap ? PressAsAPerson(from) : Drag(from, to, 4);
        }
        Run(Chance(0.1f, 1));
    }

    static constexpr Seconds kFrame{0.03};

    std::mt19937 m_chance = PlayerOf("BATTLE_SEED");
    Subscription m_orders;
    std::string m_pressed;  // by the first press of the last one or two
    Seconds m_released{};
    int m_ordered = 0;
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
