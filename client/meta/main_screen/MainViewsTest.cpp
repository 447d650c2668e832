#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/layout/ManualLayout.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/frame/UIMainMatchingWindow.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/ModeViews.h"

// The views that other features will fill.

namespace zarn::main_screen {
namespace {

using namespace frame;
using testing::Contains;
using testing::IsSupersetOf;

class MainViewsTest : public GuiTest {
 protected:
    template <class T>
    static std::vector<T*> All(const Component& view) {
        return view.Object().GetComponentsInChildren<T>(Inactive::Include);
    }
};

TEST_F(MainViewsTest, EveryTileFitsWithItsMarksInBothFormats) {
    for (const std::string name : {"Screen", "ScreenNarrow"}) {
        auto& screen = Make<UIMainScreenView>("Main/" + name);
        for (UIMainModeViewBase* tile : All<UIMainModeViewBase>(screen)) {
            tile->Show();
            tile->SetFaction(FactionEnum::DARK);
            tile->SetAvailable(true);
            tile->NotifiersView->SetNew(true);
            RecalculateLayoutsAround(tile->Object());
        }
        for (UIMainModeViewRanked* ranked : All<UIMainModeViewRanked>(screen)) {
            ranked->SetModeNameText(EnumText(ranked->PlayersConfig));
            ranked->TimerView->SetSeconds("2h 5m");
            All<UIMainModeNotifiersView>(*ranked).at(0)->SetNotification(true);
        }
        UIMainLeaguesButton& leagues = *All<UIMainLeaguesButton>(screen).at(0);
        leagues.Show();
        leagues.ChangeFaction(FactionEnum::NONE);
        EXPECT_FALSE(Find("Rating"));
        leagues.ChangeFaction(FactionEnum::DARK);
        EXPECT_TRUE(Find("Rating") && Find("Reminder"));
        EXPECT_EQ(std::ranges::count(ShownTexts(), "New"), 1) << "only the academy has that mark";
        EXPECT_THAT(ShownTexts(), IsSupersetOf({"C2x2", "C3x3"}));
        LookAt("tiles-" + name);
        screen.Hide();
    }
}

TEST_F(MainViewsTest, ATileWithoutAControllerIsCoveredDuringAMatching) {
    Scene.Bind<view::MatchingStateModel>();
    Make("Main/LockedMode");
    auto& matching = Get<view::MatchingStateModel>().CurrentMatchingParams;
    matching = std::optional(view::MatchingParams::CreatePvPTeams());
    EXPECT_TRUE(Find("Overlay"));
    matching = std::optional<view::MatchingParams>();
    EXPECT_FALSE(Find("Overlay"));
}

TEST_F(MainViewsTest, TheTopBarHasRoomForAllItsPieces) {
    auto& bar = Make<UIMainDefaultTopBar>("Main/TopBar");
    bar.SetMainSubSectionViewElementsEnabled(MainSubSectionViewElements::BackButton, false);
    bar.Profile->SetBackgroundFaction(FactionEnum::LIGHT);
    All<UINicknameView>(bar).at(0)->SetDefaultNickname(/*isPremium=*/false);
    const float widthWithoutPremium = RectOf(*bar.Profile).Size().x;
    bar.Profile->SetPremiumPanel(true);
    EXPECT_GT(RectOf(*bar.Profile).Size().x, widthWithoutPremium);

    auto& premium = bar.Element<PremiumMainScreenView>();
    int presses = 0;
    const Subscription counting = premium.OnPremiumButtonClick.Subscribe([&] { ++presses; });
    premium.SetPremiumActive(true);
    premium.SetTime("6d 4h");
    Tap("PremiumButton");
    EXPECT_TRUE(presses == 1 && !Find("Offer"));

    for (UIMainLayoutButton* button : All<UIMainLayoutButton>(bar)) button->Show();
    auto& chat = bar.Element<ChatMainButtonView>();
    chat.Object().SetActive(true);
    chat.Notification->SetValue(true);
    RecalculateLayoutsAround(chat.Object());
    bar.Element<InboxUnreadMessagesIndicatorView>().Show();
    bar.Element<InboxUnreadMessagesIndicatorView>().SetCount(1000);
    bar.Element<ChatSupportSettingsButtonUnreadIndicatorView>().SetValue(150);
    auto& factions = bar.Element<faction::MainSelectedFactionView>();
    factions.Initialize(FactionEnum::LIGHT);
    factions.DarkFactionNotificationView->SetValue(3, true);
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"6d 4h", "!", "999", "99", "3"}));
    LookAt("top-bar");

    bar.Profile->SetPremiumPanel(false);
    EXPECT_EQ(RectOf(*bar.Profile).Size().x, widthWithoutPremium);
    EXPECT_FALSE(Find("PremiumButton"));
}

TEST_F(MainViewsTest, TheMatchingWindowCountsAndLeavesItsEndToTheCaller) {
    UseMatchingWindow(Scene, UI::Root());
    auto& window = Get<UIMainMatchingWindow>();
    int cancellations = 0;
    window.Show([&] { ++cancellations; });
    Wait(2.5);
    window.StopTimer();
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("0:02"));
    LookAt("matching-window");
    Tap("Cancel");
    PressBack();
    window.SetCancelButtonState(CancelButtonState::NotInteractive);
    Tap("Cancel");
    EXPECT_TRUE(cancellations == 2 && window.IsActive());

    window.Hide();
    window.Show(nullptr);
    PressBack();
    EXPECT_THAT(ShownTexts(), Contains("0:00"));
    EXPECT_EQ(cancellations, 2);
    window.Show([&window] { window.Hide(); });
    Tap("Cancel");
    EXPECT_FALSE(window.IsActive());
}

}  // namespace
}  // namespace zarn::main_screen
