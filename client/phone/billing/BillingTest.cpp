/*
 * Runs the billing against a simulated store and phone, on which time passes only as the tests let
 * it. The fixture builds the application, logs on and records failures; the tests then change the
 * store's answers, delays and pending purchases and look at what the shop, the store and the
 * preferences hold afterwards. They cover restarts, timeouts, failed starts, damaged data, the
 * ageing of saved contexts and the reading of prices.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/phone/billing/IapStoreBillingService.h"
#include "client/phone/billing/PurchaseContextStore.h"
#include "client/phone/testing/AppOnPhone.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using enum HVPurchaseFailureReason;

const PurchaseContext kContext{{"goodsId", "12"}};
constexpr const char* kContextKey = "PurchaseAdditionalInfo";

// The configuration names "gems" and "gone", but the store's catalog has only "gems", so there is
// always one product that the store does not sell.
struct Shopper : AppOnPhone {
    Shopper() {
        StoreProduct gems;
        gems.Id = "gems";
        gems.PriceText = "4,99 €";
        gems.CurrencyCode = "EUR";
        gems.Price = 499;
        Store.Catalog = {gems};
        Profile->MetaConfiguration = New<MetaConfiguration>();
        Profile->MetaConfiguration->Sku = {"gems", "gone"};
    }
    IHVBillingService& Billing() { return Get<IHVBillingService>(); }
    // The store answers only as time passes, hence the 0.3 seconds at the end. Failures that come
    // before the subscription are not recorded.
    void Start() {
        LogOn();
        Listening +=
            Billing().OnPurchaseFailed.Subscribe([this](HVPurchaseFailureReason reason, const std::string&,
                                                        const Text&) { Failures.push_back(reason); });
        Pass(Seconds(0.3));
    }
    void Buy() { Billing().InitiatePurchase("gems", "", kContext, {}); }

    SimulatedStore& Store = Phone.Store();
    std::vector<HVPurchaseFailureReason> Failures;
    CompositeDisposable Listening;
};

TEST(BillingTest, APurchaseSurvivesARestartAndIsConsumedOnce) {
    std::vector<StoreProduct> pending;
    std::string contexts, prices;
    {
        // The first run lives only in this block, so its application is gone before the second is
        // built. What a phone and its store would keep is copied out first: the open purchase, the
        // saved contexts and the prices.
        Shopper first;
        first.Start();
        first.Buy();
        first.Pass(Seconds(0.3));
        pending = first.Store.Pending;
        contexts = Preferences(first.Folder.Path / "preferences").GetText(kContextKey);
        prices = ClientPrefs::Instance().GetKey(PrefKeysS::StoreCache);
    }
    Shopper second;
    second.Store.Pending = pending;
    second.Platform.Preferences.SetText(kContextKey, contexts);
    ClientPrefs::Instance().SetKey(PrefKeysS::StoreCache, prices);
    second.LogOn();
    IHVBillingService& billing = second.Billing();
    // No time has passed since the log on, so these details can only come from the saved prices.
    // Buying must still throw, and it does so before a context is saved, which leaves the one from
    // the first run in place.
    ASSERT_NE(billing.GetSkuDetails("gems"), nullptr);
    EXPECT_EQ(billing.GetSkuDetails("gems")->GetPriceValueForStore(), "4.99");
    EXPECT_THROW(second.Buy(), HVException);

    // Now the store has started and delivers the old purchase again, with the context that was
    // saved under its product.
    second.Pass(Seconds(0.3));
    ASSERT_EQ(billing.PeekNotConsumedPurchases().size(), 1u);
    const HVPurchase purchase = billing.PeekNotConsumedPurchases().front();
    EXPECT_EQ(purchase.AdditionalInfo, kContext);
    EXPECT_EQ(purchase.OrderId, pending[0].TransactionId);
    billing.ConsumePurchase(purchase);
    EXPECT_THAT(second.Store.Pending, IsEmpty());
    EXPECT_FALSE(second.Platform.Preferences.Has(kContextKey));
    EXPECT_THAT(second.Events->Lines,
                testing::IsSupersetOf({"BillingSupported", "NotConsumedPurchaseAdded",
                                       "StoreBillingInfo CurrencyCode=EUR", "ConsumePurchaseSucceeded"}));

    // The consumed transaction is put back as if it were open at the store. The service no longer
    // knows its id and must stop before it reaches the store, so the entry stays.
    second.Buy();
    second.Store.Pending = pending;
    billing.ConsumePurchase(purchase);
    EXPECT_EQ(second.Store.Pending.size(), 1u) << "it would close another purchase of the product";
}

TEST(BillingTest, AProductThatTheStoreHasStoppedSellingIsConfirmedThereToo) {
    Shopper shopper;
    // The details of "gone" are not in the catalog, so the purchase has to be delivered and
    // confirmed from its own id, transaction and receipt.
    shopper.Store.Pending = {{.Id = "gone",
                              .TransactionId = "one",
                              .Receipt = R"({"Store": "AppleAppStore", "Payload": "paid"})"}};
    shopper.Start();
    const auto open = shopper.Billing().PeekNotConsumedPurchases();
    ASSERT_EQ(open.size(), 1u);
    shopper.Billing().ConsumePurchase(open.front());
    EXPECT_THAT(shopper.Store.Pending, IsEmpty());
}

TEST(BillingTest, TheWaitCountsOnlyInFrontAndALateAnswerIsStillTaken) {
    Shopper shopper;
    shopper.Start();
    // The answer takes 80 seconds. After 30 the pause starts the wait anew, so 39 more must bring
    // no failure, although 69 have passed in all. Another 12 make 51 since the return, which is
    // past the limit, and 81 in all, so the late purchase has arrived too.
    shopper.Store.AnswerTime = Seconds(80);
    shopper.Buy();
    shopper.Pass(Seconds(30));
    shopper.Platform.Application.SetPaused(true);
    shopper.Platform.Application.SetPaused(false);
    shopper.Pass(Seconds(39));
    EXPECT_THAT(shopper.Failures, IsEmpty());
    shopper.Pass(Seconds(12));
    EXPECT_THAT(shopper.Failures, ElementsAre(Timeout));
    EXPECT_EQ(shopper.Billing().PeekNotConsumedPurchases().size(), 1u);

    // Here the store refuses at once. That answer has to end the wait, so the next 50 seconds must
    // not add a second Timeout.
    shopper.Store.AnswerTime = {};
    shopper.Store.PurchaseFailure = StorePurchaseFailure::Unknown;
    shopper.Buy();
    shopper.Pass(Seconds(50));
    EXPECT_THAT(shopper.Failures, ElementsAre(Timeout, Unknown));
}

TEST(BillingTest, AFailedStartIsTriedAgainAndBadReceiptsStayOpen) {
    Shopper shopper;
    shopper.Store.StartFailure = StoreStartFailure::NoProductsAvailable;
    shopper.Start();
    EXPECT_FALSE(shopper.Billing().IsBillingAvailable());
    EXPECT_THAT(shopper.Events->Lines, Contains("QueryInventoryFailed"));

    shopper.Store.StartFailure.reset();
    // An empty text, an object without fields, an unknown store and a Google payload without
    // content: each must be refused by ParseReceipt.
    for (const char* receipt :
         {"", "{}", R"({"Store": "Corner", "Payload": ""})", R"({"Store": "GooglePlay", "Payload": "{}"})"}) {
        StoreProduct& purchase = shopper.Store.Pending.emplace_back(shopper.Store.Catalog.front());
        purchase.Receipt = receipt;
        EXPECT_THROW(IapStoreBillingService::ParseReceipt(purchase), HVException) << receipt;
    }
    const TestLog log;
    // The second start succeeds, yet none of the four purchases reaches the shop. All four stay
    // pending at the store, so a bad receipt is not confirmed by mistake.
    shopper.Start();
    EXPECT_TRUE(shopper.Billing().IsBillingAvailable());
    EXPECT_THAT(shopper.Billing().PeekNotConsumedPurchases(), IsEmpty());
    EXPECT_EQ(shopper.Store.Pending.size(), 4u);
}

TEST(BillingTest, ContextsExpireTheNewestAreKeptAndDamageIsOvercome) {
    // Replaces the server's time, so that the test decides how old a context is.
    struct Clock : HVBillingServiceConfiguration {
        DateTime ServerDateTimeNow() const override { return Now; }
        DateTime Now = DateTime::FromUnixMilliseconds(0);
    };
    TestApp app;
    const auto clock = std::make_shared<Clock>();
    // Every call reads the preferences afresh, as a new run would, with limits of seven days and
    // two contexts.
    const auto open = [&] {
        return HVPurchaseAdditionalInfoStoreLocalPrefs(kContextKey, 7, 2,
                                                       std::make_shared<HVPackagesLoggerAdapter>(), clock);
    };
    // Damaged text must cost one log entry and no more; the store goes on empty and can be written
    // again.
    app.Platform.Preferences.SetText(kContextKey, "[{damaged");
    const TestLog log;
    auto store = open();
    EXPECT_EQ(log.Entries.size(), 1u);
    // The contexts are saved at 1000, 2000 and 3000 ms. With room for two, "a" has to go.
    for (const char* id : {"a", "b", "c"}) {
        clock->Now = clock->Now + std::chrono::seconds(1);
        store.SavePurchaseAdditionalInfo(id, kContext);
    }
    EXPECT_EQ(app.Platform.Preferences.GetText(kContextKey),
              R"([{"Id":"b","PurchaseTimestamp":2000,"AdditionalInfo":{"goodsId":"12"}},)"
              R"({"Id":"c","PurchaseTimestamp":3000,"AdditionalInfo":{"goodsId":"12"}}])");
    // At this moment "b" is exactly seven days old and has expired, while "c" is one second
    // younger and is still found.
    clock->Now = DateTime::FromUnixMilliseconds(2000) + std::chrono::days(7);
    EXPECT_FALSE(open().GetPurchaseAdditionalInfo("b"));
    EXPECT_EQ(open().GetPurchaseAdditionalInfo("c"), kContext);
}

TEST(BillingTest, PricesAreReadAndWritten) {
    // A value other than 0 is used and the text is left alone; with 0 the price is read from the
    // text. There "1.234,56 €" takes the comma as the decimal sign and drops the dot, a text
    // without digits gives nothing, and 25 digits are cut to 20.
    const std::tuple<float, const char*, const char*> cases[] = {
        {4.99f, "", "4.99"},
        {5, "", "5"},
        {299.5f, "", "299.50"},
        {349.99f, "", "350"},
        {0, "US$ 4,99", "4.99"},
        {0, "1.234,56 €", "1234.56"},
        {0, "1\u00A0234 ₽", "1234"},
        {0, "free", ""},
        {0, "1234567890123456789012345", "12345678901234567890"}};
    for (const auto& [value, text, shown] : cases) {
        HVSkuDetails details;
        details.PriceValue = value;
        details.OriginalPrice = text;
        EXPECT_EQ(details.GetPriceValueForStore(), shown);
    }
}

}  // namespace
}  // namespace zarn
