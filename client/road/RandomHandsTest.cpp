#include <fstream>
#include <random>

#include "client/app/config/ClientContext.h"
#include "client/app/data/account/PersistentCurrencyRepository.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/UiTree.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/Currency.h"

// A player who presses whatever can be pressed, in the whole main scene and against the real servers.
//
//     HANDS_SEED=7 HANDS_ACTS=1000 build/test/client_road_tests --gtest_filter=RandomHandsTest.*
//
// A failure tells what was pressed, one name after the other. HANDS_LIST=FILE presses just that again: leave
// out names as long as it still fails.

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr const char* kBack = "(back)";
constexpr const char* kCut = "(the line is cut)";
constexpr const char* kNextDay = "(a day passes)";

/// What is to be pressed; nothing leaves it to chance.
std::vector<std::string> ListToRepeat() {
    const char* const file = std::getenv("HANDS_LIST");
    std::vector<std::string> acts;
    if (!file) return acts;
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) acts.push_back(line);
    return acts;
}

int Setting(const char* name, int usual) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

/// From the canvas down.
std::string PathOf(const SceneObject& object) {
    std::string path = object.Name;
    for (const Transform* above = object.GetTransform().Parent();
         above && above != &UI::Canvas().GetTransform(); above = above->Parent())
        path = above->Object().Name + "/" + path;
    return path;
}

Vector2 MiddleOf(const SceneObject& object) {
    return Canvas::LocalToScreen(RectOf(object), RectOf(object).LocalRect().Center());
}

bool IsReachable(const SceneObject& object) {
    for (const SceneObject* hit = TopmostAt(MiddleOf(object)); hit;) {
        if (hit == &object) return true;
        const Transform* const above = hit->GetTransform().Parent();
        if (hit->GetComponent<PointerDownHandler>() || !above) return false;
        hit = &above->Object();
    }
    return false;
}

std::vector<SceneObject*> Pressable() {
    std::vector<SceneObject*> found;
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
        const auto* const button = object.GetComponent<UIButton>();
        const bool isControl = object.GetComponent<PointerClickHandler>() != nullptr;
        if ((isControl || (button && button->Interactive())) && IsReachable(object)) found.push_back(&object);
    });
    return found;
}

class RandomHandsTest : public TestMainScene {
 protected:
    /// Where it was left out of what can be pressed, nothing happens.
    void Do(const std::string& act) {
        m_done.push_back(act);
        if (act == kBack) {
            Client->Input.KeyDown(Key::Escape);
            Client->Input.KeyUp(Key::Escape);
        } else if (act == kCut) {
            Interfere({.OnMessage = [this](server::Connection& connection, Message&) {
                if (!m_isCut.exchange(true)) connection.Close();
                return false;
            }});
            m_isCut = false;
        } else if (act == kNextDay) {
            Servers->Within([](server::GameServer& server) { server.Calendar.MoveOn(24h); });
        } else {
            for (SceneObject* object : Pressable()) {
                if (PathOf(*object) != act) continue;
                const Vector2 point = MiddleOf(*object);
                Client->Input.PointerDown(0, point);
                Client->Loop.RunFrame();
                Client->Input.PointerUp(0, point);
                break;
            }
        }
        Client->Loop.RunFrames(8, Seconds(0.1));
        Expect("end of a wait", [] {
            const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene();
            return !waiting || !waiting->Object().IsActive();
        });
    }

    std::string Choose(std::mt19937& chance) {
        const int dice = static_cast<int>(chance() % 200);
        if (dice < 20) return kBack;
        if (dice == 20) return kCut;
        if (dice == 21) return kNextDay;
        const std::vector<SceneObject*> all = Pressable();
        return all.empty() ? kBack : PathOf(*all[chance() % all.size()]);
    }

    /// Going back leads home from everywhere.
    void GoHome() {
        constexpr int kDeepest = 15;
        for (int step = 0; step < kDeepest && !Find("Pvp"); ++step) Do(kBack);
        EXPECT_TRUE(Find("Pvp")) << "There is no way back to the main screen";
    }

    /// What the client shows of its account is what the servers keep.
    void Compare() {
        Servers->Within([this](server::GameServer& server) {
            const Account& kept = server.Accounts.Get(ClientContext::AccountId());
            for (const auto& [currency, amount] : kept.Balance->Currency) {
                if (currency->Id != Currency::ID_SOFT && currency->Id != Currency::ID_HARD) continue;
                m_balances[currency->Id] = amount;
            }
        });
        auto& shown = Get<PersistentCurrencyRepository>();
        Expect("right balance", [&] {
            return shown.SoftCurrency().Value() == m_balances[Currency::ID_SOFT] &&
                   shown.HardCurrency().Value() == m_balances[Currency::ID_HARD];
        });
    }

    std::vector<std::string> m_done;
    std::map<int, int> m_balances;
    std::atomic<bool> m_isCut = false;
};

TEST_F(RandomHandsTest, WhateverIsPressedLeavesTheGameSound) {
    if (!std::getenv("HANDS_ACTS") && !std::getenv("HANDS_LIST"))
        GTEST_SKIP() << "A hunt begins with HANDS_ACTS=1000";
    const std::vector<std::string> list = ListToRepeat();
    const int seed = Setting("HANDS_SEED", 1);
    const int acts = list.empty() ? Setting("HANDS_ACTS", 150) : static_cast<int>(list.size());
    std::mt19937 chance(seed);
    StartAtMainScreen();
    constexpr int kActsBetweenChecks = 25;
    try {
        for (int act = 0; act < acts && !HasFailure(); ++act) {
            Do(list.empty() ? Choose(chance) : list[act]);
            if (!IsInMain()) {
                ExpectBattle();
                Surrender();
            }
            EXPECT_EQ(Logged(DebugLevel::Error), "");
            if (act % kActsBetweenChecks != 0) continue;
            GoHome();
            Compare();
        }
    } catch (const std::exception& failure) {
        ADD_FAILURE() << failure.what();
    }
    if (!HasFailure()) return;
    LookAt("random-hands");
    std::string done;
    for (const std::string& act : m_done) done += "\n" + act;
    ADD_FAILURE() << "seed " << seed << " has done:" << done;
}

}  // namespace
}  // namespace zarn
