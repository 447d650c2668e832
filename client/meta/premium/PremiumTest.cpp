/*
 * Walks through a purchase of premium on the real panel and window: open the window from the top
 * bar, buy, see the time left in both places, then let it run out. The steps build on each other,
 * so their order matters.
 */
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/premium/Installer.h"
#include "client/meta/shop/testing/TestShopper.h"
#include "core/scene/InjectionBindExtensions.h"

namespace zarn::premium {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

class PremiumTest : public shop::TestShopper {
 protected:
    PremiumTest() {
        // The panel's controller needs the top bar, so the scene gets it along with the premium
        // bindings.
        const auto context = frame::UIMainContext::Create();
        BindInstantiateTemplateAsSingle<frame::UIMainDefaultTopBar>(Scene, ViewTemplate("Main/TopBar"),
                                                                    context.TopLayerRoot);
        UsePremium(Scene);
    }
};

TEST_F(PremiumTest, ThePanelLeadsToWhereItIsBoughtAndTellsHowLongItLasts) {
    Open();
    Tap("PremiumButton");
    Wait(1);
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"7 days", "30 days", "90 days"}));
    EXPECT_TRUE(Find("Inactive"));
    LookAt("premium");

    Tap("Buy");
    Wait(1);
    PayWith("Google Play");
    Wait(4);
    // Seven days were bought and some seconds have passed, so 6 days and 23 full hours are left.
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("6d 23h")));
    LookAt("premium-active");
    PressBack();
    Wait(1);
    // The window has been left by now, so this text comes from the panel.
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("6d 23h")));
    const auto& packs = Get<PersistentFeaturePacksRepository>();
    EXPECT_TRUE(packs.IsFeaturePackEnabled(FeaturePackEffectEnum::PremiumQuests));

    // The whole paid time passes, so both the text and the pack must be gone.
    MoveOn(std::chrono::days(7));
    Wait(2);
    EXPECT_THAT(ShownTexts(), Not(Contains(HasSubstr("6d 23h"))));
    EXPECT_FALSE(packs.IsFeaturePackEnabled(FeaturePackEffectEnum::PremiumQuests));
}

}  // namespace
}  // namespace zarn::premium
