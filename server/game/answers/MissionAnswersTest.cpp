#include <gmock/gmock.h>

#include "server/battle/Outcome.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/battle/BattleResultMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

class MissionAnswersTest : public testing::Test {
 protected:
    Ref<MissionDescription> Mission(const char* name) {
        const Content& rules = m_server.Game.Rules;
        return rules.Find<MissionDescription>(rules.IdOf<MissionDescription>(name));
    }
    void Win(const char* mission, int stars) {
        Outcome outcome;
        outcome.Mission = Mission(mission);
        outcome.AccountId = m_player->AccountId;
        outcome.HasWon = true;
        outcome.Stars = stars;
        m_server.Game.TakeOutcome(outcome);
    }
    int StarsIn(const char* mission) {
        const Account& account = m_server.Game.Accounts.Get(m_player->AccountId);
        return account.Missions->PveMissionsResult[Mission(mission)];
    }

    TestServer m_server;
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(MissionAnswersTest, TheFirstVictoryOpensTheNextMissionAndTheBestResultStays) {
    Win("tutorial", 2);
    const auto news = m_player->Heard<SetAccountNewPveMissions>();
    ASSERT_TRUE(news);
    EXPECT_THAT(news->NewMission, testing::Contains(Mission("siege")));
    Win("tutorial", 1);
    EXPECT_FALSE(m_player->Heard<SetAccountNewPveMissions>());
    EXPECT_EQ(StarsIn("tutorial"), 2);
    Win("tutorial", 3);
    EXPECT_EQ(StarsIn("tutorial"), 3);
}

TEST_F(MissionAnswersTest, AChapterThatIsBehindADivisionIsClosedToOthers) {
    for (const char* mission : {"tutorial", "siege", "vigil"}) Win(mission, 1);
    const auto join = New<JoinToPveRequest>();
    join->Mission = Mission("exodus");
    m_player->Inbox.clear();
    EXPECT_EQ(m_player->Ask(join)->Status, JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION);
}

}  // namespace
}  // namespace zarn::server
