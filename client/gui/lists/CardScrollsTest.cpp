/*
 * Drives the scrolling rows through simulated drags, direct scrolling and waiting, and checks
 * where they come to rest and what they report. MakeRow builds a scroll view from template text
 * with the component under test put in, and CardsOf collects its cards to hand over. The last test
 * uses the reward row's own template instead, for the badge that counts hidden rewards.
 */
#include "client/gui/lists/CardScrolls.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/gui/testing/TestScreen.h"

namespace zarn {
namespace {

using testing::ElementsAre;

/// Eight cards of 300, 20 apart, behind a viewport of 960.
class CardScrollsTest : public GuiTest {
 protected:
    CardScrollsTest() { Start(); }

    ScrollView& MakeRow(std::string_view component, int count = 8) {
        std::string cards;
        for (int i = 0; i < count; ++i) {
            cards += fmt::format(
                R"({}"Card{}": {{"Use": "Card", "Width": 300, "Height": 400, "ElasticScrollElementView": {{}},
                    "Children": {{"Title": {{"ElasticScrollElementNestedObject": {{"SelectedYPos": 50}}}}}}}})",
                i == 0 ? "" : ", ", i);
        }
        // The paddings of 330 are (960 - 300) / 2, so that the first and the last card can reach
        // the middle too. Card i is centred where Scrolled is i * 320, up to 7 * 320 = 2240 for
        // the eighth.
        return *MakeFrom(fmt::format(
                             R"({{"Use": "Scroll", "Width": 960, "Height": 500,
                                  "ScrollView": {{"IsHorizontal": true, "IsVertical": false}}, "UIMainFastScroller": {{}},
                                  "Parts": {{"Viewport": {{"Margin": 0}}, "Content": {{"Use": "Row", "Left": 0, "Children": {{{}}},
                                      "ManualHorizontalLayoutGroup": {{"Spacing": 20, "Paddings": {{"Left": 330, "Right": 330}}}}}}}},
                                  {}}})",
                             cards, component))
                    .GetComponent<ScrollView>();
    }
    template <class T>
    static std::vector<Live<T>> CardsOf(const ScrollView& scroll) {
        std::vector<Live<T>> cards;
        for (T* card : scroll.Object().GetComponentsInChildren<T>()) cards.emplace_back(card);
        return cards;
    }
    void Drag(Vector2 way, Seconds rest = Seconds(0)) {
        const Vector2 start = MiddleOf("Viewport");
        Press(start);
        for (int i = 1; i <= 10; ++i) {
            App.Platform.Input.PointerMove(0, start + way * (static_cast<float>(i) / 10));
            App.Platform.Loop.RunFrame(Seconds(0.02));
        }
        // A rest before the release lets the speed of the drag die down, so that the row does not
        // coast on. Without one the drag ends as a flick.
        Wait(rest.count());
        Release(start + way);
    }
};

TEST_F(CardScrollsTest, TheCardInTheMiddleIsTheChosenOne) {
    ScrollView& scroll = MakeRow(R"("UIElasticScroll": {})");
    auto& elastic = *scroll.Object().GetComponent<UIElasticScroll>();
    const auto cards = CardsOf<ElasticScrollElementView>(scroll);
    elastic.SetElements(cards);
    elastic.RecalculateLayout();
    // Called before the listeners are added, so this first choice does not show up in the events.
    elastic.OnForceScrollingStateChanged(true);
    std::string events;
    elastic.SelectElement.Add(&elastic, [&events](int index) { events += fmt::format("{}", index); });
    elastic.DeselectElement.Add(&elastic, [&events] { events += "-"; });

    Drag({60, 0});  // there is nothing before the first card
    Wait(2);
    EXPECT_EQ(elastic.SelectedIndex(), 0);
    events.clear();

    Drag({-180, 0});
    Wait(3);
    // The drag itself covers about 360 units, little more than one card, and the flick carries the
    // row on to card 3. The events are the deselection, then card 3 when the snap picks it, and
    // card 3 again on arrival.
    EXPECT_EQ(events, "-33");
    EXPECT_NEAR(scroll.Scrolled().x, 3 * 320, 1);
    events.clear();
    // From card 3 at 960 the 640 units lead back to 320, which is card 1, with no coasting after
    // the rest.
    Drag({320, 0}, Seconds(0.5));  // two units for each pixel
    Wait(3);
    EXPECT_EQ(events, "-11");
    EXPECT_NEAR(scroll.Scrolled().x, 320, 1);
    EXPECT_NEAR(cards[1]->GetTransform().LocalScale().x, UIElasticScroll::SELECTED_REWARD_SCALE, 0.001);
    EXPECT_EQ(cards[0]->GetTransform().LocalScale().x, 1);
    EXPECT_NEAR(RectOf(*cards[1]->NestedObjects()[0]).AnchoredPosition().y, 50, 0.1);
    // The regular step of 320 and half of the chosen card's growth, 0.18 * 300 / 2 = 27.
    EXPECT_NEAR(RectOf(*cards[2]).AnchoredPosition().x - RectOf(*cards[1]).AnchoredPosition().x, 320 + 27,
                0.1);
    elastic.SetElements({});
    EXPECT_EQ(elastic.SelectedIndex(), -1);
}

TEST_F(CardScrollsTest, AnEndlessRowBringsBackWhatHasLeftIt) {
    ScrollView& scroll = MakeRow(R"("UIEndlessScroll": {})", 5);
    scroll.Object().GetComponent<UIEndlessScroll>()->SetElements(CardsOf<UIElement>(scroll));
    std::string middles = "0";
    for (int i = 0; i < 7; ++i) {
        // Has to be read anew in each round: once the row is balanced, it moves one card around
        // per step and takes the 320 back from Scrolled.
        const float before = scroll.Scrolled().x;
        scroll.SetScrolled({before + 320, 0});
        Wait(0.04);
        middles += UICollectionScroller::FindClosestElement(
                       UIHelper::GetRectTransformCenter(scroll.Viewport()), CardsOf<UIElement>(scroll))
                       ->Object()
                       .Name.back();
    }
    EXPECT_EQ(middles, "01234012");
}

TEST_F(CardScrollsTest, TheScrollerGlidesJumpsAndFollowsOnlyWhatIsOutside) {
    ScrollView& scroll = MakeRow(R"("Active": true)");
    auto& scroller = *scroll.Object().GetComponent<UIMainFastScroller>();
    const auto cards = CardsOf<UIElement>(scroll);
    std::vector<bool> told;
    scroller.ScrollTo(*cards[3], [&told](bool hasEnded) { told.push_back(hasEnded); });
    Wait(0.2);
    EXPECT_THAT(told, ElementsAre(false));
    Wait(1);
    EXPECT_THAT(told, ElementsAre(false, true));
    EXPECT_NEAR(scroll.Scrolled().x, 960, 1);

    // Without a scroll time the row jumps, so no wait is needed before the check.
    scroller.ScrollTime = Seconds(0);
    scroller.ScrollTo(*cards[1]);
    EXPECT_NEAR(scroll.Scrolled().x, 320, 1);
}

TEST_F(CardScrollsTest, TheBadgeCountsTheRewardsThatAreStillHidden) {
    SceneObject& row = Make("Widgets/RewardRow");
    ScrollView& scroll = *row.GetComponent<ScrollView>();
    auto& unseen = *row.GetComponent<UnseenRewardsCountView>();
    const auto fill = [&](int count) {
        while (scroll.Content().ChildCount() > 0) scroll.Content().Child(0).Object().DestroyNow();
        for (int i = 0; i < count; ++i) RectOf(Make("Widgets/Star", scroll.Content())).SetSize({200, 200});
    };
    // The second round begins with the row scrolled far along and the badge gone, and so shows
    // that preparing starts the count afresh.
    for (int round = 0; round < 2; ++round) {
        fill(8);  // four fit, and most of the fifth
        EXPECT_TRUE(unseen.PrepareIfHasHiddenRewards());
        EXPECT_EQ(unseen.RewardsPlusCount(), 4);
        EXPECT_THAT(ShownTexts(), ElementsAre("+4"));
        scroll.SetScrolled({130, 0});
        EXPECT_THAT(ShownTexts(), ElementsAre("+3"));
        scroll.SetScrolled({800, 0});
        EXPECT_THAT(ShownTexts(), ElementsAre());
    }
    fill(2);
    EXPECT_FALSE(unseen.PrepareIfHasHiddenRewards());
    Wait(1);
    // Two stars that fit are centred as a pair, each with its middle 112 units from that of the
    // viewport. Dividing the viewport's middle by 960 turns units into screen pixels.
    EXPECT_NEAR(MiddleOf("Star").x + 112 * MiddleOf("Viewport").x / 960, MiddleOf("Viewport").x, 2);
}

}  // namespace
}  // namespace zarn
