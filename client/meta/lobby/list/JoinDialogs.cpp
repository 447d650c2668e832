/*
 * Joins a lobby by its id and tells the player when that fails. JoinLobby sends the request, may
 * let the caller take him out of another lobby and ask once more, and returns the lobby only from
 * a confirmed answer. The table above it gives the texts for known refusals, and callers build
 * their error handler from it.
 */
#include "client/meta/lobby/list/JoinDialogs.h"

#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::lobby {

AnswerStatusErrorHandler::ContentByAnswerStatus JoinToLobbyErrorContentsByAnswerStatus() {
    using Answer = JoinToLobbyAnswer;
    using Ids = LocalizationStringIds;
    constexpr std::uint16_t kUnavailable = 7;
    const auto because = [](Ids reason) {
        return DialogWindowContent{Ids::FAILED_TO_JOIN_LOBBY, reason, {}};
    };
    return {{Answer::LOBBY_NOT_FOUND, because(Ids::LOBBY_HAS_ALREADY_DISPOSED)},
            {Answer::MATCHING_STARTED, because(Ids::BATTLE_HAS_ALREADY_STARTED)},
            {Answer::LOBBY_IS_FULL, because(Ids::LOBBY_IS_FULL)},
            {Answer::STATUS_SERVICE_UNAVAILABLE,
             {Ids::FAILED_TO_JOIN_LOBBY, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, kUnavailable}}};
}

Task<Ref<Lobby>> JoinLobby(const LobbyCommonMessagesHandler& messages, const AnswerStatusErrorHandler& errors,
                           int lobbyId, FactionEnum faction, CancellationToken token,
                           std::function<Task<bool>()> leaveOther) {
    constexpr std::uint16_t kNotJoined = 8, kNoAnswer = 100;
    // Stays at 100 when sending throws, so the dialog can tell a missing answer from a refusal.
    std::uint16_t status = kNoAnswer;
    try {
        auto answer = co_await messages.SendJoinToLobbyRequestAsync(lobbyId, faction, token);
        // There is one more try at most. If leaveOther says no, the result is null without a
        // dialog from here; if no function was given, this status is reported like the other
        // refusals.
        if (answer->Status == JoinToLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY && leaveOther) {
            if (!co_await leaveOther()) co_return nullptr;
            answer = co_await messages.SendJoinToLobbyRequestAsync(lobbyId, faction, token);
        }
        if (answer->Confirm()) co_return answer->Lobby;
        status = answer->Status;
    } catch (const std::exception&) {
        HVLogger::Exception("Can not send JoinToLobbyRequest", std::current_exception());
    }
    errors.ShowDialogWindowByAnswerStatus(status, DomainEnum::LOBBY,
                                          LocalizationStringIds::FAILED_TO_JOIN_LOBBY, kNotJoined);
    co_return nullptr;
}

}  // namespace zarn::lobby
