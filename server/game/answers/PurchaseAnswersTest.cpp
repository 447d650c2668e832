#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "server/game/Payments.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

using testing::HasSubstr;

constexpr int kPassPoints = 9900, kGoldPass = 9903;

class PurchaseAnswers : public testing::Test {
 protected:
    PurchaseAnswers() { Give(1000); }

    void Give(int gems) {
        m_server.Game.Step(
            [&] { m_player->Purse().Grant(Currency::ID_HARD, gems, fmt::format("{}", ++m_gifts)); });
        m_player->Inbox.clear();
    }
    int Id(std::string_view goods) const { return m_server.Game.Rules.IdOf<Goods>(goods); }
    int Gems() const { return m_player->Purse().Amount(Currency::ID_HARD); }

    int Buy(int goods, int amount = 1) {
        m_player->Inbox.clear();
        const auto request = New<BuyGoodsRequest>();
        request->Goods = New<Goods>(goods);
        request->AmountInt = amount;
        return m_player->Ask(request)->Status;
    }

    static std::string ReceiptFor(std::string_view transaction, std::string_view sku,
                                  std::string_view signature = "simulated") {
        const nlohmann::json order{{"orderId", transaction}, {"productId", sku}};
        return nlohmann::json{{"json", order.dump()}, {"signature", signature}}.dump();
    }
    static int Redeem(DirectPlayer& player, const std::string& receipt, int goods = 0) {
        player.Inbox.clear();
        const auto request = New<PurchaseRequest>();
        request->TransactionId = "T";
        request->Receipt = receipt;
        request->GoodsId = goods;
        const auto answer = player.Ask(request);
        EXPECT_EQ(answer->TransactionId, "T") << "the client tells its purchases apart by that";
        return answer->Status;
    }

    /// Looks at all rewards that wait, as the client does. Gives what they showed.
    static std::vector<Ref<ProductItem>> TakeRewards(DirectPlayer& player) {
        std::vector<Ref<ProductItem>> shown;
        player.Inbox.clear();
        player.Server.BeginMainScene(player);
        Ref<NewReactiveRewardItems> waiting;
        for (; !player.Inbox.empty() && !waiting; player.Inbox.pop_front())
            waiting = boost::dynamic_pointer_cast<NewReactiveRewardItems>(player.Inbox.front());
        if (!waiting) return shown;
        for (const Ref<ReactiveRewardItem>& item : waiting->Items) {
            player.Inbox.clear();
            player.Ask(New<ReactiveRewardInfoRequest>(item));
            if (const auto content = player.Next<CommonRewardNotification>()) {
                for (const auto& product : content->Products->ProductItems) shown.push_back(product);
            }
            player.Ask(New<ReactiveRewardGiveRequest>(item));
        }
        player.Inbox.clear();
        return shown;
    }
    const FeaturePackData* Pack(FeaturePackEffectEnum effect) const {
        const auto* pack = m_player->Account().EnabledFeatures.Find(effect);
        return pack ? pack->get() : nullptr;
    }

    TestServer m_server;
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
    int m_gifts = 0;
};

TEST_F(PurchaseAnswers, PremiumComesWithItsPartsAndIsProlonged) {
    using enum FeaturePackEffectEnum;
    const int price = m_server.Game.Rules.Find<Goods>(Id("PremiumWeek"))->CostValue;
    EXPECT_EQ(Buy(Id("PremiumWeek")), 0);
    EXPECT_EQ(Gems(), 1000 - price);
    EXPECT_EQ(TakeRewards(*m_player).size(), 1);
    m_server.Game.Step([&] {
        ASSERT_TRUE(Pack(Premium) && Pack(PremiumNickname) && Pack(BattleRewardMultiplier));
        EXPECT_EQ(Pack(PremiumNickname)->ExpireDate, Pack(Premium)->ExpireDate);
        EXPECT_EQ(Pack(BattleRewardMultiplier)->EffectValue[0], 2);
    });

    Give(1000);
    const auto day = [&] {
        int end = 0;
        m_server.Game.Step([&] { end = Pack(PremiumQuests)->ExpireDate; });
        return (end - TestServer::kStart / 1000) / 86'400;
    };
    EXPECT_EQ(day(), 7);
    EXPECT_EQ(Buy(Id("PremiumMonth")), 0);
    TakeRewards(*m_player);
    EXPECT_EQ(day(), 37);
}

TEST_F(PurchaseAnswers, PointsOfThePassAreSoldInAnyNumberAndTheGoldTrackOnce) {
    EXPECT_EQ(Buy(kPassPoints, 7), 0);
    EXPECT_EQ(TakeRewards(*m_player)[0]->Amount, 70);
    EXPECT_EQ(Gems(), 993);
    EXPECT_EQ(m_player->Purse().Amount(Currency::ID_BATTLE_PASS_POINT), 70);

    EXPECT_EQ(Buy(kGoldPass), 0);
    const int left = Gems();
    EXPECT_EQ(Buy(kGoldPass), BuyGoodsAnswer::STATUS_DAILY_OFFER_ALREADY_BOUGHT)
        << "it is paid, though the player has not seen it yet";
    TakeRewards(*m_player);
    EXPECT_EQ(Buy(kGoldPass), BuyGoodsAnswer::STATUS_DAILY_OFFER_ALREADY_BOUGHT);
    EXPECT_EQ(Gems(), left);
}

TEST_F(PurchaseAnswers, WhatIsNotForSaleChangesNothing) {
    using Answer = BuyGoodsAnswer;
    struct Case {
        int Goods, Amount, Status;
    };
    const Case cases[] = {{Id("PremiumWeek"), -1, Answer::STATUS_STRANGE_REQUEST_DATA},
                          {Id("PremiumWeek"), 0, Answer::STATUS_STRANGE_REQUEST_DATA},
                          {Id("PremiumWeek"), 2, Answer::STATUS_STRANGE_REQUEST_DATA},
                          {kPassPoints, 2'000'000'000, Answer::STATUS_STRANGE_REQUEST_DATA},
                          {Id("Purse"), 1, Answer::STATUS_STRANGE_REQUEST_DATA},          // only in a sale
                          {Id("HandfulOfGems"), 1, Answer::STATUS_STRANGE_REQUEST_DATA},  // for money
                          {12345, 1, Answer::STATUS_STRANGE_REQUEST_DATA},
                          {Id("PremiumSeason"), 1, Answer::STATUS_NOT_ENOUGH_MONEY}};
    for (const auto& [goods, amount, status] : cases) {
        EXPECT_EQ(Buy(goods, amount), status) << goods << " x " << amount;
        EXPECT_THAT(TakeRewards(*m_player), testing::IsEmpty());
        EXPECT_EQ(Gems(), 1000);
    }
}

TEST_F(PurchaseAnswers, WhatIsPaidInTheStoreComesOnceWhateverTheClientSays) {
    using Answer = PurchaseAnswer;
    const std::string receipt = ReceiptFor("one", "gems_100");
    for (const char* other : {"CartOfGems", "Vault"}) {
        EXPECT_EQ(Redeem(*m_player, receipt, Id(other)), Answer::STATUS_PENDING_PURCHASE);
        EXPECT_THAT(TakeRewards(*m_player), testing::IsEmpty()) << other << " was not paid";
    }
    EXPECT_EQ(Redeem(*m_player, receipt, Id("HandfulOfGems")), Answer::STATUS_CONFIRMED);
    for (const char* named : {"HandfulOfGems", "CartOfGems"})
        EXPECT_EQ(Redeem(*m_player, receipt, Id(named)), Answer::STATUS_KNOWN_PURCHASE);
    EXPECT_EQ(Redeem(*m_server.Enter(), receipt), Answer::STATUS_KNOWN_PURCHASE);
    TakeRewards(*m_player);
    EXPECT_EQ(Gems(), 1100);

    EXPECT_EQ(Redeem(*m_player, ReceiptFor("two", "gems_550")), Answer::STATUS_CONFIRMED);
    TakeRewards(*m_player);
    EXPECT_EQ(Gems(), 1650);
}

TEST_F(PurchaseAnswers, ReceiptsThatNoStoreHasWrittenAreWorthNothing) {
    for (const std::string& receipt :
         {std::string(), std::string("[]"), std::string("{\"json\": 5, \"signature\": \"simulated\"}"),
          ReceiptFor("", "gems_100"), ReceiptFor("one", "gems_100", "forged")})
        EXPECT_EQ(Redeem(*m_player, receipt, Id("HandfulOfGems")), PurchaseAnswer::STATUS_INVALID_PURCHASE);
    // The store keeps this one, and can pay it back.
    EXPECT_EQ(Redeem(*m_player, ReceiptFor("two", "gone")), PurchaseAnswer::STATUS_PENDING_PURCHASE);
    EXPECT_THAT(TakeRewards(*m_player), testing::IsEmpty());
    EXPECT_EQ(Gems(), 1000);
}

TEST_F(PurchaseAnswers, APageIsPaidOnceAndOnlyByWhoKnowsItsAddress) {
    const auto ask = [&](std::string_view provider, std::string_view sku) {
        m_player->Inbox.clear();
        const auto request = New<ProviderBillingRequest>();
        request->Provider = std::string(provider);
        request->Sku = std::string(sku);
        request->GoodsId = Id("PouchOfGems");
        request->Price = 0.01f;
        return m_player->Ask(request);
    };
    EXPECT_FALSE(ask("nobody", "gems_550")->Confirm());
    EXPECT_FALSE(ask("xsolla", "gone")->Confirm());
    const std::string url = ask("xsolla", "gems_550")->PaymentUrl.Str();
    ASSERT_THAT(url, testing::StartsWith("/pay/"));
    const std::string path = url.substr(5);
    EXPECT_EQ(PaymentPage(m_server.Game, path + "0", true), "");
    EXPECT_EQ(PaymentPage(m_server.Game, "1", true), "");
    EXPECT_EQ(PaymentPage(m_server.Game, "x/y", true), "");

    EXPECT_THAT(PaymentPage(m_server.Game, path, false),
                testing::AllOf(HasSubstr("Pouch of Gems"), HasSubstr("4.99")));
    EXPECT_EQ(TakeRewards(*m_player).size(), 0);
    for (int i = 0; i < 2; ++i) EXPECT_THAT(PaymentPage(m_server.Game, path, true), HasSubstr("Thank you"));
    TakeRewards(*m_player);
    EXPECT_EQ(Gems(), 1550);

    m_player->Inbox.clear();
    EXPECT_TRUE(m_player->Ask(New<DeleteAccountRequest>())->Confirm());
    EXPECT_EQ(PaymentPage(m_server.Game, path, true), "") << "nobody is left to get anything";
}

}  // namespace
}  // namespace zarn::server
