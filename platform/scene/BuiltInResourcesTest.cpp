/*
 * Checks that loaded things are shared until they are unloaded, that templates stay asleep until
 * they are copied, that files change what code made, and that a fault in a file is reported with
 * its place. The fixture supplies the frame loop, the scenes and the resources. Where files are
 * needed, a test writes them into a folder of its own and calls AddFolder before the first load.
 */
#include "platform/scene/BuiltInResources.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/device/Files.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/TestFolder.h"
#include "platform/ui/View.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

// Its DataParts is what makes ReadAsset fill it field by field. The default 7 of Value is how a
// test recognises a freshly made instance.
struct Settings {
    int Value = 7;
    float Speed = 2;
    Vector2 Place{0};
    std::vector<Color> Colors;
    Live<SceneObject> Row;
    void DataParts(DataFields& data) {
        data("Value", Value);
        data("Speed", Speed);
        data("Place", Place);
        data("Colors", Colors);
        data("Row", Row);
    }
};

class Counted : public Component {
 public:
    // Shared by all instances, so a test sets it to 0 before it counts.
    static inline int Created = 0;

 protected:
    void OnCreated() override { ++Created; }
};

class CardView final : public View {
 public:
    // The names are those of objects in Views/Card.json, where Title lies one level deeper than
    // Level, below Header.
    Part<TextLabel> Title{this, "Title"};
    Part<Slider> Level{this, "Level"};
};
const TemplateClass<CardView> kCardView;

class ResourcesTest : public testing::Test {
 protected:
    // Members are destroyed in reverse order, so the resources, whose destructor destroys the
    // holder of the templates, go while the scenes still exist.
    FrameLoop m_loop;
    Scenes m_scenes;
    BuiltInResources m_resources;
};

TEST_F(ResourcesTest, AssetsAreMadeOnceAndHaveAClass) {
    const auto registration =
        BuiltInResources::Asset("Settings", [] { return std::make_shared<Settings>(); });
    const std::shared_ptr<Settings> settings = m_resources.Load<Settings>("Settings");
    ASSERT_TRUE(settings);
    EXPECT_EQ(m_resources.Load<Settings>("Settings"), settings);
    // The maker's class is Settings and there is no file, so asking for text under the same name
    // gives null.
    EXPECT_FALSE(m_resources.Load<std::string>("Settings"));
    EXPECT_FALSE(m_resources.Load<Settings>("Other"));
    EXPECT_FALSE(m_resources.LoadTemplate("Settings"));
    // `settings` holds the asset besides the cache, which makes a use count of 2, so it stays.
    m_resources.UnloadUnused();
    EXPECT_EQ(m_resources.Load<Settings>("Settings"), settings);
    m_resources.Unload("Settings");
    // The old instance is still held here, so the new one cannot have the same address by chance.
    EXPECT_NE(m_resources.Load<Settings>("Settings"), settings);

    // The pointer is gone at the end of this statement. Only the cache then holds the asset,
    // UnloadUnused drops it, and the next load starts again at 7.
    m_resources.Load<Settings>("Settings")->Value = 8;
    m_resources.UnloadUnused();
    EXPECT_EQ(m_resources.Load<Settings>("Settings")->Value, 7);
    // The first registration is still alive, so the name is taken.
    EXPECT_THROW((void)BuiltInResources::Asset("Settings", [] { return std::make_shared<Settings>(); }),
                 ArgumentException);
}

TEST_F(ResourcesTest, TemplatesSleepUntilTheyAreCopied) {
    const auto registration = BuiltInResources::Template("Row", [](Transform& parent) -> SceneObject& {
        SceneObject& row = SceneObject::Create("Row", &parent);
        row.AddComponent<Counted>();
        return row;
    });
    Counted::Created = 0;
    SceneObject* row = m_resources.LoadTemplate("Row");
    ASSERT_TRUE(row);
    EXPECT_EQ(m_resources.LoadTemplate("Row"), row);
    // The template lies below the inactive holder, so its component has not been created yet; the
    // active copy below raises the count to 1.
    EXPECT_EQ(Counted::Created, 0);
    EXPECT_TRUE(SceneObject::Copy(*row).IsActive());
    EXPECT_EQ(Counted::Created, 1);
}

TEST_F(ResourcesTest, FilesChangeSettingsAndMakeTemplates) {
    const TestFolder folder;
    // Value is left out, so the maker's 8 must remain, while Speed goes from 2 to 3. "Row" has no
    // "./" in front and therefore loads the template Views/Card.
    WriteFile(folder.Path / "Settings.json",
              R"({"Speed": 3, "Place": [1, 2], "Colors": ["red", "#0f0"], "Row": "Views/Card"})");
    WriteFile(folder.Path / "Views/Card.json", R"({
        "RectTransform": {"Size": [300, 100]},
        "Image": {"Color": "#102030", "Type": "Sliced", "Sprite": "Dot"},
        "CardView": {},
        "Children": {
            "Header": {"Children": {"Title": {"TextLabel": {"Text": "Archers", "FontSize": 24}}}},
            "Level": {"Slider": {"MaxValue": 10, "Value": 4}, "RectTransform": {"Size": [80, 20]}}
        }})");
    // Its size of 3 by 2 shows later that the sprite "Dot" came from this file.
    WriteFile(folder.Path / "Dot.png", Picture(3, 2).EncodePng());
    WriteFile(folder.Path / "Note.txt", "Hello");
    m_resources.AddFolder(folder.Path);
    // Registering after AddFolder is fine, as makers and files are only brought together at the
    // load.
    const auto registration =
        BuiltInResources::Asset("Settings", [] { return std::make_shared<Settings>(Settings{.Value = 8}); });

    // Load strips the const from the class, so this shares its cache entry with a plain Settings.
    const std::shared_ptr<const Settings> settings = m_resources.Load<const Settings>("Settings");
    ASSERT_TRUE(settings);
    EXPECT_EQ(settings->Value, 8);
    EXPECT_EQ(settings->Speed, 3);
    EXPECT_EQ(settings->Place, Vector2(1, 2));
    EXPECT_EQ(settings->Colors, (std::vector<Color>{{1, 0, 0}, {0, 1, 0}}));
    EXPECT_EQ(*m_resources.Load<const std::string>("Note"), "Hello");

    SceneObject& card = SceneObject::Copy(*settings->Row);
    EXPECT_EQ(card.Name, "Card");
    EXPECT_EQ(RectOf(card).Size(), Vector2(300, 100));
    EXPECT_EQ(card.GetComponent<Image>()->Sprite->Size(), Vector2(3, 2));
    const CardView& view = *card.GetComponent<CardView>();
    EXPECT_EQ(view.Title->GetText(), "Archers");
    EXPECT_EQ(view.Level->Value(), 4);
    EXPECT_EQ(RectOf(*view.Level).Size(), Vector2(80, 20));
    // Header and Level; Title counts as a child of Header.
    EXPECT_EQ(card.GetTransform().ChildCount(), 2);
}

TEST_F(ResourcesTest, AFaultInAFileIsNamedWithItsPlace) {
    // Each case pairs the contents of a file with a part of the message it must cause.
    const struct {
        std::string File, Message;
    } cases[] = {
        {R"({"RectTransform": {}, "Children": {"Title": {"TextLabel": {"FontSize": "big"}}}})",
         "Title: TextLabel: FontSize"},
        {R"({"RectTransform": {}, "TextLabel": {"Colour": "red"}})", "TextLabel: There is no 'Colour'"},
        {R"({"RectTransform": {}, "TextLabel": {"Align": "Above"}})", "Align: There is no 'Above'"},
        {R"({"Labl": {}})", "There is no 'Labl'"},
        {R"({"RectTransform": {}, "Image": {"Sprite": "Missing"}})", "Sprite: There is no 'Missing'"},
        {R"({"Layer": 1.5})", "Layer: This must be a whole number"},
        {R"({"Layer": 1)", "parse error"},
        {"[]", "There must be an object here"},
    };
    // Every case gets its own folder and resources, so nothing kept from one file can serve the
    // next.
    for (const auto& [file, message] : cases) {
        const TestFolder folder;
        WriteFile(folder.Path / "Bad.json", file);
        BuiltInResources resources;
        resources.AddFolder(folder.Path);
        try {
            resources.LoadTemplate("Bad");
            // Reached only when the load did not throw.
            ADD_FAILURE() << file;
        } catch (const FormatException& failure) {
            // LoadTemplate puts the resource's name in front, and the places inside the file
            // follow it, as in "Title: TextLabel: FontSize".
            EXPECT_THAT(failure.Message(), testing::StartsWith("Bad: "));
            EXPECT_THAT(failure.Message(), testing::HasSubstr(message));
        }
    }
}

}  // namespace
}  // namespace zarn
