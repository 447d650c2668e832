/*
 * Runs the list collection, the scroll functions, the edge fades, the child checker and the
 * overscroll vibration on one real scroll view, 400 high with rows of 100, so that expected
 * positions follow from simple sums. Fill numbers the rows from 1 and waits a little for the
 * layout; it has to come before Row, which indexes the visible items directly.
 */
#include <numeric>

#include "client/gui/lists/ScrollHelpers.h"
#include "client/gui/lists/UIItemsCollection.h"
#include "client/gui/testing/TestScreen.h"
#include "client/phone/Vibro.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {
namespace {

using namespace UICollectionScroller;
using testing::ElementsAre;

struct NumberItem final : UICustomizableItem<int> {};

/// A list that is 400 high, of rows that are 100 high.
class ListsTest : public GuiTest {
 protected:
    ListsTest() {
        SceneObject& row = MakeFrom(R"({"Use": "Element", "Height": 100, "Active": false})");
        row.AddComponent<NumberItem>();
        BindComponentPool<GoPoolWithParentTransform<NumberItem>>(Scene, {row});
        Start();
        Items.emplace(Scroll.Content(), Scene.Resolve<GoPoolWithParentTransform<NumberItem>>());
    }
    void Fill(int count) {
        std::vector<int> numbers(count);
        std::iota(numbers.begin(), numbers.end(), 1);
        Items->SetData(numbers);
        Wait(0.04);
    }
    // Goes by the order of the children, not of VisibleItems, so it also shows that sorting moves
    // the objects themselves.
    std::vector<int> Shown() const {
        std::vector<int> numbers;
        for (const NumberItem* item : Scroll.Object().GetComponentsInChildren<NumberItem>())
            numbers.push_back(item->Data());
        return numbers;
    }
    SceneObject* Row(int index) const { return &Items->VisibleItems[index]->Object(); }
    static float AlphaOf(std::string_view name) { return Find(name)->GetComponent<Graphic>()->Color.A; }

    ScrollView& Scroll = *MakeFrom(R"({"Use": "List", "Size": 400,
        "Parts": {"Viewport": {"Margin": 0}, "Content": {"ManualVerticalLayoutGroup": {"Spacing": 0, "Padding": 0}}},
        "Children": {"FirstFade": {"Use": "Picture"}, "SecondFade": {"Use": "Picture"}},
        "UIScrollFadingHandlerVertical": {},
        "UIMainScrollTabsChecker": {"Axis": "Vertical", "IsChildrenCountChanging": true}})")
                              .GetComponent<ScrollView>();
    std::optional<UIItemsCollection<NumberItem>> Items;
};

TEST_F(ListsTest, ItemsFollowTheDataAndAreUsedAgain) {
    Fill(5);
    const SceneObject* first = Row(0);
    Items->SetData({7, 8});
    Items->AddData({8, 9});
    // Takes out just the first 8 of 7, 8, 8, 9.
    Items->RemoveData([](int number) { return number == 8; });
    Wait(0.04);
    EXPECT_THAT(Shown(), ElementsAre(7, 8, 9));
    EXPECT_EQ(Row(0), first);
    // Five rows were made for the first fill and three are in use, which leaves two idle.
    EXPECT_EQ(Items->ItemsPool->IdleCount(), 2);
    EXPECT_EQ(Scroll.Content().Size().y, 300);

    UICollectionSortingBehaviour::SortItems(
        Items->VisibleItems, [](const NumberItem& a, const NumberItem& b) { return a.Data() > b.Data(); });
    EXPECT_THAT(Shown(), ElementsAre(9, 8, 7));
    Items->Clear();
    EXPECT_THAT(Shown(), ElementsAre());
}

TEST_F(ListsTest, EveryWayOfScrollingEndsAtTheTargetOrAtTheEndOfTheContent) {
    Fill(20);
    const struct {
        int Row;
        Aim Aimed;
        // With no bounds given, centre meets centre: row 10 has its middle at 1050, and less half
        // the viewport, 200, that is 850. Row 5 by its upper edge gives 500. Row 19 would need
        // 1950 - 200 = 1750, but the way ends at 2000 - 400 = 1600.
        float Scrolled;
    } cases[] = {
        {10, {}, 850}, {5, {.TargetBound = Bound::Up, .ScrollRectBound = Bound::Up}, 500}, {19, {}, 1600}};
    for (const auto& [row, aim, scrolled] : cases) {
        ScrollTo(Scroll, RectOf(*Row(row)), aim);
        EXPECT_NEAR(Scroll.Scrolled().y, scrolled, 0.1);
        for (const bool isByTime : {true, false}) {
            Scroll.SetScrolled(Vector2(0));
            std::vector<bool> told;
            const SmoothScroll options{.Callback = [&told](bool hasEnded) { told.push_back(hasEnded); }};
            Scroll.StartRoutine(isByTime
                                    ? ScrollSmoothlyByTimeAsync(&Scroll, Row(row), aim, Seconds(0.5), options)
                                    : ScrollSmoothlyBySpeedAsync(&Scroll, Row(row), aim, 2, options));
            Wait(0.1);
            // Both ways start slowly: by time, a fifth of the duration covers about 6% of the
            // distance.
            EXPECT_LT(Scroll.Scrolled().y, scrolled / 2);
            Wait(2);
            EXPECT_NEAR(Scroll.Scrolled().y, scrolled, 0.1);
            EXPECT_THAT(told, ElementsAre(false, true));
        }
    }
    // Four rows just fill the viewport, so there is no range to scroll over and none to divide by.
    Fill(4);
    ScrollTo(Scroll, RectOf(*Row(3)));
    EXPECT_EQ(Scroll.Scrolled().y, 0);
}

TEST_F(ListsTest, EdgesFadeOnlyWhereThereIsMore) {
    const RectMask& mask = *Scroll.Viewport().Object().GetComponent<RectMask>();
    const auto faded = [&] {
        return std::tuple(AlphaOf("FirstFade"), AlphaOf("SecondFade"), mask.SoftTop > 0, mask.SoftBottom > 0);
    };
    Fill(3);
    EXPECT_EQ(faded(), std::tuple(0, 0, false, false));
    Fill(10);
    // Fill waits far less than a fade takes, so a final alpha here means that it was set without a
    // transition.
    EXPECT_EQ(faded(), std::tuple(0, 1, false, true));
    Scroll.SetScrolled({0, 600});
    Wait(1);
    EXPECT_EQ(faded(), std::tuple(1, 0, true, false));
}

TEST_F(ListsTest, TheCheckerTellsTheRowOnItsLineAndTheEndsAtTheEnds) {
    Fill(10);
    // The line is 200 below the viewport's top. At 250 it meets the content at 450, in row 4. At 5
    // and 597 of 600 the way is within 1% of an end, so the first and last rows win over rows 2
    // and 7.
    for (const auto& [scrolled, row] : {std::pair{250, 4}, {5, 0}, {597, 9}}) {
        Scroll.SetScrolled({0, scrolled});
        Wait(0.3);
        EXPECT_EQ(
            Scroll.Object().GetComponent<UIMainScrollTabsChecker>()->TriggeredSceneObjectIndex().Value(),
            row);
    }
}

TEST_F(ListsTest, APullBeyondAnEndIsMeasuredAndFeltOnce) {
    struct Counting final : IVibro {
        void Play(VibroEventType) override { ++Count; }
        int Count = 0;
    };
    const auto vibro = std::make_shared<Counting>();
    const Subscription restore([] { Vibro::Instance = nullptr, Vibro::IsEnabled = false; });
    Vibro::Instance = vibro;
    Vibro::IsEnabled = true;
    Fill(10);

    for (const auto& [scrolled, overscroll] : {std::pair{-200, 200}, {-300, 300}, {100, 0}, {800, -200}}) {
        Scroll.SetScrolled({0, scrolled});
        EXPECT_EQ(ExtendedScrollRect::VerticalOverscrollPosition(Scroll), overscroll);
        Wait(0.02);
    }
    // One for -200 and one for 800: -300 is still the same pull, and 100 only ends it.
    EXPECT_EQ(vibro->Count, 2);
}

}  // namespace
}  // namespace zarn
