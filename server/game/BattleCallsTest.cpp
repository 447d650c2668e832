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

    const auto fight = [&](bool hasWon) {
        server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(*player, "duel", hasWon));
        return league(FactionEnum::LIGHT);
    };
    EXPECT_EQ(fight(false), 2);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(league(FactionEnum::DARK), 4);
    EXPECT_EQ(fight(true), 2);
}

}  // namespace
}  // namespace zarn::server
