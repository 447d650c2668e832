#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "platform/tasks/Task.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn::lobby {

class LobbyCommonMessagesHandler;

/// Why a lobby could not be joined, whether by the list or by an invitation.
AnswerStatusErrorHandler::ContentByAnswerStatus JoinToLobbyErrorContentsByAnswerStatus();
/// Null where it cannot be joined; the player has been told why. Whoever is in another lobby leaves it by the
/// function, once the servers have said that nothing else is in his way.
Task<Ref<Lobby>> JoinLobby(const LobbyCommonMessagesHandler& messages, const AnswerStatusErrorHandler& errors,
                           int lobbyId, FactionEnum faction, CancellationToken token,
                           std::function<Task<bool>()> leaveOther = {});

}  // namespace zarn::lobby
