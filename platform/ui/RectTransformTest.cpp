#include "platform/ui/RectTransform.h"

#include "platform/testing/UiTest.h"

namespace zarn {
namespace {

class RectTransformTest : public UiTest {
 protected:
    RectTransform& Child(RectTransform& parent) { return RectOf(SceneObject::Create("Child", &parent)); }
    Vector2 LowerLeft(const RectTransform& rect) const {
        return m_canvas.WorldToScreen(rect.WorldCorners()[0]);
    }
    Vector2 UpperRight(const RectTransform& rect) const {
        return m_canvas.WorldToScreen(rect.WorldCorners()[2]);
    }

    RectTransform& m_root = RectOf(m_canvas);
};

MATCHER_P2(IsNear, x, y, "") { return std::abs(arg.x - x) < 0.01f && std::abs(arg.y - y) < 0.01f; }

TEST_F(RectTransformTest, ChildrenFollowTheirAnchors) {
    RectTransform& panel = Child(m_root);
    panel.SetSizeDelta({400, 200});
    RectTransform& corner = Child(panel);
    corner.SetAnchors({1, 1});
    corner.SetPivot({1, 1});
    corner.SetAnchoredPosition({-10, -10});
    corner.SetSizeDelta({50, 20});
    RectTransform& filling = Child(panel);
    filling.Fill(5);
    EXPECT_THAT(UpperRight(corner), IsNear(690, 340));
    EXPECT_THAT(filling.Size(), IsNear(390, 190));

    panel.SetSizeDelta({200, 100});
    EXPECT_THAT(UpperRight(corner), IsNear(590, 290));
    EXPECT_THAT(LowerLeft(filling), IsNear(405, 205));
    EXPECT_THAT(filling.OffsetMin(), IsNear(5, 5));

    panel.SetPivot({0, 0});
    EXPECT_THAT(UpperRight(corner), IsNear(690, 340));
}

TEST_F(RectTransformTest, AMovedElementKeepsItsPlaceUnderAnotherParent) {
    RectTransform& left = Child(m_root);
    left.SetAnchoredPosition({-200, 0});
    RectTransform& moved = Child(left);
    moved.SetAnchors({0, 0});
    const Vector2 before = LowerLeft(moved);
    moved.SetParent(&m_root);
    EXPECT_THAT(LowerLeft(moved), IsNear(before.x, before.y));
    const Vector2 anchored = moved.AnchoredPosition();
    moved.SetParent(&left, false);
    EXPECT_THAT(moved.AnchoredPosition(), IsNear(anchored.x, anchored.y));
}

TEST_F(RectTransformTest, CopiesStretchInTheirNewParent) {
    RectTransform& original = Child(m_root);
    original.Fill(10);
    Child(original).Fill();
    RectTransform& panel = Child(m_root);
    const RectTransform& copy = RectOf(SceneObject::Copy(original.Object(), {.Parent = &panel}));
    EXPECT_THAT(copy.Size(), IsNear(80, 80));
    EXPECT_THAT(RectOf(copy.Child(0).Object()).Size(), IsNear(80, 80));
}

TEST_F(RectTransformTest, TheCanvasFollowsTheScreen) {
    m_canvas.ReferenceSize = {1000, 500};
    m_screen.Resize(2000, 500);
    EXPECT_THAT(m_root.Size(), IsNear(1000, 250));
    m_canvas.SetMatchWidthOrHeight(1);
    EXPECT_THAT(m_root.Size(), IsNear(2000, 500));
    EXPECT_THAT(UpperRight(m_root), IsNear(2000, 500));
    EXPECT_THAT(Canvas::ScreenToLocal(m_root, {1100, 250}), IsNear(100, 0));
}

}  // namespace
}  // namespace zarn
