/*
 * Pairs each request a player can make about a lobby with the type of its answer. A request
 * derives from Message and names its answer by the nested alias Answer; an answer derives from
 * ConfirmationMessage and adds its own status numbers or a result. Creating and joining bring back
 * a Lobby, while quitting, starting and cancelling name the lobby by LobbyId.
 */
#pragma once
#include "shared/protocol/lobby/Lobby.h"
#include "shared/wire/records/Message.h"

// How a player creates, finds, joins and leaves a lobby, and takes it into a battle.

namespace zarn {

struct MapDescription;

// The alias Answer also declares the answer struct in the namespace, so the request can name it
// before its definition below.
struct CreateLobbyRequest : Message {
    RECORD_CLASS(CreateLobbyRequest)
    using Answer = struct CreateLobbyAnswer;
    LobbyTypeEnum LobbyType{};
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
    FactionEnum SelectedFaction{};
};

// Status numbers hold for one answer type only: PARTICIPATES_IN_OTHER_LOBBY is 1 here but 4 in
// JoinToLobbyAnswer, so a number must be read against the type it came with.
struct CreateLobbyAnswer : ConfirmationMessage {
    RECORD_CLASS(CreateLobbyAnswer)
    STATUSES(PARTICIPATES_IN_OTHER_LOBBY = 1)

    Ref<zarn::Lobby> Lobby;
};

/// Asks for a page of the list of lobbies.
struct GetLobbyListRequest : Message {
    RECORD_CLASS(GetLobbyListRequest)
    using Answer = struct GetLobbyListAnswer;
    int PageIndex{};  // from 0

    // Only such lobbies
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayerConfig{};
    // The type is qualified because the field has the same name, which hides the struct inside
    // this class.
    Ref<zarn::MapDescription> MapDescription;
};

struct GetLobbyListAnswer : ConfirmationMessage {
    RECORD_CLASS(GetLobbyListAnswer)
    List<Ref<LobbyInfo>> Lobbies;
};

struct JoinToLobbyRequest : Message {
    RECORD_CLASS(JoinToLobbyRequest)
    using Answer = struct JoinToLobbyAnswer;
    int LobbyId{};
    FactionEnum SelectedFaction{};
};

struct JoinToLobbyAnswer : ConfirmationMessage {
    RECORD_CLASS(JoinToLobbyAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, MATCHING_STARTED = 2, LOBBY_IS_FULL = 3, PARTICIPATES_IN_OTHER_LOBBY = 4)

    Ref<zarn::Lobby> Lobby;
};

struct LobbyQuitRequest : Message {
    RECORD_CLASS(LobbyQuitRequest)
    using Answer = struct LobbyQuitAnswer;
    int LobbyId{};
};

struct LobbyQuitAnswer : ConfirmationMessage {
    RECORD_CLASS(LobbyQuitAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, MATCHING_STARTED = 2)
};

/// Starts the battle, or a team's search for opponents.
struct LobbyJoinToBattleRequest : Message {
    RECORD_CLASS(LobbyJoinToBattleRequest)
    using Answer = struct LobbyJoinToBattleAnswer;
    int LobbyId{};
    List<Ref<LobbySlot>> LobbySlots;  // as the sender sees them
};

struct LobbyJoinToBattleAnswer : ConfirmationMessage {
    RECORD_CLASS(LobbyJoinToBattleAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, LOBBY_SLOTS_INCONSISTENCY = 3, PLAYER_IS_AWAY = 4)
};

struct CancelLobbyJoinToBattleRequest : Message {
    RECORD_CLASS(CancelLobbyJoinToBattleRequest)
    using Answer = struct CancelLobbyJoinToBattleAnswer;
    int LobbyId{};
};

struct CancelLobbyJoinToBattleAnswer : ConfirmationMessage {
    RECORD_CLASS(CancelLobbyJoinToBattleAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2)
};

}  // namespace zarn
