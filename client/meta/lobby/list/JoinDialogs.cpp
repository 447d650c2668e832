#include "client/meta/lobby/list/JoinDialogs.h"

#include "client/gui/texts/LocalizationStringIds.h"
#include "shared/protocol/lobby/LobbyMessages.h"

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

void ShowJoinRefusal(const AnswerStatusErrorHandler& errors, int status) {
    constexpr std::uint16_t kNotJoined = 8;
    errors.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(status), DomainEnum::LOBBY,
                                          LocalizationStringIds::FAILED_TO_JOIN_LOBBY, kNotJoined);
}

}  // namespace zarn::lobby
