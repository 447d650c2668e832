/*
 * Checks the shop's data against a clock, sales and rules set by hand. The tests of offers and of
 * the expiry service build their objects directly; the others log a TestAppWithData on and take
 * the class under test from it. What the logon reads is therefore put in place before LogOn, while
 * later steps change the clock, the sales or the toggles and look at the result.
 */
#include <gmock/gmock.h>

#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/OffersData.h"
#include "client/data/shop/PremiumFeaturePacksService.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn {
namespace {

Ref<SalePresetOfferData> Preset(int purchases, DateTime end) {
    const Ref<SalePresetOfferData> data = New<SalePresetOfferData>();
    data->SalePreset = New<SalePreset>();
    data->SalePreset->Goods = New<Goods>();
    data->PurchaseCountLeft = data->MaxPurchaseCount = purchases;
    data->EndTime = end;
    return data;
}

Ref<AccountSales> Dailies(int groupId, int saleId) {
    const Ref<AccountSales> sales = New<AccountSales>();
    DailyOffer& daily = *sales->Dailies.Add(New<DailyOffer>());
    daily.Sale = New<SaleDaily>();
    daily.Sale->Id = saleId;
    daily.Sale->GroupId = groupId;
    return sales;
}

TEST(ClientOfferTest, IsShownWhileSomethingOfItCanBeBought) {
    Offer record;
    record.EndTime = DateTime(30);
    record.SalePresetsOfferData = {Preset(1, DateTime(40)), Preset(ClientGoods::kEndless, DateTime(20))};
    const ClientOffer offer(record);
    EXPECT_TRUE(offer.NeedToSpawn(DateTime(29)));
    // The offer ends at 30 by its own EndTime, although its first goods last until 40.
    EXPECT_FALSE(offer.NeedToSpawn(DateTime(30)));

    // This uses up the one purchase of the first goods, so another one throws, while the endless
    // goods stay on sale.
    for (const auto& goods : offer.ClientGoods) goods->DecreasePurchasesIfFinite();
    EXPECT_THROW(offer.ClientGoods[0]->DecreasePurchasesIfFinite(), HVException);
    // Only the endless goods count now, and they end at 20, before the offer does at 30.
    EXPECT_TRUE(offer.NeedToSpawn(DateTime(19)));
    EXPECT_FALSE(offer.NeedToSpawn(DateTime(20)));
}

TEST(ClientOfferTest, ItsOwnLimitCountsThePurchasesOfAllItsGoods) {
    Offer record;
    record.MaxBuyCount = 2;
    record.SalePresetsOfferData = {Preset(5, DateTime(9)), Preset(5, DateTime(9))};
    const ClientOffer offer(record);
    offer.ClientGoods[0]->DecreasePurchasesIfFinite();
    EXPECT_TRUE(offer.PurchasingEnabled({}));
    // The second purchase reaches the offer's limit of 2, though each of the goods has 4 left.
    offer.ClientGoods[1]->DecreasePurchasesIfFinite();
    EXPECT_FALSE(offer.PurchasingEnabled({}));
}

TEST(DailyOffersTest, SalesOfAnUnknownGroupLeaveTheOldOffers) {
    const TestLog log;
    TestAppWithData app;
    constexpr int kGroup = 4242;
    // The group must be known before the logon, as the first sales are checked against it then.
    app.Shop->ShopGroups.Add(New<ShopGroup>())->Id = kGroup;
    app.Profile->Account->Sales = Dailies(kGroup, 1);
    app.LogOn();
    auto& model = app.Get<PersistentDailyOffersModel>();
    const auto shown = [&] { return model.DailyOffers().Value()->Dailies.at(0)->Identifier(); };
    EXPECT_EQ(shown(), "SaleDaily.Id=1");
    model.UpdateProperties(Dailies(kGroup, 2));
    EXPECT_EQ(shown(), "SaleDaily.Id=2");
    // Group 4243 is not in the shop, so the check throws before the new goods are built, and sale
    // 2 stays.
    model.UpdateProperties(Dailies(kGroup + 1, 3));
    EXPECT_EQ(shown(), "SaleDaily.Id=2");
    EXPECT_THAT(log.Entries.back(), testing::HasSubstr("Can't"));
}

// The end is in seconds since 1970; an infinite pack is kept whatever its end.
Ref<FeaturePackData> Pack(FeaturePackExpireEnum type, int end) {
    const Ref<FeaturePackData> data = New<FeaturePackData>();
    data->ExpireType = type;
    data->ExpireDate = end;
    return data;
}

TEST(FeaturePackUpdateServiceTest, DropsWhatHasExpiredAndNoticesTheNextExpiry) {
    using enum FeaturePackEffectEnum;
    const auto clock = std::make_shared<TestAppWithData::Clock>();
    FeaturePackUpdateService service(clock);
    clock->Now = DateTime::FromUnixMilliseconds(100'000);
    // At second 100 the pack that ends at 100 is already out, since the end itself no longer
    // counts as valid, and the one that ends at 101 stays.
    const auto active =
        service.FilterActiveFeaturePacks({{Replays, Pack(FeaturePackExpireEnum::Infinite, 0)},
                                          {OpponentInfo, Pack(FeaturePackExpireEnum::ByDays, 100)},
                                          {Errands, Pack(FeaturePackExpireEnum::ByDays, 101)}});
    EXPECT_EQ(active.Count(), 2);
    EXPECT_FALSE(active.Contains(OpponentInfo));
    // An expiry is noticed once the clock is past it, so 101 asks for no update for a pack ending
    // at 101.
    clock->Now = DateTime::FromUnixMilliseconds(101'000);
    EXPECT_FALSE(service.NeedToUpdateFeaturePack());
    clock->Now = DateTime::FromUnixMilliseconds(102'000);
    EXPECT_TRUE(service.NeedToUpdateFeaturePack());
}

TEST(PersistentFeaturePacksRepositoryTest, ADevicesClockThatIsAheadHidesNoPackOnceTheTimeIsKnown) {
    using enum FeaturePackEffectEnum;
    const TestLog log;
    TestAppWithData app;
    app.LogOn();
    auto& packs = app.Get<PersistentFeaturePacksRepository>();
    const auto isEnabledAt = [&](int second) {
        app.Time->Now = DateTime::FromUnixMilliseconds(second * 1000);
        // The frame lasts as long as the repository's timer interval, so the expiry check runs
        // before the pack is asked for.
        app.Platform.Loop.RunFrame(Seconds(1));
        return packs.IsFeaturePackEnabled(Premium);
    };
    app.Time->Now = DateTime::FromUnixMilliseconds(200'000);
    packs.SetData({{Premium, Pack(FeaturePackExpireEnum::ByDays, 100)}});
    EXPECT_FALSE(isEnabledAt(200));
    // 50 lies before the filtering at 200, so the grant is filtered again and the pack, valid
    // until 100, returns.
    EXPECT_TRUE(isEnabledAt(50));
    EXPECT_FALSE(isEnabledAt(101));
}

TEST(PremiumFeaturePacksTest, AreThoseThatTheRulesHaveAndTheServerHasSwitchedOn) {
    using enum FeaturePackEffectEnum;
    TestAppWithData app;
    app.Meta->FeaturePackTypes.Clear();
    const auto addType = [&](int id, FeaturePackEffectEnum effect, Array<int> values) {
        FeaturePackType& type = *app.Meta->FeaturePackTypes.Add(New<FeaturePackType>());
        type.Id = id;
        type.EffectType = effect;
        type.EffectValue = std::move(values);
    };
    addType(1, OftenFreeChestUpdate, {2});
    addType(2, PremiumQuests, {1});
    addType(3, Premium, {2, 99, 1});
    app.LogOn();
    const auto& premium = app.Get<PremiumFeaturePacksService>();
    const auto ids = [&] {
        std::vector<int> found;
        for (const Ref<FeaturePackType>& pack : premium.GetPremiumFeaturePacks()) found.push_back(pack->Id);
        return found;
    };
    // Made after the logon, so that entries from the logon do not count.
    TestLog log;
    EXPECT_THAT(ids(), testing::ElementsAre(2, 1));
    EXPECT_THAT(log.Entries, testing::ElementsAre(testing::HasSubstr("Not found FeaturePackType!")));

    // PREMIUM_QUESTS is now off, which drops pack 2; pack 1 has an effect that needs no toggle.
    app.Get<FeatureToggleDataSource>().SetCommonFeatures({CommonFeature::DEFAULT});
    EXPECT_THAT(ids(), testing::ElementsAre(1));
    EXPECT_EQ(premium.TryGetEffectValueInFeaturePackInPremium(OftenFreeChestUpdate).value()[0], 2);
    EXPECT_FALSE(premium.TryGetEffectValueInFeaturePackInPremium(PremiumQuests));
}

}  // namespace
}  // namespace zarn
