/*
 * Makes the views of the main screen from their templates, feeds them through their public setters
 * as a controller would, and checks what a player then sees: texts, sizes, positions, colours and
 * sprites. Animations and counts are tested by waiting part of their length, looking at the state
 * in between, and then waiting past the end. The steps within a test build on each other, so a
 * changed number or order early on shifts what the later checks expect.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/testing/TestScreen.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/frame/UIMainMatchingWindow.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/bars/MatchingPanelView.h"
#include "client/meta/main_screen/bars/ResourceIndicators.h"
#include "client/meta/main_screen/tiles/ModeViews.h"

// The views that other features will fill.

namespace zarn::main_screen {
namespace {

using namespace frame;
using testing::Contains;
using testing::IsSupersetOf;

class MainViewsTest : public GuiTest {
 protected:
    // Inactive parts are found too, so a view can be fetched before it is shown. Callers take the
    // first one with at(0), which throws when there is none, so a part missing from a template
    // fails the test right there.
    template <class T>
    static std::vector<T*> All(const Component& view) {
        return view.Object().GetComponentsInChildren<T>(Inactive::Include);
    }
};

TEST_F(MainViewsTest, EveryTileFitsWithItsMarksInBothFormats) {
    for (const std::string name : {"Screen", "ScreenNarrow"}) {
        auto& screen = Make<UIMainScreenView>("Main/" + name);
        // The layout is recalculated last, so that it takes in the mark and the faction set just
        // before.
        for (UIMainModeViewBase* tile : All<UIMainModeViewBase>(screen)) {
            tile->Show();
            tile->SetFaction(FactionEnum::DARK);
            tile->SetAvailable(true);
            tile->NotifiersView->SetNew(true);
            RecalculateLayoutsAround(tile->Object());
        }
        for (UIMainModeViewRanked* ranked : All<UIMainModeViewRanked>(screen)) {
            // The enumerator's own name serves as the mode name, which is why C2x2 and C3x3 are
            // looked for among the shown texts below.
            ranked->SetModeNameText(EnumText(ranked->PlayersConfig));
            ranked->TimerView->SetSeconds("2h 5m");
            All<UIMainModeNotifiersView>(*ranked).at(0)->SetNotification(true);
        }
        UIMainLeaguesButton& leagues = *All<UIMainLeaguesButton>(screen).at(0);
        leagues.Show();
        // Without a faction the rating must be gone. With one, both the rating and the reminder
        // must be there.
        leagues.ChangeFaction(FactionEnum::NONE);
        EXPECT_FALSE(Find("Rating"));
        leagues.ChangeFaction(FactionEnum::DARK);
        EXPECT_TRUE(Find("Rating") && Find("Reminder"));
        // SetNew(true) went to each tile above, yet a single text may come of it.
        EXPECT_EQ(std::ranges::count(ShownTexts(), "New"), 1) << "only the academy has that mark";
        EXPECT_THAT(ShownTexts(), IsSupersetOf({"C2x2", "C3x3"}));
        LookAt("tiles-" + name);
        // A window may become wide while its tiles are those for narrow ones. The tournaments then stand
        // above them, in a row with the leagues.
        App.Platform.Screen.Resize(2400, 1080);
        // Lets the layout answer the new window size before any edge is read.
        Wait(0.02);
        // The screen y of a part's edge, with 0 for the start of its rect and 1 for its end. A
        // rect with Y -50 and Height 100 gives the local values -50 and 50.
        const auto edgeOf = [](const char* part, float height) {
            const Rect rect = RectOf(*Find(part)).LocalRect();
            return Canvas::LocalToScreen(RectOf(*Find(part)), {rect.X, rect.Y + height * rect.Height}).y;
        };
        // The end of Pvp must come before the start of Leagues, so the two may not overlap in
        // height.
        EXPECT_LT(edgeOf("Pvp", 1), edgeOf("Leagues", 0)) << name;
        // Otherwise the texts of this screen would still be seen while the next one is checked,
        // and "New" would be counted twice.
        screen.Hide();
    }
}

TEST_F(MainViewsTest, ATileWithoutAControllerIsCoveredDuringAMatching) {
    // The model is bound before the view is made, so that it is there when the view asks for it.
    // No controller takes part: the overlay has to follow the model by itself.
    Scene.Bind<view::MatchingStateModel>();
    Make("Main/LockedMode");
    auto& matching = Get<view::MatchingStateModel>().CurrentMatchingParams;
    matching = std::optional(view::MatchingParams::CreatePvPTeams());
    EXPECT_TRUE(Find("Overlay"));
    // An empty optional means that no matching is running, and the overlay must go again.
    matching = std::optional<view::MatchingParams>();
    EXPECT_FALSE(Find("Overlay"));
}

TEST_F(MainViewsTest, TheTopBarHasRoomForAllItsPieces) {
    auto& bar = Make<UIMainDefaultTopBar>("Main/TopBar");
    bar.SetMainSubSectionViewElementsEnabled(MainSubSectionViewElements::BackButton, false);
    bar.Profile->SetBackgroundFaction(FactionEnum::LIGHT);
    All<UINicknameView>(bar).at(0)->SetDefaultNickname(/*isPremium=*/false);
    // Kept for the end of the test, where taking the premium panel away must give back exactly
    // this width.
    const float widthWithoutPremium = RectOf(*bar.Profile).Size().x;
    bar.Profile->SetPremiumPanel(true);
    EXPECT_GT(RectOf(*bar.Profile).Size().x, widthWithoutPremium);

    auto& premium = bar.Element<PremiumMainScreenView>();
    int presses = 0;
    // The subscription is held to the end of the test. The counter is declared before it and so
    // outlives it.
    const Subscription counting = premium.OnPremiumButtonClick.Subscribe([&] { ++presses; });
    premium.SetPremiumActive(true);
    premium.SetTime("6d 4h");
    Tap("PremiumButton");
    // One tap counts once, and the offer is not seen while premium is active.
    EXPECT_TRUE(presses == 1 && !Find("Offer"));

    for (UIMainLayoutButton* button : All<UIMainLayoutButton>(bar)) button->Show();
    auto& chat = bar.Element<ChatMainButtonView>();
    chat.Object().SetActive(true);
    chat.Notification->SetValue(true);
    RecalculateLayoutsAround(chat.Object());
    // The large counts are there to meet the limits of the indicators: 1000 is expected to read
    // "999" and 150 to read "99".
    bar.Element<FriendsNewRequestsIndicatorView>().SetCount(12);
    bar.Element<InboxUnreadMessagesIndicatorView>().SetCount(1000);
    bar.Element<ChatSupportSettingsButtonUnreadIndicatorView>().SetValue(150);
    auto& factions = bar.Element<faction::MainSelectedFactionView>();
    factions.Initialize(FactionEnum::LIGHT);
    factions.DarkFactionNotificationView->SetValue(3, true);
    const auto& amounts = bar.Element<UIMainIndicatorsContainerView>();
    amounts.SoftCurrencyIndicator->ChangeValue(100, 123456);
    amounts.HardCurrencyIndicator->SetValue(9999);
    // One second is less than the 2.5 that a gain takes, so the crowns are still counting, at
    // about 100 + 123356 * 0.4 = 49442. That is why their amount is not among the expected texts,
    // while the gems, set without counting, are.
    Wait(1);
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"6d 4h", "!", "999", "99", "3", "9999"}));
    LookAt("top-bar");

    bar.Profile->SetPremiumPanel(false);
    EXPECT_EQ(RectOf(*bar.Profile).Size().x, widthWithoutPremium);
    EXPECT_FALSE(Find("PremiumButton"));
}

TEST_F(MainViewsTest, AnImageFollowsTheArmy) {
    MakeFrom(R"({"Use": "Picture", "FactionSpriteSelectionView": {
        "Light": "icon_light", "Dark": "icon_dark", "Default": "icon_lock"}})");
    const auto& view = *All<faction::FactionSpriteSelectionView>(UI::Canvas()).at(0);
    // NONE comes last, so the view must also find its way back from an army to the default sprite.
    for (const auto& [faction, sprite] : {std::pair(FactionEnum::DARK, "icon_dark"),
                                          {FactionEnum::LIGHT, "icon_light"},
                                          {FactionEnum::NONE, "icon_lock"}}) {
        view.SwitchFaction(faction);
        EXPECT_EQ(view.Object().GetComponent<Image>()->Sprite->Name, sprite);
    }
}

TEST_F(MainViewsTest, AGainCountsUpAndALossIsThereAtOnce) {
    auto& indicator = Make<UIMainIndicatorView>("Main/Indicator");
    const auto shown = [] { return std::stoi(ShownTexts().at(0)); };
    indicator.ChangeValue(100, 350);
    Wait(1);
    // After 1 of 2.5 seconds the count stands near 100 + 250 * 0.4 = 200. The bounds leave room
    // for the length of the frames.
    EXPECT_THAT(shown(), testing::AllOf(testing::Gt(150), testing::Lt(250)));
    EXPECT_TRUE(Find("Effect"));
    const int before = shown();
    indicator.ChangeValue(350, 400);  // goes on from what is seen
    EXPECT_EQ(shown(), before);
    // Longer than a whole count of 2.5 seconds, which the second gain began anew.
    Wait(2.6);
    EXPECT_EQ(shown(), 400);
    EXPECT_FALSE(Find("Effect"));

    indicator.ChangeValue(400, 700);
    Wait(0.5);
    // About 460 is seen by now, 400 + 300 * 0.2. The drop from 700 to 650 is still a loss, so 650
    // is there at once although the figure on the screen goes up.
    indicator.ChangeValue(700, 650);  // more than what is seen
    EXPECT_EQ(shown(), 650);

    indicator.ChangeValue(400, 700);
    indicator.Hide();
    // Twice the length of a count, yet it must not move while the indicator is hidden: on return
    // it still stands at its start.
    Wait(5);
    indicator.Show();
    EXPECT_EQ(shown(), 400);
    indicator.ChangeValue(700, 10);
    EXPECT_EQ(shown(), 10);
}

TEST_F(MainViewsTest, TheTopBarSlidesAwayAndBack) {
    auto& bar = Make<UIMainDefaultTopBar>("Main/TopBar");
    // Tells whether the bar is the given number of its own heights away from its first place and
    // has the given alpha. The place is captured once, here, while the bar is at rest.
    const auto stands = [&, place = RectOf(bar).AnchoredPosition().y](float heights, float alpha) {
        return std::abs(RectOf(bar).AnchoredPosition().y - place - heights * RectOf(bar).Size().y) < 0.01 &&
               bar.Object().GetComponent<CanvasGroup>()->Alpha == alpha;
    };
    const Task<> leaving = bar.MoveUpAndHideWithFadeAsync({});
    Wait(0.1);
    // In the midst of the movement the bar is still active but has left its place.
    EXPECT_TRUE(bar.IsActive() && !stands(0, 1));
    Wait(0.3);
    EXPECT_TRUE(!bar.IsActive() && stands(1, 0));
    const Task<> coming = bar.MoveDownAndShowWithFadeAsync({});
    Wait(0.4);
    EXPECT_TRUE(bar.IsActive() && stands(0, 1));

    CancellationTokenSource hurry;
    const Task<> cutShort = bar.MoveUpAndHideWithFadeAsync(hurry.Token());
    // No wait follows: cancelling must bring the bar to its end state at once, and not stop it
    // halfway.
    hurry.Cancel();
    EXPECT_TRUE(!bar.IsActive() && stands(1, 0));
}

TEST_F(MainViewsTest, AMatchingHasTheColoursOfTheFaction) {
    auto& tile = Make<UIMainModeViewMatchingMode>("Main/Tile");
    auto& panel = Make<MatchingPanelView>("Main/MatchingPanel");
    panel.SetText("Skirmish");
    tile.SetMatchingTitleText("Looking...");
    tile.SetMatchingPanelVisible(true);
    tile.Show();
    // Index 0 holds the colours for LIGHT and 1 those for DARK, through the bool used as index
    // below.
    std::vector<Color> colors[2];
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        tile.SetFaction(faction);
        panel.SetStyle(faction);
        for (const char* part : {"MatchingTitle", "Frame", "Timer", "Mode"})
            colors[faction == FactionEnum::DARK].push_back(Find(part)->GetComponent<Graphic>()->Color);
        LookAt("matching-of-" + EnumText(faction));
    }
    // Compares part by part, so a single part that keeps its colour for both armies fails the
    // test.
    EXPECT_THAT(colors[0], testing::Pointwise(testing::Ne(), colors[1]));
}

TEST_F(MainViewsTest, TheMatchingWindowCountsAndLeavesItsEndToTheCaller) {
    UseMatchingWindow(Scene, UI::Root());
    auto& window = Get<UIMainMatchingWindow>();
    int cancellations = 0;
    window.Show([&] { ++cancellations; });
    Wait(2.5);
    // Stopped at 2.5 seconds, the window must still say 0:02 after two more, and not 0:04.
    window.StopTimer();
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("0:02"));
    LookAt("matching-window");
    Tap("Cancel");
    PressBack();
    window.SetCancelButtonState(CancelButtonState::NotInteractive);
    Tap("Cancel");
    // The button and the back key each called the callback once, and the tap on the disabled
    // button did not. The window is still open, as closing it is left to the callback.
    EXPECT_TRUE(cancellations == 2 && window.IsActive());

    window.Hide();
    // A null callback is allowed. The time starts from zero again, and the callback of the earlier
    // Show must not be called any more.
    window.Show(nullptr);
    PressBack();
    EXPECT_THAT(ShownTexts(), Contains("0:00"));
    EXPECT_EQ(cancellations, 2);
    // Show on an open window replaces the callback, and the button disabled above must work again.
    // The callback may hide the window while it is being called.
    window.Show([&window] { window.Hide(); });
    Tap("Cancel");
    EXPECT_FALSE(window.IsActive());
}

}  // namespace
}  // namespace zarn::main_screen
