/*
 * Turns the taken seats of a lobby into entrants and carries one or more lobbies into a battle.
 * Fight gathers the players and watchers of a single lobby and hands them to GoToBattle, which
 * takes the lobbies out of the queue at once and leaves the hosting to Afterwards. A lobby is
 * removed only when its battle has been hosted; where hosting fails it stays.
 */
#include "server/game/Lobbies.h"
#include "server/game/TestersBattles.h"
#include "shared/protocol/matching/MatchingMessages.h"

// How lobbies and teams go into battle.

namespace zarn::server {

// Empty seats are skipped, but the numbers do not close up. SlotIndex counts from 1, so with
// firstSide 4 the second seat gets 4 - 1 + 2 = 5, even if the first is empty.
std::vector<Entrant> EntrantsOf(GameServer& server, const Lobby& room, int firstSide) {
    std::vector<Entrant> entrants;
    for (const Ref<LobbySlot>& seat : room.LobbySlots) {
        if (!seat->LobbyPlayerSlotInfo) continue;
        const LobbyPlayerInfo& player = *seat->LobbyPlayerSlotInfo;
        entrants.push_back(EntrantOf(server, player.AccountId, player.SelectedFaction,
                                     room.MultiplayerMissionType, firstSide - 1 + seat->SlotIndex));
    }
    return entrants;
}

void GoToBattle(GameServer& server, const std::vector<int>& lobbies, const Ref<MissionDescription>& mission,
                const std::vector<Entrant>& entrants, BattleTraits traits,
                std::function<void(bool hasBegun)> answer) {
    const auto isLeftBehind = [=](int accountId) {
        return std::ranges::none_of(entrants,
                                    [=](const Entrant& entrant) { return entrant.Account->Id == accountId; });
    };
    // Nothing may call them twice.
    for (const int id : lobbies) server.Kept.Edit<KeptLobby>(id).IsQueued = false;
    // The lists are captured as copies, since the caller's own may be gone when this runs. Only
    // the server is held by reference.
    server.Afterwards([=, &server] {
        const HostedBattle* const battle = HostBattle(server, mission, entrants, traits);
        if (answer) answer(battle != nullptr);
        if (battle) CallToBattle(server, *battle, entrants, traits);
        server.Step([&] {
            for (const int id : lobbies) {
                OpenLobby lobby(server, id);
                if (!battle) {
                    if (traits.IsFromQueue)
                        lobby.LeaveQueue(MatchingCancellationNotification::CANCEL_GROUP_EXCEPTION);
                    continue;
                }
                // Entrants are called by CallToBattle, so only members who stay outside hear that
                // the lobby has ended. They must be told before the lobby is removed, for Members
                // reads it.
                for (const int member : lobby.Members() | std::views::filter(isLeftBehind))
                    server.Tell(member, New<LobbyDisposedNotification>(OpenLobby::Reason::BATTLE_STARTED));
                server.Kept.Remove<KeptLobby>(id);
            }
        });
    });
}

void OpenLobby::Fight(std::function<void(bool hasBegun)> answer) {
    const auto missions = MissionsOf(m_server.Rules, Room().MultiplayerMissionType, Room().PlayersConfig);
    std::vector<Entrant> entrants = EntrantsOf(m_server, Room());
    // Drawn before watchers are added, so that only those with seats are considered.
    const Ref<MissionDescription> mission =
        Room().MissionDescription ? Room().MissionDescription : DrawMission(m_server, missions, entrants);
    for (const Ref<SpectatorSlot>& slot : Room().SpectatorSlots) {
        const int id = slot->LobbyPlayerSlotInfo->AccountId;
        if (!m_server.Accounts.IsResident(id)) entrants.push_back(WatcherOf(m_server, id));
    }
    // Where residents have taken all the seats, whoever starts the battle sees it.
    if (std::ranges::all_of(entrants, &Entrant::IsBot))
        entrants.push_back(WatcherOf(m_server, Room().LeaderAccountId));
    GoToBattle(m_server, {Room().LobbyId}, WithScript(mission, Text(m_kept.Script)), entrants,
               {.IsTraining = true, .IsFromQueue = false}, std::move(answer));
}

}  // namespace zarn::server
