#include <gmock/gmock.h>

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/leagues/ArenaTutorialRepository.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/leagues/PersistentRatingRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using enum FactionEnum;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class LeaguesDataTest : public testing::Test {
 protected:
    void AddLeague(int id, FactionEnum faction, std::map<int, std::vector<int>> stepsOfDivisions) {
        const Ref<League> league = m_app.Meta->Leagues.Add(New<League>());
        league->Id = id;
        league->Faction = faction;
        league->HintColor = "FF0000";
        for (const auto& [divisionId, ratings] : stepsOfDivisions) {
            const Ref<Division> division = m_app.Meta->Divisions.Add(New<Division>());
            division->Id = divisionId;
            division->Faction = faction;
            division->League = league;
            for (const int rating : ratings) {
                const Ref<VPRStep> step = m_app.Meta->VPRSteps.Add(New<VPRStep>());
                step->Id = m_app.Meta->VPRSteps.Count();
                step->DivisionId = divisionId;
                step->Rating = rating;
            }
        }
    }

    TestLog m_log;
    TestAppWithData m_app;
};

TEST_F(LeaguesDataTest, ARatingReachesAStepADivisionAndALeague) {
    m_app.Meta->Leagues.Clear();
    m_app.Meta->Divisions.Clear();
    m_app.Meta->VPRSteps.Clear();
    // The second division of the first league comes first in the rules, and one has no steps.
    AddLeague(2, LIGHT, {{3, {400, 300}}});
    AddLeague(1, LIGHT, {{1, {150, 200}}, {2, {0, 50, 100}}, {4, {}}});
    AddLeague(1001, DARK, {{1001, {0}}});
    m_app.LogOn();

    const auto& ratings = m_app.Get<PersistentRatingRepository>();
    const struct {
        int Rating;
        FactionEnum Faction;
        std::vector<int> StepDivisionLeague;
    } cases[] = {{-5, LIGHT, {}},           {0, LIGHT, {0, 2, 1}},      {120, LIGHT, {100, 2, 1}},
                 {150, LIGHT, {150, 1, 1}}, {1000, LIGHT, {400, 3, 2}}, {1000, DARK, {0, 1001, 1001}},
                 {1000, NONE, {}}};
    for (const auto& one : cases) {
        std::vector<int> reached;
        if (const auto step = ratings.GetVprStepByVprAmount(one.Rating, one.Faction))
            reached.push_back(step->VprAmount);
        if (const auto division = ratings.GetDivisionByVprAmount(one.Rating, one.Faction))
            reached.push_back(division->Id);
        if (const auto league = ratings.GetLeagueByVprAmount(one.Rating, one.Faction))
            reached.push_back(league->Id);
        EXPECT_EQ(reached, one.StepDivisionLeague) << one.Rating << " " << one.Faction;
    }
    EXPECT_EQ(ratings.DivisionsData()[1].Position, 2);
    EXPECT_EQ(ratings.LeaguesData()[2].Position, 2);
    EXPECT_FALSE(ratings.DivisionsData().Contains(4));
    EXPECT_THAT(m_log.Entries, Contains(HasSubstr("A division without steps is left out")));
}

TEST_F(LeaguesDataTest, WinningEitherArenaTutorialIsEnough) {
    using Tutorial = ArenaTutorialRepository;
    std::vector<Ref<MissionDescription>> missions;
    for (const int id :
         {Tutorial::TUTORIAL_LIGHT_ARENA_OLD_MISSION_ID, Tutorial::TUTORIAL_LIGHT_ARENA_MISSION_ID,
          Tutorial::TUTORIAL_DARK_ARENA_MISSION_ID}) {
        auto& all = m_app.Missions->Missions;
        const auto known =
            std::ranges::find(all, id, [](const Ref<MissionDescription>& mission) { return mission->Id; });
        const bool isKnown = known != all.end();
        missions.push_back(isKnown ? *known : all.Add(New<MissionDescription>()));
        if (isKnown) continue;
        missions.back()->Id = id;
        missions.back()->BattleType = New<BattleType>();
    }
    m_app.Profile->Account->Missions->PveMissionsResult = {{missions[1], 0}};
    m_app.LogOn();
    const auto& tutorial = m_app.Get<Tutorial>();
    auto& progress = m_app.Get<PersistentMissionsProgressRepository>();
    EXPECT_FALSE(tutorial.IsTutorialFinished().Value());
    progress.SetMissionProgress(missions[0], 1);
    EXPECT_FALSE(tutorial.IsTutorialFinished().Value());
    progress.SetMissionProgress(missions[2], 3);
    EXPECT_TRUE(tutorial.IsTutorialFinished().Value());

    m_app.Profile->Account->Missions->PveMissionsResult = {{missions[0], 1}};
    m_app.LogOn();
    EXPECT_TRUE(tutorial.IsTutorialFinished().Value());
    m_app.Profile->Account->Missions->PveMissionsResult = {{missions[1], 0}};
    m_app.LogOn();
    EXPECT_FALSE(tutorial.IsTutorialFinished().Value());
}

class CompetitionsTest : public LeaguesDataTest {
 protected:
    /// Each stage lasts four hours: an hour until the matching, two with it, and one for the rewards.
    static Ref<Competition> MakeCompetition(int id, const std::vector<FactionEnum>& stages) {
        const auto competition = New<Competition>();
        competition->CompetitionData = New<CompetitionData>();
        competition->CompetitionData->CompetitionId = id;
        competition->MatchingIntervalMinutes = 30;
        std::map<FactionEnum, DateTime> starts{{LIGHT, kStart}, {DARK, kStart}};
        for (const FactionEnum faction : stages) {
            const Ref<CompetitionStageInfo> stage = competition->Stages.Add(New<CompetitionStageInfo>());
            const DateTime start = std::exchange(starts[faction], starts[faction] + 4h);
            stage->Faction = faction;
            stage->StageProgress = New<CompetitionStageProgress>(1, 20, 3);
            stage->StageData = New<CompetitionStageData>();
            stage->StageData->StageStartDate = start;
            stage->StageData->MatchingStartDate = start + 1h;
            stage->StageData->MatchingFinishDate = start + 3h;
            stage->StageData->StageFinishDate = start + 4h;
        }
        return competition;
    }
    void LogOnWith(std::vector<Ref<Competition>> competitions) {
        m_app.Profile->AccountCompetitions = New<CompetitionConfiguration>();
        for (const auto& competition : competitions)
            m_app.Profile->AccountCompetitions->ActiveCompetitions.Add(competition);
        m_app.LogOn();
    }

    static constexpr DateTime kStart{1'000'000'000};
    PersistentCompetitionsRepository& m_competitions = m_app.Get<PersistentCompetitionsRepository>();
};

TEST_F(CompetitionsTest, StagesGoOnWithTheTime) {
    LogOnWith({MakeCompetition(5, {DARK, LIGHT, LIGHT})});
    const auto competition = m_competitions.GetCompetitionDataById(5);
    using enum ClientCompetitionStageState;
    const struct {
        TimeSpan Passed;
        ClientCompetitionStageState First;
        int Closest;
        std::optional<TimeSpan> NextMatching;
    } cases[] = {{0h, NotStarted, 0, 1h},
                 {1h, WaitingForFirstMatching, 0, 1h},
                 {1h + TimeSpan(1), Active, 0, 1h + 30min},
                 {1h + 30min, Active, 0, 1h + 30min},
                 {3h, Active, 0, 3h},
                 {3h + 1min, CalculatingRewards, 0, 5h},
                 {4h + 1min, Ended, 1, 5h},
                 {7h + 1min, Ended, 1, std::nullopt},
                 {9h, Ended, 1, std::nullopt}};
    for (const auto& one : cases) {
        const std::optional<DateTime> next = competition->GetClosestMatchingTime(kStart + one.Passed);
        EXPECT_EQ(competition->GetStageDataByIndex(LIGHT, 0)->CurrentState.Value(), one.First);
        EXPECT_EQ(competition->ClosestStageIndex().Value(), one.Closest);
        EXPECT_EQ(next, one.NextMatching.transform([](TimeSpan passed) { return kStart + passed; }))
            << "case " << &one - cases;
    }
    EXPECT_EQ(competition->GetClosestStage(DARK)->StageIndex, 0);
    EXPECT_THROW(competition->GetStageDataByIndex(DARK, 1), CompetitionStageNotFoundException);
    EXPECT_EQ(ClientCompetitionData::CalculateNextIntervalDate(kStart + 1h, kStart, 0), kStart);
}

TEST_F(CompetitionsTest, ANewLogonBringsItsOwn) {
    EXPECT_THROW(m_competitions.ActiveCompetitions(), DataSourceNotReadyException);
    LogOnWith({MakeCompetition(5, {LIGHT}), MakeCompetition(6, {})});
    EXPECT_FALSE(m_competitions.GetCompetitionDataById(6)->GetClosestMatchingTime(kStart));
    LogOnWith({MakeCompetition(5, {LIGHT})});
    EXPECT_EQ(m_competitions.ActiveCompetitions().size(), 1);
    EXPECT_THROW(m_competitions.GetCompetitionDataById(6), CompetitionNotFoundException);
    m_app.Profile->AccountCompetitions = nullptr;
    m_app.LogOn();
    EXPECT_TRUE(m_competitions.ActiveCompetitions().empty());
}

}  // namespace
}  // namespace zarn
