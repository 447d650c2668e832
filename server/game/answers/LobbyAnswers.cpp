#include "server/content/Balance.h"
#include "server/game/LobbyGuests.h"
#include "server/game/TeamMatching.h"
#include "server/game/answers/LobbyRequests.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MapDescription.h"

// How players come into a lobby and leave it, also without a word.

namespace zarn::server {
namespace {

constexpr int kLobbiesOnAPage = 20;
constexpr std::chrono::seconds kLongestAbsence{30};

/// Whether a player finds it in the list and may come in, though nobody has asked him.
bool AdmitsUninvited(const OpenLobby& lobby, int accountId) {
    const Lobby& room = lobby.Room();
    return room.LobbyType == LobbyTypeEnum::LOBBY && room.LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
           !lobby.WasSentAway(accountId);
}

const AnswerTo<CreateLobbyRequest> kCreate([](Player& player, CreateLobbyRequest& request) {
    GameServer& server = player.Server;
    // Whom a battle has just called goes there, and would leave one behind that nobody leads.
    if (OpenLobby::Of(server, player.AccountId) || !player.IsInMainScene)
        return Refusal<CreateLobbyAnswer>(CreateLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY);
    if (!IsPlayedIn(server.Rules, request.LobbyType, request.MultiplayerMissionType, request.PlayersConfig))
        throw ArgumentException("Nobody plays that in a lobby");
    CheckArmy(player, request.SelectedFaction);
    server.LeaveBattle(player.AccountId);  // so that the next one knows what was spent there
    const OpenLobby lobby =
        OpenLobby::Create(server, player.AccountId, request.LobbyType, request.SelectedFaction,
                          request.MultiplayerMissionType, request.PlayersConfig);
    const auto answer = New<CreateLobbyAnswer>();
    answer->Lobby = lobby.Copy();
    return answer;
});

const AnswerTo<GetLobbyListRequest> kList([](Player& player, GetLobbyListRequest& request) {
    const auto fits = [&](const OpenLobby& lobby) {
        const Lobby& room = lobby.Room();
        const bool hasMode = request.MultiplayerMissionType == MultiplayerMissionTypeEnum::NONE ||
                             (request.MultiplayerMissionType == room.MultiplayerMissionType &&
                              request.PlayerConfig == room.PlayersConfig);
        const bool hasMap =
            !request.MapDescription ||
            (room.MissionDescription && room.MissionDescription->Map->Id == request.MapDescription->Id);
        return AdmitsUninvited(lobby, player.AccountId) && hasMode && hasMap;
    };
    const auto answer = New<GetLobbyListAnswer>();
    answer->Lobbies.Clear();
    int toSkip = std::max(0, request.PageIndex) * kLobbiesOnAPage;
    for (const int id : player.Server.Kept.All<KeptLobby>()) {
        const OpenLobby lobby(player.Server, id);
        if (!fits(lobby) || toSkip-- > 0) continue;
        answer->Lobbies.Add(lobby.Info());
        if (answer->Lobbies.Count() == kLobbiesOnAPage) break;
    }
    return answer;
});

/// Two leaders may accept each other's invitations at once. The guest, who is heard first, leaves his own
/// lobby now: so the host may not come there any more.
void KeepHostInHisLobby(GameServer& server, int guest, const OpenLobby& lobbyOfHost) {
    OpenLobby own(server, OpenLobby::Of(server, guest));
    const int host = lobbyOfHost.Room().LeaderAccountId;
    if (own.IsLedBy(guest) && own.IsInvited(host) && !own.Has(host)) own.Exclude(host);
}

const AnswerTo<JoinToLobbyRequest> kJoin([](Player& player, JoinToLobbyRequest& request) -> Ref<Message> {
    using Answer = JoinToLobbyAnswer;
    GameServer& server = player.Server;
    if (!server.Kept.Find<KeptLobby>(request.LobbyId)) return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
    OpenLobby lobby(server, request.LobbyId);
    const bool isInvited = lobby.IsInvited(player.AccountId);
    // Nobody learns of a lobby that is closed to him.
    if (!isInvited && !AdmitsUninvited(lobby, player.AccountId))
        return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
    const auto refuse = [&](int status) {
        // So that the leader can ask him again.
        if (isInvited && !lobby.Has(player.AccountId)) lobby.Decline(player.AccountId);
        return Refusal<Answer>(status);
    };
    // Whom a battle has just called goes there.
    if (lobby.IsQueued() || !player.IsInMainScene) return refuse(Answer::MATCHING_STARTED);
    CheckArmy(player, request.SelectedFaction);
    const bool hasRoom =
        isInvited ? MakeRoomForInvited(lobby, player.AccountId) : lobby.MakeRoomFor(player.AccountId);
    if (!hasRoom) return refuse(Answer::LOBBY_IS_FULL);
    // The last reason, so that nobody leaves his lobby for one that does not take him.
    if (OpenLobby::Of(server, player.AccountId)) {
        KeepHostInHisLobby(server, player.AccountId, lobby);
        return Refusal<Answer>(Answer::PARTICIPATES_IN_OTHER_LOBBY);
    }
    server.LeaveBattle(player.AccountId);
    lobby.Join(player.AccountId, request.SelectedFaction);
    const auto answer = New<Answer>();
    answer->Lobby = lobby.Copy();
    return answer;
});

const AnswerTo<LobbyQuitRequest> kQuit([](Player& player, LobbyQuitRequest& request) {
    using Answer = LobbyQuitAnswer;
    std::optional<OpenLobby> lobby = LobbyOf(player, request.LobbyId);
    // Whom a battle has called cannot leave any more.
    if (!lobby)
        return Refusal<Answer>(player.IsInMainScene ? Answer::LOBBY_NOT_FOUND : Answer::MATCHING_STARTED);
    lobby->Leave(player.AccountId);
    return New<Answer>();
});

/// Without its leader a lobby is over after a while.
void EndAbandoned(GameServer& server) {
    const DateTime now = server.Calendar.Now();
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& lobby = *server.Kept.Find<KeptLobby>(id);
        const Player* const leader = server.PlayerOf(lobby.Room->LeaderAccountId);
        if (server.Accounts.IsResident(lobby.Room->LeaderAccountId) || (leader && leader->IsConnected())) {
            if (now - lobby.LeaderSeen > kLongestAbsence / 3)
                server.Kept.Edit<KeptLobby>(id).LeaderSeen = now;
        } else if (now - lobby.LeaderSeen > kLongestAbsence) {
            OpenLobby(server, id).End(LobbyDisposeReasonEnum::LEADER_BECAME_OFFLINE);
        }
    }
}

/// Who has gone without a word keeps no seat, or the others would wait for him. When he is back he reads it.
void SendAwayAbsent(GameServer& server) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        const Lobby& room = *server.Kept.Find<KeptLobby>(id)->Room;
        for (const Ref<InviteSlot>& slot : room.InviteSlots) {
            const int accountId = slot->LobbyPlayerSlotInfo->AccountId;
            const Player* const member = server.PlayerOf(accountId);
            if (slot->PlayerInviteStatus != LobbyPlayerInviteStatusEnum::ACCEPTED ||
                accountId == room.LeaderAccountId || !member || member->Absence() <= kLongestAbsence)
                continue;
            OpenLobby(server, id).Leave(accountId);
            server.Tell(accountId, New<LobbyDisposedNotification>(LobbyDisposeReasonEnum::EXCLUDED));
            break;
        }
    }
}

void LeaveLobby(GameServer& server, int accountId) {
    if (const int id = OpenLobby::Of(server, accountId)) OpenLobby(server, id).Leave(accountId);
}

/// A client that has just begun knows of no lobby, and of no invitation. Whoever leads one may ask him again.
void BeginWithoutLobby(GameServer& server, Account& account) {
    LeaveLobby(server, account.Id);
    for (const int id : server.Kept.All<KeptLobby>()) OpenLobby(server, id).Forget(account.Id);
}

/// The modes that are played so, each with its numbers of players.
LobbyConfiguration::BattleTypes LobbyModesFor(const Content& rules, auto isPlayed) {
    LobbyConfiguration::BattleTypes modes{Present};
    for (const Ref<BattleType>& type : rules.All<BattleType>()) {
        if (!isPlayed(*type)) continue;
        auto* players = modes.Find(type->MultiplayerMissionType);
        if (!players)
            players = &modes.Add(type->MultiplayerMissionType, List<MissionPlayersConfigEnum>(Present));
        if (std::ranges::count(*players, type->PlayersConfig) == 0) players->Add(type->PlayersConfig);
    }
    return modes;
}

void ConfigureLobbies(GameServer& server, UserConfiguration& configuration) {
    const Content& rules = server.Rules;
    const auto isForLobbies = [&](const BattleType& type) {
        return IsPlayedIn(rules, LobbyTypeEnum::LOBBY, type.MultiplayerMissionType, type.PlayersConfig);
    };
    configuration.LobbyConfiguration =
        New<LobbyConfiguration>(rules.Balance().Teams.RatingSpread, LobbyModesFor(rules, &IsTeamMode),
                                LobbyModesFor(rules, isForLobbies));
    configuration.GroupMatchingConfiguration = MatchingTimes(server);
}

const Feature kLobbies({
    .Packs = {FeaturePackEffectEnum::Lobby, FeaturePackEffectEnum::PvPTeamLight,
              FeaturePackEffectEnum::PvPTeamDark},
    .Switches = {CommonFeature::LOBBY_SPECTATOR},
    .OnLogon = &BeginWithoutLobby,
    .Configure = &ConfigureLobbies,
    .OnLeave = &LeaveLobby,
    .OnBeat =
        [](GameServer& server) {
            EndAbandoned(server);
            SendAwayAbsent(server);
            AnswerInvitations(server);
            JoinOpenLobbies(server);
            MatchTeams(server);
        },
});

}  // namespace
}  // namespace zarn::server
