/*
 * Tests the pack window through the player's eyes: it opens a pack of a made-up offer, taps, goes
 * back, moves the clock and looks at what is on the screen. The fixture builds the offer from
 * protocol types, puts it into a fake source and goes to the window, so each test starts with it
 * open. Whether "Discount" can be found stands for whether the window is open.
 */
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/shop/testing/TestShopper.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::shop {
namespace {

using enum ProductItemTypeEnum;
using testing::Contains;

/// A pack of an offer that goes on for an hour.
class PackPreviewTest : public TestShopper {
 protected:
    // Has no logic of its own: the tests change the list and then raise the events by hand, which
    // lets them check each signal apart.
    struct ActiveOffers final : offers::IActiveOffersSource {
        const Offers& CurrentOffers() const override { return Current; }
        Offers Current;
    };

    PackPreviewTest() {
        // The source is bound before the window is set up and the scene opened, so that the layer
        // can receive it as its optional offers.
        Scene.Bind<offers::IActiveOffersSource>().FromInstance(Active);
        UsePackPreview(Scene);
        Open();
        const auto preset = New<SalePreset>();
        preset->Id = 1;
        preset->Goods = Player.Server.Rules.Find<Goods>(Player.Server.Rules.IdOf<Goods>("PouchOfGems"));
        // Mixes currencies, a card, a chest and a feature pack, so that rewards with and without a
        // shown amount both appear.
        preset->Products = New<Products>(List{
            New<ProductItem>(CURRENCY, int{Currency::ID_HARD}, 800), New<ProductItem>(CARD, 2, 40),
            New<ProductItem>(CHEST, 1, 1), New<ProductItem>(CURRENCY, int{Currency::ID_SOFT}, 5000),
            New<ProductItem>(FEATURE_PACK, Player.Server.Rules.IdOf<FeaturePackType>("PremiumWeek"), 1)});
        preset->Discount = 40;
        preset->init();
        const auto sale = New<SalePresetOfferData>();
        sale->SalePreset = preset;
        // The sale and the offer share this end, which the expiry test later reaches by moving on
        // one hour.
        sale->EndTime = Now() + std::chrono::hours(1);
        sale->PurchaseCountLeft = sale->MaxPurchaseCount = 1;
        Offer offer;
        offer.Id = 5;
        offer.EndTime = sale->EndTime;
        offer.SalePresetsOfferData = {sale};
        Active->Current = {std::make_shared<ClientOffer>(offer)};
        Active->SetDataReady();
        GoToPack();
    }

    // Takes the first good of the first offer, so the list must not be empty.
    void GoToPack() {
        Get<ScreenDispatcher>().GoTo(
            {LocationType::OfferGoodsPreview,
             std::make_shared<OfferGoodsPreviewDataToGo>(Active->Current[0]->ClientGoods[0])});
        Wait(1);
    }

    const std::shared_ptr<ActiveOffers> Active = std::make_shared<ActiveOffers>();
};

TEST_F(PackPreviewTest, ItShowsWhatIsInThePackAndClosesWhateverComesOfThePurchase) {
    // The discount of 40 set in the fixture has to appear as "-40%".
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Pouch of Gems", "-40%", "4.99 USD"}));
    LookAt("pack-preview");
    Tap("Buy");
    Wait(1);
    PressBack();  // out of the ways to pay
    Wait(2);
    EXPECT_FALSE(Find("Discount"));
}

TEST_F(PackPreviewTest, ItClosesWithItsOffer) {
    // The hour is not over yet, so the same signal that closes the window further down must leave
    // it open here.
    Active->OffersTimeChanged.Raise();
    Wait(1);
    EXPECT_TRUE(Find("Discount"));
    MoveOn(std::chrono::hours(1));
    Active->OffersTimeChanged.Raise();
    Wait(1);
    EXPECT_FALSE(Find("Discount"));

    // The offer is past its end but still listed, and no change of times is reported, so the
    // window opens and stays. That leaves the emptied list as the reason for closing below.
    GoToPack();
    EXPECT_TRUE(Find("Discount"));
    Active->Current.clear();
    Active->SetDataReady();
    Wait(1);
    EXPECT_FALSE(Find("Discount"));
}

}  // namespace
}  // namespace zarn::shop
