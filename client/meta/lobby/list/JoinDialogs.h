#pragma once
#include "client/app/errors/AnswerStatusErrorHandler.h"

namespace zarn::lobby {

/// Why a lobby could not be joined, whether by the list or by an invitation.
AnswerStatusErrorHandler::ContentByAnswerStatus JoinToLobbyErrorContentsByAnswerStatus();
void ShowJoinRefusal(const AnswerStatusErrorHandler& errors, int status);

}  // namespace zarn::lobby
