/*
 * Tests buying against a simulated store and a game server, from the confirmation question to the
 * final balance. The player starts with 50 gems, and most expected sums follow from that.
 * Purchases with game money are settled directly, while those for real money first ask for a way
 * to pay and then go through the store or the browser. Failures are checked by what the player
 * sees and by the logged errors as well as by the result.
 */
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/quests/QuestServices.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/shop/testing/TestShopper.h"
#include "core/json/Json.h"
#include "server/game/Payments.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::shop {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using PurchaseTest = TestShopper;

// EXPECT_TRUE does not stop the test, so IsDone is asked again before Result is read from a task
// that may be unfinished.
bool HasBought(const Task<bool>& buying) {
    EXPECT_TRUE(buying.IsDone());
    return buying.IsDone() && buying.Result();
}

TEST_F(PurchaseTest, GameMoneyBuysAsManyAsTheyCanPay) {
    Open();
    Task<bool> points = Buy("BattlePassPoints", 7);
    EXPECT_TRUE(HasBought(points));
    Wait(2);
    // Seven units cost one gem each, 50 - 7 = 43, and bring ten points each, 7 × 10 = 70.
    EXPECT_EQ(Gems(), 43);
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_BATTLE_PASS_POINT), 70);

    // One more than the 43 gems can pay for, so this tests the exact limit.
    Task<bool> tooMany = Buy("BattlePassPoints", 44);
    EXPECT_FALSE(HasBought(tooMany));
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("gems")));
    EXPECT_EQ(Gems(), 43);
}

TEST_F(PurchaseTest, ThePlayerIsAskedWithTheGoodsAndTheirPrice) {
    Give(Currency::ID_HARD, 200);
    Open();
    for (const auto& [goods, question] : {std::pair{"Coffer", "Do you want to buy Crowns ×2500 for 90"},
                                          {"PouchOfGems", "Do you want to buy Gems ×550 for 4.99 USD?"},
                                          {"RecruitsPack", "Do you want to buy Recruit's Pack for 120"}}) {
        Task<bool> buying = Get<goods::IBuyGoodsUIService>().BuyGoodsWithConfirmAsync(GoodsNamed(goods), {});
        Wait(0.5);
        LookAt(fmt::format("question-{}", goods));
        EXPECT_THAT(TakeDialog(), HasSubstr(question));
        EXPECT_FALSE(HasBought(buying));
    }
    // Still 50 + 200: asking alone costs nothing, although the balance would cover either of the
    // two prices in gems.
    EXPECT_EQ(Gems(), 250);
}

TEST_F(PurchaseTest, TheGoldPassIsBoughtOnceAndItsWindowClosesByItself) {
    UseQuests(Scene);
    UseBattlePassData(Scene);
    UseGoldPassWindow(Scene);
    Give(Currency::ID_HARD, 1100);
    Open();
    const auto open = [this] {
        Get<ScreenDispatcher>().GoTo({LocationType::BattlePassBuyPremium});
        Wait(1);
    };
    const auto press = [&] {
        open();
        LookAt("gold-pass");
        Tap("Buy");
        Wait(3);
    };
    open();
    // A tap inside the window must leave it open; only the one beside it, further down, closes it.
    Tap("Title");
    Wait(1);
    EXPECT_TRUE(Find("Pass"));
    Tap(Vector2(20, 20));  // beside it, as for every window
    Wait(1);
    EXPECT_FALSE(Find("Pass"));
    press();
    // 50 + 1100 - 500 = 650. That would pay for a second pass, so the refusal below comes from
    // already owning one and not from a lack of gems.
    EXPECT_EQ(Gems(), 650);
    EXPECT_FALSE(Find("Pass"));
    press();
    EXPECT_THAT(ShownTexts(), Contains("You already have the premium pass."));
    EXPECT_EQ(Gems(), 650);
}

TEST_F(PurchaseTest, TheStoreSellsAndTheServerGives) {
    Open();
    Task<bool> buying = Buy("PouchOfGems");
    LookAt("payment-methods");
    EXPECT_FALSE(buying.IsDone());
    PayWith("Google Play");
    Wait(3);
    EXPECT_TRUE(HasBought(buying));
    EXPECT_EQ(Gems(), 600);
    // An empty list means that the purchase was also closed in the store, not just credited: 50 +
    // 550 = 600.
    EXPECT_THAT(Store.Pending, IsEmpty());

    Store.PurchaseFailure = StorePurchaseFailure::PaymentDeclined;
    Task<bool> declined = Buy("PouchOfGems");
    PayWith("Google Play");
    Wait(1);
    EXPECT_FALSE(HasBought(declined));
    EXPECT_THAT(TakeDialog(), HasSubstr("28-003"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Purchase result failed")));

    // Cancelling is the player's own choice, so unlike the declined payment above it must bring up
    // no dialog.
    Store.PurchaseFailure = StorePurchaseFailure::UserCancelled;
    Task<bool> cancelled = Buy("PouchOfGems");
    PayWith("Google Play");
    Wait(1);
    EXPECT_FALSE(HasBought(cancelled));
    EXPECT_FALSE(Find("Dialog"));
}

TEST_F(PurchaseTest, ADoubleTapPaysOnce) {
    Open();
    const auto pouch = GoodsNamed("PouchOfGems");
    const Task<bool> taps[] = {Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(pouch, {}),
                               Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(pouch, {})};
    Wait(1);
    PayWith("Google Play", 2);
    Wait(3);
    // Exactly one of the two calls may succeed, whichever it is. A double purchase would show as
    // 1150 gems instead of 600.
    EXPECT_NE(HasBought(taps[0]), HasBought(taps[1]));
    EXPECT_EQ(Gems(), 600);
    EXPECT_THAT(Store.Pending, IsEmpty());
}

TEST_F(PurchaseTest, WhoWouldRatherPayInTheBrowserDoes) {
    Open();
    Task<bool> closed = Buy("PouchOfGems");
    PressBack();
    Wait(1);
    EXPECT_FALSE(HasBought(closed));

    Task<bool> buying = Buy("PouchOfGems");
    PayWith("Web shop");
    Wait(1);
    // The server has no web address yet, so the address it sends is not a full one and is refused
    // before the browser is asked.
    ASSERT_THAT(Opened, IsEmpty()) << "a page without a host does not open";
    EXPECT_FALSE(HasBought(buying));
    TakeDialog();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("payment page")));

    Player.Server.WebAddress = "http://127.0.0.1:1";
    // Now the address is complete but opening it fails; the player's side sees the same error as
    // before.
    HasBrowser = false;
    Task<bool> unseen = Buy("PouchOfGems");
    PayWith("Web shop");
    Wait(1);
    EXPECT_FALSE(HasBought(unseen));
    TakeDialog();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("payment page")));

    HasBrowser = true;
    Task<bool> paid = Buy("PouchOfGems");
    PayWith("Web shop");
    Wait(1);
    ASSERT_TRUE(HasBought(paid));
    // The purchase counts as done once the page is open, while the gems are still at 50. They come
    // only after the payment below.
    EXPECT_EQ(Gems(), 50);
    // Keeps what follows "/pay/", which is five characters long: an address ending in "/pay/abc"
    // gives "abc".
    const std::string page = Opened.back().substr(Opened.back().find("/pay/") + 5);
    server::PaymentPage(Player.Server, page, /*isPaying=*/true);
    Wait(2);
    EXPECT_EQ(Gems(), 600);
}

TEST_F(PurchaseTest, WhatAnEarlierRunHasPaidIsJudgedOneByOne) {
    // The receipt is JSON within JSON: the order is dumped to text inside the payload, and the
    // payload again inside the receipt, so each level has to be parsed separately.
    const auto receipt = [](const std::string& transaction, const std::string& sku) {
        const JSON order{{"orderId", transaction}, {"productId", sku}};
        const JSON payload{{"json", order.dump()}, {"signature", "simulated"}};
        return JSON{{"Store", "GooglePlay"}, {"Payload", payload.dump()}}.dump();
    };
    for (const char* sku : {"gone", "gems_100"})
        Store.Pending.push_back({.Id = sku, .TransactionId = sku, .Receipt = receipt(sku, sku)});
    Open();
    Wait(3);
    // Only "gems_100" is credited, 50 + 100 = 150, and closed. The unknown product before it in
    // the list stays pending and does not hold up the other.
    EXPECT_EQ(Gems(), 150);
    ASSERT_EQ(Store.Pending.size(), 1u);
    EXPECT_EQ(Store.Pending[0].Id, "gone") << "nobody sells it any more, so the store can pay it back";
    TakeErrors();
}

}  // namespace
}  // namespace zarn::shop
