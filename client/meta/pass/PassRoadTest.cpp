#include "client/app/config/ClientContext.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/pass/BPProgressRepository.h"
#include "client/gui/elements/UI.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/rewards/card/CardParts.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::pass {
namespace {

class PassRoadTest : public TestMainScene {
 protected:
    int Gems() { return Get<PersistentCurrencyRepository>().HardCurrency().Value(); }
    int Level() { return Get<BPProgressRepository>().BattlePassProgress().Value().Level; }
    static bool HasLocks() {
        return !UI::Canvas().Object().GetComponentsInChildren<rewards::UIMainCommonRewardLockView>().empty();
    }
    /// Looks at what was bought meanwhile.
    void ExpectAtLast(const char* what, const std::function<bool()>& condition) {
        Expect(what, [&] {
            if (Find("Continue")) Tap("Continue");
            return condition();
        });
    }
};

TEST_F(PassRoadTest, GemsOpenTheGoldTrackAndBuyTheNextLevel) {
    StartAtMainScreen();
    Servers->Within([](server::GameServer& game) {
        game.PurseOf(ClientContext::AccountId()).Grant(Currency::ID_HARD, 1000, "test/gems");
        game.PurseOf(ClientContext::AccountId()).Grant(Currency::ID_BATTLE_PASS_POINT, 150, "test/points");
    });
    Expect("gems", [this] { return Gems() == 1000 && Level() == 2; });
    Tap("BattlePass");
    Expect("locks", [] { return Find("BuyPremium") && HasLocks(); });
    Tap("BuyPremium");
    Expect("price", [] { return Find("Pass") && Find("Buy"); });
    Tap("Buy");
    ExpectAtLast("open locks", [] { return Find("PremiumActive") && !HasLocks(); });
    EXPECT_EQ(Gems(), 500);

    Tap("BuyPoints");
    Expect("question", [] { return Find("button_action") != nullptr; });
    Tap("button_action");
    ExpectAtLast("next level", [this] { return Level() == 3; });
    EXPECT_EQ(Gems(), 485);
    LookAtScreen(*Client, "pass-gold-real");
}

TEST_F(PassRoadTest, ItOpensAgainAfterMemoryHasRunLow) {
    StartAtMainScreen();
    for (int visit = 0; visit < 2; ++visit) {
        Tap("BattlePass");
        RunFor(Seconds(2));
        ASSERT_TRUE(Find("QuestsTab")) << visit;
        Tap("QuestsTab");
        Settle();
        Tap("Back");
        ExpectMainScreen();
        Client->Application.LowMemory.Raise();
        RunFor(Seconds(1));
    }
}

}  // namespace
}  // namespace zarn::pass
