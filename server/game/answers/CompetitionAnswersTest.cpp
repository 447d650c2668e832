/*
 * Checks competitions from the outside: a test server with one player is asked for profiles,
 * progress and ratings as a client would ask, while the tests feed in battle outcomes and move the
 * server's calendar. The helpers look up the present competition and stage at each call, so their
 * results change as the clock moves. A test that needs an earlier stage later on must therefore
 * store its id or index before moving the clock. Fight enters the battle in the competition first
 * and then delivers its outcome.
 */
#include <gmock/gmock.h>

#include "server/game/Competitions.h"
#include "server/game/Ladder.h"
#include "server/game/Letters.h"
#include "server/game/Residents.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/competitions/Competition.h"
#include "shared/protocol/competitions/CompetitionMessages.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

class CompetitionAnswersTest : public testing::Test {
 protected:
    Ref<Competition> Described(int index = 0) {
        // The inbox is emptied before the request and again after it, so that messages from
        // earlier steps do not mix with the answer and the profile leaves nothing behind for the
        // next request.
        m_player->Inbox.clear();
        const auto profile = m_player->Ask(New<OnlineProfileRequest>())->UserConfiguration;
        m_player->Inbox.clear();
        return profile->AccountCompetitions->ActiveCompetitions[index];
    }
    /// The id of the present one.
    int Present() { return Described()->CompetitionData->CompetitionId; }
    /// Of the light army.
    int PresentStage() {
        const auto competition = Described();
        const DateTime now = m_server.Game.Calendar.Now();
        for (int i = 0; i < competition->Stages.Count(); ++i) {
            const CompetitionStageData& dates = *competition->Stages[i]->StageData;
            // Both bounds are strict, so the exact moment of start or finish belongs to no stage.
            // Between two stages the loop finds none and the result is -1.
            if (dates.MatchingStartDate < now && now < dates.MatchingFinishDate) return i;
        }
        return -1;
    }
    Ref<CompetitionStageProgress> Progress(FactionEnum faction = FactionEnum::LIGHT) {
        return Progress(PresentStage(), faction);
    }
    Ref<CompetitionStageProgress> Progress(int stage, FactionEnum faction = FactionEnum::LIGHT) {
        return Progress(Present(), stage, faction);
    }
    Ref<CompetitionStageProgress> Progress(int competition, int stage, FactionEnum faction) {
        const auto request = New<CompetitionStageInfoRequest>();
        request->CompetitionId = competition;
        request->StageIndex = stage;
        request->Faction = faction;
        return m_player->Ask(request)->StageProgress;
    }
    bool Joins(MissionPlayersConfigEnum players = {}) {
        const auto join = New<JoinToPvpRequest>();
        join->FactionId = FactionEnum::LIGHT;
        join->MissionType = MultiplayerMissionTypeEnum::PVP;
        join->Players = players;
        join->CompetitionId = Present();
        return m_player->Ask(join)->Confirm();
    }
    void Fight(bool hasWon, bool counts = true) {
        Fight(MakeOutcome<PvpBattleResult>(*m_player, "duel", hasWon), counts);
    }
    void Fight(const Outcome& outcome, bool counts = true) {
        // Entering comes before the outcome because a battle that was not entered does not count.
        // Passing false for counts leaves this out and so makes an ordinary duel.
        if (counts) EnterCompetition(m_server.Game, m_player->AccountId, outcome.BattleId);
        m_server.Game.TakeOutcome(outcome);
        m_player->Inbox.clear();
    }

    /// What the letters say that the player has when he comes back.
    std::vector<std::string> Prizes() {
        // Entering again with the same account is the return of the player. It replaces m_player,
        // so later helpers speak for the new connection.
        m_player = m_server.Enter(m_player->AccountId);
        const auto& plans = m_server.Game.Rules.Letters();
        const Text& caption = std::ranges::find(plans, "Tournament", &PlannedLetter::Name)->Letter->Caption;
        std::vector<std::string> found;
        // Other letters may lie in the inbox too, so the prizes are told apart by the caption of
        // the planned letter.
        for (const auto& letter : LettersOf(m_server.Game, m_player->AccountId)) {
            if (letter->Caption == caption) found.push_back(letter->Description.Str());
        }
        return found;
    }

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(CompetitionAnswersTest, ItsBattlesCountForTheStageOfTheArmyThatFought) {
    ASSERT_GE(PresentStage(), 0);
    const int last = Progress()->Position;
    EXPECT_EQ(last, 1 + std::ssize(Residents(m_server.Game))) << "behind all who will come";
    Fight(/*hasWon=*/true);
    Fight(/*hasWon=*/false);
    Fight(/*hasWon=*/true, /*counts=*/false);
    EXPECT_EQ(Progress()->BattlesPlayed, 2);
    // A win brings 30 points and a loss 10, which makes 40. The third battle was not entered and
    // adds neither points nor a battle.
    EXPECT_EQ(Progress()->Points, 40);
    EXPECT_LE(Progress()->Position, last);
    EXPECT_EQ(Progress(FactionEnum::DARK)->BattlesPlayed, 0);

    const auto request = New<CompetitionRatingsRequest>();
    request->CompetitionId = Present();
    request->StageIndex = PresentStage();
    request->Faction = FactionEnum::LIGHT;
    const auto rating = m_player->Ask(request);
    EXPECT_GT(rating->AccountRatingInfos.Count(), 1) << "residents take part";
    for (const auto& line : rating->AccountRatingInfos) {
        if (line->AccountId == m_player->AccountId) EXPECT_EQ(line->Position, Progress()->Position);
    }
    // The stages of a competition have the indexes 0 to 2, so 3 is the first that must be refused.
    request->StageIndex = 3;
    EXPECT_FALSE(m_player->Ask(request)->Confirm());
}

TEST_F(CompetitionAnswersTest, WhoeverGivesUpStandsBehindAllWhoHaveFought) {
    for (const AliveEnum end : {AliveEnum::SURRENDER, AliveEnum::FLEE}) {
        const Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false);
        // The state is set on the player's own side, since an ordinary loss would bring him
        // points.
        outcome.Result->BaseResult->getSideStatisticsByAccountId(m_player->AccountId)->AliveState = end;
        Fight(outcome);
    }
    EXPECT_EQ(Progress()->BattlesPlayed, 2);
    EXPECT_EQ(Progress()->Points, 0);
    const auto request = New<CompetitionRatingsRequest>();
    request->CompetitionId = Present();
    request->StageIndex = PresentStage();
    request->Faction = FactionEnum::LIGHT;
    // The place equals the number of lines in the rating, which means the last one.
    EXPECT_EQ(Progress()->Position, m_player->Ask(request)->AccountRatingInfos.Count());
}

TEST_F(CompetitionAnswersTest, AFriendWhoGivesUpAtOnceAgainAndAgainMakesNobodyTheFirst) {
    const auto friendOfHis = m_server.Enter();
    // These are sums after each battle. The wins bring 30, 30, 15, 7 and 0 points, so the same
    // short victory over the same opponent soon brings nothing.
    for (const int points : {30, 60, 75, 82, 82}) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/true);
        outcome.Ticks = 10;
        BattleSideStatistics& loser = *outcome.Result->BaseResult->SideStatistics[1];
        loser.AccountId = friendOfHis->AccountId;
        loser.AliveState = AliveEnum::SURRENDER;
        Fight(outcome);
        EXPECT_EQ(Progress()->Points, points);
    }
}

TEST_F(CompetitionAnswersTest, WhoDoesNotComeHasFoughtThatBattleWithoutPoints) {
    EnterCompetition(m_server.Game, m_player->AccountId, "missed");
    // The first battle was entered and counts as fought. The second was not, so the number stays
    // at 1 after both rounds.
    for (const char* const battle : {"missed", "another"}) {
        m_server.Game.Step(
            [&] { CountAbsence(m_server.Game, m_player->AccountId, battle, FactionEnum::LIGHT); });
        EXPECT_EQ(Progress()->BattlesPlayed, 1);
        EXPECT_EQ(Progress()->Points, 0);
    }
}

TEST_F(CompetitionAnswersTest, ABattleCountsForTheStageInWhichItBegan) {
    while (PresentStage() != 0) m_server.Game.Calendar.MoveOn(1h);
    const Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/true);
    // The battle is entered in stage 0 and its outcome comes in stage 1. Fight cannot be used
    // here, because it would do both at the same moment.
    EnterCompetition(m_server.Game, m_player->AccountId, outcome.BattleId);
    while (PresentStage() != 1) m_server.Game.Calendar.MoveOn(1h);
    m_server.Game.TakeOutcome(outcome);
    m_player->Inbox.clear();
    EXPECT_EQ(Progress(0)->BattlesPlayed, 1);
    EXPECT_EQ(Progress(1)->BattlesPlayed, 0);
}

TEST_F(CompetitionAnswersTest, WhoeverHasPointsGetsOnePrizeForHisPlaceWhenTheStageHasEnded) {
    Fight(/*hasWon=*/true);
    EXPECT_THAT(Prizes(), IsEmpty());
    m_server.Game.Calendar.MoveOn(48h);
    EXPECT_THAT(Prizes(), SizeIs(1));
    // Asking again makes the player enter once more, which must not bring a second letter for the
    // same stage.
    EXPECT_THAT(Prizes(), SizeIs(1));
    m_server.Game.Calendar.MoveOn(48h);
    EXPECT_THAT(Prizes(), SizeIs(1)) << "he has not fought in this one";
}

TEST_F(CompetitionAnswersTest, WhoeverHasBeenAwayStandsBehindThoseWhoWereBetterThen) {
    // The stage is looked up now, because Present and PresentStage will give other values once the
    // calendar has moved.
    const auto stage = FindStage(m_server.Game, Present(), PresentStage(), FactionEnum::LIGHT);
    const auto away = m_player;
    Fight(/*hasWon=*/true);
    m_player = m_server.Enter();
    for (int i = 0; i < 10; ++i) Fight(/*hasWon=*/true);
    m_server.Game.Calendar.MoveOn(48h);
    // The place is read when the stage is over but before the long absence, and is compared at the
    // end with what the late letter says.
    const int place = ProgressOf(m_server.Game, away->AccountId, *stage)->Position;
    m_server.Game.Calendar.MoveOn(12 * 24h);
    Fight(/*hasWon=*/true);
    // The newest battle belongs to a stage that is still going on, so there is one letter, for the
    // first place in the old stage.
    EXPECT_THAT(Prizes(), ElementsAre(testing::EndsWith("<1>}")));

    m_player = away;
    EXPECT_THAT(Prizes(), ElementsAre(testing::EndsWith(fmt::format("<{}>}}", place))));
}

TEST_F(CompetitionAnswersTest, EachStageOfEachArmyHasItsOwnBest) {
    std::vector<StageOfArmy> stages;
    for (const FactionEnum army : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        // Three stages for each of two armies make six, all looked up before the clock leaves this
        // competition.
        for (const int index : {0, 1, 2}) stages.push_back(*FindStage(m_server.Game, Present(), index, army));
    }
    m_server.Game.Calendar.MoveOn(6 * 24h);  // all of them are over
    const auto ratingOf = [&](int id, FactionEnum army) {
        return StandingOf(m_server.Game.Accounts.Get(id), army).Rating;
    };
    std::set<std::set<int>> best;
    for (const StageOfArmy& stage : stages) {
        std::set<int> ids;
        for (const auto& line : RatingOf(m_server.Game, stage)) {
            if (line->Position <= 3) ids.insert(line->AccountId);
            if (line->Position == 1)
                EXPECT_GE(ratingOf(line->AccountId, stage.Faction), 200) << "no beginner";
        }
        best.insert(ids);
    }
    // A set keeps equal members once, so its size reaches six only if no two stages share the same
    // leading three.
    EXPECT_THAT(best, SizeIs(stages.size()));
}

TEST_F(CompetitionAnswersTest, WhoPlaysOnKnowsTheNextOneAndHearsHowTheLastOneEnded) {
    const int last = Present(), stage = PresentStage();
    const int next = Described(1)->CompetitionData->CompetitionId;
    Fight(/*hasWon=*/true);
    while (Present() == last) m_server.Game.Calendar.MoveOn(24h);
    EXPECT_EQ(Present(), next);
    // The old competition can still be asked about by its id and keeps its 30 points, while the
    // same stage of the next one starts at 0.
    EXPECT_EQ(Progress(last, stage, FactionEnum::LIGHT)->Points, 30);
    EXPECT_EQ(Progress(next, stage, FactionEnum::LIGHT)->Points, 0);
}

TEST_F(CompetitionAnswersTest, TheFirstBattleOfAStageIsTheOneThatClientsAnnounce) {
    const DateTime first = Described(1)->Stages[0]->StageData->MatchingStartDate;
    // Rounding down to milliseconds can leave the clock a fraction earlier than 90 seconds before
    // the start, but not later. The next step of 60 seconds then leaves half a minute.
    m_server.Game.Calendar.MoveOn(std::chrono::floor<Milliseconds>(first - m_server.Game.Calendar.Now()) -
                                  90s);
    EXPECT_FALSE(Joins());
    m_server.Game.Calendar.MoveOn(60s);
    EXPECT_TRUE(Joins());
    EXPECT_EQ(NextBattleOf(m_server.Game, m_player->AccountId, Present(), FactionEnum::LIGHT), first);
}

TEST_F(CompetitionAnswersTest, WhoPressesAMomentLateStillComesToTheLastBattleOfAStage) {
    const DateTime last = Described(1)->Stages[0]->StageData->MatchingFinishDate;
    m_server.Game.Calendar.MoveOn(std::chrono::floor<Milliseconds>(last - m_server.Game.Calendar.Now()) + 3s);
    EXPECT_TRUE(Joins());
    // Three seconds after the finish joining still works, and at eight seconds it does not.
    m_server.Game.Calendar.MoveOn(5s);
    EXPECT_FALSE(Joins());
}

TEST_F(CompetitionAnswersTest, PlayersJoinInTheMinuteBeforeTheyMeetUntilTheyHaveFoughtAll) {
    int open = 0;
    // Ten tries half a minute apart cover four and a half minutes. Joining is open at 60, 30 and 0
    // seconds before a battle, which makes three.
    for (int i = 0; i < 10; ++i, m_server.Game.Calendar.MoveOn(30s)) open += Joins();
    EXPECT_EQ(open, 3) << "a minute before, half a minute before, and just at the moment";
    while (!Joins()) m_server.Game.Calendar.MoveOn(30s);
    // The loop above stopped at an open moment and the test does not move the clock again, so this
    // refusal is due to the team size and the last one to the ten battles.
    EXPECT_FALSE(Joins(MissionPlayersConfigEnum::C2x2)) << "it consists of duels";
    for (int i = 0; i < 10; ++i) Fight(/*hasWon=*/true);
    EXPECT_FALSE(Joins());
}

}  // namespace
}  // namespace zarn::server
