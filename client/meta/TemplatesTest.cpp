/*
 * Loads each template under client/resources as the game would, and checks that its buttons can be
 * pressed.
 */
#include <nlohmann/json.hpp>

#include "client/gui/elements/UIButton.h"
#include "client/gui/testing/TestScreen.h"
#include "platform/device/Files.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {
namespace {

bool CanBeHit(const UIButton& button) {
    // A button without a graphic that takes hits would be drawn but never pressed. Inactive
    // graphics count, since they may be switched on later.
    return std::ranges::any_of(button.Object().GetComponentsInChildren<Graphic>(Inactive::Include),
                               &Graphic::TakesHits);
}

/// A mistake in any of them would otherwise show only to who opens that screen.
TEST_F(GuiTest, TheTemplatesOfAllFeaturesCanBeRead) {
    const std::filesystem::path resources = InstallationFolder() / "client/resources";
    for (const auto& file : std::filesystem::recursive_directory_iterator(resources)) {
        if (file.path().extension() != ".json") continue;
        const auto json = nlohmann::json::parse(*ReadFile(file.path()));
        // Other JSON files lie there too; a template is known by its "Use" key.
        if (!json.is_object() || !json.contains("Use")) continue;
        // The name that LoadTemplate takes: Academy/Screen.json becomes "Academy/Screen".
        const std::string name = relative(file.path(), resources).replace_extension().string();
        EXPECT_NO_THROW({
            const auto screen = App.Platform.Resources.LoadTemplate(name);
            for (const UIButton* button : screen->GetComponentsInChildren<UIButton>(Inactive::Include))
                EXPECT_TRUE(CanBeHit(*button)) << name << ": " << button->Object().Name;
        }) << name;
    }
}

}  // namespace
}  // namespace zarn
