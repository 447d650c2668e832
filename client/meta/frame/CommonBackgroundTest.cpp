#include "client/meta/frame/CommonBackground.h"

#include "client/gui/testing/TestScreen.h"

namespace zarn::frame {
namespace {

class CommonBackgroundTest : public GuiTest {};

TEST_F(CommonBackgroundTest, EveryKindOfScreenHasAPictureOfEachFaction) {
    auto& background = Make<CommonBackgroundView>("Main/Background");
    const Image& scenery = *Find("Scenery")->GetComponent<Image>();
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        background.SetBackgroundByScreen(ScreenBackground::Main, faction);
        const auto main = scenery.Sprite;
        for (const auto& [name, number] : EnumNames(ScreenBackground{}).Members()) {
            SCOPED_TRACE(name);
            background.SetBackgroundByScreen(ScreenBackground{number}, faction);
            LookAt(fmt::format("background {} {}", name, EnumText(faction)));
            EXPECT_EQ(scenery.Sprite == main, name == "Main");
        }
    }
}

}  // namespace
}  // namespace zarn::frame
