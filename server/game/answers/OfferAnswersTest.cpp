#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "server/game/Sales.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OfferAnswers : public testing::Test {
 protected:
    OfferAnswers() { Enter(); }

    /// The first time as a new player. Later the servers have started anew.
    void Enter() {
        m_player.reset();
        m_game.reset();
        m_kept.reset();
        m_kept = std::make_unique<Store>(m_folder.Path / "servers.db");
        m_game = std::make_unique<GameServer>(Content::Standard(), *m_kept, nullptr, nullptr);
        m_game->Calendar.StopAt(DateTime::FromUnixMilliseconds(TestServer::kStart));
        m_game->Calendar.MoveOn(std::chrono::hours(24) * m_day);
        if (m_accountId == 0) m_game->Step([&] { m_accountId = m_game->Accounts.Register().Id; });
        m_player = std::make_shared<DirectPlayer>(*m_game, net::Bytes());
        m_player->AccountId = m_accountId;
        m_game->Enter(m_player);
        m_player->Ask(New<OnlineProfileRequest>());
        m_game->BeginMainScene(*m_player);
        m_player->Inbox.clear();
    }
    void MoveToDay(int day) {
        m_game->Calendar.MoveOn(std::chrono::hours(24) * (day - std::exchange(m_day, day)));
    }
    void Give(int gems) {
        m_game->Step([&] { m_player->Purse().Grant(Currency::ID_HARD, gems, fmt::format("{}", ++m_gifts)); });
    }
    int Gems() const { return m_player->Purse().Amount(Currency::ID_HARD); }
    int Preset(std::string_view name) const { return m_game->Rules.IdOf<SalePreset>(name); }
    int Sale(std::string_view name) const { return m_game->Rules.IdOf<zarn::Sale>(name); }

    Ref<Offer> Find(std::string_view name) {
        m_player->Inbox.clear();
        m_player->Ask(New<OffersUpdateRequest>());
        const auto news = m_player->Heard<OffersUpdateNotification>();
        for (const Ref<Offer>& offer : news->Offers) {
            if (offer->Id == Sale(name)) return offer;
        }
        return nullptr;
    }
    std::vector<int> LeftOf(std::string_view name) {
        std::vector<int> left;
        for (const auto& data : Find(name)->SalePresetsOfferData) left.push_back(data->PurchaseCountLeft);
        return left;
    }
    int Buy(std::string_view preset, std::string_view sale) {
        m_player->Inbox.clear();
        const auto request = New<BuyGoodsRequest>();
        request->Preset = New<SalePreset>();
        request->Preset->Id = Preset(preset);
        request->OfferId = Sale(sale);
        request->AmountInt = 1;
        return m_player->Ask(request)->Status;
    }
    /// With a receipt that the phone's store has written, whatever the client says of it.
    int Redeem(std::string_view transaction, std::string_view sku, std::string_view preset = "",
               std::string_view sale = "") {
        m_player->Inbox.clear();
        const nlohmann::json order{{"orderId", transaction}, {"productId", sku}};
        const auto request = New<PurchaseRequest>();
        request->Receipt = nlohmann::json{{"json", order.dump()}, {"signature", "simulated"}}.dump();
        if (!preset.empty()) request->SalePresetId = Preset(preset);
        if (!sale.empty()) request->OfferId = Sale(sale);
        return m_player->Ask(request)->Status;
    }
    /// What the player has once he has looked at all his rewards.
    int GemsAfterRewards() {
        m_player->Inbox.clear();
        m_game->BeginMainScene(*m_player);
        const auto waiting = m_player->Heard<NewReactiveRewardItems>();
        for (const Ref<ReactiveRewardItem>& item :
             waiting ? waiting->Items : List<Ref<ReactiveRewardItem>>()) {
            m_player->Ask(New<ReactiveRewardInfoRequest>(item));
            m_player->Ask(New<ReactiveRewardGiveRequest>(item));
        }
        return Gems();
    }

    TestFolder m_folder;
    std::unique_ptr<Store> m_kept;
    std::unique_ptr<GameServer> m_game;
    std::shared_ptr<DirectPlayer> m_player;
    int m_accountId = 0, m_day = 0, m_gifts = 0;
};

TEST_F(OfferAnswers, TimedOffersComeOnThePlayersOwnDays) {
    const auto days = [this](std::string_view name) {
        std::vector<int> found;
        for (int day = 0; day < 24; ++day) {
            MoveToDay(day);
            if (Find(name)) found.push_back(day);
        }
        MoveToDay(0);
        return found;
    };
    EXPECT_THAT(days("StarterPack"), ElementsAre(1, 2, 3, 4, 5, 6, 7));
    EXPECT_THAT(days("CrownSale"), ElementsAre(7, 8, 9, 10, 21, 22, 23));
    EXPECT_TRUE(Find("Treasure")) << "the shop always has that";
}

TEST_F(OfferAnswers, APackIsOfferedNoMoreOnceItHasBroughtTheLastCardsOfUse) {
    Give(100'000);
    const auto isSoldOut = [this](const Ref<Offer>& offer) {
        return std::ranges::any_of(offer->SalePresetsOfferData, [this](const auto& data) {
            return data->SalePreset->Id == Preset("RecruitsPack") && data->PurchaseCountLeft == 0;
        });
    };
    bool isOver = false;
    for (int bought = 0; bought < 200 && !isOver; ++bought) {
        ASSERT_EQ(Buy("RecruitsPack", "Packs"), 0);
        const auto waiting = m_player->Heard<NewReactiveRewardItems>();
        ASSERT_TRUE(waiting);
        for (const Ref<ReactiveRewardItem>& item : waiting->Items)
            m_player->Ask(New<ReactiveRewardGiveRequest>(item));
        const auto news = m_player->Heard<OffersUpdateNotification>();
        isOver = news && std::ranges::any_of(news->Offers, isSoldOut);
    }
    EXPECT_TRUE(isOver);
}

/// The client shows them in the order in which they have begun.
TEST_F(OfferAnswers, EachOfferKeepsItsPlaceInTheShop) {
    for (const int day : {1, 2}) {
        MoveToDay(day);
        EXPECT_LT(Find("Treasure")->BeginTime, Find("StarterPack")->BeginTime) << "day " << day;
    }
}

TEST_F(OfferAnswers, WhatIsBoughtCountsUntilTheOfferComesAgainAlsoAfterARestart) {
    using Answer = BuyGoodsAnswer;
    Give(1000);
    EXPECT_EQ(Buy("CheapPurse", "CrownSale"), Answer::STATUS_STRANGE_REQUEST_DATA) << "it has not begun";
    MoveToDay(7);
    EXPECT_EQ(Buy("CheapPurse", "CrownSale"), 0);
    EXPECT_TRUE(m_player->Heard<OffersUpdateNotification>()) << "the client is told that less is left";
    EXPECT_EQ(Gems(), 1000 - 14);
    EXPECT_THAT(LeftOf("CrownSale"), ElementsAre(0, 1, 1));

    Enter();
    EXPECT_THAT(LeftOf("CrownSale"), ElementsAre(0, 1, 1));
    EXPECT_EQ(Buy("CheapPurse", "CrownSale"), Answer::STATUS_DAILY_OFFER_ALREADY_BOUGHT);
    EXPECT_EQ(Buy("CheapCoffer", "CrownSale"), 0);
    EXPECT_EQ(Buy("CheapVault", "CrownSale"), Answer::STATUS_DAILY_OFFER_ALREADY_BOUGHT)
        << "two are the most";
    EXPECT_EQ(Buy("CheapVault", "Treasure"), Answer::STATUS_STRANGE_REQUEST_DATA);
    EXPECT_EQ(Gems(), 1000 - 14 - 54);

    MoveToDay(11);
    EXPECT_EQ(Buy("CheapVault", "CrownSale"), Answer::STATUS_STRANGE_REQUEST_DATA) << "it is over";
    MoveToDay(21);
    EXPECT_THAT(LeftOf("CrownSale"), ElementsAre(1, 1, 1));
}

TEST_F(OfferAnswers, MoneyBringsWhatItWasPaidForOnce) {
    using Answer = PurchaseAnswer;
    MoveToDay(1);
    EXPECT_EQ(Redeem("cheap", "gems_100", "StartersTreasure", "StarterPack"),
              Answer::STATUS_PENDING_PURCHASE);
    EXPECT_EQ(GemsAfterRewards(), 0) << "the receipt is for less than the client says";
    EXPECT_THAT(LeftOf("StarterPack"), ElementsAre(1, 1));

    EXPECT_EQ(Redeem("whole", "starter_treasure", "StartersTreasure", "StarterPack"),
              Answer::STATUS_CONFIRMED);
    EXPECT_EQ(Redeem("whole", "starter_treasure", "StartersTreasure", "StarterPack"),
              Answer::STATUS_KNOWN_PURCHASE);
    EXPECT_NEAR(GemsAfterRewards(), 570, 20) << "its chest may have a few";
    EXPECT_THAT(LeftOf("StarterPack"), ElementsAre(1, 0));
}

TEST_F(OfferAnswers, APurchaseOfWhichThePhoneHasForgottenTheOfferCountsThere) {
    MoveToDay(1);
    EXPECT_EQ(Redeem("one", "starter_treasure"), PurchaseAnswer::STATUS_CONFIRMED);
    EXPECT_THAT(LeftOf("StarterPack"), ElementsAre(1, 0));
}

TEST_F(OfferAnswers, APaymentThatComesLateIsHonouredAndASecondOneStaysWithTheStore) {
    using Answer = PurchaseAnswer;
    for (const int day : {1, 10}) {
        m_accountId = 0;
        Enter();
        MoveToDay(day + m_day);
        EXPECT_EQ(Redeem(fmt::format("one {}", day), "starter_treasure"), Answer::STATUS_CONFIRMED);
        const std::string second = fmt::format("two {}", day);
        EXPECT_EQ(Redeem(second, "starter_treasure"), Answer::STATUS_PENDING_PURCHASE);
        EXPECT_EQ(Redeem(second, "starter_treasure", "StartersTreasure", "StarterPack"),
                  Answer::STATUS_PENDING_PURCHASE);
        MoveToDay(m_day + 10);
        EXPECT_EQ(Redeem(second, "starter_treasure"), Answer::STATUS_PENDING_PURCHASE)
            << "nor when the offer is over";
        EXPECT_NEAR(GemsAfterRewards(), 570, 20);
    }
}

TEST_F(OfferAnswers, APageForMoneyIsOnlyMadeForWhatIsStillOffered) {
    const auto ask = [this](std::string_view sale) {
        m_player->Inbox.clear();
        const auto request = New<ProviderBillingRequest>();
        request->Provider = "xsolla";
        request->Sku = "starter_treasure";
        request->SalePresetId = Preset("StartersTreasure");
        request->OfferId = sale.empty() ? 0 : Sale(sale);
        return m_player->Ask(request)->Confirm();
    };
    EXPECT_FALSE(ask("StarterPack"));
    MoveToDay(1);
    EXPECT_TRUE(ask("StarterPack"));
    EXPECT_FALSE(ask(""));
    Redeem("whole", "starter_treasure", "StartersTreasure", "StarterPack");
    EXPECT_FALSE(ask("StarterPack")) << "it is sold out";
}

/// The shop leaves out a sale that does not have a view for each of its goods.
TEST(OfferLooks, EachSaleHasAsManyViewsAsGoods) {
    const Content& rules = Content::Standard();
    for (const Ref<Sale>& sale : rules.All<Sale>()) {
        bool isSeen = false;
        for (const char* folder : {"client/resources/Offers", "content/offers"}) {
            const auto file = InstallationFolder() / folder / (sale->ClientSaleId.Str() + ".json");
            const auto look = nlohmann::json::parse(ReadFileIfThere(file).value_or("{}"));
            isSeen |= !look.empty();
            if (look.contains("ShopContentModules")) {
                EXPECT_EQ(look["ShopContentModules"].size(), PresetsOf(rules, sale->SaleId).size()) << file;
            }
        }
        EXPECT_TRUE(isSeen) << "no file is named after " << sale->ClientSaleId << ": nobody sees it";
    }
}

}  // namespace
}  // namespace zarn::server
