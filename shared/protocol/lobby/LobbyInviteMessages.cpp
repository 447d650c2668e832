/*
 * Describes the messages about invitations to a lobby as records. InviteToLobbyRequest asks for a
 * player to be invited, InviteToLobbyNotification brings that player a LobbyInfo, and
 * LobbyInviteDeclineRequest turns the invitation down. ExcludeFromLobbyRequest takes an invited
 * player off the list again. Accepting has no message of its own here, since whoever accepts joins
 * the lobby. Lobby.h is included for the LobbyInfo inside the notification.
 */
#include "shared/protocol/lobby/LobbyInviteMessages.h"

#include "shared/protocol/lobby/Lobby.h"

namespace zarn {

// Similar requests do not share a layout: this one has ServerSequenceNumber at 3 and LobbyId at 4,
// while ExcludeFromLobbyRequest has LobbyId at 3 and ServerSequenceNumber at 4. The package
// strings differ too, with the notification under lobby, the invite pairs under lobby.invite and
// the exclude pair under lobby.slots. Check both when a record is copied as a pattern.
RECORD(InviteToLobbyRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.invite", 1925,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LobbyId),
           TEXT("InviteToLobbyRequest{lobbyId=<LobbyId>, accountId=<AccountId>} <Message>"),
       })

RECORD(InviteToLobbyAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.invite", 1926,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(InviteToLobbyRequest),
           TEXT("InviteToLobbyAnswer{} <ConfirmationMessage>"),
       })

RECORD(InviteToLobbyNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby", 1910,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(3, LobbyInfo),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, PlayersFromDifferentRegions),
           TEXT("InviteToLobbyNotification{lobbyInfo=<LobbyInfo>, "
                "isPlayersFromDifferentRegions=<PlayersFromDifferentRegions>} <Message>"),
       })

RECORD(LobbyInviteDeclineRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.invite", 1923,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LobbyId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, IgnoreInvites),
           TEXT("LobbyInviteDeclineRequest{lobbyId=<LobbyId>, ignoreInvites=<IgnoreInvites>} "
                "<Message>"),
       })

RECORD(LobbyInviteDeclineAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.invite", 1924,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(LobbyInviteDeclineRequest),
           TEXT("LobbyInviteDeclineAnswer{} <ConfirmationMessage>"),
       })

RECORD(ExcludeFromLobbyRequest, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1927,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, LobbyId),
           FIELD(4, ServerSequenceNumber),
           TEXT("ExcludeFromLobbyRequest{lobbyId=<LobbyId>, accountId=<AccountId>} <Message>"),
       })

RECORD(ExcludeFromLobbyAnswer, PlayerMessages, "com.holmvik.zarn.messages.lobby.slots", 1928,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ExcludeFromLobbyRequest),
           TEXT("ExcludeFromLobbyAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
