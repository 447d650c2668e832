/*
 * Describes the messages that take a player through the life of a lobby. A player creates a lobby
 * or picks one from the paged list and joins it, and both CreateLobbyAnswer and JoinToLobbyAnswer
 * bring the whole Lobby, so no further request is needed to show it. From then on the requests
 * name the lobby by LobbyId: to quit, to go into battle, or to cancel that. The answers to these
 * three carry only a status besides the sequence numbers. MapDescription.h is included for the map
 * by which GetLobbyListRequest can narrow the list.
 */
#include "shared/protocol/lobby/LobbyMessages.h"

#include "shared/protocol/missions/MapDescription.h"

namespace zarn {

// Type numbers go in pairs, the answer one above its request: 1900 and 1901 here, 1933 and 1934
// for the cancel pair, which lies apart from the rest. The records are not sorted by number, as
// 1908 stands before 1906, so look through the whole range before taking a new one. Field numbers
// can have gaps: this request starts at 2, and its answer goes 1, 3, 5, 6.
// LobbyJoinToBattleRequest is the one record here with a DOMAINS entry, naming MATCHING, and it
// sends LobbySlots along with LobbyId; keep that entry when its fields are edited.
RECORD(CreateLobbyRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1900,
       {
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LobbyType),
           FIELD(4, PlayersConfig),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, MultiplayerMissionType),
           FIELD(7, SelectedFaction),
           TEXT("CreateLobbyRequest{lobbyType=<LobbyType:enum>, "
                "multiplayerMissionType=<MultiplayerMissionType:enum>, "
                "playersConfig=<PlayersConfig:enum>, selectedFaction=<SelectedFaction:enum>} "
                "<Message>"),
       })

RECORD(CreateLobbyAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1901,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(5, Lobby),
           FIELD(6, Status),
           ANSWERS(CreateLobbyRequest),
           TEXT("CreateLobbyAnswer{lobby=<Lobby>} <ConfirmationMessage>"),
       })

RECORD(GetLobbyListRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1902,
       {
           FIELD(2, ClientSequenceNumber),
           FIELD(4, PlayerConfig),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, MultiplayerMissionType),
           FIELD(7, MapDescription),
           FIELD(8, PageIndex),
           TEXT("GetLobbyListRequest{multiplayerMissionType=<MultiplayerMissionType:enum>, "
                "mapDescription=<MapDescription>, playerConfig=<PlayerConfig:enum>, "
                "pageIndex=<PageIndex>} <Message>"),
       })

RECORD(GetLobbyListAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1903,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Lobbies),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(GetLobbyListRequest),
           TEXT("GetLobbyListAnswer{lobbies=<Lobbies>} <ConfirmationMessage>"),
       })

RECORD(JoinToLobbyRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1904,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LobbyId),
           FIELD(3, SelectedFaction),
           FIELD(4, ServerSequenceNumber),
           TEXT("JoinToLobbyRequest{lobbyId=<LobbyId>, selectedFaction=<SelectedFaction:enum>} "
                "<Message>"),
       })

RECORD(JoinToLobbyAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1905,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(5, Lobby),
           FIELD(6, Status),
           ANSWERS(JoinToLobbyRequest),
           TEXT("JoinToLobbyAnswer{lobby=<Lobby>} <ConfirmationMessage>"),
       })

RECORD(LobbyQuitRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1908,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, LobbyId),
           TEXT("LobbyQuitRequest{lobbyId=<LobbyId>} <Message>"),
       })

RECORD(LobbyQuitAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1909,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(LobbyQuitRequest),
           TEXT("LobbyQuitAnswer{} <ConfirmationMessage>"),
       })

RECORD(LobbyJoinToBattleRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1906,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, LobbyId),
           FIELD(4, LobbySlots),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("LobbyJoinToBattleRequest{lobbyId=<LobbyId>, lobbySlots=<LobbySlots>} <Message>"),
       })

RECORD(LobbyJoinToBattleAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1907,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(LobbyJoinToBattleRequest),
           TEXT("LobbyJoinToBattleAnswer{} <ConfirmationMessage>"),
       })

RECORD(CancelLobbyJoinToBattleRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1933,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LobbyId),
           FIELD(3, ServerSequenceNumber),
           TEXT("CancelLobbyJoinToBattleRequest{lobbyId=<LobbyId>} <Message>"),
       })

RECORD(CancelLobbyJoinToBattleAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1934,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(CancelLobbyJoinToBattleRequest),
           TEXT("CancelLobbyJoinToBattleAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
