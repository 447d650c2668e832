/*
 * Tries out the looks that the resources describe by building them in a test screen. Two of the
 * tests go through what is on disk, the names in the theme and the template files, so that a new
 * entry is covered without a change here. The third builds one window full of controls from a
 * written description and hands it to LookAt.
 */
#include <nlohmann/json.hpp>

#include "client/gui/testing/TestScreen.h"
#include "platform/device/Files.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {
namespace {

class LookTest : public GuiTest {
 protected:
    // Gives the keys of one group of Theme.json and ignores their values. The file is parsed anew
    // at each call. A group that is not there makes at() throw, so a renamed group fails the test
    // instead of passing with nothing to check.
    static std::vector<std::string> NamesInTheme(const char* group) {
        const auto theme =
            nlohmann::json::parse(*ReadFile(InstallationFolder() / "client/resources/Theme.json"));
        std::vector<std::string> names;
        for (const auto& entry : theme.at(group).items()) names.push_back(entry.key());
        return names;
    }
};

TEST_F(LookTest, EveryStyleAndSpriteOfTheThemeCanBeShown) {
    Start();
    for (const std::string& style : NamesInTheme("Styles")) {
        // Doubled braces are fmt's way to write a single one, so what is built is an Element that
        // also uses the style. The name is added to the message because the loop goes on after a
        // failure.
        EXPECT_NO_THROW(MakeFrom(fmt::format(R"({{"Use": ["Element", "{}"]}})", style))) << style;
    }
    for (const std::string& sprite : NamesInTheme("Sprites"))
        EXPECT_NE(Sprite::Named(sprite), nullptr) << sprite;
    Wait(0.1);
}

TEST_F(LookTest, EveryTemplateCanBeRead) {
    for (const std::string folder : {"Common/", "Players/", "Widgets/"}) {
        for (const auto& file :
             std::filesystem::directory_iterator(InstallationFolder() / "client/resources" / folder)) {
            // The folder and the stem make the name: a file Common/Some.json is loaded as
            // Common/Some. The iterator does not descend, so a folder inside one of these three
            // would itself be taken for a template. A folder that is missing throws and fails the
            // test.
            const std::string name = folder + file.path().stem().string();
            EXPECT_NE(App.Platform.Resources.LoadTemplate(name), nullptr) << name;
        }
    }
}

TEST_F(LookTest, TheControlsOfAWindowFitEveryScreen) {
    Start();
    MakeFrom(R"({"Use": "Screen", "Parts": {"Title": {"RawText": "Army"}}})");
    // The numbers depend on each other. The controls of the column are up to 600 wide and the list
    // starts at 680, which leaves a gap of 80. The list ends 130 above the bottom to make room for
    // the row of buttons, and five buttons of 260 take 1300 of the panel's 1500 before any
    // spacing.
    MakeFrom(R"({"Use": "Window", "Parts": {
        "Panel": {"Width": 1500, "Height": 1000},
        "Title": {"RawText": "Settings"},
        "Content": {"Children": {
            "Controls": {"Use": "Column", "Left": 0, "Top": 0, "ManualVerticalLayoutGroup": {"Spacing": 18, "LocalAlignment": "Start"}, "Children": {
                "Heading": {"Use": "Heading", "RawText": "Sound and music", "Width": 600},
                "Volume": {"Use": "Slider", "Slider": {"Value": 0.6}, "Width": 600},
                "Checks": {"Use": "Row", "Children": {
                    "On": {"Use": "CheckBox", "UIToggle": {"IsToggled": true}},
                    "OnText": {"Use": ["Label", "FitText"], "RawText": "Vibration"},
                    "Off": {"Use": "CheckBox"},
                    "OffText": {"Use": ["Label", "FitText"], "RawText": "Shadows"},
                    "Info": {"Use": "InfoButton"}}},
                "Choices": {"Use": "Row", "UIToggleGroup": {}, "Children": {
                    "Light": {"Use": "Choice", "Parts": {"Text": {"RawText": "Light"}}},
                    "Dark": {"Use": "Choice", "Parts": {"Text": {"RawText": "Dark"}}}}},
                "Name": {"Use": "InputField", "Width": 600, "InputField": {"Placeholder": "Your name"}},
                "Message": {"Use": "InputArea", "Width": 600, "Height": 130, "InputField": {
                    "Text": "We gather at the ford at dawn. Bring archers, and leave the rams at home: the walls are down."}},
                "Language": {"Use": "Dropdown", "Width": 600, "Dropdown": {"Options": ["English", "Deutsch"]}},
                "Progress": {"Use": "ProgressBar", "Width": 600, "Slider": {"Value": 0.35}, "Parts": {"Text": {"RawText": "35 / 100"}}},
                "Note": {"Use": "Faint", "RawText": "Changes take effect at once.", "Width": 600}}},
            "List": {"Use": "List", "Left": 680, "Right": 0, "Top": 0, "Bottom": 130, "Parts": {"Content": {"Children": {
                "One": {"Use": "ListRow", "Children": {
                    "Icon": {"Use": "Icon", "Sprite": "icon_rank", "Left": 20},
                    "Name": {"Use": "Strong", "RawText": "Copper league", "Left": 104, "Right": 200},
                    "Price": {"Use": "Label", "RawText": "1 250 <sprite name=icon_gold>", "Right": 20, "Width": 200, "Align": "Right"}}},
                "Two": {"Use": "ListRow", "Children": {
                    "Icon": {"Use": "Icon", "Sprite": "icon_chest", "Left": 20},
                    "Name": {"Use": "Strong", "RawText": "Wooden chest", "Left": 104, "Right": 200},
                    "Price": {"Use": "Label", "RawText": "40 <sprite name=icon_gems>", "Right": 20, "Width": 200, "Align": "Right"}}},
                "Story": {"Use": "Paragraph", "Width": 660, "RawText": "The roads to the north are no longer safe. Raise an army, hold the <color=#ffe9a6>gold mines</color> and drive the raiders back into the hills."}}}}},
            "Buttons": {"Use": "Row", "Bottom": 0, "Children": {
                "A": {"Use": "RedButton", "Width": 260, "Parts": {"Text": {"Text": "CANCEL"}}},
                "B": {"Use": "DarkButton", "Width": 260, "Parts": {"Text": {"RawText": "Later"}}},
                "C": {"Use": "Button", "Width": 260, "Parts": {"Text": {"RawText": "Locked"}}, "UIButton": {"Interactive": false}},
                "D": {"Use": "GoldButton", "Width": 260, "Parts": {"Text": {"RawText": "Buy"}}, "Children": {"New": {"Use": "Badge", "Parts": {"Count": {"RawText": "3"}}}}},
                "E": {"Use": "GreenButton", "Width": 260, "Parts": {"Text": {"Text": "OK"}}}}}}}}})");
    Wait(0.1);
    // The body makes no expectation of its own: a description that cannot be built shows as an
    // exception, and the look is left to LookAt.
    LookAt("controls");
}

}  // namespace
}  // namespace zarn
