/*
 * Tests the shop as a client sees it: lasting offers, the offers of the day, and the one that is
 * paid for by watching an advert. The helpers send a request and return its status, where 0 means
 * success, and they empty the inbox first so that what is heard afterwards belongs to that
 * request. Tests move the server's calendar instead of waiting. Offers are drawn by chance, so
 * tests pick them by currency rather than by a fixed id.
 */
#include <gtest/gtest.h>

#include "server/game/Chests.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

class ShopAnswers : public testing::Test {
 protected:
    // The amounts are known so that a test can compute what must be left after a purchase. The
    // inbox is emptied of what entering and the grants brought.
    ShopAnswers() {
        m_server.Game.Step([&] {
            m_player->Purse().Grant(Currency::ID_HARD, 1000, "test/gems");
            m_player->Purse().Grant(Currency::ID_SOFT, 5000, "test/crowns");
        });
        m_player->Inbox.clear();
    }

    // The request has no direct answer; the offers come as a DailyOffersUpdate, which is why they
    // are taken from the inbox. Asking also draws new offers if the day has ended, so the call can
    // change the account.
    Ref<AccountSales> AskForDailies() {
        m_player->Inbox.clear();
        m_server.Game.Answer(*m_player, *New<DailyOffersRequest>());
        return m_player->Heard<DailyOffersUpdate>()->Sales;
    }
    // An id of 0 leaves that part of the request unset. Buy(preset, offer) thus asks for a lasting
    // offer, and Buy(0, 0, daily) for one of the day, naming it by id without saying which
    // products are shown.
    int Buy(int presetId, int offerId, int dailyId = 0) {
        m_player->Inbox.clear();
        const auto request = New<BuyGoodsRequest>();
        if (presetId != 0) {
            request->Preset = New<SalePreset>();
            request->Preset->Id = presetId;
        }
        if (dailyId != 0) {
            request->SaleDaily = New<SaleDaily>();
            request->SaleDaily->Id = dailyId;
        }
        request->OfferId = offerId;
        request->AmountInt = 1;
        return m_player->Ask(request)->Status;
    }
    /// As a client that shows those products.
    int BuyDaily(const DailyOffer& daily, const Ref<Products>& shown) {
        m_player->Inbox.clear();
        const auto request = New<BuyGoodsRequest>();
        // The sale is copied, so changing the products shown does not change the offer that the
        // test holds.
        request->SaleDaily = New<SaleDaily>(*daily.Sale);
        request->SaleDaily->Products = shown;
        request->AmountInt = 1;
        return m_player->Ask(request)->Status;
    }
    int Watch(int dailyId) {
        m_player->Inbox.clear();
        const auto request = New<AdsShownRequest>();
        request->AdsType = AdsType::DAILY_CHEST;
        request->ObjectId = dailyId;
        return m_player->Ask(request)->Status;
    }
    // Throws instead of returning null, so a test ends with a clear reason where the day lacks
    // such an offer.
    static Ref<DailyOffer> PaidWith(const AccountSales& sales, int currencyId) {
        for (const Ref<DailyOffer>& daily : sales.Dailies) {
            if (daily->Sale->CostType->Id == currencyId) return daily;
        }
        throw std::runtime_error("The day has no such offer");
    }

    TestServer m_server;
    // Depends on m_server, which must be declared first.
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(ShopAnswers, ANewMainSceneIsToldWhatCanBeBoughtAndOnlyThatIsSold) {
    m_server.Game.BeginMainScene(*m_player);
    const auto news = m_player->Heard<OffersUpdateNotification>();
    ASSERT_TRUE(news && !news->Offers.IsEmpty());
    const Offer& offer = *news->Offers[0];
    Ref<SalePreset> forGems;
    // The loop goes through all the presets, since none may be shown empty, and keeps the first
    // that costs gems.
    for (const auto& data : offer.SalePresetsOfferData) {
        ASSERT_FALSE(data->SalePreset->Products->ProductItems.IsEmpty());
        if (data->SalePreset->CostType->Id == Currency::ID_HARD && !forGems) forGems = data->SalePreset;
    }
    EXPECT_EQ(Buy(forGems->Id, offer.Id), 0);
    EXPECT_EQ(m_player->Purse().Amount(Currency::ID_HARD), 1000 - forGems->CostValue);
    // The same preset under another offer id is refused, so the pair has to match and not just the
    // preset.
    EXPECT_EQ(Buy(forGems->Id, offer.Id + 1), BuyGoodsAnswer::STATUS_STRANGE_REQUEST_DATA);
    EXPECT_EQ(Buy(PaidWith(*AskForDailies(), Currency::ID_FREE)->Id, 0),
              BuyGoodsAnswer::STATUS_STRANGE_REQUEST_DATA)
        << "an offer of the day is none for ever";
}

TEST_F(ShopAnswers, AnOfferOfTheDayIsSoldOnce) {
    const Ref<AccountSales> today = AskForDailies();
    // One offer is drawn for each place of the day, and a place where nothing useful is found is
    // left out. Six means that a new account has all its places filled.
    ASSERT_EQ(today->Dailies.Count(), 6);
    const int free = PaidWith(*today, Currency::ID_FREE)->Id;
    EXPECT_EQ(Buy(0, 0, free), 0);
    // EndDaily sends the offers again after the sale. The unchanged DailyDt shows that this is the
    // same day's set with one count at 0, not a new draw.
    const auto after = m_player->Heard<DailyOffersUpdate>();
    ASSERT_TRUE(after);
    EXPECT_EQ(after->Sales->DailyDt, today->DailyDt);
    EXPECT_EQ(PaidWith(*after->Sales, Currency::ID_FREE)->PurchaseCount, 0);
    // The sold offer stays in the list with a count of 0, so it is found and reported as bought
    // rather than as unknown.
    EXPECT_EQ(Buy(0, 0, free), BuyGoodsAnswer::STATUS_DAILY_OFFER_ALREADY_BOUGHT);

    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    // An offer can be bought until five seconds after DailyDt, and a whole day has passed since.
    EXPECT_EQ(Buy(0, 0, free), BuyGoodsAnswer::STATUS_STRANGE_REQUEST_DATA) << "that day is over";
    const Ref<AccountSales> tomorrow = AskForDailies();
    EXPECT_GT(tomorrow->DailyDt, today->DailyDt);
    EXPECT_EQ(PaidWith(*tomorrow, Currency::ID_FREE)->PurchaseCount, 1);
}

TEST_F(ShopAnswers, WhoPressesAtMidnightGetsWhatHeSees) {
    const Ref<AccountSales> today = AskForDailies();
    // Lands about two seconds after the offers end, within the five seconds of grace. With three
    // hours left, for example, the clock moves by three hours and two seconds; rounding down to
    // milliseconds takes off less than one of them.
    m_server.Game.Calendar.MoveOn(
        std::chrono::floor<Milliseconds>(today->DailyDt - m_server.Game.Calendar.Now()) +
        std::chrono::seconds(2));
    EXPECT_EQ(Buy(0, 0, PaidWith(*today, Currency::ID_FREE)->Id), 0);
    // Asking after DailyDt renews the offers without any grace, so the count is back at 1 although
    // the free offer was just taken.
    EXPECT_EQ(PaidWith(*AskForDailies(), Currency::ID_FREE)->PurchaseCount, 1) << "that of the new day";
}

TEST_F(ShopAnswers, NobodyBuysSomethingElseThanIsShown) {
    const auto offer = PaidWith(*AskForDailies(), Currency::ID_SOFT);
    const auto& item = offer->Sale->Products->ProductItems[0];
    // Same kind and amount, but the next type id: what a client would send if it still showed
    // other goods under this sale.
    const auto yesterdays = New<Products>(List{New<ProductItem>(item->Type, item->TypeId + 1, item->Amount)});
    EXPECT_EQ(BuyDaily(*offer, yesterdays), BuyGoodsAnswer::STATUS_STRANGE_REQUEST_DATA);
    // The true products go through, so the refusal above was due to the products and not to the
    // price or the id.
    EXPECT_EQ(BuyDaily(*offer, offer->Sale->Products), 0);
}

TEST_F(ShopAnswers, CardsOfTheDayCanBeUsedAtOnce) {
    // Chance picks the offers, so thirty days of draws are looked at rather than one. Moving a
    // full day each time makes the next request draw anew.
    for (int day = 0; day < 30; ++day, m_server.Game.Calendar.MoveOn(std::chrono::hours(24))) {
        for (const Ref<DailyOffer>& daily : AskForDailies()->Dailies) {
            const Ref<ProductItem>& item = daily->Sale->Products->ProductItems[0];
            if (item->Type != ProductItemTypeEnum::CARD) continue;
            const Ref<CardType> card = m_server.Game.Rules.Find<CardType>(item->TypeId);
            // The account has played nothing, so cards of a higher division would be of no use to
            // it yet.
            EXPECT_EQ(card->Division, Division::START_DIVISION_LIGHT_ID) << card->EntityId;
        }
    }
}

TEST_F(ShopAnswers, NobodyIsSoldCardsWhenHeHasAllThatTheirLevelsTake) {
    const Content& rules = m_server.Game.Rules;
    const int footman = rules.IdOf<CardType>("FootmanCard");
    // The pack has to stay in the offers even when it can no longer be bought: a count of 0 gives
    // false, while a missing pack throws. A change that drops it from the list would therefore
    // fail here.
    const auto isPackSold = [&] {
        m_player->Inbox.clear();
        m_player->Ask(New<OffersUpdateRequest>());
        for (const Ref<Offer>& offer : m_player->Heard<OffersUpdateNotification>()->Offers) {
            for (const auto& data : offer->SalePresetsOfferData) {
                if (data->SalePreset->Id == rules.IdOf<SalePreset>("RecruitsPack"))
                    return data->PurchaseCountLeft != 0;
            }
        }
        throw std::runtime_error("There is no such pack");
    };
    // The lines are worked out for this account, so the same chest can lose a line once the player
    // has enough of a card.
    const auto isInChest = [&] {
        const Account& account = m_server.Game.Accounts.Get(m_player->AccountId);
        const auto lines =
            LinesOfChest(m_server.Game, account, *rules.Find<ChestType>(rules.IdOf<ChestType>("LightChest")));
        return std::ranges::any_of(lines, [&](const Ref<ChestItem>& line) {
            return line->Type == ChestItemTypeEnum::CARD && line->TypeId == footman;
        });
    };
    // Both must hold before the grant, or their absence afterwards would prove nothing.
    EXPECT_TRUE(isPackSold());
    EXPECT_TRUE(isInChest());
    m_server.Game.Step([&] {
        // A thousand cards are meant to exceed what all the levels of this one card take.
        m_player->Purse().Grant(Products(List{New<ProductItem>(ProductItemTypeEnum::CARD, footman, 1000)}),
                                "test/cards");
    });
    EXPECT_FALSE(isPackSold());
    EXPECT_FALSE(isInChest());
}

TEST_F(ShopAnswers, APlaceOfTheDayStaysEmptyWhereOnlyCardsOfNoUseAreLeftForIt) {
    Products all;
    for (const Ref<CardType>& card : m_server.Game.Rules.All<CardType>()) {
        // Scrolls are left out of the grant, so they are the one kind of card that may still turn
        // up below.
        if (card->Type != CardTypeEnum::SCROLL)
            all.ProductItems.Add(New<ProductItem>(ProductItemTypeEnum::CARD, card->Id, 100'000));
    }
    m_server.Game.Step([&] { m_player->Purse().Grant(all, "test/cards"); });
    for (int day = 0; day < 5; ++day) {
        // The day moves on before the first request, so the offers looked at are drawn after the
        // grant and not left from before it.
        m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
        const Ref<AccountSales> today = AskForDailies();
        // DrawDaily gives up after 20 tries that find nothing of use, and RenewDailies then adds
        // no offer for that place. Fewer than six offers is therefore the expected result, not a
        // failed draw.
        EXPECT_LT(today->Dailies.Count(), 6);
        EXPECT_TRUE(PaidWith(*today, Currency::ID_FREE));
        for (const Ref<DailyOffer>& daily : today->Dailies) {
            const Ref<ProductItem>& item = daily->Sale->Products->ProductItems[0];
            if (item->Type != ProductItemTypeEnum::CARD) continue;
            EXPECT_EQ(m_server.Game.Rules.Find<CardType>(item->TypeId)->Type, CardTypeEnum::SCROLL);
        }
    }
}

TEST_F(ShopAnswers, OneOfThemCostsAnAdvertAndNothingElse) {
    const Ref<AccountSales> today = AskForDailies();
    const int watched = PaidWith(*today, Currency::ID_ADS)->Id;
    // An offer that costs an advert cannot be had through an ordinary purchase, which would skip
    // the watching.
    EXPECT_EQ(Buy(0, 0, watched), BuyGoodsAnswer::STATUS_STRANGE_REQUEST_DATA);
    // The free offer exists and is unsold, but its currency is not adverts, so kWatched turns it
    // down.
    EXPECT_EQ(Watch(PaidWith(*today, Currency::ID_FREE)->Id), AdsShownAnswer::STATUS_INVALID_OBJECT_ID);
    EXPECT_EQ(Watch(watched), 0);
    // The first watching pauses this kind of advert until DailyDt. The status differs from that of
    // a wrong offer, so the pause is what refuses here, before the sold offer is looked up.
    EXPECT_EQ(Watch(watched), AdsShownAnswer::STATUS_INVALID_ADS) << "the next one comes tomorrow";

    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    const int next = PaidWith(*AskForDailies(), Currency::ID_ADS)->Id;
    m_server.Game.Calendar.MoveOn(std::chrono::hours(13));
    // Unlike a purchase, which ends five seconds after DailyDt, watching is not checked against
    // the time. The offer counts as long as it is still in the account's list, and no request has
    // renewed that list in between.
    EXPECT_EQ(Watch(next), 0) << "midnight passed while it was watched";
}

}  // namespace
}  // namespace zarn::server
