#pragma once
#include "shared/protocol/lobby/Lobby.h"
#include "shared/wire/records/Message.h"

// Changes of what a lobby will play. When the server accepts one, every member hears of it by a notification.

namespace zarn {

struct SetLobbyPrivacyRequest : Message {
    RECORD_CLASS(SetLobbyPrivacyRequest)
    using Answer = struct SetLobbyPrivacyAnswer;
    int LobbyId{};
    LobbyPrivacyEnum LobbyPrivacy{};
};

struct SetLobbyPrivacyAnswer : ConfirmationMessage {
    RECORD_CLASS(SetLobbyPrivacyAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2)
};

/// The player's own faction.
struct SetFactionRequest : Message {
    RECORD_CLASS(SetFactionRequest)
    using Answer = struct SetFactionAnswer;
    int LobbyId{};
    FactionEnum Faction{};
};

struct SetFactionAnswer : ConfirmationMessage {
    RECORD_CLASS(SetFactionAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, MATCHING_STARTED = 2)
};

struct ChangeBattleTypeRequest : Message {
    RECORD_CLASS(ChangeBattleTypeRequest)
    using Answer = struct ChangeBattleTypeAnswer;
    int LobbyId{};
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
};

struct ChangeBattleTypeAnswer : ConfirmationMessage {
    RECORD_CLASS(ChangeBattleTypeAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2)
};

struct ChangeLobbyMissionRequest : Message {
    RECORD_CLASS(ChangeLobbyMissionRequest)
    using Answer = struct ChangeLobbyMissionAnswer;
    int LobbyId{};
    Ref<MissionDescription> Description;
    Text GaiName;  // of the script to play it with
};

struct ChangeLobbyMissionAnswer : ConfirmationMessage {
    RECORD_CLASS(ChangeLobbyMissionAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2)
};

}  // namespace zarn
