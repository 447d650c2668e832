/*
 * Plays the leagues screens as a player would, in a scene backed by a test server's account, and
 * checks what is shown and what the server then holds. The fixtures bind their services in
 * constructors, Start then places both factions' ratings and opens the main screen, and the tests
 * move ratings at the server with Climb. Animations run in scene time, so each Wait is chosen
 * against the timing of the window or track it looks at. The last test needs no scene and checks
 * only the arithmetic of the track.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/leagues/DivisionViews.h"
#include "client/meta/leagues/Installer.h"
#include "client/meta/leagues/ScrollPreviewWindow.h"
#include "client/meta/leagues/track/TrackScreen.h"
#include "client/meta/leagues/track/VprPointsModel.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/SectionSurroundings.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/scene/InjectionBindExtensions.h"
#include "server/game/Ladder.h"
#include "server/game/Rewards.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::leagues {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

/// The main screen's button and what it leads to, over a real server's account.
class LeaguesTest : public MetaTest {
 protected:
    // The surroundings are bound first, in the initializer, because the main screen's view is
    // placed under the BottomLayerRoot that they provide. The derived fixtures pass the same
    // context on to their own installers.
    LeaguesTest() : m_context(frame::BindSectionSurroundings(Scene)) {
        BindInstantiateTemplateAsSingle<main_screen::UIMainScreenView>(Scene, ViewTemplate("Main/Screen"),
                                                                       m_context.BottomLayerRoot);
        Scene.Bind<view::IGoToBattleConnector>().FromInstance(
            std::make_shared<queue::TestQueue::BattleConnector>());
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<AnalyticsAdaptersMediator>();
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::MainScreen>>().NonLazy();
        rewards::UseRewards(Scene);
        queue::UseReactiveRewards(Scene);
        UseMainScreenButton(Scene);
    }

    // Ratings are placed at the server and told to the client before the main screen is opened. A
    // test that follows only the light army can leave the dark one at 0.
    void Start(int lightRating, int darkRating = 0) {
        MetaTest::Start();
        AtServer([&] {
            const Account& account = Player.Account();
            server::Place(*account.AccountLightFactionInfo, lightRating, Player.Server.Rules);
            server::Place(*account.AccountDarkFactionInfo, darkRating, Player.Server.Rules);
            server::TellStanding(Player);
        });
        // The set is copied, changed and put back whole. Without the toggle the button counts as
        // unlocked only if the League feature pack is enabled, so this has to be settled before
        // the main screen opens.
        auto& features = Get<FeatureToggleDataSource>();
        Set<CommonFeature> switches = features.CommonFeatures();
        if (!Player.Server.HasNewLeagues) switches.Remove(CommonFeature::NEW_LEAGUES_PROGRESS);
        features.SetCommonFeatures(switches);
        Get<ScreenDispatcher>().GoTo({LocationType::MainScreen});
        Wait(0.5);
    }
    // The change is relative and may be negative: 150 with Climb(100) becomes 250. Nothing is
    // awaited here, so the caller has to Wait before looking at the screen.
    void Climb(int change, FactionEnum faction = FactionEnum::LIGHT) {
        AtServer([&] {
            server::ChangeRating(Player.Server, Player.AccountId, faction, change);
            server::TellStanding(Player);
        });
    }
    // Changes the faction in the repository rather than by a tap, then leaves a second for the
    // open views to follow.
    void SelectDark() {
        Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(FactionEnum::DARK);
        Wait(1);
    }

    const frame::UIMainContext m_context;
};

class DivisionsTest : public LeaguesTest {
 protected:
    DivisionsTest() { UseDivisions(Scene, m_context); }
};

// The main screen's button shows the rating of the selected faction only, here 385, whereas the
// list has to show both armies' ratings, 385 and 190.
TEST_F(DivisionsTest, TheListShowsWhatEachDivisionBringsAndHowFarThePlayerIs) {
    Start(385, 190);
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"Copper II", "385"}));
    LookAt("leagues-button");
    Tap("Leagues");
    Wait(1);
    LookAt("leagues");
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"Copper I", "Copper II", "Silver I", "385", "190"}));
    SelectDark();
    GuiTest::LookAt("leagues-dark");  // a new language would also turn the hidden button on the main screen
    auto& list = *Get<ViewLoader<LeaguesProgressView>>().GetOrLoadWindow().Adapter;
    // Silver II is looked for only after the list has been moved to item 3.
    list.ScrollTo(3, 1, 1);
    Wait(0.2);
    GuiTest::LookAt("leagues-end");
    EXPECT_THAT(ShownTexts(), Contains("Silver II"));
}

// Gathers the scrolls of all the light divisions, repeats included, and hands them to the preview
// through the dispatcher, as the window takes its content from the navigation data.
TEST_F(DivisionsTest, TheScrollsOfADivisionAreShownLarge) {
    Start(0);
    std::vector<CardInfo> scrolls;
    for (const auto& info : Get<PersistentLeaguesRepository>().GetDivisionInfos(FactionEnum::LIGHT)) {
        std::ranges::copy_if(info->Cards, std::back_inserter(scrolls), [](const CardInfo& card) {
            return card.CardType->Type == CardTypeEnum::SCROLL;
        });
    }
    // An empty list would let the comparison of sizes pass with 0 equal to 0, and scrolls[0] below
    // needs at least one element.
    ASSERT_FALSE(scrolls.empty());
    Get<ScreenDispatcher>().GoTo(
        {LocationType::LeaguesScrollPreview, std::make_shared<ScrollsToPreview>(scrolls)});
    Wait(1);
    LookAt("league-scrolls");
    const auto cards = Find("Scrolls")->GetComponentsInChildren<rewards::UIMainCommonRewardView>();
    EXPECT_EQ(cards.size(), scrolls.size());
    // Cards are spawned in the order of the list, so a tap in the middle of the first card must
    // bring up the name of scrolls[0].
    Tap(Canvas::LocalToScreen(RectOf(*cards[0]), RectOf(*cards[0]).LocalRect().Center()));
    Wait(0.5);
    EXPECT_THAT(ShownTexts(),
                Contains(Localization::Instance().ParseLocalizationString(scrolls[0].CardType->Name.Str())));
}

// Works on a view made straight from its template, so both states can be set without moving any
// rating.
TEST_F(DivisionsTest, ALeaguesChestIsCollectedWhenBothArmiesHavePassedIt) {
    Start(0);
    auto& reward = Make<LeaguesFactionRewardView>("Leagues/FactionReward");
    // A part that is missing from the template makes at(0) throw, which fails the test instead of
    // reading past the end.
    const auto isShown = [&](const char* mark) { return PartsNamed<Image>(reward, mark).at(0)->IsEnabled(); };
    reward.SetUp(true, false);
    EXPECT_THAT((std::vector{isShown("LightIcon"), isShown("DarkIcon"), isShown("Check")}),
                testing::ElementsAre(true, false, false));
    reward.SetUp(true, true);
    LookAt("league-reward");
    EXPECT_TRUE(isShown("Check") && isShown("Glow"));
}

// The light army goes from 150 to 250 and enters a new division, then the dark one from 390 to 410
// and enters a new league. The two cases differ in their congratulation.
TEST_F(DivisionsTest, ANewDivisionIsCelebratedAndItsRewardComesWithTheButton) {
    Start(150, 390);
    const int crowns = Player.Purse().Amount(Currency::ID_SOFT);
    Climb(100);
    // The Take button accepts presses 3.05 seconds after the window opens (2.1 + 0.95). The first
    // tap comes too early and must change nothing; the further 3 seconds carry the second one past
    // that moment.
    Wait(1.5);
    LookAt("transfer-flag");
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::CONGRATS_NEW_DIVISION)));
    Tap("Take");
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_SOFT), crowns) << "it cannot be pressed yet";
    Wait(3);
    LookAt("transfer");
    Tap("Take");
    Wait(1.5);
    // The reward follows the closing of the window, so the purse is read only after the tap and
    // another wait.
    EXPECT_GT(Player.Purse().Amount(Currency::ID_SOFT), crowns);
    EXPECT_FALSE(Find("Take"));

    Climb(20, FactionEnum::DARK);
    Wait(4.5);
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::CONGRATS_NEW_LEAGUE)));
    LookAt("transfer-league-dark");
}

// Sets the transfer data by hand and opens the window directly, without a notification. Nine
// rewards exceed the slots, so the window must close itself, which completes the awaited task with
// no tap.
TEST_F(DivisionsTest, AWindowThatCannotShowItsRewardsDoesNotStopTheQueue) {
    Start(0);
    auto& leagues = Get<PersistentLeaguesRepository>();
    List<Ref<ProductItem>> tooMany{Present};
    for (int i = 0; i < 9; ++i)
        tooMany.Add(New<ProductItem>(ProductItemTypeEnum::CURRENCY, int{Currency::ID_SOFT}, 1));
    // The division has to belong to the light or dark army: the faction is checked before the
    // number of rewards, and would be logged as a different error.
    leagues.SetLeaguesTransferData(leagues.GetDivisionByIdUnsafe(2)->Division, tooMany);
    const Task<> closed =
        Get<ScreenDispatcher>().GoToAndWaitForCloseAsync({LocationType::LeaguesTransfer}, {});
    Wait(1);
    EXPECT_TRUE(closed.IsDone());
    // ElementsAre also demands that this is the only error logged.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("dont support more than")));
}

class TrackTest : public LeaguesTest {
 protected:
    TrackTest() {
        // Start reads this flag to decide whether the new leagues toggle stays on, so it is set in
        // the constructor.
        Player.Server.HasNewLeagues = true;
        UseRatingTrack(Scene, m_context);
    }
    VprStepsListAdapter& Track() { return *Get<ViewLoader<VprScreenView>>().GetOrLoadWindow().Adapter; }
    float ActivePoints() { return Track().ActivePoints(); }
    // The half second is part of any replay that the opening starts, which matters to tests that
    // look at points midway.
    void GoTo(LocationType location) {
        Get<ScreenDispatcher>().GoTo({location});
        Wait(0.5);
    }
};

// The first visit shows 130 at once and so sets the point from which the next climb is replayed.
// After Climb(30) the track must pass through values strictly between 130 and 160 before it rests
// at 160.
TEST_F(TrackTest, TheClimbSinceTheLastVisitIsReplayed) {
    Start(130);
    LookAt("track-button");
    Tap("Leagues");
    Wait(0.5);
    EXPECT_EQ(ActivePoints(), 130) << "nothing to replay at the first visit";
    LookAt("track");
    GoTo(LocationType::MainScreen);

    Climb(30);
    Wait(0.1);
    // A step was reached, and the player is taken to it.
    Wait(1.5);
    EXPECT_GT(ActivePoints(), 130);
    EXPECT_LT(ActivePoints(), 160);
    LookAt("track-climbing");
    Wait(4);
    EXPECT_EQ(ActivePoints(), 160);
    LookAt("track-climbed");
    EXPECT_FALSE(Get<VprPointsModel>().IsAnimating.Value());
    // Once the climb has ended, no reward may be left waiting in the server's KeptRewards.
    EXPECT_THAT(Player.Server.Kept.Find<server::KeptRewards>(Player.AccountId)->Items, testing::IsEmpty());

    // The dark army was started at 0, so its track must not take over the 160 points of the light
    // one.
    SelectDark();
    LookAt("track-dark");
    EXPECT_EQ(ActivePoints(), 0);
}

// The visit at 100 points sets the start of the replay, and 40 more lead to 140. The bounds of 105
// and 130 rule out both a replay begun again from 100 and a jump to the end.
TEST_F(TrackTest, WhoLeavesDuringTheClimbSeesTheRestOfItNextTime) {
    Start(100);
    GoTo(LocationType::Leagues);
    GoTo(LocationType::MainScreen);
    Climb(40);  // below the next step
    Wait(0.1);
    GoTo(LocationType::Leagues);
    Wait(1);
    PressBack();
    Wait(0.5);
    GoTo(LocationType::Leagues);
    EXPECT_GT(ActivePoints(), 105);
    EXPECT_LT(ActivePoints(), 130);
    Wait(4);
    EXPECT_EQ(ActivePoints(), 140);

    // 140 less 60 is 80, and it must be there after 0.1 seconds with no animation running.
    Climb(-60);
    Wait(0.1);
    EXPECT_EQ(ActivePoints(), 80) << "a fall is shown at once";
    EXPECT_FALSE(Get<VprPointsModel>().IsAnimating.Value());
}

TEST_F(TrackTest, TheTrackCanBeDragged) {
    Start(700);
    GoTo(LocationType::Leagues);
    LookAt("track-end");
    Track().ScrollTo(8, 0.1f, 0.5f);  // the next league's banner hangs beside the name
    Wait(0.3);
    LookAt("track-middle");
}

// In these cases a step's slider runs between the midpoints to its neighbours and is half full at
// the step itself. With steps 0, 100, 200, 300 and 210 points, the slider of 200 runs from 150 to
// 250 and is 0.6 full. The last step has no next one, and 650 points past 600 fill it.
TEST(VprUtilsTest, PointsMapOntoTheTrack) {
    const struct {
        std::vector<int> Steps;
        int Points;
        std::vector<float> Fills;
        // The expected index is the step before the last one reached, but not below 0: 210 points
        // reach index 2 and give 1. Once the final step is reached, its own index is expected, as
        // with 600 points and index 2.
        int ScrollIndex;
    } cases[] = {{{0, 100, 200}, 150, {1, 1, 0}, 0},    {{0, 100, 200}, 100, {1, 0.5f, 0}, 0},
                 {{0, 100, 200}, 0, {0.5f, 0, 0}, 0},   {{0, 400, 600}, 650, {1, 1, 1}, 2},
                 {{0, 400, 600}, 600, {1, 1, 0.5f}, 2}, {{0, 100, 200, 300}, 210, {1, 1, 0.6f, 0}, 1}};
    for (const auto& [steps, points, fills, scrollIndex] : cases) {
        for (int i = 0; i < std::ssize(steps); ++i)
            EXPECT_FLOAT_EQ(VprUtils::CalculateVprSliderFill(VprUtils::GetSelfAndSiblingVprAmount(steps, i),
                                                             static_cast<float>(points)),
                            fills[i])
                << points << " at step " << i;
        EXPECT_EQ(VprUtils::GetLastOpenedVprStepIndex(steps, points), scrollIndex) << points;
    }
}

}  // namespace
}  // namespace zarn::leagues
