#include "server/content/Balance.h"
#include "server/game/Ladder.h"
#include "server/game/Lobbies.h"
#include "server/game/LobbyGuests.h"
#include "server/game/TeamMatching.h"
#include "server/game/TestersBattles.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

constexpr int kLobbiesOnAPage = 20;
constexpr std::chrono::seconds kLongestAbsence{30};

// Who may do what

bool IsOffered(const Content& rules, LobbyTypeEnum lobby, MultiplayerMissionTypeEnum mode,
               MissionPlayersConfigEnum players) {
    const bool fits = lobby == LobbyTypeEnum::LOBBY ||
                      (lobby == LobbyTypeEnum::TEAM && players != MissionPlayersConfigEnum::C1x1);
    return mode == MultiplayerMissionTypeEnum::PVP && fits && !MissionsOf(rules, mode, players).empty();
}

void CheckArmy(Player& player, FactionEnum army) {
    if (!MayLead(player.Server, player.Account(), army))
        throw ArgumentException(fmt::format("The player may not lead the army {}", army));
}

/// Whether a player finds it in the list and may come in, though nobody has asked him.
bool AdmitsUninvited(const OpenLobby& lobby, int accountId) {
    const Lobby& room = lobby.Room();
    return room.LobbyType == LobbyTypeEnum::LOBBY && room.LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
           !lobby.WasSentAway(accountId);
}

/// Of the invited the first who comes gets the seat. In a lobby the others can watch.
bool HasRoomForInvited(OpenLobby& lobby, int accountId) {
    return lobby.MakeRoomFor(accountId) || lobby.HasFreeSeat() ||
           lobby.Room().LobbyType != LobbyTypeEnum::TEAM;
}

/// The lobby of a request, if the player is in it.
template <class Request>
std::optional<OpenLobby> LobbyOf(const Player& player, const Request& request) {
    if (OpenLobby::Of(player.Server, player.AccountId) != request.LobbyId || !request.LobbyId) return {};
    return OpenLobby(player.Server, request.LobbyId);
}

/// Answers a request that changes a lobby: only who is in it may ask, and for some things only its leader.
template <class Request, bool kOnlyByLeader>
struct Change {
    using Answer = typename Request::Answer;
    static_assert(
        !kOnlyByLeader || requires { Answer::NOT_ENOUGH_RIGHTS; },
        "Its answer cannot refuse whoever is not the leader");

    /// The function gives the status of the answer, or nothing where that comes later.
    explicit Change(std::function<std::optional<int>(Player&, OpenLobby&, Request&)> change)
        : m_answer([=](Player& player, Request& request) -> Ref<Message> {
              std::optional<OpenLobby> lobby = LobbyOf(player, request);
              if (!lobby) return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
              if constexpr (kOnlyByLeader) {
                  if (!lobby->IsLedBy(player.AccountId)) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHTS);
              }
              const std::optional<int> status = change(player, *lobby, request);
              return status ? Refusal<Answer>(*status) : nullptr;
          }) {}

 private:
    const AnswerTo<Request> m_answer;
};
template <class Request>
using ChangeByAnybody = Change<Request, false>;
template <class Request>
using ChangeByLeader = Change<Request, true>;

constexpr int kDone = 0;

// In and out

const AnswerTo<CreateLobbyRequest> kCreate([](Player& player, CreateLobbyRequest& request) {
    GameServer& server = player.Server;
    // Whom a battle has just called goes there, and would leave one behind that nobody leads.
    if (OpenLobby::Of(server, player.AccountId) || !player.IsInMainScene)
        return Refusal<CreateLobbyAnswer>(CreateLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY);
    if (!IsOffered(server.Rules, request.LobbyType, request.MultiplayerMissionType, request.PlayersConfig))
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
        isInvited ? HasRoomForInvited(lobby, player.AccountId) : lobby.MakeRoomFor(player.AccountId);
    if (!hasRoom) return refuse(Answer::LOBBY_IS_FULL);
    // The last reason, so that nobody leaves his lobby for one that does not take him.
    if (const int id = OpenLobby::Of(server, player.AccountId)) {
        // He leaves his own now. The other leader may just accept an invitation there, and stays.
        OpenLobby own(server, id);
        const int leader = lobby.Room().LeaderAccountId;
        if (own.IsLedBy(player.AccountId) && own.IsInvited(leader) && !own.Has(leader)) own.Exclude(leader);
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
    std::optional<OpenLobby> lobby = LobbyOf(player, request);
    // Whom a battle has called cannot leave any more.
    if (!lobby)
        return Refusal<Answer>(player.IsInMainScene ? Answer::LOBBY_NOT_FOUND : Answer::MATCHING_STARTED);
    lobby->Leave(player.AccountId);
    return New<Answer>();
});

// Invitations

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
                                                      InviteToLobbyRequest& request) {
    using Answer = InviteToLobbyAnswer;
    GameServer& server = player.Server;
    if (lobby.Has(request.AccountId)) {
        // He was quicker. The leader waits for the news.
        lobby.TellInvited();
        return kDone;
    }
    if (!CanBeAsked(server, request.AccountId)) return int{Answer::INVITE_OFFLINE};
    if (!HasOpened(server, request.AccountId, lobby.Room().LobbyType))
        return int{Answer::NOT_AVAILABLE_BY_PROGRESS};
    if (!HasRoomForInvited(lobby, request.AccountId)) return int{Answer::LOBBY_IS_FULL};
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

// Seats

const ChangeByAnybody<ChangeLobbySlotRequest> kSit([](Player& player, OpenLobby& lobby,
                                                      ChangeLobbySlotRequest& request) {
    using Answer = ChangeLobbySlotAnswer;
    LobbySlot* const seat = lobby.SeatAt(request.TeamIndex, request.SlotIndex);
    if (request.AccountId != player.AccountId && !lobby.IsLedBy(player.AccountId))
        return int{Answer::NOT_ENOUGH_RIGHTS};
    if (lobby.IsQueued()) return int{Answer::MATCHING_STARTED};
    if (!seat || !lobby.Has(request.AccountId)) throw ArgumentException("There is no such seat");
    if (seat->LobbyPlayerSlotInfo) return int{Answer::SLOT_IS_TAKEN};
    lobby.Sit(request.AccountId, *seat);
    return kDone;
});

/// What leaves a seat, or takes a place among those who watch: for oneself, or as the leader.
template <class Request>
struct ChangeOfPlace {
    explicit ChangeOfPlace(void (*change)(OpenLobby&, int accountId))
        : m_change([=](Player& player, OpenLobby& lobby, Request& request) {
              using Answer = typename Request::Answer;
              if (request.AccountId != player.AccountId && !lobby.IsLedBy(player.AccountId))
                  return int{Answer::NOT_ENOUGH_RIGHTS};
              if (lobby.IsQueued()) return int{Answer::MATCHING_STARTED};
              if (!lobby.Has(request.AccountId)) throw ArgumentException("That player is not in the lobby");
              change(lobby, request.AccountId);
              return kDone;
          }) {}

 private:
    const ChangeByAnybody<Request> m_change;
};

const ChangeOfPlace<RemoveFromLobbySlotRequest> kStandUp([](OpenLobby& lobby, int accountId) {
    lobby.StandUp(accountId);
});
const ChangeOfPlace<AddLobbySpectatorRequest> kWatch([](OpenLobby& lobby, int accountId) {
    lobby.Watch(accountId, true);
    lobby.TellSeats();
});
const ChangeOfPlace<RemoveLobbySpectatorRequest> kWatchNoMore([](OpenLobby& lobby, int accountId) {
    lobby.WatchNoMore(accountId);
});

// What will be played

const ChangeByAnybody<SetFactionRequest> kSetFaction([](Player& player, OpenLobby& lobby,
                                                        SetFactionRequest& request) {
    if (lobby.IsQueued()) return int{SetFactionAnswer::MATCHING_STARTED};
    CheckArmy(player, request.Faction);
    lobby.SetFaction(player.AccountId, request.Faction);
    return kDone;
});

const ChangeByLeader<ChangeBattleTypeRequest> kSetMode([](Player& player, OpenLobby& lobby,
                                                          ChangeBattleTypeRequest& request) {
    if (!IsOffered(player.Server.Rules, lobby.Room().LobbyType, request.MultiplayerMissionType,
                   request.PlayersConfig) ||
        lobby.IsQueued())
        throw ArgumentException("Nobody plays that in a lobby");
    lobby.SetMode(request.MultiplayerMissionType, request.PlayersConfig);
    return kDone;
});

const ChangeByLeader<ChangeLobbyMissionRequest> kSetMission([](Player& player, OpenLobby& lobby,
                                                               ChangeLobbyMissionRequest& request) {
    const Ref<MissionDescription> mission = player.Known(request.Description);
    const auto missions =
        MissionsOf(player.Server.Rules, lobby.Room().MultiplayerMissionType, lobby.Room().PlayersConfig);
    // None stands for any.
    if (request.Description && std::ranges::count(missions, mission) == 0)
        throw ArgumentException("That mission does not fit the mode");
    if (!request.GaiName.IsEmpty() && (!player.Server.HasTesters || !mission ||
                                       !CanBePlayedWith(player.Server.Rules, *mission, request.GaiName)))
        throw ArgumentException("That script cannot be chosen");
    lobby.SetMission(mission, request.GaiName);
    return kDone;
});

const ChangeByLeader<SetLobbyPrivacyRequest> kSetPrivacy([](Player&, OpenLobby& lobby,
                                                            SetLobbyPrivacyRequest& request) {
    if (request.LobbyPrivacy != LobbyPrivacyEnum::PUBLIC && request.LobbyPrivacy != LobbyPrivacyEnum::PRIVATE)
        throw ArgumentException("A lobby is either public or private");
    lobby.SetPrivacy(request.LobbyPrivacy);
    return kDone;
});

// Into battle

/// Whether the client sees the same players on the same seats.
bool IsAsSeen(const Lobby& room, const List<Ref<LobbySlot>>& seen) {
    const auto inSeat = [](const LobbySlot& slot) {
        return std::tuple(slot.TeamIndex, slot.SlotIndex,
                          slot.LobbyPlayerSlotInfo ? slot.LobbyPlayerSlotInfo->AccountId : 0);
    };
    std::set<std::tuple<int, int, int>> ours, theirs;
    for (const Ref<LobbySlot>& slot : room.LobbySlots) ours.insert(inSeat(*slot));
    for (const Ref<LobbySlot>& slot : seen) theirs.insert(inSeat(*slot));
    return ours == theirs;
}

const ChangeByLeader<LobbyJoinToBattleRequest> kStart(
    [](Player& player, OpenLobby& lobby, LobbyJoinToBattleRequest& request) -> std::optional<int> {
        using Answer = LobbyJoinToBattleAnswer;
        const bool isTeam = lobby.Room().LobbyType == LobbyTypeEnum::TEAM;
        if (!IsAsSeen(lobby.Room(), request.LobbySlots) || lobby.CountSeated() == 0 ||
            (!isTeam && lobby.HasFreeSeat()))
            return Answer::LOBBY_SLOTS_INCONSISTENCY;
        if (isTeam) {
            // Who presses twice wants it once.
            if (!lobby.IsQueued()) lobby.Queue(NextMatching(player.Server));
            return kDone;
        }
        if (IsAnybodyAway(player.Server, lobby.Room())) return Answer::PLAYER_IS_AWAY;
        // Only the battle itself can tell whether it begins.
        lobby.Fight([leader = player.shared_from_this()](bool hasBegun) {
            leader->Tell(Refusal<Answer>(hasBegun ? kDone : int{Answer::STATUS_EXCEPTION}));
        });
        return std::nullopt;
    });

const ChangeByLeader<CancelLobbyJoinToBattleRequest> kCancel([](Player&, OpenLobby& lobby,
                                                                CancelLobbyJoinToBattleRequest&) {
    if (lobby.IsQueued()) lobby.LeaveQueue(MatchingCancellationNotification::CANCEL_BY_LEADER);
    return kDone;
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

const Feature kLobbies({
    .Packs = {FeaturePackEffectEnum::Lobby, FeaturePackEffectEnum::PvPTeamLight,
              FeaturePackEffectEnum::PvPTeamDark},
    .Switches = {CommonFeature::LOBBY_SPECTATOR},
    // Who was in one when the servers stopped does not know it any more.
    .OnLogon = [](GameServer& server, Account& account) { LeaveLobby(server, account.Id); },
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            LobbyConfiguration::BattleTypes lobbies{Present}, teams{Present};
            for (const Ref<BattleType>& type : server.Rules.All<BattleType>()) {
                const auto add = [&](auto& modes) {
                    auto* known = modes.Find(type->MultiplayerMissionType);
                    if (!known)
                        known =
                            &modes.Add(type->MultiplayerMissionType, List<MissionPlayersConfigEnum>(Present));
                    if (std::ranges::count(*known, type->PlayersConfig) == 0) known->Add(type->PlayersConfig);
                };
                if (IsOffered(server.Rules, LobbyTypeEnum::LOBBY, type->MultiplayerMissionType,
                              type->PlayersConfig))
                    add(lobbies);
                if (IsTeamMode(*type)) add(teams);
            }
            configuration.LobbyConfiguration = New<LobbyConfiguration>(
                server.Rules.Balance().Teams.RatingSpread, std::move(teams), std::move(lobbies));
            configuration.GroupMatchingConfiguration = MatchingTimes(server);
        },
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
