/*
 * Plays the game by acts that are plain strings, mostly the names of buttons, and checks that
 * client and servers agree afterwards. Play calls the given function for each act, which is
 * expected to go through Do: it notes the act, performs it, lets frames pass and waits until the
 * main scene is usable again. At intervals the player goes home, and Compare sets the servers'
 * amounts against the ledger and against what the client shows. The list of acts done is printed
 * on a failure, and the count of visits to each screen keeps the way home from going round in
 * circles.
 */
#include "client/road/testing/HandsTest.h"

#include <fmt/chrono.h>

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
#include "client/phone/billing/BillingService.h"
#include "core/logging/Thrown.h"
#include "platform/testing/SettingOr.h"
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

namespace zarn {
namespace {

using namespace std::chrono_literals;

/// `owned` has the things themselves, or their ids.
template <class T>
void Count(Amounts& amounts, const auto& owned) {
    // Zero amounts are left out, so that a thing listed with 0 on one side equals one that is
    // absent on the other.
    for (const auto& [thing, amount] : owned) {
        int id;
        // Decided by the type of the key when compiling: a reference has an Id, a plain number is
        // the id itself.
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
        // The end is kept in seconds and the clock gives milliseconds. A pack that ends at 1000 is
        // over when the clock says 1,000,000 ms, as 1000 is not greater than 1000.
        if (isEndless || pack->ExpireDate > now.ToUnixMilliseconds() / 1000)
            amounts[fmt::format("pack {}", effect)] = isEndless ? 0 : pack->ExpireDate;
    }
}

struct OpenStore final : HVBillingServiceConfiguration {
    bool IsBillingEnabled() const override { return true; }
};

bool IsInBattle() { return view::ClientBattleContext::BattleState() == view::BattleState::Run; }

}  // namespace

// The expression has to match the whole log, and matches an empty one too. The last alternative
// takes a message together with the lines below it, up to the next blank line.
HandsTest::HandsTest() {
    // The battle server does not know that days have passed. This phone has no service to sign in with. Who
    // has bought something and chooses once more how to pay for it is refused, and so is who invites more
    // guests than there are seats, or opens the shop before its goods have come. Frames pass faster here than
    // seconds, and so a busy machine's battle seems to stand still.
    ExpectedErrors = testing::MatchesRegex(
        "((Message was not handled \\(class=\\w+Answer,|Detected a discrepancy of system time|"
        "OpenShopUIService::TryOpenShopWithValidation:: Shop data is not ready|"
        "SocialSignInService::HandleManualSignInResult::Sign in failed|"
        "CSBattleEndingWaiter::The client logic stands still)[^\n]*\n|"
        "[^\n]*messageClass=(ProviderBilling|InviteToLobby)Answer\\)\n([^\n]+\n)*\n)*");
}

void HandsTest::FurnishPhone() {
    Client->Screen.Resize(640, 360);  // blurred screens are drawn, which takes time
    Client->Application.UrlOpener = [](const std::string&) { return true; };
    auto& catalog = Client->Phone.Store().Catalog;
    // Goods and sales differ in type but have the same members here. Those without a real price
    // are not in the phone's store and are skipped.
    const auto offer = [&](const auto& terms) {
        if (terms->Real()) catalog.push_back({.Id = terms->Sku.Str(), .PriceText = "$1", .Price = 1});
    };
    const server::Content& content = server::Content::Standard();
    for (const Ref<Goods>& goods : content.All<Goods>()) offer(goods);
    for (const Ref<SalePreset>& sale : content.All<SalePreset>()) offer(sale);
    Client->Containers.Root().Bind<HVBillingServiceConfiguration>().FromInstance(
        std::make_shared<OpenStore>());
}

bool HandsTest::IsFree() {
    // Asked first, because a dialog may stand over a loading window, and waiting for that to go
    // would last until somebody answers.
    if (!PathTo("button_action").empty()) return true;  // a dialog waits for him
    const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene();
    return !UILoadingWindow::Instance() && !(waiting && waiting->Object().IsActive());
}

bool HandsTest::IsMainSceneReady() { return IsInMain() && Get<shop::ShopContentRepository>().IsReady(); }

void HandsTest::ExpectMainScene() {
    // The condition does more than look: while the scene is not ready, it presses its way out at
    // each try.
    Expect("end of a wait", [this] {
        if (!IsFree()) return false;
        if (IsMainSceneReady() || IsInBattle()) return true;
        // The shop may wait until the player has read how the battle went, and what he has got.
        Settle();
        // Perform and not Do, since Do would come back to this method.
        if (IsInMain() && IsFree() && !IsHome()) Perform(WayOut());
        return false;
    });
    // The wait may also have ended in a battle. That is left first, and then the wait begins
    // again.
    if (IsInMain()) return;
    ExpectBattle();
    LeaveBattle();
    ExpectMainScene();
}

std::string HandsTest::WayOut() {
    // The reachable buttons, with going back in front, serve as the identity of a screen.
    std::vector<std::string> here{std::string(kBack)};
    for (const Pressable& one : AllPressable()) {
        if (one.IsReachable()) here.push_back(one.Name);
    }
    // Each visit to the same screen tries the next way. With back, A and B, visits 0 to 3 give
    // back, A, B and back again, so a screen that ignores going back is left by another button.
    const int visit = m_visits[here]++;
    return here[visit % here.size()];
}

void HandsTest::Note(const std::string& act) {
    m_done.push_back(act);
    if (!std::getenv("HANDS_ACTS")) return;
    fmt::print("{:%T} {}\n", std::chrono::system_clock::now(), act);
    // Flushed at once, so that the last act can be read even if the process hangs in it.
    std::fflush(stdout);
}

bool HandsTest::Perform(const std::string& act) {
    // Its battle of eight armies takes seconds for each tick here.
    if (act.contains("/TestFps")) return false;
    if (act == kBack) {
        PressBack();
    } else if (act == kCut) {
        // Closes the connection at the next message and only then: the first exchange finds false,
        // later ones find true. The message itself is left to the server.
        Interfere({.OnMessage = [isCut = std::make_shared<std::atomic<bool>>()](
                                    server::Connection& connection, Message&) {
            if (!isCut->exchange(true)) connection.Close();
            return false;
        }});
    } else if (act == kClient) {
        // Only asks for the end. Do starts the next client once its frames have passed.
        Client->Application.Quit();
    } else if (act.starts_with(kTwice)) {
        const std::string path = act.substr(kTwice.size());
        const bool isFirstHeard = Press(path);
        // The second press comes first in the expression, so it is made even if the first was not
        // heard. No frame runs between them here.
        return Press(path) && isFirstHeard;
    } else if (const std::size_t with = act.find(kWith); with != std::string::npos) {
        return PressBoth(act.substr(0, with), act.substr(with + kWith.size()));
    } else {
        return Press(act);
    }
    return true;
}

/// Both are let go in the same frame.
bool HandsTest::PressBoth(const std::string& held, const std::string& pressed) {
    constexpr int kSecondFinger = 1;
    const std::vector<Pressable> all = AllPressable();
    const auto one = std::ranges::find(all, held, &Pressable::Name);
    if (one == all.end() || !one->IsReachable()) return false;
    // Remembered before the other button is pressed, since that may move or remove the held one.
    const Vector2 point = one->Middle();
    Client->Input.PointerDown(kSecondFinger, point);
    const bool isHeard = Press(pressed);
    Client->Input.PointerUp(kSecondFinger, point);
    return isHeard;
}

bool HandsTest::Do(const std::string& act) {
    Note(act);
    const bool isDone = Perform(act);
    // The client's clock must not leave the servers behind.
    for (int frame = 0; frame < 8; ++frame) {
        // Eight frames are 0.8 s for the client, while at least 32 ms really pass.
        Client->Loop.RunFrame(Seconds(0.1));
        std::this_thread::sleep_for(4ms);
    }
    // A client that has quit must be replaced before the wait below, which needs a running one.
    if (Client->Application.IsQuitting()) StartClient(&InstallMainScene);
    ExpectMainScene();
    return isDone;
}

void HandsTest::GoHome() {
    constexpr int kDeepest = 60;
    // Old counts would make the search begin somewhere in the middle of a screen's buttons.
    m_visits.clear();
    // Bounded, because screens that lead to each other would otherwise keep the player for ever.
    for (int step = 0; step < kDeepest && !IsHome(); ++step) Do(WayOut());
    EXPECT_TRUE(IsHome()) << "There is no way back to the main screen";
}

/// What the servers keep for the account is what the ledger says, and the client shows the same.
void HandsTest::Compare() {
    WithAccount([](server::GameServer& server, const Account& account) {
        const auto expectSums = [&]<class T>(const Map<Ref<T>, int>& owned) {
            // Goes through all that the rules know and not only what is owned, so that a ledger
            // entry for something the account lacks is found as well.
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
    // Both sides are read again at each try. If they stay different until the wait gives up, the
    // check below lists the differences.
    RunUntil([&] {  // news may be on their way
        kept = KeptAmounts();
        shown = ShownAmounts();
        return shown == kept;
    });
    EXPECT_THAT(shown, testing::ContainerEq(kept)) << "The client does not show what the servers keep";
}

Amounts HandsTest::KeptAmounts() {
    Amounts amounts;
    WithAccount([&](server::GameServer& server, const Account& account) {
        Count<Currency>(amounts, account.Balance->Currency);
        Count<CardType>(amounts, account.Balance->CardAmounts);
        Count<ScrollType>(amounts, account.Scrolls->ScrollAmount);
        // Equipment and packs are compared with the client only; the ledger is asked about
        // currencies, cards and scrolls.
        Count<EquipmentLevelType>(amounts, account.Equipment->Equipments);
        CountPacks(amounts, server::PacksOf(server, account)->EnabledFeatures, server.Calendar.Now());
    });
    return amounts;
}

Amounts HandsTest::ShownAmounts() {
    Amounts amounts;
    Count<Currency>(amounts, Get<PersistentCurrencyRepository>().CurrencyCollection());
    for (const int rating : {Currency::VPR_LIGHT, Currency::VPR_DARK})  // nobody owns these
        amounts.erase(fmt::format("{} {}", Currency::Record.Name, rating));
    Count<CardType>(amounts, Get<PersistentCardsRepository>().CardsCollection());
    Count<ScrollType>(amounts, Get<PersistentAccountScrollsRepository>().ScrollsCount());
    Count<EquipmentLevelType>(amounts, Get<PersistentEquipmentData>().EquipmentStorage());
    // The client's packs are measured against the default date and not against now, so one that it
    // still shows after its end counts as a difference.
    CountPacks(amounts, Get<PersistentFeaturePacksRepository>().FeaturePacks(), DateTime{});
    return amounts;
}

void HandsTest::WithAccount(const std::function<void(server::GameServer&, const Account&)>& look) {
    Servers->Within(
        [&](server::GameServer& server) { look(server, server.Accounts.Get(ClientContext::AccountId())); });
}

/// Who has money can buy whatever there is.
void HandsTest::GiveMoney() {
    // Granted through the purse, as Compare expects the ledger to account for the balance.
    Servers->Within([](server::GameServer& server) {
        for (const int currency : {Currency::ID_SOFT, Currency::ID_HARD})
            server.PurseOf(ClientContext::AccountId())
                .Grant(currency, 100'000, fmt::format("test/{}", currency));
    });
}

std::mt19937 HandsTest::PlayerOf(const char* setting, int usualSeed) {
    const int seed = SettingOr(setting, usualSeed);
    // The seed decides this too, so a repeated run behaves alike: 4 and 8 look at results, 7 does
    // not.
    LooksAtResults = seed % 4 == 0;
    return std::mt19937(seed);
}

void HandsTest::Play(int acts, int actsBetweenChecks, const std::function<void(int)>& act) {
    StartAtMainScreen();
    ExpectMainScene();
    GiveMoney();
    try {
        // Stops at the first failure, so the acts printed below end close to its cause.
        for (int done = 1; done <= acts && !HasFailure(); ++done) {
            act(done - 1);
            EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
            // With 30 acts and 7 between checks, the checks come after acts 7, 14, 21, 28 and 30.
            if (done % actsBetweenChecks != 0 && done != acts) continue;
            Calm();
            GoHome();
            // Away from the main screen the comparison would only add failures that follow from
            // the first.
            if (!HasFailure()) Compare();
            EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
        }
    } catch (const std::exception& failure) {
        // Turned into a failure here, so that the list of acts is still printed.
        ADD_FAILURE() << Thrown(failure).FullText();
    }
    if (!HasFailure()) return;
    LookAt("random-hands");
    std::string done;
    // The steps of GoHome are in the list as well, since they go through Do; those pressed while
    // waiting for the main scene are not.
    for (const std::string& one : m_done) done += "\n" + one;
    ADD_FAILURE() << "The player has done:" << done;
}

}  // namespace zarn
