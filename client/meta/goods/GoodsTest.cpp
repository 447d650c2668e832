/*
 * Checks the cells that offer goods for sale, on a screen with a test session behind it. The
 * fixture logs on and lays out an empty row; the tests build goods and sales from the session's
 * data, put cells for them into that row, and then look for texts and named objects on the screen.
 * Presses are seen through two counters that the cells' callbacks raise. Tests that change the
 * session's data call FillSources again before they show a cell.
 */
#include "client/data/shop/ClientGoods.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/goods/ClientGoodsViewSetupHelper.h"
#include "client/meta/goods/Installer.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "client/phone/billing/BillingDecorator.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::goods {
namespace {

using enum ProductItemTypeEnum;
using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;

constexpr int kFootmanCard = 2;

class GoodsTest : public SessionGuiTest {
 protected:
    using ClientGoodsPtr = std::shared_ptr<ClientGoods>;
    using GuiTest::LookAt;  // the screens with such cells set them up anew in another language

    // The rewards, the goods and the billing service are bound before LogOn and Start. The row is
    // made last, and Show needs it to hang its cells into.
    GoodsTest() {
        rewards::UseRewards(Scene);
        UseGoods(Scene);
        Scene.Bind<IHVBillingService>().FromInstance(
            HVBillingServiceFactory().CreateService(App.Services.Resolve<HVPackagesLoggerAdapter>(),
                                                    std::make_shared<HVBillingServiceConfiguration>()));
        LogOn();
        Start();
        MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Backdrop"})");
        m_row = &MakeFrom(R"({"Use": "Row", "ManualHorizontalLayoutGroup": {"Spacing": 40}})");
    }

    // The copy starts from the shop's first good, so that list must not be empty, and whatever is
    // not set here stays as it is there. Products and CostType are replaced by new objects instead
    // of being edited, which leaves those of the shop's own good alone.
    Ref<Goods> Good(ProductItemTypeEnum type, int id, int amount, int currency = Currency::ID_HARD) const {
        const auto good = New<Goods>(*Session.Shop->Goods[0]);
        good->Products = New<Products>(List{New<ProductItem>(type, id, amount)});
        good->CostType = New<Currency>();
        good->CostType->Id = currency;
        return good;
    }
    /// A sale of a good, of which there are a few.
    static ClientGoodsPtr Sale(const Ref<Goods>& good, int price, DateTime end, int left = 2) {
        // The preset gets its own copy of the good's first product, since the amount is doubled on
        // the next step: a good of 25 cards is sold as 50, while the good itself still says 25.
        // Further products of the good are not carried over.
        const auto preset = New<SalePreset>();
        preset->Id = 7;
        preset->Goods = good;
        preset->Products = New<Products>(List{New<ProductItem>(*good->Products->ProductItems[0])});
        preset->Products->ProductItems[0]->Amount *= 2;
        preset->CostValue = price;
        preset->Discount = 30;
        preset->Profit = 100;
        preset->init();
        SalePresetOfferData offer;
        offer.SalePreset = preset;
        offer.EndTime = end;
        offer.PurchaseCountLeft = left;
        offer.MaxPurchaseCount = 3;
        return std::make_shared<ClientGoods>(offer, 5);
    }
    // The name is taken from the number of children once the new cell is in the row, so the first
    // cell is "Cell1" and the second "Cell2". Layouts are worked out again at the end, when the
    // contents are in place, so that a tap by position meets the cell.
    ClientGoodsView& Show(const ClientGoodsPtr& good, GoodsMarks marks = {},
                          std::string_view cell = "Goods/Cell") {
        ClientGoodsView& view = Cells().InstantiateClientGoodsView(cell, m_row->GetTransform());
        view.Object().Name = fmt::format("Cell{}", m_row->GetTransform().ChildCount());
        Fill(view, good, marks);
        RecalculateLayoutsAround(*m_row);
        return view;
    }
    // Also serves to fill a cell again with another good. Both callbacks do no more than count, so
    // nothing is really bought.
    void Fill(ClientGoodsView& view, const ClientGoodsPtr& good, GoodsMarks marks = {}) {
        Cells().SetupClientGoodsView(
            view, good, [this](const auto&) { ++m_bought; }, [this](const auto&) { ++m_asked; }, marks);
    }
    ClientGoodsViewSetupHelper& Cells() { return Get<ClientGoodsViewSetupHelper>(); }
    DateTime Now() { return Get<ITimeSource>().GetDateTimeNow(); }

    SceneObject* m_row = nullptr;
    int m_bought = 0, m_asked = 0;
};

// The sales differ in product, currency, marks and what is left. Of the texts expected, "-30%",
// "+100% value" and "Left: 2/3" come from the values that Sale sets: a discount of 30, a profit of
// 100, and 2 left of 3. Further texts may be on the screen as well.
TEST_F(GoodsTest, EachCellSaysWhatItSells) {
    const auto end = Now() + std::chrono::hours(5);
    Show(Sale(Good(CARD, kFootmanCard, 25), 70, end), {.IsNew = true});
    Show(Sale(Good(CURRENCY, Currency::ID_SOFT, 12500), 40, end));
    Show(Sale(Good(CHEST, Session.Meta->ChestTypes[0]->Id, 1, Currency::ID_FREE), 0, end),
         {.IsPremium = true});
    Show(Sale(Good(CURRENCY, Currency::ID_HARD, 100), 9, end, /*left=*/0));
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"New", "-30%", "+100% value", "Left: 2/3", "Free", "12 500"}));
    LookAt("goods");

    // A press on the middle of the cell, away from its buy button, has to reach the second
    // callback.
    Tap(MiddleOf("Cell1"));
    EXPECT_EQ(m_asked, 1);
}

TEST_F(GoodsTest, APackShowsItsFirstCards) {
    const auto good = Good(CURRENCY, Currency::ID_SOFT, 500);
    const auto pack = std::make_shared<ClientGoods>(good);
    // With the currency this makes four products, which is more than the cell shows, hence the
    // "More" that is expected below.
    for (int i = 0; i < 3; ++i)
        pack->Products->ProductItems.Add(New<ProductItem>(CARD, Session.Meta->CardTypes[i]->Id, 10));
    ClientGoodsView& view = Show(pack, {}, "Goods/Pack");
    EXPECT_TRUE(Find("More"));
    LookAt("pack");

    // Another three in the same cell: nothing is left of the first.
    pack->Products->ProductItems.RemoveAt(0);
    // Three products are left now, and the same view is filled again. Exactly three reward views
    // must be found: a larger number would mean that some of the first filling stayed behind.
    Fill(view, pack);
    EXPECT_FALSE(Find("More"));
    EXPECT_EQ(view.Object().GetComponentsInChildren<rewards::UIMainCommonRewardView>().size(), 3);
    view.Clear();
    EXPECT_EQ(view.Object().GetComponentsInChildren<rewards::UIMainCommonRewardView>().size(), 0);
}

TEST_F(GoodsTest, WhatHasNoCardOfItsOwnIsNotInThePack) {
    const auto pack = std::make_shared<ClientGoods>(Good(CURRENCY, Currency::ID_SOFT, 500));
    const auto addPack = [&](FeaturePackEffectEnum effect) {
        // The new types get ids from 1000 up, told apart by their effect, so the two products
        // refer to different types.
        FeaturePackType& type = *Session.Meta->FeaturePackTypes.Add(New<FeaturePackType>());
        type.Id = 1000 + static_cast<int>(effect);
        type.EffectType = effect;
        type.ExpireType = FeaturePackExpireEnum::Infinite;
        pack->Products->ProductItems.Add(New<ProductItem>(FEATURE_PACK, type.Id, 1));
    };
    addPack(FeaturePackEffectEnum::Clans);
    addPack(FeaturePackEffectEnum::Replays);
    Session.FillSources(App.Services);
    const ClientGoodsView& view = Show(pack, {}, "Goods/Pack");
    // The pack has three products, the currency and two features, but one of them gets no reward
    // view.
    EXPECT_EQ(view.Object().GetComponentsInChildren<rewards::UIMainCommonRewardView>().size(), 2);
}

TEST_F(GoodsTest, TheDailyChestTellsWherePremiumAccountsGetMore) {
    constexpr auto kPremiumShop = FeaturePackEffectEnum::PremiumShopGroup;
    FeaturePackData& pack =
        *Session.Profile->Account->EnabledFeatures.Set(kPremiumShop, New<FeaturePackData>());
    pack.EffectType = kPremiumShop;
    pack.ExpireType = FeaturePackExpireEnum::Infinite;
    Session.FillSources(App.Services);
    // The result of the search is dereferenced at once, so the session's data must have a daily
    // chest.
    const Ref<ChestType>& daily =
        *std::ranges::find(Session.Meta->ChestTypes, ChestCategoryEnum::DAILY, &ChestType::Category);
    const auto chest = Sale(Good(CHEST, daily->Id, 2, Currency::ID_FREE), 0, Now() + std::chrono::hours(5));
    Show(chest);
    EXPECT_FALSE(Find("PremiumProfit"));

    // The premium packs are made to point by id to a new pack with the chest effect. Before this
    // the same chest showed no "PremiumProfit"; after the sources are filled again it has to.
    FeaturePackType& more = *Session.Meta->FeaturePackTypes.Add(New<FeaturePackType>());
    more.Id = 1000;
    more.EffectType = FeaturePackEffectEnum::OftenFreeChestUpdate;
    more.EffectValue = {2};
    for (const Ref<FeaturePackType>& type : Session.Meta->FeaturePackTypes) {
        if (type->EffectType == FeaturePackEffectEnum::Premium) type->EffectValue = {more.Id};
    }
    Session.FillSources(App.Services);
    Show(chest);
    EXPECT_TRUE(Find("PremiumProfit"));
    EXPECT_FALSE(Find("PremiumSoldOut"));
    Show(Sale(Good(CHEST, daily->Id, 2, Currency::ID_FREE), 0, Now() + std::chrono::hours(5), /*left=*/0));
    LookAt("daily");
    // Sale leaves 2 purchases by default, so two steps bring this chest to none.
    chest->DecreasePurchasesIfFinite();
    chest->DecreasePurchasesIfFinite();
    EXPECT_TRUE(Find("PremiumSoldOut"));
}

TEST_F(GoodsTest, WhatIsOverCannotBeBought) {
    const auto good =
        Sale(Good(CURRENCY, Currency::ID_SOFT, 10), 1'000'000, Now() + std::chrono::seconds(90), 1);
    ClientGoodsView& view = Show(good);
    // The second filling is deliberate: one press must still count as one purchase, so the
    // callback of the first filling may not remain beside the new one.
    Fill(view, good);
    Tap("Buy");  // the player learns what he lacks from what follows
    EXPECT_EQ(m_bought, 1);
    EXPECT_THAT(ShownTexts(), Contains(testing::HasSubstr("1m 30s")));

    // The sale ends 90 seconds from now, and two minutes from now is past that. The time is handed
    // in, so the test need not wait.
    Cells().UpdateTimeIfNotSoldOutOrMarkAsExpire(view, *good, Now() + std::chrono::minutes(2));
    EXPECT_TRUE(Find("Expired"));
    // The last purchase is used up without filling the cell again, so the view has to follow the
    // good by itself.
    good->DecreasePurchasesIfFinite();
    EXPECT_THAT(ShownTexts(), Contains("Bought"));
    // The mark of expiry is taken off first, so that the press below is refused for being sold out
    // and not for being too late.
    view.UpdateExpiredState(false);
    Tap("Buy");
    EXPECT_EQ(m_bought, 1);
    Show(Sale(Good(CURRENCY, Currency::ID_SOFT, 150, Currency::ID_ADS), 1, Now() + std::chrono::hours(5), 0));
    EXPECT_THAT(ShownTexts(), Contains("Collected")) << "it was watched for";
}

TEST_F(GoodsTest, EverythingThatTheShopHasFillsACell) {
    ClientGoodsView& view = Show(std::make_shared<ClientGoods>(Session.Shop->Goods[0]));
    // One view takes every good of the shop in turn, which also tries the change from one kind to
    // the next. The id in the message tells which good caused an error.
    for (const Ref<Goods>& good : Session.Shop->Goods) {
        Fill(view, std::make_shared<ClientGoods>(good));
        EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << good->Id;
    }
}

}  // namespace
}  // namespace zarn::goods
