#include "server/game/BattleCalls.h"

#include <gtest/gtest.h>

#include "server/game/Ladder.h"
#include "server/testing/TestOutcome.h"

namespace zarn::server {
namespace {

TEST(BattleCalls, BotsPlayAsThePlayersDivisionTellsAndMilderAfterTwoDefeats) {
    TestServer server;
    const auto player = server.Enter();
    const auto league = [&](FactionEnum faction) {
        return EntrantOf(server.Game, player->AccountId, faction).League;
    };
    EXPECT_EQ(league(FactionEnum::LIGHT), 2);
    server.Game.Step([&] { ChangeRating(server.Game, player->AccountId, FactionEnum::DARK, 700); });
    EXPECT_EQ(league(FactionEnum::LIGHT), 2);
    EXPECT_EQ(league(FactionEnum::DARK), 5);

    const auto fight = [&](bool hasWon, int seconds = 600) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        outcome.Ticks = outcome.Result->BaseResult->Duration = 10 * seconds;
        server.Game.TakeOutcome(outcome);
        return league(FactionEnum::LIGHT);
    };
    for (int i = 0; i < 2; ++i) EXPECT_EQ(fight(false, 20), 2) << "he has not even tried";
    EXPECT_EQ(fight(false), 2);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(league(FactionEnum::DARK), 5);
    const auto train = [&](bool hasWon) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        outcome.IsTraining = true;
        server.Game.TakeOutcome(outcome);
        return league(FactionEnum::LIGHT);
    };
    EXPECT_EQ(train(true), 1);
    EXPECT_EQ(fight(true), 2);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(train(false), 2);
}

TEST(BattleCalls, BotsPlayBetterAfterEachTwoEasyVictoriesUntilTheNextDefeat) {
    TestServer server;
    const auto player = server.Enter();
    const auto league = [&](FactionEnum faction) {
        return EntrantOf(server.Game, player->AccountId, faction).League;
    };
    const auto fight = [&](bool hasWon, int soldiersLost, int buildingsLost = 0) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        HistorySideStatistics& deeds = *outcome.Statistics->HistorySideStatistics;
        deeds.UnitsKilled = 20;
        deeds.UnitsLost = static_cast<std::int16_t>(soldiersLost);
        deeds.BuLost = static_cast<std::int16_t>(buildingsLost);
        server.Game.TakeOutcome(outcome);
        server.Game.Step([&] {  // so that he stays in the first division
            const int rating = StandingOf(player->Account(), FactionEnum::LIGHT).Rating;
            ChangeRating(server.Game, player->AccountId, FactionEnum::LIGHT, -rating);
        });
        return league(FactionEnum::LIGHT);
    };
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 15), 2);
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 4, 1), 2);
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 4), 3);
    EXPECT_EQ(league(FactionEnum::DARK), 2);
    EXPECT_EQ(fight(true, 15), 3);
    for (const int expected : {3, 4, 4, 5, 5, 5}) EXPECT_EQ(fight(true, 4), expected);
    EXPECT_EQ(fight(false, 20), 2);
}

}  // namespace
}  // namespace zarn::server
