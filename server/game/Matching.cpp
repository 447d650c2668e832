#include "server/game/Matching.h"

#include "server/battle/BattleServer.h"
#include "server/game/Competitions.h"
#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "server/game/Profile.h"
#include "server/game/Residents.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

/// The digits of a configuration are the sizes of its alliances.
std::size_t PlacesIn(const MissionDescription& mission) {
    if (mission.MissionType != MissionTypeEnum::MULTI_PLAYER) return 1;
    std::size_t places = 0;
    for (int digits = static_cast<int>(mission.PlayersConfig); digits > 0; digits /= 10)
        places += digits % 10;
    return places;
}

}  // namespace

void Matching::Join(Player& player, std::vector<Ref<MissionDescription>> missions, FactionEnum faction,
                    Appointment appointment) {
    Cancel(player);
    m_waiting.push_back({&player, std::move(missions), faction, Now(), appointment});
}

bool Matching::Cancel(const Player& player) {
    return std::erase_if(m_waiting, [&](const Waiting& waiting) { return waiting.Who == &player; }) > 0;
}

bool Matching::IsWaiting(const Player& player) const {
    return std::ranges::find(m_waiting, &player, &Waiting::Who) != m_waiting.end();
}

void Matching::Advance() {
    for (const Waiting& first : m_waiting) {
        if (!first.Who->IsConnected() || m_server.Calendar.Now() < first.Waits.Moment) continue;
        const std::size_t places = PlacesIn(*first.Missions.front());
        std::vector<Waiting> players;
        for (const Waiting& other : m_waiting) {
            if (other.Missions == first.Missions && other.Waits.CompetitionId == first.Waits.CompetitionId &&
                other.Who->IsConnected() && players.size() < places)
                players.push_back(other);
        }
        if (players.size() < places && Now() - first.Since < WaitForOpponent) continue;
        for (const Waiting& player : players) Cancel(*player.Who);
        return Begin(players);
    }
}

void Matching::Begin(const std::vector<Waiting>& players) {
    const auto& missions = players.front().Missions;
    const Ref<MissionDescription> mission = missions[m_server.Chance() % missions.size()];
    // In a duel chance also decides who begins in which corner.
    const bool isDuel = mission->PlayersConfig == MissionPlayersConfigEnum::C1x1 &&
                        mission->MultiplayerMissionType == MultiplayerMissionTypeEnum::PVP;
    int side = isDuel ? 1 + static_cast<int>(m_server.Chance() % 2) : 0;
    std::vector<Entrant> entrants;
    for (const Waiting& player : players) {
        const int accountId = player.Who->AccountId;
        entrants.push_back({.Account = PublicAccountOf(m_server, accountId),
                            .Faction = player.Faction,
                            .SideId = side,
                            .Loadout = LoadoutOf(m_server.Accounts.Get(accountId))});
        if (isDuel) side = 3 - side;
    }
    // Who is left without an opponent meets somebody of about the same skill.
    const FactionEnum faction = players.front().Faction;
    const int rating = StandingOf(m_server.Accounts.Get(players.front().Who->AccountId), faction).Rating;
    for (const int resident : ResidentsByRating(m_server, faction, rating)) {
        if (entrants.size() >= PlacesIn(*mission)) break;
        entrants.push_back({.Account = PublicAccountOf(m_server, resident),
                            .SideId = side,
                            .Loadout = LoadoutOf(m_server.Accounts.Get(resident)),
                            .IsBot = true});
    }
    const HostedBattle& battle = m_server.Battles().Host(mission, entrants);
    for (const Waiting& player : players) {
        if (player.Waits.CompetitionId != 0) EnterCompetition(m_server, player.Who->AccountId, battle.Id);
        if (mission->MissionType == MissionTypeEnum::MULTI_PLAYER)
            player.Who->Send(New<MatchingFinishedNotification>(m_server.Calendar.Now()));
        player.Who->Send(m_server.Battles().CallTo(battle, player.Who->AccountId));
        player.Who->IsInMainScene = false;
    }
}

}  // namespace zarn::server
