#include <fmt/chrono.h>
#include <fstream>
#include <random>
#include <thread>

#include "client/app/config/ClientContext.h"
#include "client/app/data/account/PersistentCardsRepository.h"
#include "client/app/data/account/PersistentCurrencyRepository.h"
#include "client/app/phone/billing/BillingService.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/testing/Pressable.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/testing/SettingOr.h"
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
// acts as long as it still fails. In a release build that is more than five acts a second.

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
        // The battle server does not know that days have passed. Who has bought something and chooses once
        // more how to pay for it is refused.
        ExpectedErrors = testing::MatchesRegex(
            "((Message was not handled \\(class=\\w+Answer,|Detected a discrepancy of system time)[^\n]*\n|"
            "[^\n]*messageClass=ProviderBillingAnswer\\)\n([^\n]+\n)*\n)*");
    }
    ~RandomHandsTest() override { Interfere(); }

    void FurnishPhone() override {
        Client->Screen.Resize(640, 360);  // blurred screens are drawn, which takes time
        Client->Application.UrlOpener = [](const std::string&) { return true; };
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

    /// Of that which has this name itself; empty for none.
    static std::string PathTo(std::string_view name) {
        for (const Pressable& one : AllPressable()) {
            if (one.Object->Name == name) return one.Name;
        }
        return "";
    }

    void Press(std::string_view path) {
        for (const Pressable& target : AllPressable()) {
            if (target.Name != path) continue;
            if (!target.IsReachable()) return;
            const Vector2 point = target.Middle();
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
            Press(PathTo("button_action"));
            const bool isNew = IsInMain() && ClientContext::SessionId() != session;
            return isNew || Client->Application.IsQuitting();  // a dialog had asked about that
        });
        ForgetLog();
    }

    /// What cannot be pressed is left out.
    void Do(const std::string& act) {
        m_done.push_back(act);
        if (std::getenv("HANDS_ACTS")) {
            fmt::print("{:%T} {}\n", std::chrono::system_clock::now(), act);
            std::fflush(stdout);
        }
        if (act == kBack) {
            Client->Input.KeyDown(Key::Escape);
            Client->Input.KeyUp(Key::Escape);
        } else if (act == kCut) {
            CutTheLine();
        } else if (act == kNextDay) {
            // The game is closed meanwhile: its clock cannot follow such a jump.
            Client->Application.Quit();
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
            std::this_thread::sleep_for(4ms);
        }
        if (Client->Application.IsQuitting()) StartAgain();
        Expect("end of a wait", [] { return !IsWaiting(); });
        const auto isInBattle = [] {
            return view::ClientBattleContext::BattleState() == view::BattleState::Run;
        };
        Expect("scene", [&] { return IsInMain() || isInBattle(); });
        if (IsInMain()) return;
        ExpectBattle();
        LeaveBattle();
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
                return target ? std::string(dice < 45 ? kTwice : "") + target->Name : std::string(kBack);
        }
    }

    /// Going back leads home from everywhere. A dialog wants its answer first, which must not end the game on
    /// the main screen, and a new level wants to be read.
    void GoHome() {
        constexpr int kDeepest = 15;
        for (int step = 0; step < kDeepest && (Find("button_action") || !Find("Pvp")); ++step) {
            const auto answers = Find("Pvp") ? std::array{"button_cancel", "button_action"}
                                             : std::array{"button_action", "Continue"};
            std::string answer = PathTo(answers[0]);
            if (answer.empty()) answer = PathTo(answers[1]);
            Do(answer.empty() ? std::string(kBack) : answer);
        }
        EXPECT_TRUE(Find("Pvp")) << "There is no way back to the main screen";
    }

    /// All that the servers keep for the account is in the ledger, and the client shows the same.
    void Compare() {
        WithBalance([](server::GameServer& server, const AccountBalance& kept) {
            const auto expectSums = [&](const auto& amounts, std::string_view kind) {
                for (const auto& [good, amount] : amounts) {
                    const std::string name = fmt::format("{} {}", kind, good->Id);
                    EXPECT_EQ(server.Kept.Balance(ClientContext::AccountId(), name), amount) << name;
                }
            };
            expectSums(kept.Currency, Currency::Record.Name);
            expectSums(kept.CardAmounts, CardType::Record.Name);
        });
        const auto& money = Get<PersistentCurrencyRepository>();
        auto& cards = Get<PersistentCardsRepository>().CardsCollection();
        Expect("right balance", [&] {
            bool isRight = true;
            WithBalance([&](server::GameServer&, const AccountBalance& kept) {
                for (const auto& [currency, amount] : kept.Currency) {
                    if (currency->Id == Currency::ID_SOFT) isRight &= money.SoftCurrency().Value() == amount;
                    if (currency->Id == Currency::ID_HARD) isRight &= money.HardCurrency().Value() == amount;
                }
                for (const auto& [card, amount] : kept.CardAmounts) {
                    const int* const count = cards.Find(card->Id);
                    isRight &= (count ? *count : 0) == amount;
                }
            });
            return isRight;
        });
    }

    void WithBalance(const std::function<void(server::GameServer&, const AccountBalance&)>& look) {
        Servers->Within([&](server::GameServer& server) {
            look(server, *server.Accounts.Get(ClientContext::AccountId()).Balance);
        });
    }

    void Play(int acts, const std::function<std::string(int)>& choose) {
        constexpr int kActsBetweenChecks = 25;
        StartAtMainScreen();
        try {
            for (int act = 1; act <= acts && !HasFailure(); ++act) {
                Do(choose(act - 1));
                EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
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
        ADD_FAILURE() << "The player has done:" << done;
    }

    std::vector<std::string> m_done;
};

TEST_F(RandomHandsTest, WhateverIsPressedLeavesTheGameSound) {
    const std::vector<std::string> list = ListToRepeat();
    std::mt19937 chance(SettingOr("HANDS_SEED", 1));
    Play(list.empty() ? SettingOr("HANDS_ACTS", 40) : static_cast<int>(list.size()),
         [&](int act) { return list.empty() ? Choose(chance) : list[act]; });
}

/// What has led to an error once.
constexpr std::string_view kRegressions[] = {
    // The game ends while the shop comes in.
    "Root/TopLayer/BottomBar/Buttons/Shop", kClient,
    // Two taps ask for an advertisement.
    "Root/TopLayer/BottomBar/Buttons/BattlePass", "twice Root/BottomLayer/Screen/Progress/WatchAd/Button"};

TEST_F(RandomHandsTest, WhatWentWrongOnceIsRight) {
    Play(std::size(kRegressions), [](int act) { return std::string(kRegressions[act]); });
}

}  // namespace
}  // namespace zarn
