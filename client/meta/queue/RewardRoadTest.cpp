/*
 * Plays a gift through a real client and game server: the reward is shown, the client is restarted
 * before it is closed, and the balance is checked after each start. Give only arms a hook, so the
 * gift arrives with a later message of the client, and ExpectRewards waits for its button.
 */
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::queue {
namespace {

class RewardRoadTest : public TestMainScene {
 protected:
    /// The support gives the player something, with the client's next message.
    void Give(Ref<Products> products) {
        // Shared, because the hook outlives this call. The exchange lets only the first message
        // bring the gift, so later ones cannot repeat it.
        const auto isGiven = std::make_shared<std::atomic<bool>>(false);
        Interfere({.OnMessage = [=](server::Connection& connection, Message&) {
            if (isGiven->exchange(true)) return false;
            auto& player = static_cast<server::Player&>(*connection.Named);
            player.Server.Step([&] {
                server::Promise(player.Server, player.AccountId,
                                {.Type = ReactiveRewardTypes::COMMAND_REWARD,
                                 .Content = New<CommonRewardNotification>(nullptr, products),
                                 .Brings = products,
                                 .Reason = "gift"});
            });
            return false;
        }});
    }
    // Asks the container anew each time, so after a restart it reads the new client's balance.
    int Crowns() { return Get<PersistentCurrencyRepository>().SoftCurrency().Value(); }
    void ExpectRewards() {
        Expect("received rewards", [] { return Find("Continue") != nullptr; });
    }
};

TEST_F(RewardRoadTest, WhoLeavesTheGameBeforeClosingARewardSeesItAgainAndGetsItOnce) {
    StartAtMainScreen();
    const int crowns = Crowns();
    Give(New<Products>(List{New<ProductItem>(ProductItemTypeEnum::CURRENCY, int{Currency::ID_SOFT}, 250),
                            New<ProductItem>(ProductItemTypeEnum::CARD, 2, 5)}));
    ExpectRewards();

    StartClient(&InstallMainScene);
    ExpectRewards();
    // Showing the reward again must not pay it out: the 250 crowns are added only after the tap.
    EXPECT_EQ(Crowns(), crowns);
    Tap("Continue");
    Expect("crowns", [&] { return Crowns() == crowns + 250; });

    StartClient(&InstallMainScene);
    ExpectMainScreen();
    // Leaves time for a reward to come up; checked at once, its absence would prove little.
    RunFor(Seconds(1));
    EXPECT_FALSE(Find("Continue"));
    EXPECT_EQ(Crowns(), crowns + 250);
}

}  // namespace
}  // namespace zarn::queue
