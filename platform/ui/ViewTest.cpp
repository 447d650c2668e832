/*
 * Tests how views get their parts: made when missing, found in a template, separate in a copy and
 * absent after destruction. A view that holds other views as parts shows that making a part also
 * makes the parts of that part.
 */
#include "platform/ui/View.h"

#include "platform/testing/UiTest.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

class PartedView final : public View {
 public:
    int Setting = 0;
    Part<TextLabel> Title{this, "Title"};
    Part<Image> Icon{this, "Icon"};
    Part<RectTransform> Slot{this, "Slot"};
};

class DeckView final : public View {
 public:
    Part<PartedView> First{this, "First"};
    Part<PartedView> Second{this, "Second"};
};

class ViewTest : public UiTest {};

TEST_F(ViewTest, MissingPartsStandOneUnderTheOther) {
    DeckView& deck = Add<DeckView>({0, 0, 100, 100});
    ASSERT_TRUE(deck.First->Title);
    EXPECT_NE(deck.First->Title.Get(), deck.Second->Title.Get());
    // Corner 1 is the upper left one, and y grows upwards, so a greater value stands higher.
    const auto top = [](const RectTransform& rect) { return rect.WorldCorners()[1].y; };
    EXPECT_GT(top(RectOf(*deck.First->Title)), top(RectOf(*deck.First->Icon)));
    EXPECT_GT(top(*deck.First->Slot), top(RectOf(*deck.Second->Title)));
    EXPECT_GE(RectOf(deck).Size().y, RectOf(*deck.First).Size().y + RectOf(*deck.Second).Size().y);
}

TEST_F(ViewTest, PartsOfATemplateAreFound) {
    SceneObject& object = SceneObject::Create("Card", &m_canvas.GetTransform());
    // The title lies two levels below the view, so a search among the direct children would miss
    // it.
    SceneObject& box = SceneObject::Create("Box", &object.GetTransform());
    TextLabel& title = SceneObject::Create("Title", &box.GetTransform()).AddComponent<TextLabel>();
    EXPECT_EQ(object.AddComponent<PartedView>().Title.Get(), &title);
}

TEST_F(ViewTest, CopiesHaveTheirOwnParts) {
    PartedView& card = Add<PartedView>({0, 0, 100, 100});
    card.Setting = 5;
    card.Title->SetText("first");
    const SceneObject& object = SceneObject::Copy(card.Object(), {.Parent = &m_canvas.GetTransform()});
    PartedView& copy = *object.GetComponent<PartedView>();
    EXPECT_EQ(copy.Setting, 5);
    EXPECT_EQ(copy.Title->GetText(), "first");
    copy.Title->SetText("second");
    EXPECT_EQ(card.Title->GetText(), "first");
    // Title, Icon and Slot were copied along with the card; more than three children would mean
    // that the copy had made its parts anew.
    EXPECT_EQ(object.GetTransform().ChildCount(), 3);
}

TEST_F(ViewTest, ADestroyedPartIsAbsent) {
    PartedView& card = Add<PartedView>({0, 0, 100, 100});
    card.Icon->Object().DestroyNow();
    // The destroyed part stays absent: it has been looked for once and is not made again.
    EXPECT_FALSE(card.Icon);
    EXPECT_THROW((void)card.Icon->FillAmount, NullReferenceException);
}

}  // namespace
}  // namespace zarn
