/*
 * Walks through the shop in the complete main scene: from the button and its plates to the tabs, a
 * preview and back. Then it empties the shop and expects the button to answer with an error
 * instead of opening it.
 */
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/testing/TestMainScene.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/account/AccountProgress.h"

namespace zarn::shop {
namespace {

using ShopRoadTest = TestMainScene;

TEST_F(ShopRoadTest, TheButtonOfTheMainScreenLeadsToTheShopAndSaysWhatIsNew) {
    StartAtMainScreen();
    // Only an active part with exactly that name counts, so a plate that exists but is hidden is
    // reported as not shown.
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
    Tap("shop_toggle_id16");
    Settle();
    Tap(FindNearest(Find("shop_tab_id16")->GetTransform(),
                    [](SceneObject& part) { return part.Name == "HintArea" && part.IsActive(); }));
    Expect("premium",
           [this] { return Get<ScreenDispatcher>().IsLocationActive(LocationType::PremiumPreviewWindow); });
    Tap("Close");
    Tap("Back");
    // The walk has looked at goods but taken nothing, so the plate for free goods must still be
    // there while the one for news is gone.
    Expect("main screen", [&] { return Find("Pvp") && shows("Free"); });
    EXPECT_FALSE(shows("New")) << "the player has seen it all";

    // Both sources have to be emptied: with offers of the day left, the shop would not be empty
    // and would still open.
    Get<PersistentOffersDataSource>().SetOffers({});
    const auto nothing = New<AccountSales>();
    nothing->DailyDt = TimeUtils::ServerDateTimeNow() + std::chrono::hours(1);
    Get<PersistentDailyOffersModel>().UpdateProperties(nothing);
    ExpectedErrors = testing::HasSubstr("Shop repository is empty");
    Tap("Shop");
    Expect("closed shop", [] {
        const SceneObject* const code = Find("ErrorCode");
        return code && code->GetComponent<TextLabel>()->ParsedText().contains("31-001");
    });
}

}  // namespace
}  // namespace zarn::shop
