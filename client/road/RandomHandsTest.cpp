#include <fmt/chrono.h>
#include <fstream>
#include <map>
#include <random>
#include <thread>

#include "client/app/config/ClientContext.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/testing/Pressable.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/phone/billing/BillingService.h"
#include "platform/testing/SettingOr.h"
#include "platform/ui/UiTree.h"
#include "server/content/Content.h"
#include "server/game/GameServer.h"
#include "server/game/account/Packs.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

// A player who presses whatever can be pressed, in the whole main scene and against the real servers.
//
//     HANDS_SEED=7 HANDS_ACTS=1000 build/test/client_road_tests --gtest_filter=RandomHandsTest.*
//
// A failure tells what was done, one act after the other. HANDS_LIST=FILE does just that again, and then
// looks whether all is well: leave out acts as long as it still fails. In a release build that is more than
// five acts a second.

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

/// The player need not wait: no window that says so covers the screen.
bool IsFree() {
    const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene();
    return !UILoadingWindow::Instance() && !(waiting && waiting->Object().IsActive());
}

/// How much a player has of each thing; what there is none of has no entry.
using Amounts = std::map<std::string, int>;

/// `owned` has the things themselves, or their ids.
template <class T>
void Count(Amounts& amounts, const auto& owned) {
    for (const auto& [thing, amount] : owned) {
        int id;
        if constexpr (requires { thing->Id; }) {
            id = thing->Id;
        } else {
            id = thing;
        }
        if (amount != 0) amounts[fmt::format("{} {}", T::Record.Name, id)] = amount;
    }
}

/// When they end, or 0; without those that have ended.
void CountPacks(Amounts& amounts, const PersistentFeaturePacksRepository::Packs& packs, DateTime now) {
    for (const auto& [effect, pack] : packs) {
        const bool isEndless = pack->ExpireType == FeaturePackExpireEnum::Infinite;
        if (isEndless || pack->ExpireDate > now.ToUnixMilliseconds() / 1000)
            amounts[fmt::format("pack {}", effect)] = isEndless ? 0 : pack->ExpireDate;
    }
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
        ExpectMainScene();
    }

    void ExpectMainScene() {
        Expect("main scene", [this] { return IsMainSceneReady() && IsFree(); });
    }

    /// Until the shop has come in, its button answers with an error, as it should.
    bool IsMainSceneReady() { return IsInMain() && Get<shop::ShopContentRepository>().IsReady(); }

    /// Of what has this name itself and can be pressed; empty for none.
    static std::string PathTo(std::string_view name) {
        for (const Pressable& one : AllPressable()) {
            if (one.Object->Name == name && one.IsReachable()) return one.Name;
        }
        return "";
    }

    /// False where it is gone or covered, or has lost the press.
    bool Press(std::string_view path) {
        for (const Pressable& target : AllPressable()) {
            if (target.Name != path) continue;
            if (!target.IsReachable()) return false;
            const Live<SceneObject> object(target.Object);
            const Vector2 point = target.Middle();
            Client->Input.PointerDown(0, point);
            Client->Loop.RunFrame();
            const bool isTaken = object && IsHeld(*object);
            Client->Input.PointerUp(0, point);
            return isTaken;
        }
        return false;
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

    /// What cannot be pressed is left out, and the answer is no.
    bool Do(const std::string& act) {
        bool isDone = true;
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
            isDone = Press(act.substr(kTwice.size()));
            isDone &= Press(act.substr(kTwice.size()));
        } else {
            isDone = Press(act);
        }
        // The client's clock must not leave the servers behind.
        for (int frame = 0; frame < 8; ++frame) {
            Client->Loop.RunFrame(Seconds(0.1));
            std::this_thread::sleep_for(4ms);
        }
        if (Client->Application.IsQuitting()) StartAgain();
        const auto isInBattle = [] {
            return view::ClientBattleContext::BattleState() == view::BattleState::Run;
        };
        Expect("end of a wait", [&] { return (IsMainSceneReady() || isInBattle()) && IsFree(); });
        if (!IsInMain()) {
            ExpectBattle();
            LeaveBattle();
            ExpectMainScene();
        }
        return isDone;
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

    /// Going back leads home from nearly everywhere.
    void GoHome() {
        constexpr int kDeepest = 15;
        const auto isHome = [] { return !PathTo("Pvp").empty(); };
        std::string lastClose;
        for (int step = 0; step < kDeepest && !isHome(); ++step) {
            // A dialog wants its answer first, which must not end the game on the main screen.
            std::string act = Find("Pvp") ? PathTo("button_cancel") : "";
            if (act.empty()) act = PathTo("button_action");
            if (act.empty()) act = PathTo("Continue");  // a new level wants to be read
            // Some windows are left only by their own button.
            const std::string close = PathTo("Close");
            if (act.empty() && close == lastClose) act = close;
            lastClose = close;
            Do(act.empty() ? std::string(kBack) : act);
        }
        EXPECT_TRUE(isHome()) << "There is no way back to the main screen";
    }

    /// What the servers keep for the account is what the ledger says, and the client shows the same.
    void Compare() {
        WithAccount([](server::GameServer& server, const Account& account) {
            const auto expectSums = [&]<class T>(const Map<Ref<T>, int>& owned) {
                for (const Ref<T>& good : server.Rules.All<T>()) {
                    const std::string name = fmt::format("{} {}", T::Record.Name, good->Id);
                    EXPECT_EQ(owned.GetOr(good, 0), server.Kept.Balance(account.Id, name)) << name;
                }
            };
            expectSums(account.Balance->Currency);
            expectSums(account.Balance->CardAmounts);
            expectSums(account.Scrolls->ScrollAmount);
        });
        Amounts kept, shown;
        RunUntil([&] {  // news may be on their way
            kept = KeptAmounts();
            shown = ShownAmounts();
            return shown == kept;
        });
        EXPECT_THAT(shown, testing::ContainerEq(kept)) << "The client does not show what the servers keep";
    }

    Amounts KeptAmounts() {
        Amounts amounts;
        WithAccount([&](server::GameServer& server, const Account& account) {
            Count<Currency>(amounts, account.Balance->Currency);
            Count<CardType>(amounts, account.Balance->CardAmounts);
            Count<ScrollType>(amounts, account.Scrolls->ScrollAmount);
            Count<EquipmentLevelType>(amounts, account.Equipment->Equipments);
            CountPacks(amounts, server::PacksOf(server, account)->EnabledFeatures, server.Calendar.Now());
        });
        return amounts;
    }

    Amounts ShownAmounts() {
        Amounts amounts;
        Count<Currency>(amounts, Get<PersistentCurrencyRepository>().CurrencyCollection());
        Count<CardType>(amounts, Get<PersistentCardsRepository>().CardsCollection());
        Count<ScrollType>(amounts, Get<PersistentAccountScrollsRepository>().ScrollsCount());
        Count<EquipmentLevelType>(amounts, Get<PersistentEquipmentData>().EquipmentStorage());
        CountPacks(amounts, Get<PersistentFeaturePacksRepository>().FeaturePacks(), DateTime{});
        return amounts;
    }

    void WithAccount(const std::function<void(server::GameServer&, const Account&)>& look) {
        Servers->Within([&](server::GameServer& server) {
            look(server, server.Accounts.Get(ClientContext::AccountId()));
        });
    }

    /// Who has money can buy whatever there is.
    void GiveMoney() {
        Servers->Within([](server::GameServer& server) {
            for (const int currency : {Currency::ID_SOFT, Currency::ID_HARD})
                server.PurseOf(ClientContext::AccountId())
                    .Grant(currency, 100'000, fmt::format("test/{}", currency));
        });
    }

    /// Sees now and then, and at the end, whether all is well.
    void Play(int acts, int actsBetweenChecks, const std::function<void(int)>& act) {
        StartAtMainScreen();
        ExpectMainScene();
        GiveMoney();
        try {
            for (int done = 1; done <= acts && !HasFailure(); ++done) {
                act(done - 1);
                EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
                if (done % actsBetweenChecks != 0 && done != acts) continue;
                GoHome();
                if (!HasFailure()) Compare();
                EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
            }
        } catch (const std::exception& failure) {
            ADD_FAILURE() << failure.what();
        }
        if (!HasFailure()) return;
        LookAt("random-hands");
        std::string done;
        for (const std::string& one : m_done) done += "\n" + one;
        ADD_FAILURE() << "The player has done:" << done;
    }

    std::vector<std::string> m_done;
};

TEST_F(RandomHandsTest, WhateverIsPressedLeavesTheGameSound) {
    // The way home is on the list, too.
    if (const std::vector<std::string> list = ListToRepeat(); !list.empty())
        return Play(std::ssize(list), std::ssize(list), [&](int act) { Do(list[act]); });
    std::mt19937 chance(SettingOr("HANDS_SEED", 1));
    Play(SettingOr("HANDS_ACTS", 40), 25, [&](int) { Do(Choose(chance)); });
}

/// What has led to an error once.
constexpr std::string_view kRegressions[] = {
    // The game ends while the shop comes in.
    "Root/TopLayer/BottomBar/Buttons/Shop", kClient,
    // Two taps ask for an advertisement.
    "Root/TopLayer/BottomBar/Buttons/BattlePass", "twice Root/BottomLayer/Screen/Progress/WatchAd/Button"};

TEST_F(RandomHandsTest, WhatWentWrongOnceIsRight) {
    Play(std::size(kRegressions), std::size(kRegressions), [this](int act) {
        // What is to be pressed may still be on its way.
        Expect("button", [&] { return Do(std::string(kRegressions[act])); });
    });
}

}  // namespace
}  // namespace zarn
