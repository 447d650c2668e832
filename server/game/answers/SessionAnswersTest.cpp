#include <gtest/gtest.h>

#include "server/game/Lobbies.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::server {
namespace {

using Cancellation = MatchingCancellationNotification;

class SessionAnswers : public testing::Test {
 protected:
    /// The cause for which he then hears that no opponents are looked for any more.
    int CauseAfterPauseOf(const std::shared_ptr<DirectPlayer>& player) {
        Server.Game.Answer(*player, *New<ClientPausedNotification>());
        const auto cancellation = Player->Heard<Cancellation>();
        return cancellation ? cancellation->Cause : -1;
    }

    TestServer Server;
    std::shared_ptr<DirectPlayer> Player = Server.Enter(), Other = Server.Enter();
};

TEST_F(SessionAnswers, WhoIsAwayIsNotCalledToABattle) {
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
        team.StandUp(Other->AccountId);
        team.Queue({});
    });
    EXPECT_EQ(CauseAfterPauseOf(Other), -1);
    EXPECT_EQ(CauseAfterPauseOf(Player), Cancellation::CANCEL_CLIENT_PAUSE);
    const int team = OpenLobby::Of(Server.Game, Player->AccountId);
    EXPECT_FALSE(Server.Game.Kept.Find<KeptLobby>(team)->IsQueued);
}

}  // namespace
}  // namespace zarn::server
