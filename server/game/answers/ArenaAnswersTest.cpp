/*
 * Tests the way into the arena, its prizes and its adverts against a test server whose calendar
 * can be moved. Requests go through the fixture's player, while points are granted straight to the
 * purse. Prizes are counted in the account on the server, so a test can tell what has happened
 * before the client asks for it.
 */
#include <gmock/gmock.h>

#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn::server {
namespace {

constexpr int kLightPoints = Currency::ID_ARENA_POINTS_LIGHT;

class ArenaAnswersTest : public testing::Test {
 protected:
    // Empties the inbox first, so that what is heard afterwards comes from this request.
    template <class Request>
    auto Ask(const Ref<Request>& request) {
        m_player->Inbox.clear();
        return m_player->Ask(request);
    }
    int JoinArena() {
        const auto join = New<JoinToPvpRequest>();
        join->FactionId = FactionEnum::LIGHT;
        join->MissionType = MultiplayerMissionTypeEnum::ADVENTURE;
        join->Players = MissionPlayersConfigEnum::C1x1x1;
        return Ask(join)->Status;
    }
    Ref<JoinToPveAnswer> JoinTutorial() {
        const auto join = New<JoinToPveRequest>();
        join->Mission =
            Rules().Find<MissionDescription>(Rules().IdOf<MissionDescription>("arena_lesson_dark"));
        return Ask(join);
    }
    const Content& Rules() const { return m_server.Game.Rules; }

    int ScaleId() const { return Rules().IdOf<PrizeScaleType>("LightArena"); }
    /// As the client gets it when it asks whether there are new ones.
    Ref<AccountPrizeScale> Refreshed() {
        // This is a real request, so it may itself renew the scale; Taken only looks.
        const auto request = New<RefreshQuestRequest>();
        request->PrizeScaleId = {ScaleId()};
        return Ask(request)->PrizeScaleById[ScaleId()];
    }
    // Counts the steps already rewarded in the stored account, which must have the scale.
    int Taken() {
        const auto& steps =
            m_server.Game.Accounts.Get(m_player->AccountId).Quests->PrizeScaleById[ScaleId()]->Quests;
        return static_cast<int>(std::ranges::count(steps, QuestStateEnum::STATE_REWARD_TAKEN,
                                                   [](const auto& step) { return step->State; }));
    }
    // The counter gives each grant a text of its own, "test/1", then "test/2".
    void GivePoints(int amount) {
        m_server.Game.Step(
            [&] { m_player->Purse().Grant(kLightPoints, amount, fmt::format("test/{}", ++m_gifts)); });
    }

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
    int m_gifts = 0;
};

// The arena is closed until the tutorial is won, and the tutorial is closed afterwards. In
// between, the profile must not list the tutorial, since a client would take it for done.
TEST_F(ArenaAnswersTest, TheTutorialComesFirstAndIsWonOnce) {
    EXPECT_EQ(JoinArena(), JoinToPvpAnswer::STATUS_ARENA_TUTORIAL_NOT_COMPLETE);
    EXPECT_TRUE(JoinTutorial()->Confirm());
    for (const auto& [mission, stars] :
         Ask(New<OnlineProfileRequest>())->UserConfiguration->Account->Missions->PveMissionsResult)
        EXPECT_NE(mission->BattleType->Id, BattleType::ARENA_TUTORIAL) << mission->Gai;

    m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "arena_lesson_dark", 1));
    EXPECT_EQ(JoinTutorial()->Status, JoinToPveAnswer::STATUS_ARENA_TUTORIAL_ALREADY_COMPLETE);
    EXPECT_TRUE(JoinArena() == JoinToPvpAnswer().Status);
    EXPECT_TRUE(m_server.Game.Matching.IsWaiting(*m_player));
}

TEST_F(ArenaAnswersTest, PointsBringEachPrizeOnceUntilThereAreNewOnes) {
    // The second prize needs exactly 50 points: 49 bring one prize here, and 50 bring two at the
    // end of the test.
    GivePoints(49);
    EXPECT_EQ(Taken(), 1);
    EXPECT_EQ(m_player->Heard<SetAccountQuests>()->AccountPrizeSteps.Count(), 1);
    // The purse now holds 149, which reaches three more prizes; the first is not given again.
    GivePoints(100);
    EXPECT_EQ(Taken(), 4);
    const DateTime start = Refreshed()->StartDate;
    // Asking again within the same day renews nothing.
    EXPECT_EQ(Taken(), 4);

    // Twelve hours are enough to carry the test's clock into the next day, so the scale starts one
    // day later, with no prizes taken and no points.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(12));
    EXPECT_EQ(Refreshed()->StartDate, start + Calendar::kDay);
    EXPECT_EQ(Taken(), 0);
    EXPECT_EQ(m_player->Purse().Amount(kLightPoints), 0);
    GivePoints(20);
    EXPECT_EQ(Taken(), 1);

    // This time nobody refreshes before the grant, so the grant itself has to renew the scale. The
    // 20 points of the day before lapse and the purse holds 50, not 70.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    GivePoints(50);
    EXPECT_EQ(Taken(), 2) << "the day before is over, whether the client has noticed or not";
    EXPECT_EQ(m_player->Purse().Amount(kLightPoints), 50);
    // The refresh that follows finds the scale already renewed and must not take the prizes or the
    // day back.
    EXPECT_EQ(Refreshed()->StartDate, start + 2 * Calendar::kDay);
    EXPECT_EQ(Taken(), 2);
}

TEST_F(ArenaAnswersTest, AnAdvertBringsPointsAndThenAPauseThatEndsWithTheDay) {
    Calendar& calendar = m_server.Game.Calendar;
    const auto pass = [&](TimeSpan time) { calendar.MoveOn(std::chrono::duration_cast<Milliseconds>(time)); };
    // Leaves two minutes of the day, so that the three minutes passed below end one minute into
    // the next.
    pass(calendar.Tomorrow() - calendar.Now() - std::chrono::minutes(2));
    const auto shown = New<AdsShownRequest>();
    shown->AdsType = AdsType::ARENA_POINTS_LIGHT;
    EXPECT_TRUE(Ask(shown)->Confirm());
    EXPECT_EQ(m_player->Purse().Amount(kLightPoints), 15);
    // The advert is paused now, and a refused request must not add points.
    EXPECT_FALSE(Ask(shown)->Confirm());
    EXPECT_EQ(m_player->Purse().Amount(kLightPoints), 15);
    pass(std::chrono::minutes(3));
    EXPECT_TRUE(Ask(shown)->Confirm());
}

}  // namespace
}  // namespace zarn::server
