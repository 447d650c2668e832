/*
 * Tests what a pause does to a search for opponents, and that damaged records in the store do not
 * keep a player out. The pause tests share one server with two players and listen at the first of
 * them, whoever pauses. The damage tests close the game, change the database file directly and
 * open a new game on it, so that what is read comes from the file.
 */
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/testing/DamagedBytes.h"
#include "platform/testing/TestFolder.h"
#include "server/game/BattleCalls.h"
#include "server/game/Lobbies.h"
#include "server/testing/TestOutcome.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::server {
namespace {

using Cancellation = MatchingCancellationNotification;

class SessionAnswers : public testing::Test {
 protected:
    /// The cause for which he then hears that no opponents are looked for any more.
    int CauseAfterPauseOf(const std::shared_ptr<DirectPlayer>& player) {
        // Whoever pauses, the answer is looked for at Player, so a pause of Other shows whether
        // Player's own search is touched. The result is -1 when he heard of no cancellation.
        Server.Game.Answer(*player, *New<ClientPausedNotification>());
        const auto cancellation = Player->Heard<Cancellation>();
        return cancellation ? cancellation->Cause : -1;
    }

    TestServer Server;
    // Members are built in the order of their declaration, so Server has to stand above the
    // players who enter it.
    std::shared_ptr<DirectPlayer> Player = Server.Enter(), Other = Server.Enter();
};

TEST_F(SessionAnswers, WhoIsAwayIsNotCalledToABattle) {
    // Nothing is being searched for yet, so this pause must cancel nothing.
    EXPECT_EQ(CauseAfterPauseOf(Player), -1);
    const auto duel = New<JoinToPvpRequest>();
    duel->FactionId = FactionEnum::LIGHT;
    duel->MissionType = MultiplayerMissionTypeEnum::PVP;
    ASSERT_TRUE(Player->Ask(duel)->Confirm());
    EXPECT_EQ(CauseAfterPauseOf(Other), -1);
    EXPECT_EQ(CauseAfterPauseOf(Player), Cancellation::CANCEL_CLIENT_PAUSE);
    EXPECT_FALSE(Server.Game.Matching.IsWaiting(*Player));
}

TEST_F(SessionAnswers, AQueuedTeamWaitsForNobodyWhoIsAwayFromHisSeat) {
    Server.Game.Step([&] {
        OpenLobby team =
            OpenLobby::Create(Server.Game, Player->AccountId, LobbyTypeEnum::TEAM, FactionEnum::LIGHT,
                              MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2);
        team.Join(Other->AccountId, FactionEnum::LIGHT);
        // Other stays a member of the lobby but has no seat. The handler therefore finds the lobby
        // for him and still must leave its queue alone.
        team.StandUp(Other->AccountId);
        team.Queue({});
    });
    EXPECT_EQ(CauseAfterPauseOf(Other), -1);
    // Player has a seat, so his pause takes the whole team out of the queue.
    EXPECT_EQ(CauseAfterPauseOf(Player), Cancellation::CANCEL_CLIENT_PAUSE);
    const int team = OpenLobby::Of(Server.Game, Player->AccountId);
    EXPECT_FALSE(Server.Game.Kept.Find<KeptLobby>(team)->IsQueued);
}

/// All that is kept of the account, one after the other, then all of it with blocks that are overwritten,
/// lost or repeated, and some parts of the account itself.
TEST(DamagedAccount, ComesInAndHasANewDayWithoutWhatIsDamaged) {
    const TestLog log;
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "servers.db";
    // Each call opens its own store and server on the file and closes both on return, so the edits
    // between calls happen while no game holds the data. An id of 0 registers an account and hands
    // its id back through the reference; later calls come in with that same account. The result is
    // false if the profile is refused or belongs to another id, which would otherwise hide that a
    // new account had taken its place.
    const auto playOverMidnight = [&](int& accountId) {
        Store kept(file);
        GameServer game(Content::Standard(), kept, nullptr, nullptr);
        if (accountId == 0) game.Step([&] { accountId = game.Accounts.Register().Id; });
        const auto player = std::make_shared<DirectPlayer>(game, net::Bytes());
        player->AccountId = accountId;
        game.Enter(player);
        const auto answer = player->Ask(New<OnlineProfileRequest>());
        if (!answer || !answer->Confirm() || answer->UserConfiguration->Account->Id != accountId)
            return false;
        // The won duel and the new day make the game work with the damaged records after the
        // login, where reading the profile alone might not touch them.
        game.TakeOutcome(MakeOutcome<PvpBattleResult>(*player, "duel", /*hasWon=*/true));
        game.Calendar.MoveOn(std::chrono::hours(24));
        return player->Ask(New<EntranceUpdateRequest>())->Confirm();
    };
    int accountId = 0;
    ASSERT_TRUE(playOverMidnight(accountId));
    std::map<std::string, std::string> bodies;
    // The account's own record is left out here, because its parts are damaged one at a time
    // further down.
    Database(file).Run("SELECT shelf, body FROM things WHERE id = ? AND shelf != 'accounts'", {accountId},
                       [&](const Database::Row& row) { bodies[row.Text(0)] = row.Text(1); });
    // With no records the loops below would pass without testing anything.
    EXPECT_GT(bodies.size(), 3);
    const auto keep = [&](const std::string& shelf, const std::string& body) {
        Database(file).Run("UPDATE things SET body = ? WHERE id = ? AND shelf = ?", {body, accountId, shelf});
    };
    for (const auto& [shelf, body] : bodies) {
        // This is valid JSON of a wrong shape, so parsing succeeds and the reader has to cope with
        // the content. One shelf is damaged at a time and then gets its saved body back.
        keep(shelf, "[\"damaged\"]");
        EXPECT_TRUE(playOverMidnight(accountId)) << shelf;
        keep(shelf, body);
    }
    // The fixed seed gives the same sequence of numbers in each run, so a failing attempt can be
    // repeated.
    std::mt19937 random(11);
    for (int attempt = 0; attempt < 6; ++attempt) {
        for (const auto& [shelf, body] : bodies) {
            // Damage starts from the saved body, so it does not add up from one attempt to the
            // next. Within an attempt all the shelves are damaged together.
            std::string damaged = body;
            DamageBlock(damaged, random);
            keep(shelf, damaged);
        }
        EXPECT_TRUE(playOverMidnight(accountId)) << attempt;
    }
    // The other shelves are whole again before the account is damaged, so a failure below points
    // to the named part.
    for (const auto& [shelf, body] : bodies) keep(shelf, body);

    std::string whole;
    Database(file).Run("SELECT body FROM things WHERE id = ? AND shelf = 'accounts'", {accountId},
                       [&](const Database::Row& row) { whole = row.Text(0); });
    for (const char* part : {"Id", "Units", "Scrolls", "Balance", "AccountLightFactionInfo"}) {
        nlohmann::json account = nlohmann::json::parse(whole);
        // Assigning to a missing key would just add it, and the test would pass without having
        // damaged anything.
        ASSERT_TRUE(account["State"].contains(part)) << part;
        account["State"][part] = "damaged";
        keep("accounts", account.dump());
        EXPECT_TRUE(playOverMidnight(accountId)) << part;
    }
}

TEST(DamagedAccount, OfResidentsAndTheirClansKeepsNobodyElseOut) {
    const TestLog log;
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "servers.db";
    int accountId = 0;
    // The first round registers the account and plays with whole records; the second damages them
    // before the store is opened again. The id outlives the round, so the same player comes back.
    for (const bool isDamaged : {false, true}) {
        if (isDamaged)
            Database(file).Run(
                "UPDATE things SET body = '[' WHERE shelf = 'clans' OR (shelf = 'accounts' AND id IN "
                "(SELECT id FROM things WHERE shelf = 'residents' AND id % 2 = 0))");
        Store kept(file);
        GameServer game(Content::Standard(), kept, nullptr, nullptr);
        if (accountId == 0) game.Step([&] { accountId = game.Accounts.Register().Id; });
        const auto player = std::make_shared<DirectPlayer>(game, net::Bytes());
        player->AccountId = accountId;
        game.Enter(player);
        EXPECT_TRUE(player->Ask(New<OnlineProfileRequest>())->Confirm());
        const Ref<MissionDescription> duel =
            game.Rules.Find<MissionDescription>(game.Rules.IdOf<MissionDescription>("duel"));
        // The list starts with the player alone, so a size of 2 means that AddResidents still
        // found him an opponent.
        std::vector entrants{EntrantOf(game, accountId, FactionEnum::LIGHT, duel->MultiplayerMissionType)};
        AddResidents(game, *duel, entrants);
        EXPECT_EQ(entrants.size(), 2);
    }
}

}  // namespace
}  // namespace zarn::server
