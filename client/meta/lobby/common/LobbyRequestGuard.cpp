#include "client/meta/lobby/common/LobbyRequestGuard.h"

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

void LobbyRequestGuard::TellRefusal(int status, const LobbyFailure& failure) const {
    // The battle was quicker: the lobby has ended with its call.
    if (m.Lobby->IsGoingToBattle || std::ranges::count(failure.Untold, status) > 0) return;
    if (status == kNotFoundStatus) m.Quit->ForceQuitLobby(failure.GoneText);
    auto contents = WhenUnavailable(failure.Header, failure.UnavailableErrorId);
    contents.insert(failure.Reasons.begin(), failure.Reasons.end());
    AnswerStatusErrorHandler(m.Dialogs, std::move(contents))
        .ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(status), DomainEnum::LOBBY, failure.Header,
                                        failure.ErrorId);
}

void LobbyRequestGuard::TellSilence(const LobbyFailure& failure) const {
    HVLogger::Exception(failure.NoAnswerText, {{CEParamNameI::LobbyId, m.Lobby->CurrentLobbyId}},
                        std::current_exception());
    m.Dialogs->ShowError(failure.Header, DomainEnum::LOBBY, failure.ErrorId);
}

}  // namespace zarn::lobby
