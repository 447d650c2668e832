#include "server/game/TeamMatching.h"

#include "server/content/Balance.h"
#include "server/game/Attendance.h"
#include "server/game/Lobbies.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/BattleType.h"

namespace zarn::server {
namespace {

/// A line that is cut when teams meet is often back in a moment. That team waits for it, and so does the one
/// that would otherwise have no opponents.
constexpr std::chrono::seconds kWaitForAbsent{10};

/// Two teams of a mode, or one and residents.
void Meet(GameServer& server, const std::vector<int>& teams) {
    const Lobby& first = *server.Kept.Find<KeptLobby>(teams.front())->Room;
    const auto missions = MissionsOf(server.Rules, first.MultiplayerMissionType, first.PlayersConfig);
    // Chance decides on which side of the map a team begins, also one that meets residents.
    std::vector<int> bothSides = teams;
    bothSides.resize(2);
    std::ranges::shuffle(bothSides, server.Chance);
    std::vector<Entrant> entrants;
    for (int firstSide = 1; const int id : bothSides) {
        if (id != 0) {
            const Lobby& room = *server.Kept.Find<KeptLobby>(id)->Room;
            std::ranges::copy(EntrantsOf(server, room, firstSide), std::back_inserter(entrants));
        }
        firstSide += first.LobbySlots.Count();
    }
    const Ref<MissionDescription> mission = DrawMission(server, missions, entrants);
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

}  // namespace

bool IsTeamMode(const BattleType& type) {
    return type.MissionType == MissionTypeEnum::MULTI_PLAYER &&
           type.MultiplayerMissionType == MultiplayerMissionTypeEnum::PVP &&
           type.PlayersConfig != MissionPlayersConfigEnum::C1x1;
}

DateTime NextMatching(const GameServer& server) {
    const std::int64_t now = server.Calendar.Now().Ticks;
    const std::int64_t every = TimeSpan(server.Rules.Balance().Teams.MeetEvery).count();
    return {now - now % every + every};
}

Ref<GroupMatchingConfiguration> MatchingTimes(GameServer& server) {
    const Ref<GroupMatchingConfiguration> times = New<GroupMatchingConfiguration>();
    times->GroupMatchingIntervalsMapByBattleType.Clear();
    const Balance::TeamRules& rules = server.Rules.Balance().Teams;
    for (const Ref<BattleType>& type : server.Rules.All<BattleType>()) {
        if (!IsTeamMode(*type)) continue;
        const auto intervals = New<GroupMatchingIntervals>();
        intervals->GroupMatchingStart = NextMatching(server);
        intervals->GroupMatchingInterval = static_cast<int>(rules.MeetEvery.count());
        intervals->GroupMatchingAvailable = static_cast<int>(rules.OpenFor.count());
        intervals->GroupMatchingNotify = static_cast<int>(rules.ToldBefore.count());
        times->GroupMatchingIntervalsMapByBattleType.Add(type, intervals);
    }
    return times;
}

bool IsAnybodyAway(GameServer& server, const Lobby& room) {
    return std::ranges::any_of(room.LobbySlots, [&](const Ref<LobbySlot>& seat) {
        const Player* const member =
            seat->LobbyPlayerSlotInfo ? server.PlayerOf(seat->LobbyPlayerSlotInfo->AccountId) : nullptr;
        return member && (member->IsAway || member->IsCut());
    });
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
    std::set<Mode> late;
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& team = *server.Kept.Find<KeptLobby>(id);
        if (!team.IsQueued || team.MatchingDate > server.Calendar.Now()) continue;
        const Company company = CompanyFor(server, *team.Room);
        const Mode mode{team.Room->MultiplayerMissionType, team.Room->PlayersConfig,
                        company == Company::Bots};
        if (!IsAnybodyAway(server, *team.Room)) {
            due[mode].emplace(company, id);
        } else if (server.Calendar.Now() - team.MatchingDate < kWaitForAbsent) {
            late.insert(mode);
        } else {
            OpenLobby(server, id).LeaveQueue(MatchingCancellationNotification::CANCEL_CLIENT_PAUSE);
        }
    }
    for (const auto& [mode, teams] : due) {
        std::vector<int> party;
        for (const auto& [company, id] : teams) {
            party.push_back(id);
            if (mode.MeetsOnlyBots || party.size() == 2) Meet(server, std::exchange(party, {}));
        }
        if (!party.empty() && !late.contains(mode)) Meet(server, party);
    }
}

}  // namespace zarn::server
