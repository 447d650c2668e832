/*
 * Checks templates and themes through their results: where elements stand, which pixels are
 * coloured and which error is thrown. Make writes a theme and a template to a folder, loads them
 * and copies the template under the test's canvas. PixelAt then paints all canvases into a new
 * picture, so each call sees the changes made before it.
 */
#include "platform/device/Files.h"
#include "platform/scene/TemplateFile.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

constexpr const char* kTheme = R"({
    "Colors": {"Blood": "#ff0000"},
    "Sizes": {"Gap": 10},
    "Sprites": {"Rim": {"Border": 4, "Radius": 10, "Color": "$Blood"}},
    "Styles": {
        "Card": {"RectTransform": {}, "Width": 200, "Height": 100, "Sprite": "Rim",
                 "Children": {"Inner": {"Margin": "$Gap", "Children": {"Mark": {"Color": "$Blood", "Size": 20}}}}},
        "Circle": {"Use": "Circle"}
    }
})";

class ThemeTest : public UiTest {
 protected:
    SceneObject& Make(const std::string& file) {
        WriteFile(m_folder.Path / "Theme.json", kTheme);
        WriteFile(m_folder.Path / "Made.json", file);
        // The files must exist before the folder is added. A new set of resources for each call
        // lets a test load several templates in turn.
        m_resources.emplace().AddFolder(m_folder.Path);
        return SceneObject::Copy(*m_resources->LoadTemplate("Made"), {.Parent = &m_canvas.GetTransform()});
    }
    Pixel PixelAt(int x, int y) {
        Picture picture(1000, 500);
        Painter painter(picture);
        DrawUi(painter);
        // Rows count from the top but y from the bottom, so y = 0 reads row 499.
        return picture.Row(499 - y)[x];
    }

    TestFolder m_folder;
    // Declared after the folder and so destroyed before it.
    std::optional<BuiltInResources> m_resources;
};

TEST_F(ThemeTest, ATemplateChangesWhatItUses) {
    SceneObject& card = Make(R"({"Use": "Card", "Left": 0, "Bottom": "$Gap", "Width": 300,
                                 "Parts": {"Mark": {"Right": 5, "Color": "$Blood 40%"}}})");
    const RectTransform& mark = RectOf(card.GetTransform().Child(0).Child(0).Object());
    EXPECT_EQ(RectOf(card).Size(), Vector2(300, 100));
    // The card ends at 300, Inner's margin takes 10 and Right another 5, which leaves 285.
    // Upwards, the card begins at 10 and is 100 high, so its middle is at 60.
    EXPECT_NEAR(Canvas::LocalToScreen(mark, {0, 0}).x, 285, 0.01);
    EXPECT_NEAR(Canvas::LocalToScreen(mark, {0, 0}).y, 60, 0.01);
    EXPECT_EQ(mark.Object().GetComponent<Image>()->Color, (Color{1, 0, 0, 0.4f}));

    // The rim is 4 wide: pixel 3 is its last, and pixel 4 already shows the empty inside.
    EXPECT_EQ(PixelAt(3, 60), 0xffff0000);
    EXPECT_EQ(PixelAt(4, 60), 0u);
    EXPECT_EQ(PixelAt(0, 10), 0u);  // beyond the round corner
}

TEST_F(ThemeTest, WhatIsNotThereIsNamed) {
    for (const auto& [file, message] : {std::pair{R"({"Use": "Crad"})", "'Crad'"},
                                        {R"({"Use": "Card", "Color": "$Wine"})", "'Wine'"},
                                        {R"({"Use": "Card", "Parts": {"Marc": {}}})", "'Marc'"},
                                        {R"({"Use": "Circle"})", "in a circle"}}) {
        EXPECT_THAT([&] { Make(file); }, ThrowsMessage<FormatException>(HasSubstr(message)));
    }
}

TEST_F(ThemeTest, EffectsChangeWhatIsDrawn) {
    Image& image = Add<Image>({0, 0, 100, 100});
    image.Gradient = {{1, 0, 0}, {0, 0, 1}};
    // The first colour of the gradient is at the top, the second at the bottom.
    EXPECT_GT(ToColor(PixelAt(50, 99)).R, 0.95);
    EXPECT_GT(ToColor(PixelAt(50, 0)).B, 0.95);
    image.Grey = Color{};
    EXPECT_EQ(ToColor(PixelAt(50, 99)).R, ToColor(PixelAt(50, 99)).B);

    RectMask& mask = Add<RectMask>({200, 0, 100, 100});
    mask.SoftTop = 40;
    Add<Image>({0, 0, 100, 100}, &mask.GetTransform());
    // The mask's top is at 100 and fades over 40, so 20 below it about half is left. The bottom
    // has no soft edge and stays opaque.
    EXPECT_NEAR(ToColor(PixelAt(250, 80)).A, 0.5, 0.03);
    EXPECT_EQ(PixelAt(250, 0), 0xffffffff);
}

TEST_F(ThemeTest, ACanvasWithItsOwnOrderOutlastsTheOneAboveIt) {
    Add<Image>({0, 0, 100, 100});
    Canvas& window = Add<Canvas>({200, 0, 100, 100});
    window.OverridesSorting = true;
    window.Object().AddComponent<Image>();
    m_canvas.SetEnabled(false);
    // The disabled canvas hides its own image, while the window is visited as a layer and depends
    // only on its own enabled state.
    EXPECT_EQ(PixelAt(50, 50), 0u);
    EXPECT_EQ(PixelAt(250, 50), 0xffffffff);
}

TEST_F(ThemeTest, ALongTextShrinksIntoItsElement) {
    TextLabel& label = Add<TextLabel>({0, 0, 200, 50});
    label.Wraps = false;
    label.MinFontSize = 10;
    label.SetText("Far too long a caption");
    // The preferred width ignores the shrinking; only the layout is fitted to the 200 of the
    // element.
    EXPECT_GT(label.PreferredWidth(), 300);
    EXPECT_THAT(label.Layout().Size().x, testing::AllOf(testing::Gt(180), testing::Le(200.5)));
}

}  // namespace
}  // namespace zarn
