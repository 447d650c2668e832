#include <fstream>
#include <random>

#include "client/app/config/ClientContext.h"
#include "client/app/data/account/PersistentCardsRepository.h"
#include "client/app/data/account/PersistentCurrencyRepository.h"
#include "client/app/phone/billing/BillingService.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/UiTree.h"
#include "server/content/Content.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

// A player who presses whatever can be pressed, in the whole main scene and against the real servers.
//
//     HANDS_SEED=7 HANDS_ACTS=1000 build/test/client_road_tests --gtest_filter=RandomHandsTest.*
//
// A failure tells what was done, one act after the other. HANDS_LIST=FILE does just that again: leave out
// acts as long as it still fails.

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr std::string_view kBack = "(back)";
constexpr std::string_view kCut = "(the line is cut)";
constexpr std::string_view kNextDay = "(a day passes)";
constexpr std::string_view kServers = "(the servers start again)";
constexpr std::string_view kClient = "(the game starts again)";
constexpr std::string_view kTwice = "twice ";

/// What is to be done; nothing leaves it to chance.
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

bool IsWaiting() {
    const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene();
    return waiting && waiting->Object().IsActive();
}

struct OpenStore final : HVBillingServiceConfiguration {
    bool IsBillingEnabled() const override { return true; }
};

class RandomHandsTest : public TestMainScene {
 protected:
    RandomHandsTest() {
        // The battle server does not know that days have passed.
        ExpectedErrors = testing::MatchesRegex(
            "((Message was not handled \\(class=\\w+Answer,|Detected a discrepancy of system "
            "time)[^\n]*\n)*");
    }
    ~RandomHandsTest() override { Interfere(); }

    void FurnishPhone() override {
        auto& catalog = Client->Phone.Store().Catalog;
        const auto offer = [&](const auto& terms) {
            if (terms->Real()) catalog.push_back({.Id = terms->Sku.Str(), .PriceText = "$1", .Price = 1});
        };
        const server::Content& content = server::Content::Standard();
        for (const Ref<Goods>& goods : content.All<Goods>()) offer(goods);
        for (const Ref<SalePreset>& sale : content.All<SalePreset>()) offer(sale);
        Client->Containers.Root().Bind<HVBillingServiceConfiguration>().FromInstance(
            std::make_shared<OpenStore>());
    }

    void StartAgain() {
        StartClient(&InstallMainScene);
        Expect("main scene", [] { return IsInMain() && !IsWaiting(); });
    }

    void Press(std::string_view path) {
        for (SceneObject* object : Pressable()) {
            if (PathOf(*object) != path) continue;
            const Vector2 point = MiddleOf(*object);
            Client->Input.PointerDown(0, point);
            Client->Loop.RunFrame();
            Client->Input.PointerUp(0, point);
            return;
        }
    }

    void CutTheLine() {
        Interfere({.OnMessage = [isCut = std::make_shared<std::atomic<bool>>()](
                                    server::Connection& connection, Message&) {
            if (!isCut->exchange(true)) connection.Close();
            return false;
        }});
    }

    /// They know no session any more, and the player logs on again.
    void PressOnWithOtherServers() {
        const std::string session = ClientContext::SessionId();
        RestartServers();
        Expect("next session", [&] {
            if (SceneObject* const again = Find("button_action")) Press(PathOf(*again));
            return IsInMain() && ClientContext::SessionId() != session;
        });
        ForgetLog();
    }

    /// What cannot be pressed is left out.
    void Do(const std::string& act) {
        m_done.push_back(act);
        if (act == kBack) {
            Client->Input.KeyDown(Key::Escape);
            Client->Input.KeyUp(Key::Escape);
        } else if (act == kCut) {
            CutTheLine();
        } else if (act == kNextDay) {
            Servers->Within([](server::GameServer& server) { server.Calendar.MoveOn(24h); });
        } else if (act == kServers) {
            PressOnWithOtherServers();
        } else if (act == kClient) {
            Client->Application.Quit();
        } else if (act.starts_with(kTwice)) {
            Press(act.substr(kTwice.size()));
            Press(act.substr(kTwice.size()));
        } else {
            Press(act);
        }
        // The client's clock must not leave the servers behind.
        for (int frame = 0; frame < 8; ++frame) {
            Client->Loop.RunFrame(Seconds(0.1));
            RunFor(Seconds(0.004));
        }
        if (Client->Application.IsQuitting()) StartAgain();
        Expect("end of a wait", [] { return !IsWaiting(); });
        const auto isInBattle = [] {
            return view::ClientBattleContext::BattleState() == view::BattleState::Run;
        };
        Expect("scene", [&] { return IsInMain() || isInBattle(); });
        if (IsInMain()) return;
        ExpectBattle();
        Surrender();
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
                const std::vector<SceneObject*> all = Pressable();
                if (dice < 30 || all.empty()) return std::string(kBack);
                return std::string(dice < 45 ? kTwice : "") + PathOf(*all[chance() % all.size()]);
        }
    }

    /// Going back leads home from everywhere. A dialog wants its answer; that of the main screen would end
    /// the game.
    void GoHome() {
        constexpr int kDeepest = 15;
        const auto dialog = [] { return Find("button_action"); };
        for (int step = 0; step < kDeepest && (dialog() || !Find("Pvp")); ++step) {
            SceneObject* const cancel = Find("Pvp") ? Find("button_cancel") : nullptr;
            Do(dialog() ? PathOf(cancel ? *cancel : *dialog()) : std::string(kBack));
        }
        EXPECT_TRUE(Find("Pvp")) << "There is no way back to the main screen";
    }

    /// What the client shows of its account is what the servers keep, and all of it is in the ledger.
    void Compare() {
        std::map<int, int> money, cards;
        Servers->Within([&](server::GameServer& server) {
            const int id = ClientContext::AccountId();
            const AccountBalance& kept = *server.Accounts.Get(id).Balance;
            const auto note = [&](std::map<int, int>& into, const auto& amounts, std::string_view kind) {
                for (const auto& [good, amount] : amounts) {
                    into[good->Id] = amount;
                    const std::string name = fmt::format("{} {}", kind, good->Id);
                    EXPECT_EQ(server.Kept.Balance(id, name), amount) << name;
                }
            };
            note(money, kept.Currency, Currency::Record.Name);
            note(cards, kept.CardAmounts, CardType::Record.Name);
        });
        const auto& shown = Get<PersistentCurrencyRepository>();
        auto& shownCards = Get<PersistentCardsRepository>().CardsCollection();
        const auto isRight = [&] {
            return shown.SoftCurrency().Value() == money[Currency::ID_SOFT] &&
                   shown.HardCurrency().Value() == money[Currency::ID_HARD] &&
                   std::ranges::all_of(cards, [&](const auto& card) {
                       const int* const count = shownCards.Find(card.first);
                       return (count ? *count : 0) == card.second;
                   });
        };
        Expect("right balance", isRight);
    }

    std::vector<std::string> m_done;
};

TEST_F(RandomHandsTest, WhateverIsPressedLeavesTheGameSound) {
    const std::vector<std::string> list = ListToRepeat();
    const int seed = Setting("HANDS_SEED", 1);
    const int acts = list.empty() ? Setting("HANDS_ACTS", 40) : static_cast<int>(list.size());
    std::mt19937 chance(seed);
    StartAtMainScreen();
    constexpr int kActsBetweenChecks = 25;
    try {
        for (int act = 0; act < acts && !HasFailure(); ++act) {
            Do(list.empty() ? Choose(chance) : list[act]);
            EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
            if (act % kActsBetweenChecks != kActsBetweenChecks - 1) continue;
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
