/*
 * Plays the calendar of seven days and the one of thirty on a main screen with a test server
 * behind it. The fixture binds the screen and its services and has the month begun before a test's
 * own steps run; StartDay then lets the calendars come up, one after the other. From there the
 * tests tap, move the clock by whole days and compare the texts shown with the account's state.
 * Windows answer over time, so a Wait usually stands between an action and the look at its
 * outcome. The last test needs no screen and checks the bar's filling alone.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/quests/QuestServices.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/layout/UIHelper.h"
#include "client/meta/ads/Installer.h"
#include "client/meta/ads/testing/InstantAdverts.h"
#include "client/meta/chests/Installer.h"
#include "client/meta/daily/EntranceRewardContentView.h"
#include "client/meta/daily/EntranceRewardScaleView.h"
#include "client/meta/daily/Installer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/quests/Installer.h"
#include "client/meta/quests/SideIcons.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/scene/InjectionBindExtensions.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::daily {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

/// The main screen of a player who comes back after their first battle.
class DailyTest : public MetaTest {
 protected:
    DailyTest() {
        const auto context = frame::UIMainContext::Create();
        BindInstantiateTemplateAsSingle<main_screen::UIMainScreenView>(Scene, ViewTemplate("Main/Screen"),
                                                                       context.BottomLayerRoot);
        m_connector->IsGoing = true;  // nothing comes up yet
        Scene.Bind<view::IGoToBattleConnector>().FromInstance(m_connector);
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.Bind<AnalyticsAdaptersMediator>();
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::MainScreen>>().NonLazy();
        rewards::UseRewards(Scene);
        rewards::UseUniversalWindows(Scene);
        queue::UseReactiveRewards(Scene);
        rewards::UseRewardWindows(Scene);
        chests::UseChestOpen(Scene);
        UseQuests(Scene);
        UseBattlePassData(Scene);
        ads::UseAds(Scene);
        App.Services.Bind<HVAdsProvider>();
        // The tests keep hold of this service. While its End is empty an advert ends by itself;
        // once End is emplaced, the advert lasts until the test sets a result.
        App.Get<HVAdsProvider>().AddService(m_adverts);
        UseDailyRewards(Scene);
        quests::UseMainScreenQuests(Scene);

        Player.Server.TakeOutcome(server::MakeOutcomeOfMission(Player, "siege", 0));
        AtServer([this] { Player.Server.Kept.Remove<server::KeptRewards>(Player.AccountId); });  // its result
        BeginMonth();
    }

    /// Some have that of the month before they are through with the first one.
    void BeginMonth() {
        const auto request = New<UniversalDebugRequest>();
        request->Command = R"({"type": "Debug", "command": "updateEntrance", "entranceEnum": "ENTRANCE_30"})";
        // On for this one request only, so that the rest of each test runs with it off.
        Player.Server.HasTesters = true;
        Player.Ask(request);
        Player.Server.HasTesters = false;
    }

    /// At the main screen, where the calendars open by themselves.
    void StartDay() {
        Start();
        auto& features = Get<FeatureToggleDataSource>();
        // The set is copied, loses one feature and is put back before the main screen is gone to,
        // so that the screen opens without it.
        Set<CommonFeature> withoutPass = features.CommonFeatures();
        withoutPass.Remove(CommonFeature::CENTRALIZED_MECHANIC_UPDATE);
        features.SetCommonFeatures(withoutPass);
        // The task is kept in the fixture and not awaited. The screen gets its first second while
        // IsGoing still holds the windows back; only then may the calendars open.
        m_going = Get<ScreenDispatcher>().GoToAsync({LocationType::MainScreen});
        Wait(1);
        m_connector->IsGoing = false;
        Wait(1);
    }
    // A calendar that is open stays open through this, and some tests go on tapping in it.
    void BeginNextDay() {
        MoveOn(24h);
        Wait(2);
    }
    void Open(LocationType calendar) {
        m_going = Get<ScreenDispatcher>().GoToAsync({calendar});
        Wait(1);
    }
    // The pauses let each button appear before it is tapped, and the last one lets the chest go
    // before the caller turns to the calendar again.
    void OpenChest() {
        Wait(1);
        Tap("SkipAll");
        Wait(3);
        Tap("TakeAll");
        Wait(4);
    }
    void Close() {
        Tap("Close");
        Wait(1);
    }
    /// The card of that day, from 1.
    void TapDay(int day) {
        // The day is found by its heading: two steps up from the label is the place that holds
        // both header and card. The tap then goes to the middle of that card on the screen. This
        // serves both calendars, and the first heading that matches is taken.
        const std::string header = fmt::format("Day {}", day);
        for (auto* label : UI::Canvas().Object().GetComponentsInChildren<TextLabel>()) {
            if (label->GetText() != header) continue;
            const SceneObject& place = label->GetTransform().Parent()->Parent()->Object();
            const auto* card = place.GetComponentInChildren<rewards::UIMainCommonRewardView>();
            return Tap(
                UI::Canvas().WorldToScreen(Vector3(UIHelper::GetRectTransformCenter(RectOf(*card)), 0)));
        }
        // This fails the test without stopping it, so the steps after it still run.
        ADD_FAILURE() << "There is no day " << day;
    }
    const AccountEntrance& State() { return *Kept().AccountEntrance; }

    const std::shared_ptr<queue::TestQueue::BattleConnector> m_connector =
        std::make_shared<queue::TestQueue::BattleConnector>();
    const std::shared_ptr<ads::InstantAdverts> m_adverts = std::make_shared<ads::InstantAdverts>();
    Task<> m_going;
};

TEST_F(DailyTest, TheFirstCalendarOpensByItselfAndEachDayBringsItsReward) {
    StartDay();
    LookAt("daily-first");
    EXPECT_THAT(ShownTexts(), Contains("7 days of gifts"));
    // With this on the account, the balance is more than the gift alone, so the number looked for
    // below can only be the new total.
    Give(Currency::ID_SOFT, 1000);
    Wait(0.1);
    TapDay(1);
    Wait(1);
    const int crowns = Get<PersistentCurrencyRepository>().SoftCurrency().Value();
    EXPECT_THAT(ShownTexts(), Contains(std::to_string(crowns))) << "what the player has now";
    Close();
    // The month's calendar comes up when the first one is closed.
    EXPECT_THAT(ShownTexts(), Contains("Daily gift"));
    LookAt("daily-month");
    TapDay(1);
    Wait(5);
    LookAt("daily-month-taken");
    EXPECT_THAT(ShownTexts(), Contains("Collected 1/30"));
    Close();
    LookAt("daily-icons");

    // Day 1 was taken above. The seventh day brings a chest, which has to be gone through before
    // the calendar can be closed.
    for (int day = 2; day <= 7; ++day) {
        BeginNextDay();
        EXPECT_FALSE(Find("Close")) << "they open by themselves only once";
        Open(LocationType::EntranceRewards);
        TapDay(day);
        Wait(1);
        EXPECT_TRUE(State().AccountEntrance14->RewardTaken) << day;
        if (day == 7) OpenChest();
        Close();
    }
    BeginNextDay();
    // Contains compares whole texts here, so only a label that reads just "7" would fail this.
    EXPECT_THAT(ShownTexts(), testing::Not(Contains("7"))) << "the icon stays";
}

TEST_F(DailyTest, TheBackKeyClosesEachCalendar) {
    StartDay();
    // The titles stand in the order in which the windows come up. A key press that closed both at
    // once would fail at the second title.
    for (const char* title : {"7 days of gifts", "Daily gift"}) {
        EXPECT_THAT(ShownTexts(), Contains(title));
        PressBack();
        Wait(1);
        EXPECT_THAT(ShownTexts(), testing::Not(Contains(title)));
    }
}

TEST_F(DailyTest, TheDaysOfTheMonthAreWhereTheyWereWhenItWasLastOpen) {
    StartDay();
    Close();
    Close();
    BeginNextDay();
    // A set keeps equal values once. If the last day lies at the same rounded x after all three
    // openings, one value is left; a row that crept along from one opening to the next would leave
    // more.
    std::set<int> places;
    for (int i = 0; i < 3; ++i) {
        Open(LocationType::EntranceRewardsReoccurring);
        const auto days = UI::Canvas().Object().GetComponentsInChildren<EntranceRewardRewardView>();
        places.insert(static_cast<int>(std::lround(RectOf(*days.back()).AnchoredPosition().x)));
        Close();
    }
    EXPECT_THAT(places, testing::SizeIs(1));
}

TEST_F(DailyTest, AMissedDayIsBoughtOrWatchedForAndBoxesOpenInTurn) {
    Give(Currency::ID_HARD, 100);
    StartDay();
    Close();
    // Days 1 to 5 are taken, 6 and 7 go by untaken. The day changes seven times, so the loop ends
    // on day 8.
    for (int day = 1; day <= 7; ++day) {
        if (day <= 5) TapDay(day);
        Wait(1);
        BeginNextDay();
    }
    LookAt("daily-missed");
    // Bit 0 stands for day 1, so the five days taken give 0b0011111.
    EXPECT_EQ(State().AccountEntrance30->ItemTaken, 0b0011111);
    EXPECT_THAT(ShownTexts(), Contains("The chests count only gifts taken on their day."))
        << "an advert asks nothing that could tell it";
    // One of the two missed days is made good by an advert, the other by paying, which asks first.
    // Together they set bits 5 and 6 of ItemBought, and 5 taken plus 2 made good are the 7 of
    // "Collected 7/30".
    Tap("Watch");
    Wait(1);
    LookAt("daily-missed-watched");
    Wait(4);
    Tap("Redeem");
    Wait(1);
    LookAt("daily-question");
    Tap("button_action");
    Wait(2);
    EXPECT_EQ(State().AccountEntrance30->ItemBought, 0b1100000);
    EXPECT_THAT(ShownTexts(), Contains("Collected 7/30"));
    Tap(UI::Canvas().WorldToScreen(Find("Ready")->GetTransform().Position()));
    OpenChest();
    EXPECT_THAT(ShownTexts(), Contains("1/4"));
    LookAt("daily-box-taken");

    // Today is day 8, so days 9 and 10 are still to come. A tap on them shows what they hold: a
    // hint for the runes, a preview for the chest.
    TapDay(9);
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Rare talent runes")) << "what comes is explained";
    TapDay(10);
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Wooden Chest"));
    LookAt("daily-chest");
    EXPECT_FALSE(Find("Buy"));
    PressBack();
    Wait(1);
    EXPECT_THAT(ShownTexts(), testing::Not(Contains("Wooden Chest")));
}

TEST_F(DailyTest, AnAdvertCountsWhereTheWindowWasClosedBeforeItBegan) {
    StartDay();
    Close();
    BeginNextDay();
    // The advert now hangs until TrySetResult, which comes after the window is closed. ItemBought
    // is then 1, that is bit 0, for the missed day 1.
    m_adverts->End.emplace();
    Tap("Watch");
    Wait(0.1);
    Close();
    m_adverts->End->TrySetResult();
    Wait(2);
    EXPECT_EQ(State().AccountEntrance30->ItemBought, 1);
}

TEST_F(DailyTest, WhoWatchesAnAdvertOverMidnightGetsWhatItPromised) {
    StartDay();
    Close();
    TapDay(1);
    Wait(5);
    const auto crowns = [this] { return Get<PersistentCurrencyRepository>().SoftCurrency().Value(); };
    const int before = crowns();
    // Day 1 is already taken, so this advert is for the same reward again. The day changes while
    // it runs and the reward must still come, though Day, which counts from 0, is 1 by then.
    m_adverts->End.emplace();
    Tap("Watch");
    BeginNextDay();
    m_adverts->End->TrySetResult();
    Wait(2);
    EXPECT_GT(crowns(), before);
    EXPECT_EQ(State().AccountEntrance30->Day, 1);
}

TEST_F(DailyTest, AnAdvertThatNeverComesHoldsNothingUp) {
    StartDay();
    Close();
    BeginNextDay();
    // This advert gets no result. Day 2 can be taken meanwhile, and within about eleven seconds of
    // the tap the player is told that there is no video. With End empty again the next advert
    // counts for day 1.
    m_adverts->End.emplace();
    Tap("Watch");
    TapDay(2);
    Wait(5);
    EXPECT_THAT(ShownTexts(), Contains("Collected 1/30"));
    Wait(6);
    EXPECT_THAT(ShownTexts(), Contains("There is no video just now"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Ads show failed")));
    m_adverts->End.reset();
    Tap("Watch");
    Wait(2);
    EXPECT_EQ(State().AccountEntrance30->ItemBought, 1);
}

TEST_F(DailyTest, ARefusalIsToldAndTheNextTryCounts) {
    const auto setTaken = [this](int days) {
        AtServer([&] { Player.Account().AccountEntrance->AccountEntrance30->ItemTaken = days; });
    };
    StartDay();
    Close();
    Open(LocationType::EntranceRewardsReoccurring);
    // Set once the calendar is open, so the player still sees day 1 as free while the server has
    // it as taken and refuses. Back at 0, the same tap succeeds.
    setTaken(1);
    TapDay(1);
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Something went wrong. We are working on it."));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Exception while taking a daily reward")));
    Tap("button_action");
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Collected 0/30"));
    setTaken(0);
    TapDay(1);
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Collected 1/30"));
}

TEST(EntranceRewardScaleTest, TheBarReachesABoxWhenItCanBeTaken) {
    std::vector<EntranceRewardBox> boxes;
    for (const int day : {5, 10, 20, 30}) boxes.push_back({.RewardDay = day});
    // A count of 7 lies two fifths of the way from 5 to 10: 0.245 + 0.4 * 0.243 = 0.3422. A count
    // equal to a box's day gives that box's own mark, and 31 stays at 1.
    const std::pair<int, float> cases[] = {{0, 0},       {5, 0.245f}, {7, 0.3422f}, {10, 0.488f},
                                           {20, 0.728f}, {30, 1},     {31, 1}};
    for (const auto& [received, value] : cases)
        EXPECT_NEAR(EntranceRewardScaleView::GetScaleBrightImageFillValue(boxes, received), value, 1e-5)
            << received;
}

}  // namespace
}  // namespace zarn::daily
