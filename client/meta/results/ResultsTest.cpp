/*
 * Plays a battle's result from end to end. An in-memory server settles an outcome, the player asks
 * for its content, a test queue announces the answer, and the result window presents it while the
 * test waits, taps and reads the texts on the screen. The fixture binds services first, then logs
 * on and starts; Return() does the rest for each battle. Leaving a result shows up as an entry in
 * the queue server's Given list, so many tests look there to see when a result is done with.
 */
#include "client/app/analytics/ReplayEventsService.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/ReplayBattleStarter.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/tutorial/TutorialSaves.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/ads/Installer.h"
#include "client/meta/ads/testing/InstantAdverts.h"
#include "client/meta/history/Installer.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/results/EarlierViews.h"
#include "client/meta/results/Installer.h"
#include "client/meta/results/ResultWindow.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/testing/SoundLog.h"
#include "server/game/Ladder.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/battle/BattleResultMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::results {
namespace {

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

struct NearHosts : net::IPingHostsRepository {
    // Completes without suspending, so no test waits for a network.
    Task<bool> CheckPingsAsync() override { co_return true; }
};

struct NoProfiles : IProfileShowDataService {
    void ShowProfile(int) override {}
    void ShowProfile(const Ref<PublicAccount>&) override {}
    void ShowOurProfile() override {}
};

// Stands 40 points short of the end of level 3. A won duel is enough to fill it, so the strip ends
// at "100/100" and shows the award.
struct BattlePass : IBPProgressRepository {
    IReadOnlyReactiveProperty<BPLevelProgress>& BattlePassProgress() const override { return Progress; }
    // Mutable, because the const getter hands out a reference that is not const.
    mutable ReactiveProperty<BPLevelProgress> Progress{
        BPLevelProgress{.PointsCount = 60, .PointsMax = 100, .Level = 3, .LastLevel = 10}};
};

class ResultsTest : public SessionGuiTest {
 protected:
    // Every binding has to stand before LogOn() and Start(), and the feature set is replaced
    // between the two, so that the scene starts with it. The battle pass is bound only on demand:
    // the window takes that service as optional, and most tests run without it.
    explicit ResultsTest(bool hasBattlePass = false) {
        const auto provider = std::make_shared<HVAdsProvider>(std::make_shared<HVPackagesLoggerAdapter>());
        provider->AddService(m_adverts);
        Scene.Bind<HVAdsProvider>().FromInstance(provider);
        Scene.Bind<net::IPingHostsRepository>().FromInstance(std::make_shared<NearHosts>());
        Scene.BindInterfacesAndSelfTo<view::GoToBattleNotificationReactor>();
        Scene.BindInterfacesAndSelfTo<view::MatchingService>();
        if (hasBattlePass) Scene.Bind<IBPProgressRepository>().FromInstance(std::make_shared<BattlePass>());
        rewards::UseRewards(Scene);
        ads::UseAds(Scene);
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.BindInterfacesAndSelfTo<AccountsCacheRepository>();
        Scene.Bind<view::ReplayBattleStarter>().FromInstance(  // nothing is watched again
            std::make_shared<view::ReplayBattleStarter>(view::ReplayBattleStarter::Needs()));
        Scene.Bind<IProfileShowDataService>().FromInstance(std::make_shared<NoProfiles>());
        history::UseReplayWindow(Scene);
        UseResults(Scene);
        LogOn();
        // Players see their division, which the newer leagues do not have.
        Set<CommonFeature> features = ClientFeatureTogglesConfig().SupportedCommonFeatures;
        features.Remove(CommonFeature::NEW_LEAGUES_PROGRESS);
        App.Get<FeatureToggleDataSource>().SetCommonFeatures(features);
        Start();
    }

    /// In a new language, a result is presented from the beginning.
    void LookAt(std::string_view name) { GuiTest::LookAt(name); }

    /// The battle is over, and the player is back in the main scene.
    void Return(const server::Outcome& outcome) {
        // The inbox is emptied twice. The first time, it makes sure that IdOfResult() reads the
        // message of this outcome and not an older one; the second time, that front() below is the
        // answer to the request.
        server::DirectPlayer& player = *Session.Player;
        player.Inbox.clear();
        player.Server.TakeOutcome(outcome);
        // The id alone identifies the result here; the content stays null and the date empty.
        const auto item = New<ReactiveRewardItem>(server::IdOfResult(player.Inbox), nullptr, DateTime());
        player.Inbox.clear();
        player.Ask(New<ReactiveRewardInfoRequest>(item));
        // Only a single-player mission is announced as PvE. Every other mission type goes out as a
        // PvP result.
        const bool isMission = outcome.Mission->MissionType == MissionTypeEnum::SINGLE_PLAYER;
        m_queue.Server->Announce(
            isMission ? ReactiveRewardTypes::BATTLE_PVE_RESULT : ReactiveRewardTypes::BATTLE_PVP_RESULT,
            player.Inbox.front());
        Wait(0.8);  // until it has moved in
    }
    // No stars mean a defeat: Mission(0) is presented as "DEFEAT". The multiplier is in percent,
    // so 150 is one and a half times.
    server::Outcome Mission(int stars, int multiplierPercent = 100) const {
        return server::MakeOutcomeOfMission(*Session.Player, "siege", stars, multiplierPercent);
    }
    server::Outcome Duel(bool hasWon) const {
        return server::MakeOutcome<PvpBattleResult>(*Session.Player, "duel", hasWon);
    }
    // An object that is not there gives an empty text, so an expectation of some text fails with a
    // readable message instead of a null access.
    static std::string TextOf(std::string_view name) {
        SceneObject* const object = Find(name);
        return object ? object->GetComponent<TextLabel>()->ParsedText() : "";
    }
    // Gives -1 where the mission has no progress yet, which keeps that apart from a progress of 0
    // stars.
    int StarsOf(const server::Outcome& outcome) {
        return Get<PersistentMissionsProgressRepository>().GetMissionProgress(outcome.Mission).value_or(-1);
    }

    // Members are initialised before the constructor's body runs, so m_adverts already exists when
    // the body hands it to the provider.
    const queue::TestQueue m_queue{Scene};
    const std::shared_ptr<ads::InstantAdverts> m_adverts = std::make_shared<ads::InstantAdverts>();
};

// The first look falls into the counting and the second after its end, when Skip is gone and Total
// has reached the outcome's points, here with a multiplier of 150 percent.
TEST_F(ResultsTest, AMissionIsCountedGoalByGoalAndStarByStar) {
    const server::Outcome outcome = Mission(2, 150);
    Return(outcome);
    EXPECT_EQ(TextOf("Title"), "VICTORY");
    Wait(3);
    LookAt("mission being counted");
    Wait(6);
    LookAt("mission won");
    EXPECT_EQ(TextOf("Total"), std::to_string(outcome.Points));
    EXPECT_FALSE(Find("Skip"));
    EXPECT_EQ(StarsOf(outcome), 2);
    // The end of the counting does not yet give the result back. Given stays empty until Continue
    // is tapped, and then holds 0, the first announcement.
    EXPECT_THAT(m_queue.Server->Given, testing::IsEmpty());
    Tap("Continue");
    Wait(1);
    EXPECT_FALSE(Find("Title"));
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0));
}

// The tap comes one second into the presentation, and half a second later Total must already show
// the full sum, for which the test above waits nine seconds. A defeat has no Skip even half a
// second after it has moved in.
TEST_F(ResultsTest, ATapShowsTheRestAtOnceAndADefeatIsShownSoFromTheBeginning) {
    const server::Outcome won = Mission(3);
    Return(won);
    Wait(1);
    Tap("Skip");
    Wait(0.5);
    EXPECT_EQ(TextOf("Total"), std::to_string(won.Points));
    EXPECT_FALSE(Find("Skip"));
    // One matcher serves both halves: the hint must be missing after the victory and present after
    // the defeat.
    const auto saysWhatStarsTake = testing::Contains(testing::HasSubstr("After a victory"));
    EXPECT_THAT(ShownTexts(), testing::Not(saysWhatStarsTake));
    // Back takes the same way out as Continue, since the window's handler for it calls Leave().
    PressBack();
    Wait(1);

    Return(Mission(0));
    Wait(0.5);
    SessionGuiTest::LookAt("mission lost");
    EXPECT_EQ(TextOf("Title"), "DEFEAT");
    EXPECT_FALSE(Find("Skip"));
    EXPECT_THAT(ShownTexts(), saysWhatStarsTake);
    // Both outcomes are of the mission "siege", so asking for the first one's progress reads what
    // the defeat has left: still 3 stars, not 0.
    EXPECT_EQ(StarsOf(won), 3) << "A defeat takes no star away";
}

TEST_F(ResultsTest, WhoLosesInAHigherLeagueReadsOfABonusAndNotOfAVictory) {
    server::DirectPlayer& player = *Session.Player;
    // The rating has to change before Duel() makes the outcome. The 450 points bring the player
    // into the league whose bonus reads x1.25.
    player.Server.Step(
        [&] { server::ChangeRating(player.Server, player.AccountId, FactionEnum::LIGHT, 450); });
    Return(Duel(false));
    Wait(5);
    LookAt("duel lost in silver");
    EXPECT_THAT(ShownTexts(), testing::Contains("Bonus"));
    EXPECT_THAT(ShownTexts(), testing::Contains(testing::HasSubstr("x1.25")));
    EXPECT_THAT(ShownTexts(), testing::Not(testing::Contains("VICTORY")));
}

TEST_F(ResultsTest, ADefeatThatBroughtNothingSaysWhy) {
    server::Outcome outcome = Duel(false);
    // The battle runs at ten ticks a second, so 240 ticks stay well below the 600 of a full
    // minute.
    outcome.Ticks = 240;  // 24 seconds
    Return(outcome);
    Wait(5);
    Tap("Totals");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), testing::Contains(testing::HasSubstr("in the first minute")));
}

// Replay closes the result and asks the server for the mission once. The refusal ends in one error
// and a dialog, and the wish must not survive it: the next result, left by Continue, sends no
// second request, while both results are given back.
TEST_F(ResultsTest, AMissionIsPlayedAgainAndARefusalLeavesTheNextResultAlone) {
    int asked = 0;
    m_queue.Server->Answer<JoinToPveRequest>([&](JoinToPveRequest& request) {
        ++asked;
        EXPECT_EQ(request.Mission->Gai, "BlackGate-siege_pve");
        const auto refusal = New<JoinToPveAnswer>();
        refusal->Status = JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION;
        return refusal;
    });
    Return(Mission(1));
    // Listening begins only after the result has moved in, so the log holds nothing from its
    // arrival.
    const auto sounds = std::make_shared<SoundLog>();
    const SoundSystemLocator listening(sounds);
    Tap("Replay");
    Wait(1);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(std::ranges::count(sounds->Raised, SoundEventType::UIMetaCampaignMissionStarted,
                                 &ISoundSystem::Request::SoundEventType),
              1);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    Tap("button_action");  // of the dialog that says so
    Return(Mission(1));
    Tap("Continue");
    Wait(1);
    EXPECT_EQ(asked, 1);
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0, 1));
}

TEST_F(ResultsTest, ADuelAddsUpMedalByMedal) {
    std::vector<MultiplayerMissionTypeEnum> saved;
    // The subscription must be held in a variable for the whole test. The save is expected as soon
    // as Return() is through, before the medals have been counted.
    const Subscription tutorial =
        Get<TutorialSavePvPFinished>().Add([&](MultiplayerMissionTypeEnum type) -> Task<> {
            saved.push_back(type);
            co_return;
        });
    Return(Duel(true));
    EXPECT_THAT(saved, testing::SizeIs(1));
    Wait(1.5);
    LookAt("duel being counted");
    Wait(5);
    LookAt("duel won");
    const PostCombatData& data = Get<PostCombatRepository>().Data();
    EXPECT_EQ(data.CoinsAmountFromBattle, 30) << "The base comes out of the sum again";
    EXPECT_EQ(data.BattlePassPointsAmountFromBattle, 30);
    // The space after the number makes the comparison exact: without it, a total of 30 would also
    // accept 300.
    EXPECT_THAT(TextOf("TotalGold"), testing::StartsWith(std::to_string(data.TotalCoinsAmount) + " "));
    EXPECT_FALSE(Find("Replay"));
    Tap("Medal1");
    Wait(0.5);
    LookAt("medal explained");
    Tap("Continue");
    Wait(1);
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0));
}

// Filling the team's sheet fails and logs errors, yet the presentation has to go on, which the
// presence of Skip shows.
TEST_F(ResultsTest, ATeamsResultComesAlsoWhereItsSheetCannotBeShown) {
    Return(server::MakeOutcome<PvpBattleResult>(*Session.Player, "team", true));
    Wait(1);
    EXPECT_THAT(TakeErrors(), Not(testing::IsEmpty())) << "no accounts are to be had";
    EXPECT_TRUE(Find("Skip"));
}

TEST_F(ResultsTest, TheLessonOfTheArenaHasAResultAlsoWhereTheFirstPrizeIsNothing) {
    for (const auto& [id, scale] : Get<QuestsDataSource>().Quests()->PrizeScaleById) {
        AccountPrizeStep& first = *scale->Quests[0];
        // The step's type is copied before its products are emptied, so other holders of the same
        // object keep their prize. This has to happen before the result arrives.
        first.PrizeReward = New<PrizeStepType>(*first.PrizeReward);
        first.PrizeReward->ProductsReward = New<Products>();
    }
    Return(server::MakeOutcomeOfMission(*Session.Player, "arena_lesson", 1));
    Wait(6);
    LookAt("lesson of the arena without a trophy");
    Tap("Continue");
    Wait(1);
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0));
}

TEST_F(ResultsTest, AnAdvertOpensTheTrophyAfterADefeat) {
    m_queue.Server->Answer<AdsShownRequest>([](AdsShownRequest&) { return New<AdsShownAnswer>(); });
    Return(Duel(false));
    Tap("Skip");
    Wait(0.5);
    LookAt("duel lost");
    // A defeat still brings 50. The trailing space keeps 500 from passing.
    EXPECT_THAT(TextOf("TotalGold"), testing::StartsWith("50 "));
    Tap("Button");
    Wait(2);
    EXPECT_FALSE(Find("Advert"));
    // The card that has just been opened lies over the others.
    const auto counts = Find("Rewards")->GetComponentsInChildren<rewards::UIMainCommonRewardCurrencyView>();
    EXPECT_THAT(counts.back()->Object().GetComponentInChildren<TextLabel>()->GetText(),
                testing::MatchesRegex("<sprite name=icon_cards>[0-9]+"));
    LookAt("duel lost with an advert");
}

TEST_F(ResultsTest, AnAdvertCountsWhereTheResultIsLeftBeforeItBegins) {
    bool isTold = false;
    // The order is checked inside the handler: the server must hear of the advert while Given is
    // still empty. isTold proves afterwards that the handler ran at all, for otherwise its
    // expectation would be skipped unnoticed.
    m_queue.Server->Answer<AdsShownRequest>([&](AdsShownRequest&) {
        isTold = true;
        EXPECT_THAT(m_queue.Server->Given, testing::IsEmpty()) << "then the reward grows no more";
        return New<AdsShownAnswer>();
    });
    Return(Duel(false));
    Tap("Skip");
    Wait(0.5);
    // With End set, the advert does not complete until TrySetResult() below. Continue is tapped in
    // between, so the window is left while the advert is still pending.
    m_adverts->End.emplace();
    Tap("Button");
    Wait(0.1);
    Tap("Continue");
    Wait(1);
    m_adverts->End->TrySetResult();
    Wait(2);
    EXPECT_TRUE(isTold);
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0));
}

TEST_F(ResultsTest, ABattleForFunHasNoResultAndSwitchesLeadStraightOn) {
    Get<PostCombatUILayer>();
    // The message is built by hand and announced directly, without an outcome on the server. Lobby
    // alone decides that it is given back with no window to close.
    const auto lobby = New<PvpBattleResultMessage>();
    lobby->Lobby = true;
    lobby->PvpBattleResult = New<PvpBattleResult>();
    m_queue.Server->Announce(ReactiveRewardTypes::BATTLE_PVP_RESULT, lobby);
    Wait(1);
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0));

    // With this switch even an ordinary duel shows no title and is given back without a tap, as
    // the second entry, 1.
    Get<PersistentClientFeatureToggleRepository>().OverrideClientFeatureTogglesByMagicWindow(
        {{ClientFeatureToggleTypes::FastUIMode, true}});
    Return(Duel(true));
    Wait(2);
    EXPECT_FALSE(Find("Title"));
    EXPECT_THAT(m_queue.Server->Given, ElementsAre(0, 1));
}

TEST_F(ResultsTest, TheEarlierViewsTellTheSame) {
    const auto& cards = Scene.Resolve<rewards::CommonRewardsPool>();
    PostCombatRepository& results = Get<PostCombatRepository>();
    // Goes the same way as Return(), but hands the content back instead of announcing it, so no
    // window opens and the views can be filled directly.
    const auto contentOf = [this](const server::Outcome& outcome) {
        server::DirectPlayer& player = *Session.Player;
        player.Inbox.clear();
        player.Server.TakeOutcome(outcome);
        const int id = server::IdOfResult(player.Inbox);
        player.Inbox.clear();
        player.Ask(New<ReactiveRewardInfoRequest>(New<ReactiveRewardItem>(id, nullptr, DateTime())));
        return player.Inbox.front();
    };
    const auto place = [](const UIElement& view, float y) { RectOf(view).SetAnchoredPosition({0, y}); };

    results.SetDataForWindow(*contentOf(Mission(2)));
    auto& mission = Make<earlier::PostCombatPveView>("Results/EarlierMission");
    mission.Fill(results.Data(), *cards);
    place(mission, 230);
    auto& row = Make<earlier::UIMainBattleResultsPlayerStatisticsView>("Results/EarlierRow");
    const PostCombatData& data = results.Data();
    const auto player = Get<AccountsDataFactory>().GetItemData(Get<AccountDataSource>().Account());
    row.AvatarView->SetAvatarAndFrame(player->AvatarData);
    row.Initiate(*data.BattleSideStatistics,
                 *data.ExtendedBattleResult->ExtendedStatistics[0]->HistorySideStatistics,
                 ThemeValue<Color>("Blue"));
    row.NicknameView->SetNickname("Aldric", true);
    place(row, -120);
    SessionGuiTest::LookAt("earlier mission");
    EXPECT_THAT(ShownTexts(), Contains(AllOf(testing::HasSubstr("0"), testing::HasSubstr("\n"))));
    // The cards come from the shared pool and go back to it before the duel's views draw on it.
    mission.Clear(*cards);
    mission.Hide();
    row.Hide();

    // The duel's views read through the reference taken for the mission, so Data() has to keep
    // handing out the same object after new data is set.
    results.SetDataForWindow(*contentOf(Duel(true)));
    auto& header = Make<earlier::PostCombatHeaderView>("Results/EarlierHeader");
    header.SetResult(data);
    header.Profile->Initialize(player->AvatarData, "Aldric", true, "");
    Get<RatingViewProvider>().Build(0, FactionEnum::LIGHT, *header.AccountFactionInfoView, data.RatingAdd);
    place(header, 300);
    auto& duel = Make<earlier::PostCombatPvpView>("Results/EarlierDuel");
    place(duel, -60);
    duel.Fill(data, Get<MedalDataFactory>(), *cards);
    CancellationTokenSource end;
    // The play runs on beside the test. It is cancelled before Clear() takes away the cards that
    // it may still be moving.
    Forget(duel.PlayAsync(data, 1s, end.Token()));
    Wait(4);
    SessionGuiTest::LookAt("earlier duel");
    EXPECT_EQ(TextOf("Coins"), std::to_string(data.TotalCoinsAmount));
    end.Cancel();
    duel.Clear(*cards);
}

class ResultsWithBattlePassTest : public ResultsTest {
 protected:
    // The base constructor does the binding, because the service must be there before the scene
    // starts.
    ResultsWithBattlePassTest() : ResultsTest(true) {}
};

TEST_F(ResultsWithBattlePassTest, ABattleBringsTheNextLevelNearer) {
    Return(Duel(true));
    Wait(7);
    LookAt("duel with a battle pass");
    EXPECT_EQ(TextOf("Points"), "100/100");
    EXPECT_TRUE(Find("Awarded"));
}

}  // namespace
}  // namespace zarn::results
