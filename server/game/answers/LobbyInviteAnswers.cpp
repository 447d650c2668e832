#include "server/game/Ladder.h"
#include "server/game/account/Packs.h"
#include "server/game/answers/LobbyRequests.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"

// Whom a leader asks into his lobby, and whom he sends away.

namespace zarn::server {
namespace {

/// Who is in a battle, or watches one, would get an invitation when it means nothing any more. So would who
/// waits for one: until then his client shows him none.
bool CanBeAsked(GameServer& server, int accountId) {
    if (server.Accounts.IsResident(accountId)) return true;
    const Player* const guest = server.PlayerOf(accountId);
    if (!guest || !guest->IsInMainScene || guest->IsCut() || server.Matching.IsWaiting(*guest)) return false;
    const int own = OpenLobby::Of(server, accountId);
    return !own || !server.Kept.Find<KeptLobby>(own)->IsQueued;
}

/// Whether that part of the game is open to the guest: else he would not be shown the invitation.
bool HasOpened(GameServer& server, int accountId, LobbyTypeEnum lobby) {
    if (server.Accounts.IsResident(accountId)) return true;
    const Account& guest = server.Accounts.Get(accountId);
    const auto has = [&](FeaturePackEffectEnum pack) { return !IsAheadOnTrack(server, guest, pack); };
    return lobby == LobbyTypeEnum::TEAM
               ? has(FeaturePackEffectEnum::PvPTeamLight) || has(FeaturePackEffectEnum::PvPTeamDark)
               : has(FeaturePackEffectEnum::Lobby);
}

const ChangeByLeader<InviteToLobbyRequest> kInvite([](Player& player, OpenLobby& lobby,
                                                      InviteToLobbyRequest& request) -> int {
    using Answer = InviteToLobbyAnswer;
    GameServer& server = player.Server;
    if (lobby.Has(request.AccountId)) {
        // He was quicker. The leader waits for the news.
        lobby.TellInvited();
        return kDone;
    }
    if (!CanBeAsked(server, request.AccountId)) return Answer::INVITE_OFFLINE;
    if (!HasOpened(server, request.AccountId, lobby.Room().LobbyType))
        return Answer::NOT_AVAILABLE_BY_PROGRESS;
    if (!MakeRoomForInvited(lobby, request.AccountId)) return Answer::LOBBY_IS_FULL;
    lobby.Invite(request.AccountId);
    return kDone;
});

const ChangeByLeader<ExcludeFromLobbyRequest> kExclude([](Player& player, OpenLobby& lobby,
                                                          ExcludeFromLobbyRequest& request) {
    if (request.AccountId == player.AccountId || !lobby.IsInvited(request.AccountId))
        throw ArgumentException("There is nobody to exclude");
    lobby.Exclude(request.AccountId);
    return kDone;
});

const AnswerTo<LobbyInviteDeclineRequest> kDecline([](Player& player, LobbyInviteDeclineRequest& request) {
    using Answer = LobbyInviteDeclineAnswer;
    GameServer& server = player.Server;
    if (!server.Kept.Find<KeptLobby>(request.LobbyId)) return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
    OpenLobby lobby(server, request.LobbyId);
    if (!lobby.IsInvited(player.AccountId) || lobby.Has(player.AccountId))
        return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
    if (request.IgnoreInvites)
        server.Kept.Edit<KeptUnwantedInvites>(player.AccountId).From.push_back(lobby.Room().LeaderAccountId);
    lobby.Decline(player.AccountId);
    return New<Answer>();
});

}  // namespace
}  // namespace zarn::server
