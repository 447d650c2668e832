/*
 * Checks the layouts by their numbers: each test builds a small element with children of known
 * sizes, recalculates it and compares where everything ended up. With builds the element, and
 * Arranged runs the layout and gathers the results. Two tests run frames instead, since they are
 * about when a recalculation happens.
 */
#include "client/layout/Fitters.h"
#include "client/layout/Grids.h"
#include "client/layout/LayoutGroups.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// Compares by distance with a small tolerance, because the percents in a flowing grid give results
// such as 58.9 that floats do not hold exactly.
MATCHER_P2(At, x, y, "") { return glm::distance(arg, Vector2(x, y)) < 0.01f; }

class LayoutTest : public UiTest {
 protected:
    // The children are created in the order of the sizes, which is also the order in which the
    // layouts place them.
    template <class Layout>
    Layout& With(std::initializer_list<Vector2> sizes, Vector2 own = {400, 200}) {
        Layout& layout = Add<Layout>({0, 0, own.x, own.y});
        for (const Vector2 size : sizes)
            RectOf(SceneObject::Create("Child", &layout.GetTransform())).SetSize(size);
        return layout;
    }
    static SceneObject& Child(const Component& layout, int index) {
        return layout.GetTransform().Child(index).Object();
    }
    /// The children's places, and last the layout's own size.
    static std::vector<Vector2> Arranged(AbstractManualLayout& layout) {
        layout.Recalculate();
        std::vector<Vector2> places;
        // Goes over all children, hidden and ignored ones too, so the expected list has one entry
        // for each and one more for the layout.
        for (int i = 0; i < layout.GetTransform().ChildCount(); ++i) {
            places.push_back(RectOf(Child(layout, i)).AnchoredPosition());
        }
        places.push_back(RectOf(layout).Size());
        return places;
    }
};

TEST_F(LayoutTest, ARowPassesOverHiddenAndIgnoredChildren) {
    auto& row = With<ManualHorizontalLayoutGroup>({{30, 20}, {9, 99}, {9, 99}, {50, 10}});
    row.Spacing = 10;
    row.Paddings = {.Left = 1, .Right = 2, .Top = 3, .Bottom = 4};
    Child(row, 1).SetActive(false);
    Child(row, 2).AddComponent<ManualLayoutElement>().IgnoreInLayout = true;
    // The two skipped children stay at their initial place and take up neither width nor a gap.
    // The second visible one starts at 1 + 30 + 10 = 41, and the size is 90 + 3 by 20 + 7; the
    // height of 99 does not count.
    EXPECT_THAT(Arranged(row), ElementsAre(At(1, 3), At(0, 0), At(0, 0), At(41, 3), At(93, 27)));
}

TEST_F(LayoutTest, AColumnStretchesChildrenAndHangsItself) {
    auto& column = With<ManualVerticalLayoutGroup>({{100, 20}, {500, 30}});
    column.Spacing = 5;
    column.LocalAlignment = Alignment::Center;
    column.IsCenteredWhileLessThanMinSize = true;
    column.AlignAreaMinWidth = 101;
    auto& stretched = Child(column, 1).AddComponent<ManualLayoutElement>();
    stretched.ElementFlexState = FlexState::Stretched;
    stretched.LeftPadding = 10;
    stretched.RightPadding = 20;
    // The stretched child's 500 is left out, so the column is 100 wide. That child gets 100 - 10 -
    // 20 = 70 and moves by (10 - 20) / 2 = -5.
    EXPECT_THAT(Arranged(column), ElementsAre(At(0, 0), At(-5, -25), At(100, 55)));
    EXPECT_THAT(RectOf(stretched).Size(), At(70, 30));
    EXPECT_THAT(RectOf(column).Pivot(), At(0.5f, 1));
}

TEST_F(LayoutTest, TheRowsOfAListAreAsWideAsTheWindowLeavesIt) {
    m_canvas.SetMatchWidthOrHeight(1);
    // Switched off while the list is set up, so that the list already has IgnoreHorizontalSize
    // when it is created and listens for the new screen size.
    m_canvas.Object().SetActive(false);
    auto& list = With<ManualVerticalLayoutGroup>({{100, 20}}, {0, 200});
    // Anchored to both sides, the list takes its width from its parent; KeepsAnchors stops the
    // layout from replacing these anchors.
    RectOf(list).SetAnchors({0, 0}, {1, 0});
    list.IgnoreHorizontalSize = list.KeepsAnchors = true;
    Child(list, 0).AddComponent<ManualLayoutElement>().ElementFlexState = FlexState::Stretched;
    m_canvas.Object().SetActive(true);
    // Wider first and then narrower, so the rows have to shrink as well as grow.
    for (const int width : {1500, 800}) {
        m_screen.Resize(width, 500);
        m_loop.RunFrame();
        EXPECT_THAT(RectOf(Child(list, 0)).Size(), At(width, 20));
    }
}

TEST_F(LayoutTest, AFlexibleRowSharesWhatIsLeft) {
    auto& row = With<ManualFlexHorizontalLayoutGroup>({{40, 10}, {1, 10}, {1, 10}});
    row.Spacing = 10;
    Child(row, 1).AddComponent<ManualLayoutElement>().Grow = 1;
    Child(row, 2).AddComponent<ManualLayoutElement>().Grow = 3;
    EXPECT_THAT(Arranged(row), ElementsAre(At(0, 0), At(50, 0), At(145, 0), At(400, 200)));
    row.StretchByAnchors = true;
    row.Recalculate();
    // No recalculation follows, so the new width can come only from the anchors: (1 - 0.3625) *
    // 800 = 510.
    RectOf(row).SetSize({800, 200});
    EXPECT_THAT(RectOf(Child(row, 2)).Size(), At(510, 10));
}

TEST_F(LayoutTest, GridsAndStacks) {
    auto& grid = With<ManualGridGroup>({{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}});
    grid.CellSize = {100, 50};
    grid.Spacing = {10, 10};
    grid.ConstraintsCount = 3;
    // Three to a column: the fourth child opens the second column, and the size is 2 * 110 - 10 by
    // 3 * 60 - 10.
    EXPECT_THAT(Arranged(grid),
                ElementsAre(At(0, 0), At(0, -60), At(0, -120), At(110, 0), At(110, -60), At(210, 170)));
    grid.IsHorizontal = grid.IsFlow = true;
    EXPECT_THAT(Arranged(grid),
                ElementsAre(At(0, 0), At(110, 0), At(220, 0), At(58.9f, -60), At(167.8f, -60), At(320, 110)));

    auto& columns = With<ManualFlexGridGroupVertical>({{30, 60}, {40, 60}, {20, 60}});
    columns.Spacing = {10, 10};
    EXPECT_THAT(Arranged(columns), ElementsAre(At(0, 0), At(0, -70), At(50, 0), At(70, 200)));

    auto& rows = With<ManualFlexGridGroupNotResizableVertical>({{250, 1}, {100, 1}, {100, 1}});
    rows.Spacing = {10, 5};
    rows.CellHeight = 20;
    // The second child ends at 360 and fits into 400; the third would end at 470 and wraps to -(20
    // + 5).
    EXPECT_THAT(Arranged(rows), ElementsAre(At(0, 0), At(260, 0), At(0, -25), At(400, 45)));

    auto& fan = With<ManualOffsetLayoutGroup>({{1, 1}, {1, 1}, {1, 1}});
    fan.CellSize = {100, 50};
    fan.CellPositionOffset = {20, 0};
    EXPECT_THAT(Arranged(fan), ElementsAre(At(0, 0), At(20, 0), At(40, 0), At(140, 50)));
}

TEST_F(LayoutTest, AFitterFollowsItsTextWithinLimits) {
    auto& fitter = With<ManualTextHorizontalFitter>({});
    TextLabel& label = fitter.Object().AddComponent<TextLabel>();
    fitter.UseMaxWidth = true;
    // One text for each case: below MinWidth, between the limits, and beyond MaxTextWidth. The
    // height stays at 200 throughout.
    for (const auto& [text, width] :
         {std::pair{"  ", 5.0f}, {"ab", label.PreferredSize("ab").x}, {"a very long text", 100.0f}}) {
        label.SetText(text);
        EXPECT_THAT(Arranged(fitter), ElementsAre(At(width, 200)));
    }
}

TEST_F(LayoutTest, MarksOfOneFrameMakeOneRecalculation) {
    struct Counting : AbstractManualLayout {
        void Recalculate() override { ++*Count; }
        // The counter lives outside the layout, so it can still be read after the layout is
        // destroyed.
        int* Count = nullptr;
    };
    int count = 0;
    Counting& layout = Add<Counting>({});
    layout.Count = &count;
    // The second frame shows that the mark is cleared after a recalculation; if it stayed set,
    // count would stop at 1.
    for (int frame = 1; frame <= 2; ++frame) {
        for (int i = 0; i < 10; ++i) layout.MarkToRecalculateAtTheEndOfFrame();
        m_loop.RunFrame();
        EXPECT_EQ(count, frame);
    }
    // A mark that is still waiting must come to nothing when its layout is destroyed.
    layout.MarkToRecalculateAtTheEndOfFrame();
    layout.Object().DestroyNow();
    m_loop.RunFrame();
    EXPECT_EQ(count, 2);
}

}  // namespace
}  // namespace zarn
