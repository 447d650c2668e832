/*
 * Drives the controls as a user would, with pointer, keys and typed text on a test canvas, and
 * checks their values, focus and looks. The fixture adds a control with its plain look at a given
 * corner and can note submitted texts. Input takes effect when a frame runs, so typed text and
 * keys are followed by frames of the loop. Positions count from the lower left, which the numbers
 * in the clicks rely on.
 */
#include <map>

#include "platform/scene/FindNearest.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class ControlTest : public UiTest, public EventListener {
 public:
    // Stands in as a handler of Submitted, so the tests can see what was sent and how often.
    void NoteText(std::string_view text) { m_texts.emplace_back(text); }

 protected:
    template <class T>
    T& AddPlain(Vector2 corner) {
        T& widget = Add<T>({corner.x, corner.y, 100, 100});
        widget.MakePlain();
        return widget;
    }
    std::vector<std::string> m_texts;
};

TEST_F(ControlTest, ASliderFollowsThePointer) {
    Slider& slider = AddPlain<Slider>({0, 0});
    RectOf(slider).SetSize({200, 36});
    slider.MaxValue = 10;
    slider.HasWholeNumbers = true;
    Press({100, 18});
    EXPECT_EQ(slider.Value(), 5);
    Move({149, 18});
    EXPECT_EQ(slider.Value(), 8);
    // The pointer is far outside the slider, which is 200 wide, but the press began on it, so it
    // still follows and stops at MaxValue.
    Move({900, 300});
    EXPECT_EQ(slider.Value(), 10);
    Release({900, 300});

    // A locked group locks the slider in it: were the press heard, the value would go back to 5.
    m_canvas.Object().AddComponent<CanvasGroup>().Interactable = false;
    Press({100, 18});
    EXPECT_EQ(slider.Value(), 10);
}

TEST_F(ControlTest, AToggleSwitchesWhenItIsClicked) {
    Toggle& toggle = AddPlain<Toggle>({0, 0});
    Click({20, 20});
    EXPECT_TRUE(toggle.IsOn());
    Toggle& copy =
        *SceneObject::Copy(toggle.Object(), {.Parent = &m_canvas.GetTransform()}).GetComponent<Toggle>();
    copy.SetIsOn(false);
    // The first grandchild is the mark of the original. Had the copy kept its reference to that
    // mark, switching the copy off would have hidden it.
    EXPECT_TRUE(toggle.Object().GetTransform().Child(0).Child(0).Object().IsActive());
}

TEST_F(ControlTest, AnInputFieldTakesWhatIsTypedWhileItHasTheFocus) {
    InputField& field = AddPlain<InputField>({0, 0});
    field.CharacterLimit = 6;
    // Refuses 'x' and turns 'a' into a character of two bytes, so the steps below also test the
    // movement over whole characters.
    field.Validate = [](std::string_view, int, char32_t character) -> std::optional<char32_t> {
        if (character == 'x') return std::nullopt;
        return character == 'a' ? U'ä' : character;
    };
    field.Submitted.Add(static_cast<ControlTest*>(this), &ControlTest::NoteText);
    const auto type = [this](std::string_view text) {
        m_input.Type(text);
        m_loop.RunFrame();
    };
    const auto press = [this](Key key) {
        m_input.KeyDown(key);
        m_loop.RunFrame();
    };
    // Nothing has the focus yet, so this text reaches no field.
    type("lost");
    EXPECT_EQ(field.GetText(), "");
    Click({20, 20});
    EXPECT_TRUE(field.HasFocus());
    type("xabc");
    EXPECT_EQ(field.GetText(), "äbc");
    // Right goes past both bytes of 'ä', and Backspace takes both away, which leaves the caret in
    // front of "bc".
    press(Key::Home);
    press(Key::Right);
    press(Key::Backspace);
    EXPECT_EQ(field.GetText(), "bc");
    // The digits bring the text to five of six units, and the last character needs two.
    type("123\xF0\x9F\x98\x80");  // a character of two units finds no room for its second
    EXPECT_EQ(field.GetText(), "123bc");
    press(Key::Enter);
    EXPECT_THAT(m_texts, ElementsAre("123bc"));
    EXPECT_FALSE(field.HasFocus());
    // The limit also cuts a text that is set by code, here from seven units to six.
    field.SetText("1234567");
    EXPECT_EQ(field.GetText(), "123456");

    field.Activate();
    // A press beside the field takes the focus away, and so does switching the field off below.
    Click({900, 400});
    EXPECT_FALSE(field.HasFocus());
    field.Activate();
    field.Object().SetActive(false);
    EXPECT_FALSE(field.HasFocus());
}

TEST_F(ControlTest, WhatIsTypedTakesThePlaceOfASelectedText) {
    InputField& field = AddPlain<InputField>({0, 0});
    field.Validate = [](std::string_view, int, char32_t character) -> std::optional<char32_t> {
        return character == '-' ? std::nullopt : std::optional(character);
    };
    const SceneObject& mark = *FindNamed(field.GetTransform(), "Selection");
    // The keys come between the selection and the typing. Shift leaves the selection alone,
    // Backspace erases the whole of it, and Left and Right give it up and go to its start or end,
    // so "old" is kept there.
    const std::pair<std::vector<Key>, const char*> kCases[] = {{{}, "new"},
                                                               {{Key::Shift}, "new"},
                                                               {{Key::Backspace}, "new"},
                                                               {{Key::Left}, "newold"},
                                                               {{Key::Right}, "oldnew"}};
    for (const auto& [keys, text] : kCases) {
        field.SetText("old");
        field.SelectAll();
        // The refused character must leave both the text and the selection as they are.
        m_input.Type("-");
        m_loop.RunFrame();
        EXPECT_TRUE(mark.IsActive());
        // Keys and text arrive in the same frame and have to be handled in the order in which they
        // came.
        for (const Key key : keys) m_input.KeyDown(key);
        m_input.Type("new");
        m_loop.RunFrame();
        EXPECT_EQ(field.GetText(), text);
        EXPECT_FALSE(mark.IsActive());
    }
    field.SelectAll();
    field.Deactivate();
    m_loop.RunFrame();
    EXPECT_FALSE(mark.IsActive());
}

TEST_F(ControlTest, ALongTextScrollsWithItsCaret) {
    InputField& line = AddPlain<InputField>({0, 0});
    RectOf(line).SetSize({200, 64});
    InputField& area = AddPlain<InputField>({300, 0});
    RectOf(area).SetSize({200, 120});
    area.AllowManyLines();
    const std::string text =
        "A text that is far too long for a field of that size, so that most of it is out of sight";
    // Corner 0 is the lower left and corner 2 the upper right, so the caret has to be shown and to
    // lie wholly within the field.
    const auto caretIsInSight = [](const InputField& field) {
        const SceneObject& caret = *FindNamed(field.GetTransform(), "Caret");
        const auto corners = RectOf(caret).WorldCorners(), edges = RectOf(field).WorldCorners();
        return caret.IsActive() && corners[0].x > edges[0].x && corners[0].y > edges[0].y &&
               corners[2].x < edges[2].x && corners[2].y < edges[2].y;
    };
    for (InputField* field : {&line, &area}) {
        field->Activate();
        m_input.Type(text);
        m_loop.RunFrame();
        // Home and End force the view to both ends of the text. Up leaves the caret of the area
        // one line above its end.
        for (const Key key : {Key::Home, Key::End, Key::Up}) {
            m_input.KeyDown(key);
            m_loop.RunFrames(2);
            EXPECT_TRUE(caretIsInSight(*field)) << text;
        }
    }

    // The caret stands one line above the end, and a click into the first line that is seen moves it there.
    m_input.Type("|");
    m_loop.RunFrame();
    const std::size_t place = area.GetText().find('|');
    // The text has 88 characters of one byte each, so the mark must stand between 64 and 82, which
    // is within the last line but one.
    EXPECT_GT(place, text.size() - 25);
    EXPECT_LT(place, text.size() - 5);
    area.SetText("one");
    area.EnterBreaksLine = true;
    area.MoveCaretToEnd();
    m_input.KeyDown(Key::Enter);
    m_input.Type("two");
    m_loop.RunFrame();
    EXPECT_EQ(area.GetText(), "one\ntwo");
    EXPECT_TRUE(area.HasFocus());
    // The text starts 16 from the left edge, so 18 hits the first half of the 'o', and 20 below
    // the upper edge lies in the first line.
    Click({300 + 18, 120 - 20});
    m_input.Type("|");
    m_loop.RunFrame();
    EXPECT_EQ(area.GetText(), "|one\ntwo");
}

TEST_F(ControlTest, ADropdownOffersItsOptions) {
    Dropdown& dropdown = AddPlain<Dropdown>({100, 300});
    dropdown.SetOptions({"one", "two", "three"});
    Click({150, 320});
    ASSERT_TRUE(dropdown.IsOpen());
    // Below the dropdown's lower edge at 300 come the gap of 4, the first row of 64 and half of
    // the second row, so the click chooses index 1.
    Click({150, 300 - 4 - 64 - 32});
    EXPECT_EQ(dropdown.Value(), 1);
    EXPECT_FALSE(dropdown.IsOpen());
    Click({150, 320});
    Click({900, 20});  // beside the list
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.Value(), 1);
}

TEST_F(ControlTest, AListThatIsLongerThanTheScreenScrolls) {
    Dropdown& dropdown = AddPlain<Dropdown>({100, 300});
    dropdown.SetOptions(std::vector<std::string>(40, "one of many"));
    Click({150, 320});
    Press({150, 100});
    Move({150, 160});
    // Pulls the rows far beyond their end; the 600 frames that follow give them time to swing back
    // and come to rest.
    Move({150, 9000});
    Release({150, 9000});
    m_loop.RunFrames(600);
    // The last row now lies at the lower edge of the screen, so a click 20 above that edge chooses
    // index 39.
    Click({150, 20});
    EXPECT_EQ(dropdown.Value(), 39);
}

class ScrollViewTest : public ControlTest {
 protected:
    ScrollViewTest() {
        RectOf(m_scroll).SetSize({200, 400});
        // Content of 1000 behind a view of 400 can be scrolled by 600, the range that the
        // positions below are measured in.
        m_scroll.Content().SetSizeDelta({0, 1000});
    }
    ScrollView& m_scroll = AddPlain<ScrollView>({0, 0});
};

TEST_F(ScrollViewTest, PositionsCountFromTheLowerEnd) {
    EXPECT_EQ(m_scroll.NormalizedPosition().y, 1);
    m_scroll.SetNormalizedPosition({0, 0});
    EXPECT_FLOAT_EQ(m_scroll.Scrolled().y, 600);
    m_scroll.SetNormalizedPosition({0, 0.5f});
    EXPECT_FLOAT_EQ(m_scroll.Scrolled().y, 300);
}

TEST_F(ScrollViewTest, AQuickDragRollsOnAndStops) {
    Press({100, 100});
    // The pointer goes up by 100 in five moves, of which the first merely starts the drag, so 80
    // are scrolled.
    for (int y = 120; y <= 200; y += 20) Move({100, y});
    const float dragged = m_scroll.Scrolled().y;
    EXPECT_NEAR(dragged, 80, 1);
    Release({100, 200});
    m_loop.RunFrames(600);
    EXPECT_GT(m_scroll.Scrolled().y, dragged + 50);
    EXPECT_EQ(m_scroll.Velocity().y, 0);
}

TEST_F(ScrollViewTest, ASecondFingerDoesNotTearTheContentAway) {
    Press({100, 100}, 0);
    Move({100, 150}, 0);
    const float dragged = m_scroll.Scrolled().y;
    Press({100, 350}, 1);
    Move({100, 370}, 1);
    // The first finger goes from 150 to 160, so 10 are added. Measured from the second finger at
    // 370, the content would jump.
    Move({100, 160}, 0);
    EXPECT_NEAR(m_scroll.Scrolled().y, dragged + 10, 1);
    Release({100, 370}, 1);
    EXPECT_TRUE(m_scroll.IsDragging());
}

TEST_F(ScrollViewTest, ContentPulledTooFarSwingsBack) {
    Press({100, 300});
    Move({100, 280});
    Move({100, 100});
    // Pulled down by 180 at its upper end, the content gives way, but by less than the full
    // distance.
    EXPECT_LT(m_scroll.Scrolled().y, -30);
    EXPECT_GT(m_scroll.Scrolled().y, -180);
    Release({100, 100});
    m_loop.RunFrames(60);
    EXPECT_EQ(m_scroll.Scrolled().y, 0);

    // Without elasticity the same pull does not move the content past its end at all.
    m_scroll.IsElastic = false;
    Press({100, 300});
    Move({100, 280});
    Move({100, 100});
    EXPECT_EQ(m_scroll.Scrolled().y, 0);
}

}  // namespace
}  // namespace zarn
