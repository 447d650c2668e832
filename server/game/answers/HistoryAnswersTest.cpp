#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/game/History.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/history/BattleHistory.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

namespace zarn::server {
namespace {

using testing::SizeIs;

class HistoryAnswersTest : public testing::Test {
 protected:
    std::string Play(const char* mission, bool hasWon = true) {
        const Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, mission, hasWon);
        m_server.Game.TakeOutcome(outcome);
        m_player->Inbox.clear();  // what it has brought
        return outcome.BattleId;
    }
    List<Ref<PublicBattleHistory>> Page(int page,
                                        MissionPlayersConfigEnum players = MissionPlayersConfigEnum::None) {
        const auto request = New<BattleHistoryFilteredListRequest>();
        request->Page = page;
        request->MissionPlayersConfigEnum = players;
        return m_player->Ask(request)->BattleHistories;
    }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(HistoryAnswersTest, BattlesComeInPagesTheNewestFirst) {
    EXPECT_THAT(Page(0), SizeIs(0));
    std::string last;
    for (int i = 0; i < 11; ++i) last = Play("duel", i % 2 == 0);
    Play("team");
    const auto first = Page(0);
    EXPECT_THAT(first, SizeIs(10));
    EXPECT_THAT(Page(1), SizeIs(2));
    EXPECT_THAT(Page(2), SizeIs(0));
    EXPECT_EQ(first[1]->BattleId, last);
    EXPECT_EQ(first[1]->Sides[0]->AliveState, AliveEnum::WIN);
    EXPECT_THAT(Page(0, MissionPlayersConfigEnum::C2x2), SizeIs(1));
    EXPECT_THAT(Page(1, MissionPlayersConfigEnum::C1x1), SizeIs(1));

    const auto request = New<BattleHistoryListRequest>();
    request->FactionFilter = FactionEnum::DARK;
    EXPECT_THAT(m_player->Ask(request)->BattleHistories, SizeIs(0));
    request->FactionFilter = FactionEnum::LIGHT;
    EXPECT_THAT(m_player->Ask(request)->BattleHistories, SizeIs(10));
}

TEST_F(HistoryAnswersTest, ABattleIsStillKnownWhenItsMissionHasGotAnotherId) {
    Play("duel");
    const int id = Page(0)[0]->Description->Id;
    m_server.Game.Kept.Step(
        [&] { m_server.Game.Kept.Edit<KeptHistory>(m_player->AccountId).Battles[0].MissionId = 3; });
    ASSERT_THAT(Page(0), SizeIs(1));
    EXPECT_EQ(Page(0)[0]->Description->Id, id);
}

TEST_F(HistoryAnswersTest, WhoLeftEarlyFindsTheEndOfTheBattle) {
    Outcome early = MakeOutcome<PvpBattleResult>(*m_player, "duel", false);
    early.Result->BaseResult->SideStatistics[1]->AliveState = AliveEnum::OK;
    m_server.Game.TakeOutcome(early);
    Outcome last = MakeOutcome<PvpBattleResult>(*m_server.Enter(), "duel", true);
    last.BattleId = early.BattleId;
    last.Result->BaseResult->SideStatistics[1]->AccountId = m_player->AccountId;
    m_server.Game.TakeOutcome(last);
    m_player->Inbox.clear();
    ASSERT_THAT(Page(0), SizeIs(1));
    EXPECT_EQ(Page(0)[0]->Sides[0]->AliveState, AliveEnum::WIN);
}

TEST_F(HistoryAnswersTest, OnlyTestersSeeTheBattlesOfOthers) {
    const std::string id = Play("duel");
    const auto card = m_player->Ask(New<BattleCardRequest>(id));
    ASSERT_TRUE(card->Confirm());
    EXPECT_EQ(card->BattleCard->Sides[0]->HistorySideStatistics->Activity, 20);

    const auto other = m_server.Enter();
    const auto lookFor = [&](const std::string& battle) {
        return std::pair(other->Ask(New<BattleCardRequest>(battle))->Status,
                         other->Ask(New<BattleHistoryRequest>(battle))->Status);
    };
    EXPECT_EQ(lookFor(id),
              std::pair(+BattleCardAnswer::BATTLE_CARD_NOT_FOUND, +BattleHistoryAnswer::ACCESS_DENIED));
    m_server.Game.HasTesters = true;
    EXPECT_EQ(lookFor(id), std::pair(0, 0));
    EXPECT_EQ(lookFor("none").second, +BattleHistoryAnswer::BATTLE_NOT_FOUND);
}

TEST_F(HistoryAnswersTest, WhoMayWatchAReplayIsOnlineUntilHeIsBack) {
    const auto isOnline = [this] {
        m_player->LoseLine();
        return m_server.Game.IsOnline(m_player->AccountId);
    };
    m_player->MayWatchUntil = Now() + std::chrono::minutes(5);
    EXPECT_TRUE(isOnline());
    m_server.Game.BeginMainScene(*m_player);
    EXPECT_FALSE(isOnline());
}

}  // namespace
}  // namespace zarn::server
