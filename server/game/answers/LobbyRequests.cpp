#include "server/game/answers/LobbyRequests.h"

#include "server/game/account/Packs.h"

namespace zarn::server {

bool IsPlayedIn(const Content& rules, LobbyTypeEnum lobby, MultiplayerMissionTypeEnum mode,
                MissionPlayersConfigEnum players) {
    const bool fits = lobby == LobbyTypeEnum::LOBBY ||
                      (lobby == LobbyTypeEnum::TEAM && players != MissionPlayersConfigEnum::C1x1);
    return mode == MultiplayerMissionTypeEnum::PVP && fits && !MissionsOf(rules, mode, players).empty();
}

void CheckArmy(Player& player, FactionEnum army) {
    if (!MayLead(player.Server, player.Account(), army))
        throw ArgumentException(fmt::format("The player may not lead the army {}", army));
}

bool MakeRoomForInvited(OpenLobby& lobby, int accountId) {
    return lobby.MakeRoomFor(accountId) || lobby.HasFreeSeat() ||
           lobby.Room().LobbyType != LobbyTypeEnum::TEAM;
}

std::optional<OpenLobby> LobbyOf(const Player& player, int lobbyId) {
    if (OpenLobby::Of(player.Server, player.AccountId) != lobbyId || !lobbyId) return {};
    return OpenLobby(player.Server, lobbyId);
}

}  // namespace zarn::server
