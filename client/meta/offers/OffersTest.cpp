/*
 * Tests offers on a main screen with a test shop, from the looks that a content host publishes to
 * purchases, icons and the end of an offer. A test first chooses the day with OpenOnDay and then
 * calls PublishOffers, which makes the looks available; until then no window can open. Automatic
 * opening is switched on by the constructor, and tests in which the player picks an offer by its
 * icon switch it off before they start. Closing a window is checked through the event lines that
 * it sends.
 */
#include "client/app/assetcatalog/RemoteCatalogs.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/config/FeatureToggles.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/goods/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/offers/Installer.h"
#include "client/meta/offers/OfferBundlesLoader.h"
#include "client/meta/offers/OfferWindowView.h"
#include "client/meta/offers/ShownOffersCachedData.h"
#include "client/meta/shop/testing/TestShopper.h"
#include "client/meta/testing/EmptySection.h"
#include "core/json/Json.h"
#include "core/net/ServerConfig.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/device/Files.h"
#include "platform/testing/TestHttpServer.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::offers {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

/// A main screen, and offers that a content host publishes.
class OffersTest : public shop::TestShopper {
 protected:
    OffersTest() {
        const auto context = frame::UIMainContext::Create();
        BindInstantiateTemplateAsSingle<frame::UIMainDefaultTopBar>(Scene, ViewTemplate("Main/TopBar"),
                                                                    context.TopLayerRoot);
        BindInstantiateTemplateAsSingle<main_screen::UIMainScreenView>(Scene, ViewTemplate("Main/Screen"),
                                                                       context.BottomLayerRoot);
        Scene.Bind<EmptySection<LocationType::MainScreen>>().NonLazy();
        goods::UseGoods(Scene);
        shop::UsePackPreview(Scene);
        UseOffers(Scene);
        UseOfferWindows(Scene);
        // The store has to know this product for the sale at 1.99 USD to be shown with a price and
        // paid for.
        Store.Catalog.push_back(
            {.Id = "starter_treasure", .PriceText = "$1.99", .CurrencyCode = "USD", .Price = 1.99});
        ClientConfiguration::Instance().OfferAutoShowEnabling = EnablingEnum::Enabled;
    }

    /// So many days after the player's first one.
    void OpenOnDay(int day) {
        // The clock and the purse are set before Start, so the client sees the chosen day and 100
        // gems from the beginning. Sums in the tests below count down from that 100.
        MoveOn(std::chrono::days(day));
        Give(Currency::ID_HARD, 100);
        Start();
        Get<ScreenDispatcher>().GoTo({LocationType::MainScreen});
        Wait(1);
    }
    void PublishOffers() {
        JSON assets = JSON::array();
        for (const auto& file :
             std::filesystem::directory_iterator(InstallationFolder() / "content/offers")) {
            // Each file is copied beside the catalogue and listed under its name without the
            // extension: StarterPack.json gets the key StarterPack.
            WriteFile(App.Folder.Path / file.path().filename(), ReadFile(file.path()).value());
            assets.push_back({{"key", file.path().stem()}, {"file", file.path().filename()}});
        }
        // Written after the loop, when each copied file is in the list and in its place.
        WriteFile(App.Folder.Path / "catalog.json", JSON{{"assets", assets}}.dump());
        App.Platform.Assets.AddCatalog(App.Folder.Path / "catalog.json");
        // Tells those who wait for the catalogue that it can be used now; the frames that follow
        // give the looks time to load.
        Get<PersistentOffersCatalogDataSource>().SetDataReady();
        Wait(2);
    }
    bool IsOpen() { return Get<ScreenDispatcher>().IsLocationActive(LocationType::Offer); }
    std::vector<std::string> CloseEvents() const {
        std::vector<std::string> sent;
        std::ranges::copy_if(Events->Lines, std::back_inserter(sent),
                             [](const std::string& line) { return line.starts_with("OfferWindowClosed"); });
        // Lines stay in the order in which they were sent, so the tests can check how many windows
        // were closed as well as what was reported.
        return sent;
    }
    /// "Offers" are on the main screen, "Carousel" stands beside the window.
    static std::vector<OfferMiniPromoElementView*> IconsIn(std::string_view panel) {
        return Live(Find(panel))->GetComponentsInChildren<OfferMiniPromoElementView>();
    }
    void TapIcon(std::string_view panel, std::size_t place) {
        // Throws if the panel has fewer icons, so a missing one stops the test here instead of
        // tapping somewhere else.
        const RectTransform& icon = RectOf(*IconsIn(panel).at(place));
        Tap(Canvas::LocalToScreen(icon, icon.LocalRect().Center()));
        Wait(1);
    }
};

TEST_F(OffersTest, ANewPlayerMeetsNoOffers) {
    // The looks are published here too, so it is the day that keeps the offers away.
    OpenOnDay(0);
    PublishOffers();
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(IconsIn("Offers"), testing::IsEmpty());
}

TEST_F(OffersTest, AnOfferOpensByItselfOnce) {
    OpenOnDay(1);
    EXPECT_FALSE(IsOpen()) << "its looks have not come yet";
    PublishOffers();
    ASSERT_TRUE(IsOpen());
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Starter pack", "Arms for Recruits", "-50%"}));
    LookAt("offer");

    Tap("CloseOffer");
    Wait(1);
    EXPECT_FALSE(IsOpen());
    // Exactly one line is expected. The space after 10080 keeps a longer number with the same
    // beginning from matching.
    EXPECT_THAT(CloseEvents(), testing::ElementsAre(AllOf(
                                   HasSubstr("IsAutoOpen=True"), HasSubstr("Duration=10080 "),
                                   HasSubstr("PresetsIds=[501, 502] ProductTypes=[CURRENCY, CARD, CHEST]"))));
    EXPECT_EQ(IconsIn("Offers").size(), 1);
    // Sets the same offers again, as news from the server would. The window stays closed, since
    // the offer is remembered as shown and this run has had its automatic one.
    Get<PersistentOffersDataSource>().SetOffers(Get<PersistentOffersDataSource>().Offers());
    Wait(1);
    EXPECT_FALSE(IsOpen());
}

TEST_F(OffersTest, WhatIsPaidForIsSoldOutBeforeTheServersNewsAreRead) {
    OpenOnDay(1);
    PublishOffers();
    const auto& offers = Get<PersistentOffersDataSource>().Offers();
    // A copy to compare with later. The list holds pointers, so an offer replaced by a new object
    // would count as a change too.
    const auto before = offers;
    TapText("1.99 USD");
    PayWith("Google Play");
    EXPECT_THAT(Store.Pending, testing::IsEmpty());
    EXPECT_EQ(offers, before) << "they wait behind the reward";
    EXPECT_THAT(ShownTexts(), Contains("Bought"));
    // Asks for the same sale a second time while the list of offers is still the old one. The task
    // ends at once because the sale already counts as sold out.
    const auto again = Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(before.back()->ClientGoods.at(1), {});
    EXPECT_TRUE(again.IsDone()) << "nobody is asked how to pay";
    TakeErrors();  // nothing here opens chests
}

TEST_F(OffersTest, SeveralOffersShareAWindowWhichClosesWithTheOneOnDisplay) {
    // Without this the first unseen offer would open by itself, and the test could not begin with
    // the icons.
    ClientConfiguration::Instance().OfferAutoShowEnabling = EnablingEnum::NotEnabled;
    OpenOnDay(7);
    PublishOffers();
    EXPECT_FALSE(IsOpen());
    LookAt("offer-icons");
    TapIcon("Offers", 1);
    EXPECT_THAT(ShownTexts(), Contains("Treasury"));
    LookAt("offer-carousel");
    Tap("Buy");
    Wait(4);  // it is shown over the window for a while
    // The purchase cost 14 of the 100 gems.
    EXPECT_EQ(Gems(), 86);
    LookAt("offer-bought");
    TapText("Bought");
    Wait(1);
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::OfferGoodsPreview));
    Tap("Offer");
    Wait(1);
    EXPECT_TRUE(Get<ScreenDispatcher>().IsLocationActive(LocationType::OfferGoodsPreview));
    PressBack();
    Wait(1);

    // Another offer takes the place of the first in the same window, so the texts of the earlier
    // one must be gone.
    TapIcon("Carousel", 0);
    EXPECT_THAT(ShownTexts(), AllOf(Contains("Starter pack"), Not(Contains("Treasury"))));
    TapIcon("Carousel", 0);
    // The two steps make one full day: after 23 hours the offer still runs, and with the last hour
    // it ends and takes the window with it.
    MoveOn(std::chrono::hours(23));
    Wait(2);
    EXPECT_TRUE(IsOpen());
    MoveOn(std::chrono::hours(1));
    Wait(3);
    EXPECT_FALSE(IsOpen());
    // One line in all, so changing offers in the carousel does not count as closing. The window
    // was opened from an icon, hence IsAutoOpen=False.
    EXPECT_THAT(CloseEvents(), testing::ElementsAre(HasSubstr("IsAutoOpen=False")));
    // The offer that was not on display goes on and keeps its icon.
    EXPECT_EQ(IconsIn("Offers").size(), 1);
}

TEST_F(OffersTest, WithTheLastPurchaseThatItAllowsAnOfferIsOverAtOnce) {
    ClientConfiguration::Instance().OfferAutoShowEnabling = EnablingEnum::NotEnabled;
    OpenOnDay(7);
    PublishOffers();
    TapIcon("Offers", 1);
    Tap("Buy");
    Wait(4);  // it is shown over the window for a while
    EXPECT_TRUE(IsOpen());

    // Two of the three are the most. The second is bought in a window of its own.
    const std::shared_ptr<ClientOffer> offer = Get<PersistentOffersDataSource>().Offers().back();
    const std::shared_ptr<ClientGoods> second = offer->ClientGoods.at(1);
    // Stays empty if the count never changes, and an empty value is not equal to false, so the
    // check below would fail in that case as well.
    std::optional<bool> isActiveThen;
    // Asks at the very moment the count changes, not after the wait: whoever hears of the purchase
    // must already find the offer over. The subscription has to live until the purchase is made.
    const Subscription buying = second->PurchaseCountLeft().Changes().Subscribe(
        [&](int) { isActiveThen = Get<IActiveOffersSource>().IsOfferActive(offer->Id); });
    Get<ScreenDispatcher>().GoTo(
        {LocationType::OfferGoodsPreview, std::make_shared<OfferGoodsPreviewDataToGo>(second)});
    Wait(1);
    Tap("Buy");
    Wait(4);
    // Both purchases were paid for: 14 and then 54 leave 32.
    EXPECT_EQ(Gems(), 100 - 14 - 54);
    EXPECT_EQ(isActiveThen, false);
    // The player lands on the main screen, not in the window of the offer that has just ended.
    EXPECT_EQ(Get<ScreenDispatcher>().ActiveLocation().Value().first, LocationType::MainScreen);
}

TEST_F(OffersTest, AnOfferThatNoLongerFitsItsWindowClosesIt) {
    OpenOnDay(1);
    PublishOffers();
    ASSERT_TRUE(IsOpen());
    auto& source = Get<PersistentOffersDataSource>();
    const auto offers = source.Offers();
    // A copy with the same id, so it replaces the offer on display while the original object stays
    // as it was.
    const auto larger = std::make_shared<ClientOffer>(*offers.back());
    // One sale more than before, which leaves the template of the window a cell short.
    larger->ClientGoods.push_back(larger->ClientGoods.front());
    source.SetOffers({larger});
    Wait(1);
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("SetClientGoodsVisualization::Offer window")));
}

TEST_F(OffersTest, OnlyAFailedDownloadLeadsToAnotherHost) {
    TestHttpServer host;
    // Only paths under good have answers, so a download from bad fails.
    host.Answers["/good/StarterPack.json"] = {
        .Body = ReadFile(InstallationFolder() / "content/offers/StarterPack.json").value()};
    // This one downloads well but has nothing except a template, so it fails later, when the looks
    // are made from it.
    host.Answers["/good/Wrong.json"] = {.Body =
                                            R"({"OfferWindowModule": {"Template": "Offers/ThreeCells"}})"};
    WriteFile(App.Folder.Path / "catalog.json", R"({"assets": [
        {"key": "StarterPack", "file": "http://localhost/StarterPack.json"},
        {"key": "Wrong", "file": "http://localhost/Wrong.json"}]})");
    App.Platform.Assets.AddCatalog(App.Folder.Path / "catalog.json");
    OpenOnDay(1);
    const std::string bad = host.Url("/bad/"), good = host.Url("/good/");
    ClientConfiguration::Instance().ServerConfig = std::make_shared<ServerConfig>();
    // The failing host comes first and is also the current link, so the first load has to move on
    // to the second.
    ClientConfiguration::Instance().SetCdnLinks({bad, good});
    auto& link = Get<AssetCatalogCdnLinkOverrider>();
    link.SetLink(bad);

    const auto load = [&](const char* looks) {
        const auto offer = std::make_shared<ClientOffer>(*Get<PersistentOffersDataSource>().Offers().back());
        // This id chooses which entry of the catalogue is loaded. It is set on a copy, so the
        // shared offer keeps its own.
        offer->ClientOfferId = looks;
        const auto loading = Get<OfferBundlesLoader>().LoadOfferVisualAsync(offer, {});
        // Loading goes on only while frames run, and the result is read after it is done.
        EXPECT_TRUE(RunFramesUntil(App.Platform.Loop, [&] { return loading.IsDone(); }));
        return loading.Result();
    };
    EXPECT_EQ(load("StarterPack")->ShopContentViewDatas->size(), 2);
    // The host that worked stays the current one, so the next load begins there.
    EXPECT_EQ(link.GetLink(), good);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("failed from cdn")));
    // The file arrived but could not be used: the result is null, an error is logged, and the host
    // is not changed.
    EXPECT_FALSE(load("Wrong")) << "only testers see it";
    EXPECT_EQ(link.GetLink(), good) << "no other host has better ones";
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("can't load offer's visual data")));
}

TEST_F(OffersTest, WherePremiumIsNotSoldTheTopBarShowsWhatThePlayerHas) {
    OpenOnDay(0);
    AtServer([this] {
        Player.Purse().Grant(
            Products(List{New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK,
                                           Player.Server.Rules.IdOf<FeaturePackType>("PremiumWeek"), 1)}),
            "test/premium");
    });
    Wait(0.5);
    // The player has premium by now, but as long as it is sold the boost is not shown.
    EXPECT_FALSE(Find("Boost"));
    auto features = ClientFeatureTogglesConfig().SupportedCommonFeatures;
    // Works on a copy of the supported features and takes out just the one that sells premium; the
    // view changes after the two sources below have been told.
    features.Remove(CommonFeature::PREMIUM_BASE);
    Get<FeatureToggleDataSource>().SetCommonFeatures(features);
    Get<PersistentFeaturePacksRepository>().SetDataReady();
    Wait(0.5);
    LookAt("boosts");
    Tap("Boost");
    Wait(0.5);
    LookAt("boost-hint");
}

TEST_F(OffersTest, ShownOffersAreRememberedAndADamagedListIsForgotten) {
    using Ids = ShownOffersCachedData::Ids;
    ClientPrefs& prefs = ClientPrefs::Instance();
    const ShownOffersCachedData shown(ClientPrefs::SharedInstance());
    EXPECT_EQ(shown.LoadShownOffers(), Ids());
    shown.SaveShownOffers({57, 41});
    // Saved in rising order, whatever the order in which the ids were given, because the set is
    // sorted.
    EXPECT_EQ(prefs.GetKey(PrefKeysS::ShownOffers), "[41,57]");
    EXPECT_EQ(shown.LoadShownOffers(), Ids({41, 57}));
    shown.SaveShownOffers({});
    EXPECT_EQ(prefs.GetKey(PrefKeysS::ShownOffers), "");

    // The first is cut off and cannot be parsed; the other two are valid JSON but not a list of
    // whole numbers. Each gives an empty set and exactly one logged error.
    for (const char* damaged : {"[41,", "{\"a\":1}", "[\"x\"]"}) {
        prefs.SetKey(PrefKeysS::ShownOffers, damaged);
        EXPECT_EQ(shown.LoadShownOffers(), Ids()) << damaged;
        EXPECT_EQ(TakeErrors().size(), 1);
    }
}

}  // namespace
}  // namespace zarn::offers
