#include "client/gui/elements/UI.h"
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"
#include "client/meta/testing/TestMainScene.h"

namespace zarn::rewards {
namespace {

using ChestRoadTest = TestMainScene;

TEST_F(ChestRoadTest, TheServerTellsWhatIsInAChest) {
    StartAtMainScreen();
    for (const int chest : {1, 3}) {
        Get<UniversalRewardInfoShowUtil>().ShowInfoForProductItem(
            New<ProductItem>(ProductItemTypeEnum::CHEST, chest, 1), CommonRewardSource::Other);
        Expect("contents", [] { return Find("ChestIcon") != nullptr; });
        EXPECT_GE(UI::Canvas().Object().GetComponentsInChildren<UIMainCommonRewardView>().size(), 3);
        Tap("Close");
        Expect("main screen", [] { return !Find("ChestIcon"); });
    }
}

}  // namespace
}  // namespace zarn::rewards
