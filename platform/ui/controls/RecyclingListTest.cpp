/*
 * Checks which rows and cells a recycling list and grid keep for a viewport too small for all
 * their items. The fixture builds ten rows of 40 units behind a viewport 100 high; the tests then
 * change items, sizes or the scroll position and compare what the live holders show. Direct
 * scrolls and changes of items are checked at once, while smooth scrolls, snapping and a resized
 * viewport are given frames of `m_loop` first.
 */
#include "platform/ui/controls/RecyclingList.h"

#include "platform/ui/controls/RecyclingGrid.h"

#include "platform/testing/UiTest.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// Counts the holders it creates, so that a test can tell reuse from creation, and lets a test step
// in through `Filling` while a row is being updated.
class NumberList final : public RecyclingList {
 public:
    ItemStore<int> Data;
    int Made = 0;
    std::function<void(int index)> Filling;

 protected:
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override {
        ++Made;
        auto holder = std::make_shared<ViewsHolder>();
        holder->Init(ItemTemplate(), Scroll().Content(), index);
        return holder;
    }
    void UpdateViewsHolder(ViewsHolder& holder) override {
        // The item is read before `Filling` runs, because that may add or remove items and so
        // change what the index stands for.
        holder.Root().Name = std::to_string(Data[holder.ItemIndex]);
        if (Filling) Filling(holder.ItemIndex);
    }
};

class RecyclingListTest : public UiTest {
 protected:
    RecyclingListTest() {
        ScrollView& scroll = Add<ScrollView>({0, 0, 100, 100});
        scroll.MakePlain();
        // Has to follow MakePlain(), which sets a size of its own.
        RectOf(scroll).SetSize({200, 100});
        TextLabel& row = Add<TextLabel>({0, 0, 100, 40});
        // The row serves only as a pattern. It is switched off itself, while Rows() expects the
        // holders made from it to be active.
        row.Object().SetActive(false);
        m_list = &scroll.Object().AddComponent<NumberList>();
        m_list->SetItemTemplate(row.Object());
        m_list->Data = ItemStore<int>(*m_list);
        m_list->Data.ResetItems({0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
    }
    /// What the rows show, and where each one's upper edge stands below that of the list.
    std::vector<std::pair<std::string, float>> Rows() const {
        std::vector<std::pair<std::string, float>> rows;
        for (const auto& holder : m_list->VisibleHolders()) {
            EXPECT_TRUE(holder->Root().IsActive());
            // The upper edge of the list is at 100 on the screen and y grows upwards, so a row
            // whose top is at 60 is reported as 40. Rounding lets the tests compare exactly.
            const float top = m_canvas.WorldToScreen(RectOf(holder->Root()).WorldCorners()[1]).y;
            rows.emplace_back(holder->Root().Name, std::round(100 - top));
        }
        return rows;
    }
    using Row = std::pair<std::string, float>;

    NumberList* m_list = nullptr;
};

TEST_F(RecyclingListTest, HasRowsOnlyForWhatIsInSight) {
    EXPECT_THAT(Rows(), ElementsAre(Row{"0", 0}, Row{"1", 40}, Row{"2", 80}));
    EXPECT_EQ(m_list->ContentSize(), 400);
    // Item 4 spans 160 to 200. To bring its middle, 180, to the middle of the viewport, 50, the
    // list scrolls by 130, which puts item 3, starting at 120, at -10.
    m_list->ScrollTo(4, 0.5f, 0.5f);
    EXPECT_THAT(Rows(), ElementsAre(Row{"3", -10}, Row{"4", 30}, Row{"5", 70}));
    EXPECT_EQ(m_list->MiddleItem(), 4);
    // Item 9 starts at 360, but the list ends at 400 - 100 = 300, so item 7, starting at 280,
    // stands at -20 and the last row ends at the lower edge.
    m_list->ScrollTo(9);
    EXPECT_THAT(Rows(), ElementsAre(Row{"7", -20}, Row{"8", 20}, Row{"9", 60}));
    EXPECT_EQ(m_list->ContentInsetFromStart(), -300);
    EXPECT_EQ(m_list->ContentInsetFromEnd(), 0);
    EXPECT_EQ(m_list->ItemInsetFromStart(0), -300);
    EXPECT_EQ(m_list->ItemInsetFromEnd(9), 0);
    for (int i = 0; i < 10; ++i) m_list->ScrollTo(i);
    // None of these positions shows more than three rows, so the three holders made at first have
    // to be enough for all ten items.
    EXPECT_EQ(m_list->Made, 3);
}

TEST_F(RecyclingListTest, ALargerScreenShowsMoreRows) {
    RectOf(m_list->Scroll()).SetSize({200, 200});
    m_loop.RunFrame();
    EXPECT_EQ(m_list->VisibleHolders().size(), 5);
}

TEST_F(RecyclingListTest, ChangesKeepTheChosenEdgeAndTheSizes) {
    m_list->ChangeItemSize(1, 60);
    // With item 1 at 60, item 3 starts at 40 + 60 + 40 = 140, and the rows 3, 4 and 5 are in
    // sight.
    m_list->ScrollTo(3);
    const std::vector<Row> before = Rows();
    // With `true` the rows in sight stay where they are, although the content above them grows.
    // The size of 60 belongs to the item and moves with it from index 1 to 2.
    m_list->Data.InsertOneAtStart(-1, true);
    EXPECT_EQ(Rows(), before);
    EXPECT_EQ(m_list->SizeOf(2), 60);
    m_list->Data.RemoveItems(0, 1, true);
    EXPECT_EQ(Rows(), before);
    m_list->Data.RemoveItems(0, 10);
    EXPECT_THAT(Rows(), ElementsAre());
    EXPECT_EQ(m_list->MiddleItem(), -1);
    m_list->Data.InsertOneAtEnd(5);
    EXPECT_THAT(Rows(), ElementsAre(Row{"5", 0}));
    EXPECT_THROW(m_list->Data.RemoveItems(0, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(m_list->ScrollTo(1), ArgumentOutOfRangeException);
}

TEST_F(RecyclingListTest, ItemsMayComeAndGoWhileARowIsFilled) {
    m_list->Filling = [this](int index) {
        // The conditions on the count make each change happen once, as the change itself makes its
        // condition false. With item 9 gone the content is 360 high and the list ends at 260, so
        // item 6, starting at 240, stands at -20.
        if (index == 8 && m_list->Data.Count() == 10) m_list->Data.RemoveItems(9, 1);
        if (index == 0 && m_list->Data.Count() == 9) m_list->Data.InsertOneAtStart(-1);
    };
    m_list->ScrollTo(9);
    EXPECT_THAT(Rows(), ElementsAre(Row{"6", -20}, Row{"7", 20}, Row{"8", 60}));
    m_list->ScrollTo(0);
    EXPECT_THAT(Rows(), ElementsAre(Row{"-1", 0}, Row{"0", 40}, Row{"1", 80}));
}

TEST_F(RecyclingListTest, ACopyStartsEmptyAndOnItsOwn) {
    const std::vector<Row> before = Rows();
    const SceneObject& object = SceneObject::Copy(m_list->Object(), {.Parent = &m_canvas.GetTransform()});
    NumberList& copy = *object.GetComponent<NumberList>();
    EXPECT_EQ(copy.ItemCount(), 0);
    EXPECT_FALSE(copy.Data);
    // A copied list has no store until it is given one that is bound to it; the items of the
    // original are not shared.
    EXPECT_THROW(copy.Data.InsertOneAtEnd(1), InvalidOperationException);
    copy.Data = ItemStore<int>(copy);
    copy.Data.InsertOneAtEnd(77);
    copy.Scroll().SetVelocity({0, 500});
    m_loop.RunFrame();
    EXPECT_EQ(copy.VisibleHolders().front()->Root().Name, "77");
    EXPECT_EQ(Rows(), before);
}

TEST_F(RecyclingListTest, ASecondSmoothScrollIsDropped) {
    EXPECT_TRUE(m_list->SmoothScrollTo(5, Seconds(0.1)));
    // The first scroll is still under way, so the second is refused, not queued: the list ends at
    // item 5.
    EXPECT_FALSE(m_list->SmoothScrollTo(2, Seconds(0.1)));
    m_loop.RunFrames(10);
    EXPECT_EQ(Rows().front(), (Row{"5", 0}));
    EXPECT_TRUE(m_list->SmoothScrollTo(0, Seconds(0)));
    m_loop.RunFrame();
    EXPECT_EQ(Rows().front(), (Row{"0", 0}));
}

TEST_F(RecyclingListTest, SnapsToTheMiddleAfterADrag) {
    m_list->SnapsToMiddle = true;
    Press({100, 10});
    Move({100, 30});
    Move({100, 95});
    Release({100, 95});
    m_loop.RunFrames(300);
    const double inset = m_list->ItemInsetFromStart(m_list->MiddleItem());
    // A row of 40 in the middle of a viewport of 100 has (100 - 40) / 2 = 30 above it, whichever
    // row it is.
    EXPECT_NEAR(inset, 30, 1);
}

TEST_F(RecyclingListTest, ADragThatBreaksSnappingOffEndsIt) {
    struct Counter : EventListener {
        int Count = 0;
        void Add() { ++Count; }
    } ended;
    m_list->SnappingEnded.Add(&ended, &Counter::Add);
    m_list->SnapsToMiddle = true;
    // Without inertia the list does not coast after the release, so snapping can begin within the
    // few frames that follow.
    m_list->Scroll().HasInertia = false;
    Press({100, 10});
    Move({100, 45});
    Release({100, 45});
    m_loop.RunFrames(3);
    EXPECT_EQ(ended.Count, 0);
    // Snapping is still going on here. The new drag has to end it by itself, before the pointer is
    // released.
    Press({100, 10});
    Move({100, 45});
    EXPECT_EQ(ended.Count, 1);
}

class NumberGrid final : public RecyclingGrid {
 public:
    ItemStore<int> Data{*this};

 protected:
    std::shared_ptr<ViewsHolder> CreateCellViewsHolder() override { return std::make_shared<ViewsHolder>(); }
    void UpdateCellViewsHolder(ViewsHolder& cell) override {
        cell.Root().Name = std::to_string(Data[cell.ItemIndex]);
    }
};

TEST_F(RecyclingListTest, AGridHasSeveralCellsInARow) {
    ScrollView& scroll = Add<ScrollView>({300, 0, 100, 100});
    scroll.MakePlain();
    RectOf(scroll).SetSize({200, 100});
    NumberGrid& grid = scroll.Object().AddComponent<NumberGrid>();
    grid.SetItemTemplate(m_list->ItemTemplate());
    grid.CellsPerRow = 3;
    grid.CellSpacing = 10;
    const auto cells = [&] {
        std::vector<std::string> names;
        for (const ViewsHolder* cell : grid.VisibleCells()) names.push_back(cell->Root().Name);
        return names;
    };
    grid.Data.ResetItems({0, 1, 2, 3, 4});
    EXPECT_THAT(cells(), ElementsAre("0", "1", "2", "3", "4"));
    // Five cells at three a row need two rows of 40; the spacing adds nothing to the height.
    EXPECT_EQ(grid.ContentSize(), 80);
    const RectTransform& middle = RectOf(grid.VisibleCells()[1]->Root());
    // Two gaps of 10 leave 180 of the width of 200, so each cell is 60 wide and the second starts
    // at 300 + 60 + 10 = 370.
    EXPECT_NEAR(middle.Size().x, 60, 0.01);
    EXPECT_NEAR(m_canvas.WorldToScreen(middle.WorldCorners()[0]).x, 370, 0.01);

    grid.Data.InsertOneAtStart(9);
    EXPECT_THAT(cells(), ElementsAre("9", "0", "1", "2", "3", "4"));
    // Takes out the items 0 to 3, so that 4 moves up from the second row into the first and one
    // row remains.
    grid.Data.RemoveItems(1, 4);
    EXPECT_THAT(cells(), ElementsAre("9", "4"));
    EXPECT_EQ(grid.ContentSize(), 40);
}

}  // namespace
}  // namespace zarn
