#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/scene/FindNearest.h"

namespace zarn::shop {
namespace {

using ShopRoadTest = TestMainScene;

TEST_F(ShopRoadTest, TheButtonOfTheMainScreenLeadsToTheShopAndSaysWhatIsNew) {
    StartAtMainScreen();
    const auto shows = [](std::string_view plate) {
        const SceneObject* const found =
            FindNearest(Find("Shop")->GetTransform(),
                        [plate](SceneObject& part) { return part.Name == plate && part.IsActive(); });
        return found != nullptr;
    };
    Expect("news", [&] { return shows("New") && shows("Free"); });
    LookAtScreen(*Client, "shop-button");
    Tap("Shop");
    Expect("chests", [this] {
        return Get<ScreenDispatcher>().IsLocationActive(LocationType::Shop) && Find("shop_tab_id8");
    });
    Client->Loop.RunFrames(30, Seconds(0.1));
    LookAtScreen(*Client, "shop-real");
    Tap("Back");
    Expect("main screen", [&] { return Find("Pvp") && shows("Free"); });
    EXPECT_FALSE(shows("New")) << "the player has seen it all";
}

}  // namespace
}  // namespace zarn::shop
