#include "server/game/BotStrength.h"

#include <gtest/gtest.h>

#include "server/game/Ladder.h"
#include "server/testing/TestOutcome.h"

namespace zarn::server {
namespace {

class BotStrengthTest : public testing::Test {
 protected:
    /// Says how well bots play in the next duel.
    int LeagueAfter(const char* mission, bool hasWon, int unitsKilled) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, mission, hasWon);
        outcome.Statistics->HistorySideStatistics->UnitsKilled = static_cast<std::int16_t>(unitsKilled);
        m_server.Game.TakeOutcome(outcome);
        ChangeRatingTo(0);
        return Strength().League;
    }
    void ChangeRatingTo(int rating) {
        const Account& account = m_server.Game.Accounts.Get(m_player->AccountId);
        const int present = StandingOf(account, FactionEnum::LIGHT).Rating;
        m_server.Game.Step(
            [&] { ChangeRating(m_server.Game, m_player->AccountId, FactionEnum::LIGHT, rating - present); });
    }
    BotStrength Strength() {
        return BotStrengthFor(m_server.Game, m_player->AccountId, FactionEnum::LIGHT,
                              MultiplayerMissionTypeEnum::PVP);
    }

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(BotStrengthTest, AnEveningInTheArenaDoesNotMakeDuelsEasyAgain) {
    LeagueAfter("duel", /*hasWon=*/true, 20);
    EXPECT_EQ(LeagueAfter("duel", /*hasWon=*/true, 20), 3);
    for (int i = 0; i < 60; ++i) ASSERT_EQ(LeagueAfter("arena", /*hasWon=*/i % 3 == 0, 20), 3);
}

TEST_F(BotStrengthTest, WhereNobodyWasBeatenTheVictoryWasNoEasyOne) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(LeagueAfter("duel", /*hasWon=*/true, 0), 2);
}

TEST_F(BotStrengthTest, ADefeatLeadsAStepBackAlsoAfterAPromotion) {
    for (int i = 0; i < 14; ++i) LeagueAfter("duel", /*hasWon=*/true, 20);
    ChangeRatingTo(700);
    EXPECT_EQ(Strength().League, 6);
    m_server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false));
    EXPECT_EQ(Strength().League, 5);
    EXPECT_TRUE(Strength().AreArmiesGrown);
}

}  // namespace
}  // namespace zarn::server
