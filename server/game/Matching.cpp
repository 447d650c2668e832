#include "server/game/Matching.h"

#include "server/game/BattleCalls.h"
#include "server/game/Competitions.h"
#include "server/game/GameServer.h"
#include "server/game/Lobbies.h"

namespace zarn::server {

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
    // Who has just entered a lobby is about to leave the queue.
    const auto canCome = [this](const Waiting& player) {
        return player.Who->IsConnected() && !OpenLobby::Of(m_server, player.Who->AccountId);
    };
    for (const Waiting& first : m_waiting) {
        if (!canCome(first) || m_server.Calendar.Now() < first.Waits.Moment) continue;
        const std::size_t places = PlacesIn(*first.Missions.front());
        std::vector<Waiting> players;
        for (const Waiting& other : m_waiting) {
            if (other.Missions == first.Missions && other.Waits.CompetitionId == first.Waits.CompetitionId &&
                canCome(other) && players.size() < places)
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
        entrants.push_back(EntrantOf(m_server, player.Who->AccountId, player.Faction, side));
        if (isDuel) side = 3 - side;
    }
    AddResidents(m_server, *mission, entrants);
    const HostedBattle* const battle = BeginBattle(m_server, mission, entrants);
    for (const Waiting& player : players) {
        if (battle && player.Waits.CompetitionId != 0)
            EnterCompetition(m_server, player.Who->AccountId, battle->Id);
    }
}

}  // namespace zarn::server
