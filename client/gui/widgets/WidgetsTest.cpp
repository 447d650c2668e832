/*
 * Drives the widgets through scenes written as JSON and checks what a player would see: positions,
 * texts, colours and the alpha of pages. The fixtures start the test screen and look objects up by
 * name, so the names in the JSON and in the checks must agree. Time passes through Wait, which
 * lets a test look into the middle of a fade or animation. Small test classes at the centre of the
 * file open up abstract collections, and the last test puts the themed widgets on one screen
 * together.
 */
#include "client/gui/elements/UIToggle.h"
#include "client/gui/lists/UIItemsCollection.h"
#include "client/gui/sprites/AbstractTemplateCollection.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/gui/widgets/Effects.h"
#include "client/gui/widgets/Panels.h"
#include "client/gui/widgets/RarityRecolorers.h"
#include "client/gui/widgets/SingleRewardWithDescriptionView.h"
#include "client/gui/widgets/ValueViews.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class WidgetsTest : public GuiTest {
 protected:
    WidgetsTest() { Start(); }
    // Looks the object up by name and returns its component of type T, so the name should be
    // unique in the scene of a test.
    template <class T>
    static T& Named(std::string_view name) {
        return *Live(Live(Find(name))->GetComponent<T>());
    }
};

// Three tabs with a page each. Only B is given an id, 7; the tests address A as 0 and C as 2,
// their places in the strip.
class TabsTest : public WidgetsTest {
 protected:
    TabsTest() {
        MakeFrom(R"({"Use": "Element", "Width": 900, "Height": 400, "Children": {
            "Tabs": {"Use": "Tabs",
                "DynamicTabLayout": {"SlashDelta": 20, "EmptyTabWidth": 60, "IsLastTabSaved": true, "IsContentFadeEnabled": true, "IsOneTabWindowPossible": true},
                "Children": {
                    "A": {"Use": "Tab", "DynamicTab": {"Content": "PageA"}},
                    "B": {"Use": "Tab", "DynamicTab": {"Content": "PageB", "Id": 7}},
                    "C": {"Use": "Tab", "DynamicTab": {"Content": "PageC"}},
                    "OneTabHeader": {}}},
            "PageA": {"Use": "Page"}, "PageB": {"Use": "Page"}, "PageC": {"Use": "Page"}}})");
        // Subscribed before BuildTabs, so the first selection, A, is recorded as well.
        Tabs().TabChanged.Add(&Tabs(), [this](DynamicTab& tab) { Changes += tab.Object().Name; });
        Tabs().BuildTabs(true);
    }
    static DynamicTabLayout& Tabs() { return Named<DynamicTabLayout>("Tabs"); }
    // Packs two separate numbers into one vector: x is the left position of the tab and y its
    // width.
    static Vector2 PlaceOf(std::string_view tab) {
        return {RectOf(*Find(tab)).AnchoredPosition().x, RectOf(*Find(tab)).Size().x};
    }
    // Adds the letter of a page at full alpha and a question mark for one found at another alpha.
    // A page that Find does not return adds nothing, so a result of "C" also shows that the other
    // two are gone.
    static std::string PagesInFullSight() {
        std::string pages;
        for (const std::string name : {"A", "B", "C"}) {
            if (Find("Page" + name)) pages += Named<CanvasGroup>("Page" + name).Alpha == 1 ? name : "?";
        }
        return pages;
    }

    std::string Changes;
};

// The tabs follow one another without gaps: A ends at 0 + 260, where B begins, and B ends at 260 +
// 280 = 540, where C begins. Without B, C moves to 420 and widens to 420.
TEST_F(TabsTest, TheActiveTabsShareTheStrip) {
    EXPECT_THAT((std::array{PlaceOf("A"), PlaceOf("B"), PlaceOf("C")}),
                ElementsAre(Vector2(0, 260), Vector2(260, 280), Vector2(540, 260)));
    Tabs().SetTabActive(7, false, false);
    EXPECT_EQ(PlaceOf("C"), Vector2(420, 420));
    EXPECT_FALSE(Find("B") || Find("OneTabHeader"));
    // Leaves A alone in the strip. Its tab then gives way to the single header, which was absent
    // while two tabs remained.
    Tabs().SetTabActive(2, false, false);
    EXPECT_TRUE(!Find("A") && Find("OneTabHeader"));
    // B sits at place 1 but has the id 7, so no tab answers to 1.
    EXPECT_THROW(Tabs().SetTabActive(1, true, false), InvalidOperationException);
}

TEST_F(TabsTest, OfQuickPressesTheLastCountsAndIsRemembered) {
    Tap("B");
    // Short enough that C is pressed while the change to B is still under way. B therefore never
    // appears in Changes, which reads "AC".
    Wait(0.1);
    Tap("C");
    Wait(2);
    EXPECT_EQ(PagesInFullSight(), "C");
    EXPECT_EQ(Changes, "AC");
    EXPECT_EQ(Tabs().DefaultTab(), 2);

    // The page is checked with no Wait in between, so passing false has to switch without a fade.
    Tabs().SelectTab(0, false);
    EXPECT_EQ(PagesInFullSight(), "A");
    // Places run from 0 to 2. The refused call logs an error and leaves A active.
    Tabs().SelectTab(3, false);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("out of range")));
    EXPECT_EQ(Tabs().ActiveTab().Value()->Object().Name, "A");
}

// The clock appears although AddTimerIcon is false by default, so the template has to turn it on.
// 3700 seconds are 1 h 1 min 40 s, and the seconds are not shown beside hours.
TEST_F(WidgetsTest, ATimerChangesColourBelowItsLimit) {
    auto& timer = Make<UITimerView>("Widgets/Timer");
    timer.SetSeconds(3700);
    EXPECT_EQ(Named<TextLabel>("Text").GetText(), "<sprite name=\"icon_clock\"> 1h 1m");
    timer.SpecialFormatUnderLimit = {
        .SecondsLimit = 60, .TextColorUnderLimit = {1, 0, 0}, .IconColorUnderLimit = {1, 0.5f, 0}};
    // Exactly at the limit the over colours apply. They were left unset, hence the default colour.
    timer.SetSeconds(60);
    EXPECT_EQ(Named<TextLabel>("Text").Color, Color());
    // One second lower the under colours apply. The green part 0.5 becomes 80 in hex, which gives
    // FF8000.
    timer.SetSeconds(59);
    EXPECT_EQ(Named<TextLabel>("Text").GetText(), "<sprite name=\"icon_clock\" color=#FF8000> 59s");
    EXPECT_EQ(Named<TextLabel>("Text").Color, (Color{1, 0, 0}));
}

// Covers three courses: an animation that runs to its end, one cancelled on the way and one whose
// token was cancelled before it began.
TEST_F(WidgetsTest, ARewardIsRevealedInTimeOrSkipped) {
    auto& card = Make<SingleRewardWithDescriptionView>("Widgets/RewardCard");
    CancellationTokenSource screen;
    card.ConstructReward({.Title = "Sword"}, screen.Token(), true);
    const Task<> reveal = card.AnimateAsync();
    // The two waits bracket the length of the reveal: unfinished after 1 second, finished by 1.3.
    Wait(1);
    EXPECT_FALSE(reveal.IsDone());
    Wait(0.3);
    EXPECT_TRUE(reveal.IsDone());
    // Kept as the resting place that the skipped card must reach too.
    const Vector2 target = RectOf(*Find("Effect")).AnchoredPosition();
    EXPECT_EQ(Named<CanvasGroup>("Info").Alpha, 1);

    card.ConstructReward({.Title = "Axe"}, screen.Token(), false);
    const Task<> skipped = card.AnimateAsync();
    Wait(0.2);
    // Cancelling a running reveal ends its task quietly, so Result must not throw.
    screen.Cancel();
    EXPECT_NO_THROW(skipped.Result());
    card.SetTargetRewardAnimationState();
    // Gives any leftover movement time to show itself before the position is compared with the
    // target.
    Wait(0.2);
    EXPECT_EQ(RectOf(*Find("Effect")).AnchoredPosition(), target);
    EXPECT_FALSE(card.AnimationState().IsAnimationPlaying());

    // The player went on before it was there.
    card.ConstructReward({.Title = "Bow"}, screen.Token(), false);
    const Task<> late = card.AnimateAsync();
    // Checked first with ASSERT, so that Result is not asked of an unfinished task. Unlike a
    // cancelled run, a late start does throw.
    ASSERT_TRUE(late.IsDone());
    EXPECT_THROW(late.Result(), OperationCanceledException);
}

// The path is a square of side 100, and the expected points fit a pace of one side per second.
// After 5.5 seconds that is one lap of 400 and 150 more, which is (100, 50). Had the mover not
// begun again when shown, half a second later it would be near (100, 100) instead of (50, 0).
TEST_F(WidgetsTest, AMoverGoesRoundItsPathAndBeginsAgainWhenItIsShown) {
    SceneObject& mover = MakeFrom(
        R"({"Use": "Element", "UIParticleMover": {"ControlPoints": [[0, 0], [100, 0], [100, 100], [0, 100]]}})");
    const auto distanceTo = [&mover](Vector2 point) {
        return glm::distance(RectOf(mover).AnchoredPosition(), point);
    };
    Wait(5.5);
    EXPECT_LT(distanceTo({100, 50}), 5);
    mover.SetActive(false);
    mover.SetActive(true);
    Wait(0.5);
    EXPECT_LT(distanceTo({50, 0}), 5);
}

// Makes the item methods of the base callable from a test and adds a banner with faction colours.
// It has no source to listen to, so both subscription hooks are empty.
class TestStars final : public UIAbstractReactiveCollection<StarView> {
 public:
    using UIAbstractReactiveCollection::ActivateItem, UIAbstractReactiveCollection::ActivateItems,
        UIAbstractReactiveCollection::AddItems;

    UIFactionSpecificColor Banner{this, "Banner"};

    void DataParts(DataFields& data) {
        // The base reads its own fields, such as ItemTemplate, so leaving out this call would lose
        // them.
        UIAbstractReactiveCollection::DataParts(data);
        data("Banner", Banner);
    }

 private:
    void SubscribeImpl() override {}
    void UnsubscribeImpl() override {}
};

struct TestTemplates final : AbstractTemplateCollection<UIElement> {};

const TemplateClass<TestStars> kTestStars;
const TemplateClass<TestTemplates> kTestTemplates;

TEST_F(WidgetsTest, AViewGetsItsItemsAndItsLooksFromItsTemplate) {
    auto& stars = *MakeFrom(R"({"Use": "Element",
        "Children": {"Banner": {"Use": "Picture"}, "Items": {"Children": {"First": {"Use": "Widgets/Star"}}}},
        "TestStars": {"ItemTemplate": "Widgets/Star", "Banner": {"Light": "blue", "Dark": "red"}}})")
                       .GetComponent<TestStars>();
    stars.AddItems(3);
    stars.ActivateItems(2);
    stars.ActivateItem(3, true);
    EXPECT_EQ(stars.Object().GetComponentsInChildren<StarView>().size(), 3);
    // Item 3 was accepted just before, so 4 is the first number out of range.
    EXPECT_THROW(stars.ActivateItem(4, true), ArgumentOutOfRangeException);

    stars.Banner.SetColorByFaction(FactionEnum::DARK);
    EXPECT_THROW(stars.Banner.SetColorByFaction(FactionEnum::NONE), ArgumentOutOfRangeException);
    // Read after the refused NONE, so it also shows that the failed call left the red of DARK in
    // place.
    EXPECT_EQ(Named<Image>("Banner").Color, (Color{1, 0, 0}));
}

TEST_F(WidgetsTest, AnUnknownTemplateGivesTheDefaultOne) {
    auto& templates =
        *MakeFrom(R"({"TestTemplates": {"Templates": ["Widgets/Star"], "DefaultTemplate": "Widgets/Timer"}})")
             .GetComponent<TestTemplates>();
    templates.Initialize();
    // The collection is asked by the name of the loaded template, not by its path, so the name is
    // taken from the resource itself.
    const std::string& star = App.Platform.Resources.LoadTemplate("Widgets/Star")->Name;
    EXPECT_EQ(templates.InstantiateTemplate(star, UI::Root()).ShortTypeName(), "StarView");
    // An unknown name still yields a usable view, from DefaultTemplate, and leaves one error in
    // the log.
    EXPECT_EQ(templates.InstantiateTemplate("Moon", UI::Root()).ShortTypeName(), "UITimerView");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("visualizer template")));
}

TEST_F(WidgetsTest, AShineRisesPausesAndComesAgain) {
    const Graphic& graphic =
        *MakeFrom(R"({"Use": "Picture", "UIAdditive": {"Play": true, "Loop": true, "Brightness": 0.5}})")
             .GetComponent<Graphic>();
    // Samples fall at 0.5, 1.5 and 2.5 seconds. The light is at half of Brightness 0.5, then dark
    // in the pause, then at 0.25 again, so the cycle repeats after 2 seconds.
    for (const float light : {0.25f, 0.0f, 0.25f}) {
        Wait(0.5);
        EXPECT_NEAR(graphic.Light, light, 0.03);
        Wait(0.5);
    }
    // Switching the effect off must clear the light it added to the graphic.
    graphic.Object().GetComponent<UIAdditive>()->SetEnabled(false);
    EXPECT_EQ(graphic.Light, 0);
}

// Places the themed widgets side by side and fills them with sample content before it checks
// presses and texts.
TEST_F(WidgetsTest, TheWidgetsOfTheThemeWorkAndFitEveryScreen) {
    MakeFrom(R"({"Use": "Screen", "Parts": {"Title": {"RawText": "Spoils of war"}, "Content": {"Children": {
        "Offer": {"Use": "Widgets/BatteryItem", "Left": 0, "Top": 0},
        "Reward": {"Use": "Widgets/RewardCard", "Right": 0, "Top": 0},
        "Header": {"Use": "Widgets/Header", "Right": 30, "Top": 320},
        "Main": {"Use": "Widgets/Goal", "Right": 200, "Top": 436}, "Extra": {"Use": "Widgets/Goal", "Right": 200, "Top": 496},
        "Timer": {"Use": "Widgets/Timer", "Left": 350, "Top": 10},
        "Faction": {"Use": "Widgets/FactionPanel", "Left": 600, "Top": 0},
        "Star1": {"Use": "Widgets/Star", "Left": 360, "Top": 110}, "Star2": {"Use": "Widgets/Star", "Left": 460, "Top": 110},
        "Volume": {"Use": "Widgets/Scrollbar", "Left": 360, "Top": 230, "Width": 540},
        "Cells": {"Use": "Row", "Left": 360, "Top": 330, "Children": {
            "Cell1": {"Use": "Widgets/ItemCell"}, "Cell2": {"Use": "Widgets/ItemCell"}, "Cell3": {"Use": "Widgets/ItemCell"}}},
        "Cards": {"Use": "Row", "Bottom": 0, "Children": {
            "Card1": {"Use": "Widgets/ItemCard"}, "Card2": {"Use": "Widgets/ItemCard"}, "Card3": {"Use": "Widgets/ItemCard"},
            "Card4": {"Use": "Widgets/ItemCard"}, "Card5": {"Use": "Widgets/ItemCard"}, "Card6": {"Use": "Widgets/ItemCard"}}}}}}})");
    // Dresses one card or cell. A rarity above 5 stands for gray, so the sixth card, Ogre, takes
    // that branch. The same text goes into each label of the view.
    const auto fill = [](const std::string& view, const std::string& sprite, const std::string& text,
                         int rarity) {
        const SceneObject& object = *Find(view);
        auto& recolorer = *object.GetComponent<UIAbstractRarityRecolorer>();
        rarity > 5 ? recolorer.SetGray() : recolorer.SetColor(RarityEnum(rarity));
        PartsNamed<Image>(recolorer, "Icon").front()->Sprite = Sprite::Named(sprite);
        for (TextLabel* label : object.GetComponentsInChildren<TextLabel>()) label->SetText(text);
    };
    for (int i = 1; const std::string unit : {"Footman", "Dryad", "Reaper", "Paladin", "Warchief", "Ogre"}) {
        fill(fmt::format("Card{}", i), "model:" + unit, unit, i);
        // The first three rounds also fill the cells, with the texts 4, 8 and 12 and the rarities
        // 1, 3 and 5.
        if (i <= 3)
            fill(fmt::format("Cell{}", i), i == 2 ? "icon_gems" : "icon_chest", std::to_string(4 * i),
                 2 * i - 1);
        ++i;
    }
    auto& reward = Named<SingleRewardWithDescriptionView>("Reward");
    reward.ConstructReward(
        {false, true, "Storm mage", RarityEnum::UNIQUE, "Unique hero", "x12", "Enough cards for an upgrade"},
        {}, true);
    reward.RewardPlace().Object().AddComponent<Image>().Sprite = Sprite::Named("model:StormMage");
    // Puts the card straight into its final state, so no reveal has to be awaited.
    reward.SetTargetRewardAnimationState();
    Named<HeaderView>("Header").SetText("Goals");
    Named<GoalView>("Main").UpdateType(GoalTypeEnum::MAIN);
    Named<GoalView>("Main").UpdateText("Destroy the raiders' camp");
    Named<GoalView>("Extra").UpdateType(GoalTypeEnum::ADDITIONAL);
    Named<GoalView>("Extra").UpdateText("Lose no more than five men");
    // 11520 seconds are 3 hours and 12 minutes.
    Named<UITimerView>("Timer").SetSeconds(11520);
    Named<FactionPanelView>("Faction").UpdateFactionEnum(FactionEnum::DARK);
    Named<StarView>("Star1").SetType(StarType::Gold);
    Named<HVScrollbarView>("Volume").SetScrollbarValue(0.555f);
    auto& offer = Named<BatteryItemView>("Offer");
    // No batteries owned, a price of 40 that can be paid, and applying not allowed.
    offer.ConstructGood(25, Sprite::Named("icon_hero_energy"), 0, 40, true, false);
    LookAt("widgets");

    std::string presses;
    offer.OnApplyButtonPress.Add(&offer, [&presses] { presses += "apply"; });
    offer.OnBuyButtonPress.Add(&offer, [&presses] { presses += "buy"; });
    // This press must leave no trace, because canApply was false; only the purchase is recorded.
    Tap("Apply");
    Tap("Buy");
    EXPECT_EQ(presses, "buy");
    // 0.555 of the slider shows as 55, since the fraction is cut off.
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"55", "You have: 0"}));
    EXPECT_THROW(Named<FactionPanelView>("Faction").UpdateFactionEnum(FactionEnum::NONE),
                 KeyNotFoundException);
}

}  // namespace
}  // namespace zarn
