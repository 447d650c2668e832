/*
 * Describes the requests that move players and spectators in a lobby, and their answers, as
 * records. Each request names the lobby by LobbyId and the player by AccountId, and
 * ChangeLobbySlotRequest adds a team and a slot. ANSWERS ties each answer to its request, whose
 * message number is one lower. The numbers form two runs, 1919 to 1922 for the slots and 1940 to
 * 1943 for the spectators.
 */
#include "shared/protocol/lobby/LobbySlotMessages.h"

namespace zarn {

// AccountId is field 1 in all four requests, but two other numbers change places between the
// groups: here and in RemoveFromLobbySlotRequest ServerSequenceNumber is 3 and LobbyId is 4, while
// in the spectator requests LobbyId is 3 and ServerSequenceNumber is 4. An entry copied from one
// group to the other would therefore swap the two. The patterns put lobbyId first whatever its
// number is.
RECORD(ChangeLobbySlotRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1919,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           FIELD(5, SlotIndex),
           FIELD(6, TeamIndex),
           TEXT("ChangeLobbySlotRequest{lobbyId=<LobbyId>, teamIndex=<TeamIndex>, "
                "slotIndex=<SlotIndex>, accountId=<AccountId>} <Message>"),
       })

RECORD(ChangeLobbySlotAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1920,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ChangeLobbySlotRequest),
           TEXT("ChangeLobbySlotAnswer{} <ConfirmationMessage>"),
       })

RECORD(RemoveFromLobbySlotRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1921,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           TEXT("RemoveFromLobbySlotRequest{lobbyId=<LobbyId>, accountId=<AccountId>} <Message>"),
       })

RECORD(RemoveFromLobbySlotAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1922,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(RemoveFromLobbySlotRequest),
           TEXT("RemoveFromLobbySlotAnswer{} <ConfirmationMessage>"),
       })

RECORD(AddLobbySpectatorRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1940,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LobbyId),
           FIELD(4, ServerSequenceNumber),
           TEXT("AddLobbySpectatorRequest{lobbyId=<LobbyId>, accountId=<AccountId>} <Message>"),
       })

RECORD(AddLobbySpectatorAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1941,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(AddLobbySpectatorRequest),
           TEXT("AddLobbySpectatorAnswer{} <ConfirmationMessage>"),
       })

RECORD(RemoveLobbySpectatorRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1942,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LobbyId),
           FIELD(4, ServerSequenceNumber),
           TEXT("RemoveLobbySpectatorRequest{lobbyId=<LobbyId>, accountId=<AccountId>} <Message>"),
       })

RECORD(RemoveLobbySpectatorAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1943,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(RemoveLobbySpectatorRequest),
           TEXT("RemoveLobbySpectatorAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
