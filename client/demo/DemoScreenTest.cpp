/*
 * Runs the demo screen the way a player would, by clicking on visible texts and typing, and checks
 * the list, the message and the dialog after each step.
 */
#include "client/demo/DemoScreen.h"

#include "platform/testing/UiTest.h"
#include "platform/ui/UiTree.h"

namespace zarn {
namespace {

class DemoScreenTest : public UiTest {
 protected:
    DemoScreenTest() {
        m_resources.AddFolder("client/resources");
        // The canvas of the base class goes away, as the screen under test comes from its own
        // template.
        m_canvas.Object().DestroyNow();
        m_screen.Resize(1280, 720);
    }
    /// Clicks where a text is seen.
    void ClickOn(std::string_view text) {
        for (const TextLabel* label : m_scenes.Active().GetComponents<TextLabel>()) {
            if (label->GetText() != text) continue;
            Click(Canvas::LocalToScreen(RectOf(*label), RectOf(*label).LocalRect().Center()));
            return;
        }
        ADD_FAILURE() << "There is no text '" << text << "'";
    }
    SceneObject* Top() const { return TopmostAt({640, 360}); }

    BuiltInResources m_resources;
};

TEST_F(DemoScreenTest, WorksFromTheListToTheDialog) {
    DemoScreen& demo = DemoScreen::Create();
    EXPECT_EQ(demo.List().ItemCount(), 1000);
    ClickOn("Last");
    // Gives the smooth scroll of 0.6 seconds time to reach the end.
    m_loop.RunFrames(60);
    EXPECT_EQ(demo.List().VisibleHolders().back()->ItemIndex, 999);
    // Few holders for 1000 items show that rows are used again.
    EXPECT_LT(demo.List().HoldersMade(), 12);

    // Clicking the name field's text puts the typing there, so the name becomes "Northern gates".
    ClickOn("Northern gate");
    m_input.Type("s");
    m_loop.RunFrame();
    ClickOn("Start");
    bool isNamed = false;
    for (const TextLabel* label : m_scenes.Active().GetComponents<TextLabel>()) {
        isNamed = isNamed || label->ParsedText().starts_with("The troops of Northern gates march");
    }
    EXPECT_TRUE(isNamed);
    // Has to stop the test on null, as the next line reads the name.
    ASSERT_TRUE(Top());
    EXPECT_NE(Top()->Name, "Row");

    Picture picture(1280, 720);
    Painter painter(picture);
    DrawUi(painter);
    ClickOn("Stay");
    EXPECT_FALSE(Top() && Top()->Name == "Box");
}

}  // namespace
}  // namespace zarn
