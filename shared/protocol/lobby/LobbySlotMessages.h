/*
 * Holds four requests about a player's place, each with its answer. The player is named by
 * AccountId in the request itself, so it can be someone other than the sender, and answers can
 * refuse with NOT_ENOUGH_RIGHTS.
 */
#pragma once
#include "shared/wire/records/Message.h"

// Who sits where in a lobby, and who only watches.

namespace zarn {

/// Moves a player to an empty place.
struct ChangeLobbySlotRequest : Message {
    RECORD_CLASS(ChangeLobbySlotRequest)
    using Answer = struct ChangeLobbySlotAnswer;
    int LobbyId{};
    // The place is given by TeamIndex and SlotIndex together.
    int TeamIndex{};
    int SlotIndex{};
    int AccountId{};
};

// SLOT_IS_TAKEN exists only here and shifts what follows: MATCHING_STARTED is 4 in this answer but
// 3 in the other three, so the numbers must not be shared between them.
struct ChangeLobbySlotAnswer : ConfirmationMessage {
    RECORD_CLASS(ChangeLobbySlotAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, SLOT_IS_TAKEN = 3, MATCHING_STARTED = 4)
};

/// Sends a player out of the lobby.
struct RemoveFromLobbySlotRequest : Message {
    RECORD_CLASS(RemoveFromLobbySlotRequest)
    using Answer = struct RemoveFromLobbySlotAnswer;
    int LobbyId{};
    int AccountId{};
};

struct RemoveFromLobbySlotAnswer : ConfirmationMessage {
    RECORD_CLASS(RemoveFromLobbySlotAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, MATCHING_STARTED = 3)
};

struct AddLobbySpectatorRequest : Message {
    RECORD_CLASS(AddLobbySpectatorRequest)
    using Answer = struct AddLobbySpectatorAnswer;
    int LobbyId{};
    int AccountId{};
};

struct AddLobbySpectatorAnswer : ConfirmationMessage {
    RECORD_CLASS(AddLobbySpectatorAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, MATCHING_STARTED = 3)
};

struct RemoveLobbySpectatorRequest : Message {
    RECORD_CLASS(RemoveLobbySpectatorRequest)
    using Answer = struct RemoveLobbySpectatorAnswer;
    int LobbyId{};
    int AccountId{};
};

struct RemoveLobbySpectatorAnswer : ConfirmationMessage {
    RECORD_CLASS(RemoveLobbySpectatorAnswer)
    STATUSES(LOBBY_NOT_FOUND = 1, NOT_ENOUGH_RIGHTS = 2, MATCHING_STARTED = 3)
};

}  // namespace zarn
