#include "server/game/TestersBattles.h"
#include "server/game/answers/LobbyRequests.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"

// What a lobby will play, and with which armies.

namespace zarn::server {
namespace {

const ChangeByAnybody<SetFactionRequest> kSetFaction([](Player& player, OpenLobby& lobby,
                                                        SetFactionRequest& request) -> int {
    if (lobby.IsQueued()) return SetFactionAnswer::MATCHING_STARTED;
    CheckArmy(player, request.Faction);
    lobby.SetFaction(player.AccountId, request.Faction);
    return kDone;
});

const ChangeByLeader<ChangeBattleTypeRequest> kSetMode([](Player& player, OpenLobby& lobby,
                                                          ChangeBattleTypeRequest& request) {
    if (!IsPlayedIn(player.Server.Rules, lobby.Room().LobbyType, request.MultiplayerMissionType,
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

}  // namespace
}  // namespace zarn::server
