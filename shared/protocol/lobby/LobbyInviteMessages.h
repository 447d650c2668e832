#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

struct LobbyInfo;

struct InviteToLobbyRequest : Message {
    RECORD_CLASS(InviteToLobbyRequest)
    using Answer = struct InviteToLobbyAnswer;
    int LobbyId{};
    int AccountId{};
};

struct InviteToLobbyAnswer : ConfirmationMessage {
    RECORD_CLASS(InviteToLobbyAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, INVITE_OFFLINE = 3, LOBBY_IS_FULL = 4,
             NOT_AVAILABLE_BY_PROGRESS = 5)
};

/// The invitation, as it reaches the invited player. Who accepts it joins the lobby.
struct InviteToLobbyNotification : OutgoingMessage {
    RECORD_CLASS(InviteToLobbyNotification)
    Ref<zarn::LobbyInfo> LobbyInfo;
    bool PlayersFromDifferentRegions{};

    InviteToLobbyNotification() = default;
    InviteToLobbyNotification(Ref<zarn::LobbyInfo> lobbyInfo, bool playersFromDifferentRegions)
        : LobbyInfo(std::move(lobbyInfo)), PlayersFromDifferentRegions(playersFromDifferentRegions) {}
};

struct LobbyInviteDeclineRequest : Message {
    RECORD_CLASS(LobbyInviteDeclineRequest)
    using Answer = struct LobbyInviteDeclineAnswer;
    int LobbyId{};
    bool IgnoreInvites{};  // the player wants no more of them
};

struct LobbyInviteDeclineAnswer : ConfirmationMessage {
    RECORD_CLASS(LobbyInviteDeclineAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1)
};

/// Takes a player off the list of the invited.
struct ExcludeFromLobbyRequest : Message {
    RECORD_CLASS(ExcludeFromLobbyRequest)
    using Answer = struct ExcludeFromLobbyAnswer;
    int LobbyId{};
    int AccountId{};
};

struct ExcludeFromLobbyAnswer : ConfirmationMessage {
    RECORD_CLASS(ExcludeFromLobbyAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2)
};

}  // namespace zarn
