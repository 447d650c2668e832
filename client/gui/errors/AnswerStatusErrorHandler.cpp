/*
 * Looks up the status of a refused request in the table given at construction and shows the
 * matching dialog. An entry without an ErrorId becomes a message, one with it an error, and a
 * status that is not in the table an error built from the caller's defaults. Nothing is kept
 * between calls.
 */
#include "client/gui/errors/AnswerStatusErrorHandler.h"

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "shared/wire/records/Domain.h"

namespace zarn {

void AnswerStatusErrorHandler::ShowDialogWindowByAnswerStatus(
    std::uint16_t answerStatus, DomainEnum domain, LocalizationStringIds defaultHeader,
    std::uint16_t defaultErrorId, std::optional<LocalizationStringIds> defaultMessage) const {
    const ParamsPairList parameters{{CEParamNameS::Status, answerStatus}};
    const auto found = m_dialogWindowContentByAnswerStatus.find(answerStatus);
    if (found == m_dialogWindowContentByAnswerStatus.end()) {
        m_dialogWindowUIService->ShowError(defaultHeader, domain, defaultErrorId, nullptr, defaultMessage);
        HVLogger::Error(
            "ShowDialogWindowByAnswerStatus.AnswerStatusErrorHandler: There is no client error info for such "
            "answer status (default info was applied): ",
            parameters, EnumText(domain));
        return;
    }
    const DialogWindowContent& content = found->second;
    // Without an ErrorId the refusal goes to the player alone: unlike the other two paths, this
    // one logs nothing.
    if (!content.ErrorId) {
        m_dialogWindowUIService->ShowMessage(content.Header, content.Message);
        return;
    }
    HVLogger::Error(
        "ShowDialogWindowByAnswerStatus.AnswerStatusErrorHandler: client error occured by server answer "
        "status",
        parameters, EnumText(domain));
    m_dialogWindowUIService->ShowError(content.Header, domain, *content.ErrorId, nullptr, content.Message);
}

}  // namespace zarn
