#include <nlohmann/json.hpp>

#include "client/gui/testing/TestScreen.h"
#include "platform/device/Files.h"

namespace zarn {
namespace {

/// A mistake in any of them would otherwise show only to who opens that screen.
TEST_F(GuiTest, TheTemplatesOfAllFeaturesCanBeRead) {
    const std::filesystem::path resources = InstallationFolder() / "client/resources";
    for (const auto& file : std::filesystem::recursive_directory_iterator(resources)) {
        if (file.path().extension() != ".json") continue;
        const auto json = nlohmann::json::parse(*ReadFile(file.path()));
        if (!json.is_object() || !json.contains("Use")) continue;
        const std::string name = relative(file.path(), resources).replace_extension().string();
        EXPECT_NO_THROW(App.Platform.Resources.LoadTemplate(name)) << name;
    }
}

}  // namespace
}  // namespace zarn
