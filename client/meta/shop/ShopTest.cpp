/*
 * Plays the shop against a game server within the test, with adverts that the test controls. The
 * fixture builds the scene; the tests then tap cells by the words on them, let time pass and
 * compare the purse, the shown texts or the repositories with what they expect. Since taps go to
 * points on the screen, a cell must have been scrolled into sight first, which is why many tests
 * tap a tab and wait before they buy.
 */
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/meta/ads/Installer.h"
#include "client/meta/ads/testing/InstantAdverts.h"
#include "client/meta/chests/Installer.h"
#include "client/meta/goods/ClientGoodsView.h"
#include "client/meta/goods/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/offers/Installer.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/shop/testing/TestShopper.h"
#include "client/meta/testing/SectionSurroundings.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "platform/scene/FindNearest.h"
#include "platform/window/Screen.h"
#include "server/content/DictionaryFiles.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/session/Locale.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::shop {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// Binds the surroundings and the neighbouring features before the shop, which takes its
// dependencies from the same container. Only then is the scene opened and given two seconds to
// settle.
class ShopTest : public TestShopper {
 protected:
    ShopTest() {
        const auto context = frame::BindSectionSurroundings(Scene);
        BindHiddenView<main_screen::UIMainDefaultBottomBar>(Scene, "Main/BottomBar", context.TopLayerRoot);
        App.Services.Bind<HVAdsProvider>();
        rewards::UseUniversalWindows(Scene);
        goods::UseGoods(Scene);
        ads::UseAds(Scene);
        chests::UseChestOpen(Scene);
        offers::UseOffers(Scene);
        UsePackPreview(Scene);
        UseShop(Scene, context);
        // Adverts is declared further down, but members are initialized before the body of the
        // constructor runs, so it exists here.
        Get<HVAdsProvider>().AddService(Adverts);
        Open();
        Wait(2);
    }

    // What is paid for by watching has a button with another name, so either name will do.
    void TapBuy(std::string_view title, int times = 1) { TapCell(title, {"Buy", "Ads"}, times); }
    /// One of those parts of the cell with that title that is in sight: today's offers may have the same.
    void TapCell(std::string_view title, const std::set<std::string>& parts, int times = 1) {
        for (const auto* cell : UI::Canvas().Object().GetComponentsInChildren<goods::ClientGoodsView>()) {
            if (!Says(*cell, title)) continue;
            const SceneObject& button = *FindNearest(cell->GetTransform(), [&](SceneObject& part) {
                return parts.contains(part.Name) && part.IsActive();
            });
            const RectTransform& rect = RectOf(button);
            const Vector2 point = Canvas::LocalToScreen(rect, rect.LocalRect().Center());
            const Screen& screen = Screen::Current();
            // Cells that are scrolled out of sight are passed over, because a tap at their point
            // would not reach them. A later cell with the same title can still match.
            if (!Rect{0, 0, float(screen.Width()), float(screen.Height())}.Contains(point)) continue;
            // There is no wait between the taps, which is what makes two of them a double tap.
            for (int i = 0; i < times; ++i) Tap(point);
            return Wait(1);
        }
        // Reached only if no matching cell was in sight. FAIL returns from the function, which
        // therefore has to return void.
        FAIL() << title << " is not for sale";
    }
    // Looks for the words anywhere in any label of the cell, prices included. A short text such as
    // "150" would also match "1500", so titles should be distinctive.
    static bool Says(const goods::ClientGoodsView& cell, std::string_view words) {
        return std::ranges::any_of(cell.Object().GetComponentsInChildren<TextLabel>(),
                                   [&](TextLabel* label) { return label->ParsedText().contains(words); });
    }
    // Taps on until the button to take everything appears. The limit of 20 taps, with a second
    // after each, keeps a chest that never finishes from hanging the test.
    void TakeChest() {
        for (int taps = 0; taps < 20 && !Find("TakeAll"); ++taps) {
            Tap(Vector2(200, 300));
            Wait(1);
        }
        Tap("TakeAll");
        Wait(3);
    }
    /// Today's offer for that kind of money.
    ClientGoods& DailyFor(int currencyId) {
        const auto& dailies = Get<PersistentDailyOffersModel>().DailyOffers().Value()->Dailies;
        // The first match is taken and dereferenced at once, so there must be an offer for that
        // currency. The reference leads into the client's own model: a change made through it
        // shows in the shop but does not reach the server.
        return **std::ranges::find(dailies, currencyId,
                                   [](const auto& goods) { return goods->CostType->Id; });
    }
    // Takes the chests by their names in the server's rules and looks up the ids, so that tests
    // need not know the numbers.
    Ref<Products> ProductsOf(std::vector<std::pair<std::string_view, int>> chests) {
        const auto products = New<Products>();
        for (const auto& [name, amount] : chests)
            products->ProductItems.Add(New<ProductItem>(ProductItemTypeEnum::CHEST,
                                                        Player.Server.Rules.IdOf<ChestType>(name), amount));
        return products;
    }
    static std::string TextOf(std::string_view button) {
        return Find(button)->GetComponentInChildren<TextLabel>()->ParsedText();
    }
    void GoToShop() {
        Get<ScreenDispatcher>().GoTo({LocationType::Shop});
        // Leaves time for the entrance: after the delay of 0.1 s, card 30 needs 0.45 + 30 * 0.1 =
        // 3.45 s. A tap before that could miss a cell that is still moving.
        Wait(4);
    }

    const std::shared_ptr<ads::InstantAdverts> Adverts = std::make_shared<ads::InstantAdverts>();
};

TEST_F(ShopTest, TheFreeOfferOfTheDayIsTakenWithoutAQuestionAndAnotherIsWatchedFor) {
    GoToShop();
    TapBuy("Daily Chest");
    Wait(2);
    TakeChest();
    LookAt("shop-free-taken");
    EXPECT_THAT(ShownTexts(), Contains("Collected"));

    // Read after the chest has been opened, so that nothing from it counts towards the 150.
    const int before = Player.Purse().Amount(Currency::ID_SOFT);
    TapBuy("150");
    Wait(4);
    LookAt("shop-watched");
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_SOFT), before + 150);
}

TEST_F(ShopTest, TheCellsComeInFromTheRight) {
    Get<ScreenDispatcher>().GoTo({LocationType::Shop});
    const auto place = [] {
        const auto* cell = UI::Canvas().Object().GetComponentInChildren<goods::ClientGoodsView>();
        return RectOf(*cell).AnchoredPosition().x;
    };
    // The entrance has a delay of 0.1 s and even the first card moves for 0.45 s, so after 0.2 s
    // it must still be on its way.
    Wait(0.2);
    const float atFirst = place();
    Wait(4);
    // The position is read again here, after the wait, and so the cell is compared with its own
    // final place.
    EXPECT_GT(atFirst, place() + 100);
}

TEST_F(ShopTest, ADoubleTapBuysOnce) {
    GoToShop();
    TapBuy("Daily Chest", 2);
    Wait(2);
    TakeChest();
    EXPECT_FALSE(Find("Dialog"));

    Give(Currency::ID_HARD, 1000);
    Tap("shop_toggle_id8");
    Wait(1.5);
    const int before = Gems();
    TapBuy("Wooden Chest");
    // The point is kept because the first tap may close the question, and the second must still
    // land on the same spot.
    const Vector2 yes = MiddleOf("button_action");
    Tap(yes);
    Tap(yes);
    Wait(2);
    TakeChest();
    EXPECT_GE(Gems(), before - 40);
    EXPECT_LT(Gems(), before);
    EXPECT_FALSE(Find("Dialog"));
}

TEST_F(ShopTest, AChestForAnAdvertShowsFirstWhatCanBeInIt) {
    // Has to happen before the shop is opened, so that the cells are made from the changed offer.
    DailyFor(Currency::ID_ADS).Products = ProductsOf({{"WoodenChest", 1}});
    GoToShop();
    TapCell("Purse of Crowns", {"HintArea"});
    Wait(1);
    LookAt("shop-watched-chest");
    EXPECT_THAT(TextOf("Buy"), "Watch");
    const int before = Player.Purse().Amount(Currency::ID_SOFT);
    Tap("Buy");
    Wait(4);
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_SOFT), before + 150) << "the server's offer is another one";
}

TEST_F(ShopTest, ADailyOfferWithMoreThanItsCardCanShowIsLeftOut) {
    // Two product items are one more than a daily card can show. The offer is to be dropped with a
    // logged error, while the others stay for sale.
    DailyFor(Currency::ID_SOFT).Products = ProductsOf({{"WoodenChest", 1}, {"GoldenChest", 1}});
    GoToShop();
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("daily offer with multiple product items")));
    EXPECT_THAT(ShownTexts(), Contains("Daily Chest"));
}

TEST_F(ShopTest, TheOpenShopSpeaksANewLanguageAtOnce) {
    GoToShop();
    Tap("shop_toggle_id8");
    Wait(1.5);
    Localization& texts = App.Get<Localization>();
    const auto german = New<HolmvikLocale>();
    german->Language = LocaleEngineEnum::Deutsch;
    texts.SetCurrentLocale(nullptr, german,
                           server::MakeTexts(german->Language, EnumNames(LocalizationStringIds{}))->Text);
    // Comes after the new locale is set, since the texts on screen are to be renewed from it. The
    // shop stays open throughout.
    for (const auto& localizable : Scene.ResolveAll<ILocalizable>()) localizable->Localize();
    Wait(0.1);
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Pakete", "Holztruhe"}));
    // Looks for English leftovers as well, because the German words alone would not reveal a label
    // that was missed.
    EXPECT_THAT(ShownTexts(), Not(testing::AnyOf(Contains("Packs"), Contains("Wooden Chest"))));
}

TEST_F(ShopTest, ANewDayBringsNewOffersIntoTheOpenShop) {
    GoToShop();
    TapBuy("Daily Chest");
    Wait(2);
    TakeChest();
    EXPECT_THAT(ShownTexts(), Contains("Collected"));

    TapCell("Daily Chest", {"HintArea"});
    MoveOn(std::chrono::hours(13));
    // The notice is there only until the new offers arrive, so it is checked after two seconds and
    // the offers after four more. One long wait would miss it.
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("New offers are on their way..."));
    LookAt("shop-renewal");
    Wait(4);
    EXPECT_THAT(ShownTexts(), Not(Contains("Collected")));
    EXPECT_THAT(ShownTexts(), Contains("Free"));
}

TEST_F(ShopTest, AnAdvertThatIsWatchedOverMidnightLeavesTheNextDayItsOwn) {
    GoToShop();
    const int before = Player.Purse().Amount(Currency::ID_SOFT);
    // With End set, the advert runs until the test completes it below, which lets the day change
    // in the middle of it.
    Adverts->End.emplace();
    TapBuy("150");
    MoveOn(std::chrono::hours(13));
    Wait(2);
    Adverts->End->TrySetResult();
    Wait(6);
    // The advert began under the old offer, so its 150 are still paid, but the new day's offer for
    // an advert must not count as used.
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_SOFT), before + 150);
    EXPECT_GT(Get<PersistentDailyOffersModel>().DailyOffers().Value()->NextUpdateTime, Now());
    EXPECT_FALSE(DailyFor(Currency::ID_ADS).IsSoldOut());
}

TEST_F(ShopTest, AQuestionAboutAnOfferOfTheDayEndsWithTheDay) {
    GoToShop();
    // Two events that must close an open question: sales data that arrive again as a copy of what
    // the server keeps, and the change of the day.
    const std::function<void()> news[] = {
        [this] { Get<SalesDataSource>().SetData(New<AccountSales>(*Kept().Sales), true); },
        [this] { MoveOn(std::chrono::hours(13)); }};
    for (const auto& come : news) {
        // The price is looked up in each round, since the first event may have replaced the
        // offers.
        TapBuy(std::to_string(DailyFor(Currency::ID_SOFT).CostValue));
        EXPECT_TRUE(Find("button_action"));
        come();
        Wait(2);
        EXPECT_FALSE(Find("button_action"));
    }
}

TEST_F(ShopTest, ADateThatJumpsWhileNewOffersAreOnTheirWayIsNoFailure) {
    std::vector<Ref<Message>> onTheWay;
    // Holds back what the server sends and keeps the real handler, so that the date can jump while
    // the answer is still on its way.
    const auto deliver =
        std::exchange(Player.OnMessage, [&](const Ref<Message>& message) { onTheWay.push_back(message); });
    MoveOn(std::chrono::hours(13));
    Wait(2);
    MoveOn(std::chrono::minutes(1));
    Wait(1);
    // Without a held message the jump would not have met a pending answer, and the test would
    // prove nothing.
    ASSERT_FALSE(onTheWay.empty());
    // The handler is put back before the delivery, so that messages sent in response go straight
    // through and are not added to the list that is being walked.
    Player.OnMessage = deliver;
    std::ranges::for_each(onTheWay, deliver);
    Wait(1);
    EXPECT_GT(Get<PersistentDailyOffersModel>().DailyOffers().Value()->NextUpdateTime, Now());
}

TEST_F(ShopTest, ATapTellsWhatSomethingIsBeforeItIsBought) {
    GoToShop();
    Tap("shop_toggle_id15");
    Wait(1.5);
    TapCell("Recruit's Pack", {"Title"});
    Wait(1);
    LookAt("shop-pack");
    EXPECT_TRUE(Get<ScreenDispatcher>().IsLocationActive(LocationType::OfferGoodsPreview));
    PressBack();
    Wait(1);
    Tap("shop_toggle_id8");
    Wait(1.5);
    TapCell("Wooden Chest", {"HintArea"});
    Wait(1);
    LookAt("shop-chest");
    Tap("Buy");
    Wait(2);
    // Checked before the chest is opened, as it may contain gems. The player starts with 50, so
    // the chest has cost 20.
    EXPECT_EQ(Gems(), 30) << "without another question";
    TakeChest();
}

TEST_F(ShopTest, TheTutorialFindsTabsAndWhatIsForSale) {
    GoToShop();
    std::vector<std::string> names;
    for (const CommonTutorialSlotView* slot : CommonTutorialSlotView::OnScreen())
        names.push_back(slot->SlotName);
    const int chest = Player.Server.Rules.IdOf<Goods>("Chest");
    // Asks only that these two names are among the slots, because other things on the screen may
    // have slots too.
    EXPECT_THAT(names,
                testing::IsSupersetOf({std::string("Chests"), fmt::format("Shop_BuyGoods_{}", chest)}));
}

TEST_F(ShopTest, WhatWasSeenIsRemembered) {
    const auto& news = Get<ShopNewContentRepository>();
    const int chest = Player.Server.Rules.IdOf<SalePreset>("IronChest");
    EXPECT_TRUE(news.IsNew(chest));
    GoToShop();
    Get<ScreenDispatcher>().CloseActiveSection();
    EXPECT_EQ(news.NewCount().Value(), 0);

    // A second repository on the same preferences plays the part of the next start. The first one
    // is still alive, so what was seen must have been saved without waiting for its disposal.
    ShopNewContentRepository later(ClientPrefs::SharedInstance());
    later.Initialize();
    later.AddNewSalePreset(chest);
    EXPECT_FALSE(later.IsNew(chest));
    later.AddNewSalePreset(12345);
    EXPECT_TRUE(later.IsNew(12345));

    // One entry that is not a number spoils the whole list: even the 7 before it counts as not
    // seen, and a single error is logged.
    ClientPrefs::Instance().SetKey(PrefKeysS::SalePresetsIds, "7,what");
    ShopNewContentRepository damaged(ClientPrefs::SharedInstance());
    damaged.Initialize();
    damaged.AddNewSalePreset(7);
    EXPECT_TRUE(damaged.IsNew(7));
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(ShopTest, WhenAnOfferEndsTheServerIsAskedForNewOnes) {
    auto& source = Get<PersistentOffersDataSource>();
    const auto offers = source.Offers();
    offers[1]->EndTime = Now() + std::chrono::seconds(2);
    // The offer is handed in again with its new end, two seconds away. The wait of five seconds
    // below covers both the end and the server's answer.
    source.SetOffers(offers);
    const auto& active = Get<offers::IActiveOffersSource>();
    EXPECT_TRUE(active.IsOfferActive(offers[1]->Id));
    Wait(5);
    const auto renewed = active.TryGetActiveClientOffer(offers[1]->Id);
    ASSERT_TRUE(renewed);
    // Compares the objects and not their contents: the same id with another object shows that the
    // offer was sent anew.
    EXPECT_NE(renewed, offers[1]);
}

TEST_F(ShopTest, ChestsAreBoughtForGemsAndWhoHasTooFewIsTold) {
    GoToShop();
    LookAt("shop");
    for (const char* tab : {"15", "2", "1", "8", "16"}) {
        Tap(fmt::format("shop_toggle_id{}", tab));
        Wait(1.5);
        LookAt(fmt::format("shop-{}", tab));
    }
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Packs", "Premium", "Golden Chest"}));

    Tap("shop_toggle_id8");
    Wait(1.5);
    TapBuy("Wooden Chest");
    GuiTest::LookAt("shop-question");  // what was tapped is new no more, which its cell does not show yet
    // The question alone must not cost anything; the gems go only once it is confirmed.
    EXPECT_EQ(Gems(), 50);
    Tap("button_action");
    Wait(2);
    TakeChest();
    // Read after the chest, whose gems may have added to the rest, so that the refused purchase
    // below is compared with the right amount.
    const int left = Gems();
    EXPECT_LT(left, 40) << "a chest may have a few";
    Wait(0.5);  // or it counts as the second press of two
    TapBuy("Golden Chest");
    EXPECT_EQ(Gems(), left);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("gems")));
}

}  // namespace
}  // namespace zarn::shop
