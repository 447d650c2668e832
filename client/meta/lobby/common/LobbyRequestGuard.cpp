/*
 * Turns a failed request about the player's lobby into log entries, a dialog and, where the lobby
 * is gone, a forced exit. Guarded awaits the request and passes a refusal to TellRefusal and a
 * missing answer to TellSilence. Both write through Log, which adds the current lobby's id to the
 * caller's parameters.
 */
#include "client/meta/lobby/common/LobbyRequestGuard.h"

#include "client/meta/ParamNames.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRepository.h"

namespace zarn::lobby {
namespace {

/// The status of all answers that can say so.
constexpr int kNotFoundStatus = 1;

}  // namespace

AnswerStatusErrorHandler::ContentByAnswerStatus WhenUnavailable(LocalizationStringIds header,
                                                                std::uint16_t errorId) {
    return {{ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE,
             {header, LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, errorId}}};
}

// The early return skips the log and the forced exit as well as the dialog.
void LobbyRequestGuard::TellRefusal(int status, const LobbyFailure& failure) const {
    // The battle was quicker: the lobby has ended with its call.
    if (m.Lobby->IsGoingToBattle || std::ranges::count(failure.Untold, status) > 0) return;
    // This has to come before the forced exit: Log reads CurrentLobbyId, which is kNoLobby once
    // the player has quit.
    if (!failure.RefusalText.empty()) Log(failure.RefusalText, failure);
    if (status == kNotFoundStatus) m.Quit->ForceQuitLobby(failure.GoneText);
    auto contents = WhenUnavailable(failure.Header, failure.UnavailableErrorId);
    contents.insert(failure.Reasons.begin(), failure.Reasons.end());
    AnswerStatusErrorHandler(m.Dialogs, std::move(contents))
        .ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(status), DomainEnum::LOBBY, failure.Header,
                                        failure.ErrorId);
}

// Call it only while a catch block is running, since std::current_exception() is null outside one.
void LobbyRequestGuard::Log(std::string_view text, const LobbyFailure& failure) const {
    ParamsPairList parameters = failure.Parameters;
    parameters.Add(CEParamNameI::LobbyId, m.Lobby->CurrentLobbyId);
    HVLogger::Exception(text, parameters, std::current_exception());
}

void LobbyRequestGuard::TellSilence(const LobbyFailure& failure) const {
    Log(failure.NoAnswerText, failure);
    m.Dialogs->ShowError(failure.Header, DomainEnum::LOBBY, failure.ErrorId);
}

}  // namespace zarn::lobby
