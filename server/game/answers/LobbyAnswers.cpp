#include "server/content/Balance.h"
#include "server/game/Attendance.h"
#include "server/game/Ladder.h"
#include "server/game/Lobbies.h"
#include "server/game/Residents.h"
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

using std::chrono::seconds;

constexpr int kLobbiesOnAPage = 20;
constexpr seconds kLongestAbsenceOfLeader{30};
/// After somebody has come, or left a seat.
constexpr seconds kPauseOfResidents{8};
/// So long a seat is kept for who has just left it, or for a friend of the leader who has sent him away.
constexpr seconds kPauseAfterStandingUp{30};
/// Longer than a client shows an invitation.
constexpr seconds kLongestWaitForAnswer{75};

// Who may do what

bool IsTeamMode(const BattleType& type) {
    return type.MissionType == MissionTypeEnum::MULTI_PLAYER &&
           type.MultiplayerMissionType == MultiplayerMissionTypeEnum::PVP &&
           type.PlayersConfig != MissionPlayersConfigEnum::C1x1;
}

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
    if (OpenLobby::Of(server, player.AccountId))
        return Refusal<CreateLobbyAnswer>(CreateLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY);
    if (!IsOffered(server.Rules, request.LobbyType, request.MultiplayerMissionType, request.PlayersConfig))
        throw ArgumentException("Nobody plays that in a lobby");
    CheckArmy(player, request.SelectedFaction);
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
        return room.LobbyType == LobbyTypeEnum::LOBBY && room.LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
               hasMode && hasMap && !lobby.WasSentAway(player.AccountId);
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
    const bool isTeam = lobby.Room().LobbyType == LobbyTypeEnum::TEAM;
    const bool isOpen = !isTeam && lobby.Room().LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
                        !lobby.WasSentAway(player.AccountId);
    // Nobody learns of a lobby that is closed to him.
    if (!isInvited && !isOpen) return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
    if (OpenLobby::Of(server, player.AccountId)) return Refusal<Answer>(Answer::PARTICIPATES_IN_OTHER_LOBBY);
    if (lobby.IsQueued()) return Refusal<Answer>(Answer::MATCHING_STARTED);
    CheckArmy(player, request.SelectedFaction);
    // Of the invited the first who comes gets the seat. In a lobby the others can watch.
    const bool hasRoom =
        lobby.MakeRoomFor(player.AccountId) || (isInvited && (lobby.HasFreeSeat() || !isTeam));
    if (!hasRoom) {
        if (isInvited) lobby.Decline(player.AccountId);  // so that the leader can ask him again
        return Refusal<Answer>(Answer::LOBBY_IS_FULL);
    }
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

/// Who is in a battle would get an invitation when it means nothing any more.
bool CanBeAsked(GameServer& server, int accountId) {
    const Player* const guest = server.PlayerOf(accountId);
    return server.Accounts.IsResident(accountId) || (guest && guest->IsInMainScene);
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
    const bool isTeam = lobby.Room().LobbyType == LobbyTypeEnum::TEAM;
    if (!lobby.MakeRoomFor(request.AccountId) && !lobby.HasFreeSeat() && isTeam)
        return int{Answer::LOBBY_IS_FULL};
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
    lobby.Watch(accountId, false);
    lobby.TellSeats();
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

/// Teams of all modes meet at the same moments.
DateTime NextMatching(const GameServer& server) {
    const std::int64_t now = server.Calendar.Now().Ticks;
    const std::int64_t every = server.Rules.Balance().Teams.MeetEvery.count();
    return {now - now % every + every};
}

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

/// All others would wait in the battle for him.
bool IsAnybodyAway(GameServer& server, const Lobby& room) {
    return std::ranges::any_of(room.LobbySlots, [&](const Ref<LobbySlot>& seat) {
        const Player* const member =
            seat->LobbyPlayerSlotInfo ? server.PlayerOf(seat->LobbyPlayerSlotInfo->AccountId) : nullptr;
        return member && (member->IsAway || member->IsCut());
    });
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
    lobby.LeaveQueue(MatchingCancellationNotification::CANCEL_BY_LEADER);
    return kDone;
});

/// Two teams of a mode, or one and residents.
void Meet(GameServer& server, const std::vector<int>& teams) {
    const Lobby& first = *server.Kept.Find<KeptLobby>(teams.front())->Room;
    const auto missions = MissionsOf(server.Rules, first.MultiplayerMissionType, first.PlayersConfig);
    const Ref<MissionDescription> mission = missions[server.Chance() % missions.size()];
    std::vector<Entrant> entrants;
    for (int firstSide = 1; const int id : teams) {
        const Lobby& room = *server.Kept.Find<KeptLobby>(id)->Room;
        std::ranges::copy(EntrantsOf(server, room, firstSide), std::back_inserter(entrants));
        firstSide += room.LobbySlots.Count();
    }
    AddResidents(server, *mission, entrants);
    GoToBattle(server, teams, mission, entrants);
}

/// One who may not come is enough to let all others wait.
Company CompanyFor(GameServer& server, const Lobby& team) {
    Company company = Company::Regulars;
    for (const Ref<LobbySlot>& seat : team.LobbySlots) {
        const int member = seat->LobbyPlayerSlotInfo ? seat->LobbyPlayerSlotInfo->AccountId : 0;
        if (member && !server.Accounts.IsResident(member))
            company = std::max(company, CompanyFor(server, member));
    }
    return company;
}

/// Regulars meet regulars first, and newcomers newcomers; only the last two teams may be one of each.
void MatchTeams(GameServer& server) {
    struct Mode {
        MultiplayerMissionTypeEnum Type;
        MissionPlayersConfigEnum Players;
        bool MeetsOnlyBots;
        auto operator<=>(const Mode&) const = default;
    };
    std::map<Mode, std::multimap<Company, int>> due;
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& team = *server.Kept.Find<KeptLobby>(id);
        if (!team.IsQueued || team.MatchingDate > server.Calendar.Now()) continue;
        if (IsAnybodyAway(server, *team.Room)) {
            // The team was made ready again before he was back.
            OpenLobby(server, id).LeaveQueue(MatchingCancellationNotification::CANCEL_CLIENT_PAUSE);
            continue;
        }
        const Company company = CompanyFor(server, *team.Room);
        due[{team.Room->MultiplayerMissionType, team.Room->PlayersConfig, company == Company::Bots}].emplace(
            company, id);
    }
    for (const auto& [mode, teams] : due) {
        std::vector<int> party;
        for (const auto& [company, id] : teams) {
            party.push_back(id);
            if (mode.MeetsOnlyBots || party.size() == 2) Meet(server, std::exchange(party, {}));
        }
        if (!party.empty()) Meet(server, party);
    }
}

/// Without its leader a lobby is over after a while.
void EndAbandoned(GameServer& server) {
    const DateTime now = server.Calendar.Now();
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& lobby = *server.Kept.Find<KeptLobby>(id);
        const Player* const leader = server.PlayerOf(lobby.Room->LeaderAccountId);
        if (server.Accounts.IsResident(lobby.Room->LeaderAccountId) || (leader && leader->IsConnected())) {
            if (now - lobby.LeaderSeen > kLongestAbsenceOfLeader / 3)
                server.Kept.Edit<KeptLobby>(id).LeaderSeen = now;
        } else if (now - lobby.LeaderSeen > kLongestAbsenceOfLeader) {
            OpenLobby(server, id).End(LobbyDisposeReasonEnum::LEADER_BECAME_OFFLINE);
        }
    }
}

FactionEnum ArmyOf(int resident) { return resident % 2 ? FactionEnum::LIGHT : FactionEnum::DARK; }

/// Residents come when they are asked, and for a player who has gone or does not answer the servers decline.
void AnswerInvitations(GameServer& server) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& kept = *server.Kept.Find<KeptLobby>(id);
        for (const Ref<InviteSlot>& slot : kept.Room->InviteSlots) {
            if (slot->PlayerInviteStatus != LobbyPlayerInviteStatusEnum::PENDING) continue;
            const int guest = slot->LobbyPlayerSlotInfo->AccountId;
            const bool isResident = server.Accounts.IsResident(guest);
            const auto invited = kept.InvitedAt.find(guest);
            const bool isOverdue = invited == kept.InvitedAt.end() ||
                                   server.Calendar.Now() - invited->second > kLongestWaitForAnswer;
            // Nobody joins a team that looks for opponents.
            const bool isDue = isResident ? !kept.IsQueued : isOverdue || !CanBeAsked(server, guest);
            if (!isDue) continue;
            OpenLobby lobby(server, id);
            const bool comes = isResident && lobby.HasFreeSeat() && !OpenLobby::Of(server, guest);
            comes ? lobby.Join(guest, ArmyOf(guest)) : lobby.Decline(guest);
            break;
        }
    }
}

/// Sent away by the leader, if only from his seat, or there without one.
bool IsWithoutSeat(const Lobby& room, int guest) {
    using enum LobbyPlayerInviteStatusEnum;
    const auto isHis = [=](const auto& slot) {
        return slot->LobbyPlayerSlotInfo && slot->LobbyPlayerSlotInfo->AccountId == guest;
    };
    const auto invited = std::ranges::find_if(room.InviteSlots, isHis);
    if (invited == room.InviteSlots.end()) return false;
    const LobbyPlayerInviteStatusEnum status = (*invited)->PlayerInviteStatus;
    return status == EXCLUDED || (status == ACCEPTED && std::ranges::none_of(room.LobbySlots, isHis));
}

/// Whether anybody may come, and nobody has for a while. Who is invited keeps his place.
bool IsOpenToResidents(GameServer& server, const KeptLobby& lobby) {
    const Lobby& room = *lobby.Room;
    const auto isFree = [](const Ref<LobbySlot>& seat) { return !seat->LobbyPlayerSlotInfo; };
    const auto isExpected = [](const Ref<InviteSlot>& slot) {
        return slot->PlayerInviteStatus == LobbyPlayerInviteStatusEnum::PENDING;
    };
    const seconds pause =
        IsWithoutSeat(room, lobby.LastToStandUp) ? kPauseAfterStandingUp : kPauseOfResidents;
    return room.LobbyType == LobbyTypeEnum::LOBBY && room.LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
           server.Calendar.Now() - lobby.SeatsChanged >= pause &&
           std::ranges::count_if(room.LobbySlots, isFree) >
               std::ranges::count_if(room.InviteSlots, isExpected);
}

/// So that whoever is alone can practise.
void JoinOpenLobbies(GameServer& server) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& lobby = *server.Kept.Find<KeptLobby>(id);
        if (!IsOpenToResidents(server, lobby)) continue;
        const Account& leader = server.Accounts.Get(lobby.Room->LeaderAccountId);
        for (const int guest :
             ResidentsByRating(server, FactionEnum::LIGHT, leader.AccountLightFactionInfo->Rating)) {
            if (OpenLobby::Of(server, guest) || IsWithoutSeat(*lobby.Room, guest)) continue;
            OpenLobby(server, id).Help(guest, ArmyOf(guest));
            break;
        }
    }
}

Ref<GroupMatchingConfiguration> MatchingTimes(GameServer& server) {
    const Ref<GroupMatchingConfiguration> times = New<GroupMatchingConfiguration>();
    times->GroupMatchingIntervalsMapByBattleType.Clear();
    const Balance::TeamRules& rules = server.Rules.Balance().Teams;
    const auto inMinutes = [](TimeSpan time) { return static_cast<int>(time / std::chrono::minutes(1)); };
    for (const Ref<BattleType>& type : server.Rules.All<BattleType>()) {
        if (!IsTeamMode(*type)) continue;
        const auto intervals = New<GroupMatchingIntervals>();
        intervals->GroupMatchingStart = NextMatching(server);
        intervals->GroupMatchingInterval = inMinutes(rules.MeetEvery);
        intervals->GroupMatchingAvailable = inMinutes(rules.OpenFor);
        intervals->GroupMatchingNotify = inMinutes(rules.ToldBefore);
        times->GroupMatchingIntervalsMapByBattleType.Add(type, intervals);
    }
    return times;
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
            AnswerInvitations(server);
            JoinOpenLobbies(server);
            MatchTeams(server);
        },
});

}  // namespace
}  // namespace zarn::server
