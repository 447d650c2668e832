/*
 * Tests how prices, discounts and countdowns appear to the player, mostly by the texts on real
 * widgets built from templates. The price tests go from the currency tables to the cost button,
 * then to the arguments made from a good, and last to a whole screen of widgets. The countdown
 * tests share a fixture that collects each text the timer hands out and counts its endings. Order
 * matters within a test, as many steps change the same good, arguments or timer and check it
 * again.
 */
#include "client/data/shop/ClientGoods.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/phone/billing/StoreRecords.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVException.h"
#include "platform/ui/graphics/Image.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {
namespace {

using enum CostCurrencyType;
using Ids = LocalizationStringIds;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

class PricesTest : public GuiTest {
 protected:
    PricesTest() { Start(); }

    // The least a good needs for a price: a currency and a cost. Tests add old prices, Skus and
    // discounts themselves.
    static Ref<Goods> Good(int currencyId, int cost) {
        const auto good = New<Goods>();
        good->CostType = New<Currency>();
        good->CostType->Id = currencyId;
        good->CostValue = cost;
        return good;
    }
    static std::string SpriteOf(const Component& view) {
        return view.Object().GetComponent<Image>()->Sprite->Name;
    }
};

TEST_F(PricesTest, ACurrencyHasItsIconsAndItsType) {
    using namespace CurrencyUtils;
    EXPECT_EQ(GetCurrencyIconString(Currency::ID_SOFT), "<sprite name=\"icon_gold\">");
    EXPECT_EQ(GetIconNameByCurrencyId(Currency::ID_HARD, true), "icon_gems_shop");
    EXPECT_EQ(GetIconNameByCurrencyType(Crystals), "icon_gems");
    EXPECT_EQ(GetCostTypeByCurrencyId(Currency::ID_RARE_RUNES), Runes);
    EXPECT_EQ(HintUtils::GetStringForNotEnoughCurrencyHint(Currency::ID_RARE_RUNES),
              LocalizationStringIds::NOT_ENOUGH_RESOURCES)
        << "one without words of its own";
    // An id or type without an entry throws instead of falling back to some icon or type.
    EXPECT_THROW(GetIconNameByCurrencyId(9), HVException);
    EXPECT_THROW(GetIconNameByCurrencyType(Cards), HVException);
    EXPECT_THROW(GetCostTypeByCurrencyId(4), HVException);
}

TEST_F(PricesTest, AButtonSaysWhatItCostsAndWhetherThatIsThere) {
    auto& button = Make<CostButtonView>("Widgets/CostButton");
    int presses = 0;
    button.OnClick().Add(&button, [&presses] { ++presses; });

    CostButtonArgs args{.Prices = {{Gold, "12500"}, {.CurrencyType = Crystals, .Cost = "50"}},
                        .Options = CostButtonOptions::DisabledIfNotEnough,
                        .ActionStringId = Ids::UPGRADE,
                        .IsAddSpaceBetweenNumberRanks = true};
    // The action comes first, then the prices in their order, each followed by its icon. The rank
    // option turns 12500 into "12 500".
    button.SetCost(args);
    EXPECT_EQ(button.CostText().GetText(),
              "Upgrade 12 500<sprite name=\"icon_gold\"> 50<sprite name=\"icon_gems\">");
    Tap(button.Object().Name);
    EXPECT_EQ(presses, 1);

    args.Prices[1].Enough = false;
    args.Prices[1].NotEnoughHintStringId = Ids::NOT_ENOUGH_HARD_CURRENCY;
    // Only the crystals are missing, yet the gold icon is greyed too: one price that cannot be
    // paid locks the whole button.
    button.SetCost(args);
    EXPECT_THAT(button.CostText().GetText(), HasSubstr("icon_gold\" color=#aaaaaa"));
    Tap(button.Object().Name);
    // Still one press: the tap on the locked button shows the hint instead of reaching the
    // subscriber.
    EXPECT_EQ(presses, 1);
    EXPECT_THAT(ShownTexts(), testing::Contains(Localized(Ids::NOT_ENOUGH_HARD_CURRENCY)));

    // The crystals are still missing; only the option differs, so it alone decides whether the
    // press gets through.
    args.Options = CostButtonOptions::AlwaysEnabled;
    button.SetCost(args);
    Tap(button.Object().Name);
    EXPECT_EQ(presses, 2);
}

TEST_F(PricesTest, InTheShopAButtonsColourTellsTheKindOfMoney) {
    auto& button = Make<CostButtonView>("Widgets/CostButton");
    button.SetButtonInteractive(false);
    for (const auto& [prices, text, sprite] :
         std::initializer_list<std::tuple<std::vector<CostCurrencyInfo>, std::string, std::string>>{
             {{{Real, "4.99", "", "EUR"}}, "4.99 EUR", "BlueButton"},
             {{{Free}}, "Free", "GreenButton"},
             {{}, "Free", "GreenButton"},
             {{{Books, "3"}}, "3", "GoldButton"}}) {
        // An empty list of prices is expected to look just like an explicit free one. The text is
        // compared by its beginning, since an icon may follow it.
        button.SetCost({.Prices = prices, .EnableShopBehavior = true});
        EXPECT_EQ(button.CostText().ParsedText().substr(0, text.size()), text);
        EXPECT_EQ(SpriteOf(button), sprite);
    }
    button.SetCost({.Prices = {{Real, "4.99", "", "EUR"}}, .IsRealPurchaseEnabled = false});
    EXPECT_FALSE(button.UpgradeButton().Interactive());
    // A real price with real purchases switched off locks the button and is also logged; taking
    // the errors here checks that report.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("isRealPurchaseEnabled = false")));
}

TEST_F(PricesTest, AGoodIsPaidWithWhatItCosts) {
    // Squeezes the first price and the lock into one line, so that each case below reads as a
    // single comparison.
    const auto priceOf = [](const ClientGoods& good, const StorePrices& store, GoodsPriceLook look) {
        const CostButtonArgs args = CostButtonViewUtils::GetCostButtonArgsForGood(good, store, look);
        const CostCurrencyInfo& price = args.Prices.at(0);
        return fmt::format("{} {}{} was '{}' {}{}", price.CurrencyType, price.Cost, price.CurrencyCode,
                           price.OldCost, price.Enough ? "enough" : "missing",
                           args.Options == CostButtonOptions::DisabledIfNotEnough ? " locks" : "");
    };
    ClientGoods gems(Good(Currency::ID_HARD, 70));
    EXPECT_EQ(priceOf(gems, {}, {.IsForPopup = true, .IsEnough = false}), "Crystals 70 was '' missing locks");
    // The same shortage outside a popup: the price counts as enough and nothing locks. The old
    // price now shows, as 100 differs from 70.
    gems.OldCostValue = 100;
    EXPECT_EQ(priceOf(gems, {}, {.IsEnough = false}), "Crystals 70 was '100' enough");
    gems.OldCostValue = 70;
    EXPECT_EQ(priceOf(gems, {}, {}), "Crystals 70 was '' enough");
    // Two spaces after "Free", because cost and currency code are both empty: a cost of 0 makes
    // the good free although its currency is gold.
    EXPECT_EQ(priceOf(ClientGoods(Good(Currency::ID_SOFT, 0)), {}, {}), "Free  was '' enough");

    ClientGoods money(Good(Currency::ID_REAL, 5));
    // Real money without a Sku; once it has one, the shop's own figures serve until store details
    // are given.
    EXPECT_THROW(priceOf(money, {}, {}), HVException);
    money.Sku = "gems_5";
    EXPECT_EQ(priceOf(money, {}, {}), "Real 5USD was '' enough");
    money.RealCostValue = "4.99", money.RealOldCostValue = "9.99";
    EXPECT_EQ(priceOf(money, {}, {}), "Real 4.99USD was '9.99' enough");
    HVSkuDetails details, old;
    details.PriceValue = 3.5f, details.CurrencyCode = "EUR", old.PriceValue = 7;
    money.OldSku = "gems_9";
    StorePrices store;
    store.SkuDetails = &details, store.OldSkuDetails = &old;
    // The store's 3.50 EUR wins over the 4.99 set above. Only the start of the old price is
    // compared, which leaves its decimals open.
    EXPECT_THAT(priceOf(money, store, {}), testing::StartsWith("Real 3.50EUR was '7"));
    // With equal Skus the old details are ignored, although the store still offers them.
    money.OldSku = money.Sku;
    EXPECT_EQ(priceOf(money, store, {}), "Real 3.50EUR was '' enough");
}

TEST_F(PricesTest, OldPricesAndDiscountsFitTheirPlaces) {
    // "Dear" is given a width of 280 and later prices in the millions, so its texts have to be
    // fitted into a narrow button.
    MakeFrom(R"({"Use": "Screen", "Parts": {"Title": {"RawText": "Prices"}, "Content": {"Children": {
        "Plain": {"Use": "Widgets/CostButton", "Left": 0, "Top": 0},
        "Sale": {"Use": "Widgets/BuyButton", "Left": 0, "Top": 120},
        "Dear": {"Use": "Widgets/BuyButton", "Left": 0, "Top": 240, "Width": 280},
        "Gift": {"Use": "Widgets/BuyButton", "Left": 0, "Top": 360},
        "Money": {"Use": "Widgets/BuyButton", "Left": 0, "Top": 480},
        "Badge": {"Use": "Widgets/Discount", "Left": 420, "Top": 140},
        "Gems": {"Use": "Widgets/Currency", "Left": 420, "Top": 0},
        "Time": {"Use": "Widgets/TimeLeft", "Left": 420, "Top": 260, "TimerView": {"HintText": "REFRESH_TIME_LEFT_WITH_COLON"}},
        "Chest1": {"Use": "Icon", "Size": 200, "Left": 960, "Top": 0, "Sprite": "icon_chest"},
        "Chest2": {"Use": "Icon", "Size": 64, "Left": 1180, "Top": 0, "Sprite": "icon_chest"},
        "Rune": {"Use": "Icon", "Size": 100, "Left": 960, "Top": 260, "Sprite": "icon_rune_epic"},
        "Rune2": {"Use": "Icon", "Size": 48, "Left": 1080, "Top": 260, "Sprite": "icon_rune_common"},
        "Book": {"Use": "Icon", "Left": 1180, "Top": 260, "Sprite": "icon_books"},
        "Cards": {"Use": "Icon", "Left": 1280, "Top": 260, "Sprite": "icon_cards"}
    }}}})");
    // The second argument is a null pointer that only carries the view's type, for the lambda to
    // deduce; it is never followed.
    const auto find = [](const char* name, auto* view) {
        using View = std::remove_pointer_t<decltype(view)>;
        return Live(Find(name)->GetComponent<View>()).Get();
    };
    find("Plain", (CostButtonView*)nullptr)
        ->SetCost({.Prices = {{Gold, "1500"}}, .ActionStringId = Ids::UPGRADE});
    int bought = 0;
    const auto setUp = [&](const char* name, int currency, int cost, int oldCost) {
        const auto good = std::make_shared<ClientGoods>(Good(currency, cost));
        good->OldCostValue = oldCost;
        good->Sku = currency == Currency::ID_REAL ? "coins" : "";
        auto& button = *find(name, (BuyButtonWithOldPrice*)nullptr);
        // Set up twice on purpose: the second action has to replace the first, or the single tap
        // below would count two purchases.
        for (int i = 0; i < 2; ++i)
            button.SetUpButton(good, {}, {.EnableShopBehavior = true}, [&bought](const auto&) { ++bought; });
        return good;
    };
    const auto sale = setUp("Sale", Currency::ID_HARD, 700, 1000);
    setUp("Dear", Currency::ID_SOFT, 1250000, 2500000);
    setUp("Gift", Currency::ID_FREE, 0, 0);
    setUp("Money", Currency::ID_REAL, 5, 0);
    // Matches the prices: 700 is 1000 less 30 percent.
    sale->Discount = 30;
    find("Badge", (DiscountView*)nullptr)->SetDiscount(CostButtonViewUtils::GetDiscountArgsForGood(*sale));
    find("Gems", (CurrencyView*)nullptr)->SetValue(1234);
    find("Time", (TimerView*)nullptr)->SetTime("3h 12m");
    LookAt("prices");

    Tap("Sale");
    EXPECT_EQ(bought, 1);
    // "1 000" is the old price with its ranks spaced, "-30%" the badge and "1234" the currency
    // view, which does not space its ranks.
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"1 000", "-30%", "1234"}));
    EXPECT_EQ(DiscountView::GetFullPriceWithoutDiscount(70, 30), 100);
    // At 100 percent there is no full price to work back to, so the present one is returned.
    EXPECT_EQ(DiscountView::GetFullPriceWithoutDiscount(5, 100), 5);
}

class CountdownTest : public GuiTest {
 protected:
    CountdownTest() {
        Start();
        // Counts endings rather than noting one, so that a second would show.
        Timer->OnTimerEndAction = [this] { ++Ends; };
    }
    void CountDown(TimeSpan time, int dayCount = -1) {
        Timer->UpdateTimeCycle(
            Now() + time, [this](const std::string& text) { Texts.push_back(text); }, Screen.Token(),
            dayCount);
    }
    DateTime Now() { return Get<ITimeSource>().GetDateTimeNow(); }

    const std::shared_ptr<TimerVisualizer> Timer = Scene.Resolve<TimerVisualizer>();
    CancellationTokenSource Screen;
    std::vector<std::string> Texts;
    int Ends = 0;
};

TEST_F(CountdownTest, ItSpeaksWhenItsTextChangesAndEndsOnce) {
    CountDown(3500ms);
    Wait(3);
    // Whole seconds are rounded down: 3.5 s reads "3s", and after 3 s the remaining 0.5 s reads
    // "0s" without having ended.
    EXPECT_THAT(Texts, ElementsAre("3s", "2s", "1s", "0s"));
    EXPECT_EQ(Ends, 0);
    Wait(2);
    EXPECT_EQ(Ends, 1);
    EXPECT_FALSE(Timer->IsActive());

    Texts.clear();
    CountDown(3h + 10min + 2500ms);
    Wait(2);
    // After 2 s there are 3 h 10 min and 0.5 s left, so the text is unchanged and is not sent
    // again. One second later the time falls below 10 min and the next text comes.
    EXPECT_THAT(Texts, ElementsAre("3h 10m"));
    Wait(1);
    EXPECT_THAT(Texts, ElementsAre("3h 10m", "3h 9m"));
}

TEST_F(CountdownTest, ItIsRightAgainWhenThePhoneHasSlept) {
    // A clock that stands still until the test moves it, so the jump below is the only time that
    // passes for the timer.
    struct Clock final : ITimeSource {
        DateTime GetDateTimeNow() const override { return Now; }
        DateTime Now = DateTime::UtcNow();
    };
    const auto clock = std::make_shared<Clock>();
    TimerVisualizer timer(clock);
    timer.UpdateTimeCycle(
        clock->Now + 3h + 10min, [this](const std::string& text) { Texts.push_back(text); }, Screen.Token());
    // Two hours go by between two ticks. The next tick must reckon from the clock, not from the
    // number of ticks, to arrive at 1h 10m.
    clock->Now = clock->Now + 2h;
    Wait(1.1);
    EXPECT_THAT(Texts, ElementsAre("3h 10m", "1h 10m"));
}

TEST_F(CountdownTest, LongTimesMayDoWithoutHours) {
    // 76 h are 3 days and 4 hours. With a day count of 1 the hours are dropped and the days
    // rounded up to 4; with 3 they are kept.
    CountDown(76h, 1);
    CountDown(76h, 3);
    EXPECT_THAT(Texts, ElementsAre("4d", "3d 4h"));
    EXPECT_EQ(Timer->ReVisualizeTime(), "3d 4h");
}

TEST_F(CountdownTest, ItRunsUntilItIsStoppedRestartedOrItsScreenCloses) {
    CountDown(10s);
    const DateTime end = Timer->ServerEndTime();
    EXPECT_FALSE(Timer->NeedRestartTimer(end));
    // A timer needs a restart only for another end time, or once it no longer runs, as after
    // StopTimer or a cancelled token.
    EXPECT_TRUE(Timer->NeedRestartTimer(end + 1s));
    Timer->StopTimer();
    EXPECT_TRUE(Timer->NeedRestartTimer(end));

    CountDown(10s);
    Screen.Cancel();
    EXPECT_TRUE(Timer->NeedRestartTimer(Timer->ServerEndTime()));
    Wait(12);
    // One text from each of the two starts, given at once. The wait outlasts both countdowns, so
    // neither a stopped nor a cancelled one may speak or end later.
    EXPECT_EQ(Texts.size(), 2);
    EXPECT_EQ(Ends, 0);

    // An end time that was never set is reported as an error and does not throw.
    Timer->UpdateTimeCycle({}, {}, {});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Incorrect endTime")));
}

}  // namespace
}  // namespace zarn
