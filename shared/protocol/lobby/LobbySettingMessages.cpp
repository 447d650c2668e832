/*
 * Describes the requests that change a lobby's settings, and their answers, as records. They come
 * in pairs: ANSWERS ties an answer to its request, and in each pair the answer has the next
 * message number, such as 1917 and 1918. The answers share one layout, with Status as field 3, but
 * what a status means depends on the type: 2 is MATCHING_STARTED for SetFactionAnswer and
 * NOT_ENOUGH_RIGHTS for the other three. The package string differs from pair to pair.
 */
#include "shared/protocol/lobby/LobbySettingMessages.h"

#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

// The layout of one request cannot be taken for another. LobbyId is field 4 here but 3 in
// ChangeLobbyMissionRequest, where 4 is ServerSequenceNumber, and ChangeBattleTypeRequest has no
// field 1 and starts at 2. A new field needs a number that its own record does not use yet. The
// patterns of the answers have empty braces, so Status is not named in them.
RECORD(SetLobbyPrivacyRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.privacy", 1917,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LobbyPrivacy),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           TEXT("SetLobbyPrivacyRequest{lobbyId=<LobbyId>, lobbyPrivacy=<LobbyPrivacy:enum>} "
                "<Message>"),
       })

RECORD(SetLobbyPrivacyAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.privacy", 1918,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(SetLobbyPrivacyRequest),
           TEXT("SetLobbyPrivacyAnswer{} <ConfirmationMessage>"),
       })

RECORD(SetFactionRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.faction", 1929,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Faction),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           TEXT("SetFactionRequest{lobbyId=<LobbyId>, faction=<Faction:enum>} <Message>"),
       })

RECORD(SetFactionAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.faction", 1930,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(SetFactionRequest),
           TEXT("SetFactionAnswer{} <ConfirmationMessage>"),
       })

RECORD(ChangeBattleTypeRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.battle", 1931,
       {
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           FIELD(5, PlayersConfig),
           FIELD(6, MultiplayerMissionType),
           TEXT("ChangeBattleTypeRequest{lobbyId=<LobbyId>, "
                "multiplayerMissionType=<MultiplayerMissionType:enum>, "
                "playersConfig=<PlayersConfig:enum>} <Message>"),
       })

RECORD(ChangeBattleTypeAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.battle", 1932,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ChangeBattleTypeRequest),
           TEXT("ChangeBattleTypeAnswer{} <ConfirmationMessage>"),
       })

RECORD(ChangeLobbyMissionRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.mission", 1936,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Description),
           FIELD(3, LobbyId),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, GaiName),
           TEXT("ChangeLobbyMissionRequest{lobbyId=<LobbyId>, description=<Description>, "
                "gaiName=<GaiName>} <Message>"),
       })

RECORD(ChangeLobbyMissionAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.mission", 1937,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ChangeLobbyMissionRequest),
           TEXT("ChangeLobbyMissionAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
