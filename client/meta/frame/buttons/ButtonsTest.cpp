/*
 * Checks the buttons of the main screen and the tab arrow on real templates, by what can be found
 * and measured on the screen. The button tests share a helper that prepares one button of the
 * bottom bar. The cases follow state over several steps, so the order of calls within a test
 * matters: later checks rely on plates, factions or slides set earlier.
 */
#include "client/gui/testing/TestScreen.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/frame/buttons/BottomTabs.h"
#include "client/meta/frame/buttons/MainButtons.h"
#include "platform/ui/UiTree.h"

namespace zarn::frame {
namespace {

using testing::ElementsAre;

class ButtonsTest : public GuiTest {
 protected:
    template <class T>
    T& ShowButtonOfBottomBar() {
        SceneObject& bar = Make("Main/BottomBar");
        T& button = *bar.GetComponentInChildren<T>(Inactive::Include);
        button.Show();
        // Layouts are brought up to date here because tests compare positions right away.
        RecalculateLayoutsAround(button.Object());
        return button;
    }
};

TEST_F(ButtonsTest, PlatesTakeTheSlotsByTheirPriority) {
    using enum NotificationPlateType;
    UseNotificationPlates(Scene);
    auto& button = ShowButtonOfBottomBar<UIMainBattlePassButton>();
    auto& model = Get<MetaButtonNotificationModel>();
    int changes = 0;
    const Subscription counting = model.NotifyChanged.Subscribe([&] { ++changes; });
    // Ads and New count as two changes; the second Ads is refused, and removing the absent Free
    // raises nothing. New was added later but is expected in the first slot, by its priority.
    for (const NotificationPlateType type : {Ads, New, Ads}) model.TryAddNotifications(type);
    model.RemoveNotifications(Free);
    EXPECT_EQ(changes, 2);

    model.SetNotifySlots(button.NotificationSlots(), button.NotificationPlates());
    EXPECT_EQ(MiddleOf("New"), MiddleOf("Slot1"));
    EXPECT_EQ(MiddleOf("Ads"), MiddleOf("Slot2"));
    button.SetFactionSprite(FactionEnum::LIGHT);
    button.UpdateBattlePointsText(120, 300);
    LookAt("battle-pass-button");
    // With one slot only New fits, so the plate of Ads is hidden although the model still holds
    // it.
    model.SetNotifySlots({button.NotificationSlots()[0]}, button.NotificationPlates());
    EXPECT_FALSE(Find("Ads"));

    model.RemoveNotifications(New);
    model.TryAddNotifications(Free);
    // The model now holds Ads and Free, and this button has no plate for Free.
    EXPECT_THROW(model.SetNotifySlots(button.NotificationSlots(), button.NotificationPlates()), HVException);
}

TEST_F(ButtonsTest, TheShopKeepsItsIconOfNewsUntilTheLastPlateGoes) {
    auto& shop = ShowButtonOfBottomBar<UIMainShopButton>();
    const auto icon = [] { return Find("Icon")->GetComponent<Image>()->Sprite; };
    shop.SetFactionSprite(FactionEnum::DARK);
    const auto dark = icon();
    shop.SetFactionSprite(FactionEnum::LIGHT);
    shop.SetNotifyFree(true);
    shop.SetNotifyNew(true);
    LookAt("shop-button");
    shop.SetActiveVisual(false);
    EXPECT_TRUE(Find("Lock") && !Find("Free"));
    LookAt("shop-button-closed");
    shop.SetActiveVisual(true);
    // Closing the shop switches off the parent of the plates, so Free reappears without being set
    // again.
    EXPECT_TRUE(!Find("Lock") && Find("Free"));
    shop.SetFactionSprite(FactionEnum::DARK);
    shop.SetNotifyFree(false);
    // New is still on, so the icon of news outranks the dark one just chosen.
    EXPECT_TRUE(Find("Notifier") && icon() != dark);
    shop.SetNotifyNew(false);
    // With the last plate gone, the faction set in the meantime shows through.
    EXPECT_TRUE(!Find("Notifier") && icon() == dark);
}

TEST_F(ButtonsTest, ABadgeCountsToNinetyNine) {
    const auto& badge = Make<UINotificationView>("Main/Counter");
    badge.SetValue(150, true);
    EXPECT_THAT(ShownTexts(), ElementsAre("99"));
    badge.SetValue(5, false);
    EXPECT_THAT(ShownTexts(), ElementsAre("!"));
    // Zero hides the whole badge, so no text is left to be seen.
    badge.SetValue(0, true);
    EXPECT_THAT(ShownTexts(), ElementsAre());
}

TEST_F(ButtonsTest, TheArrowFollowsTheListUnlessAPressHasSentItElsewhere) {
    SceneObject& screen = MakeFrom(R"({"Use": "Element", "Children": {
        "List": {"Use": "List", "Size": 300, "Y": 300, "UIMainScrollTabsChecker": {}},
        "Tab0": {"Use": "Main/BottomTab", "X": -400}, "Tab1": {"Use": "Main/BottomTab"}, "Tab2": {"Use": "Main/BottomTab", "X": 400},
        "Arrow": {"Use": "Icon", "Y": 100}}})");
    auto& list = *screen.GetComponentInChildren<UIMainScrollTabsChecker>();
    const std::vector<BottomToggleView*> tabs = screen.GetComponentsInChildren<BottomToggleView>();
    UIButtonDynamicEffector effector(tabs, RectOf(*Find("Arrow")), &list, Seconds(1), Seconds(0.5));
    const auto isAt = [](const char* tab) {
        // Only x is compared for the arrow, which sits at another height than the tabs.
        return std::abs(MiddleOf("Arrow").x - MiddleOf(tab).x) < 0.1 && MiddleOf("Selected") == MiddleOf(tab);
    };
    EXPECT_TRUE(isAt("Tab0"));

    list.SetTriggeredSceneObjectIndex(1);
    Wait(0.3);
    // The press comes 0.3 s into the one-second slide to Tab1 and replaces it with a quick one of
    // 0.5 s.
    Tap("Tab2");
    EXPECT_TRUE(list.IsScrollBlocked());
    // The list's change is ignored while the quick slide runs; at its end the slide writes 2 back
    // into the list.
    list.SetTriggeredSceneObjectIndex(0);
    Wait(0.6);
    EXPECT_TRUE(isAt("Tab2") && !list.IsScrollBlocked());
    EXPECT_EQ(list.TriggeredSceneObjectIndex().Value(), 2);

    tabs[1]->Hide();
    effector.ActiveEffectForce(1);
    // A hidden tab cannot be activated, so the arrow and the mark stay where they were.
    EXPECT_TRUE(isAt("Tab2"));
}

}  // namespace
}  // namespace zarn::frame
