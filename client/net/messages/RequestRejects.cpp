/*
 * Turns a server's refusal into an exception that carries the answer's status and class, or into a
 * log entry where the caller prefers a plain yes or no.
 */
#include "client/net/messages/RequestRejects.h"

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

ServerNotConfirmedException::ServerNotConfirmedException(const ConfirmationMessage& answer)
    : HVException(fmt::format("Message {} with status {}", answer.recordType().Name, answer.StatusText())) {
    SetStatusAndParametersByMessage(answer);
}

// The first answer wins: filled parameters mark the exception as set, and a later call only logs
// an error. ThrowIfNotConfirmed uses this to fill rejects that were built without an answer.
void ServerNotConfirmedException::SetStatusAndParametersByMessage(const ConfirmationMessage& answer) {
    if (!Parameters().empty()) {
        HVLogger::Error(
            fmt::format("{}.SetStatusAndParametersByMessage::Method was called, but parameters already set",
                        ShortTypeName()),
            Parameters());
        return;
    }
    m_status = answer.Status;
    SetParameters({{CEParamNameS::Status, answer.StatusText()},
                   {CEParamNameS::MessageClass, answer.recordType().Name}});
}

// Does not throw, unlike ThrowIfNotConfirmed, so the caller must act on the result.
bool MessageHelper::CheckConfirmationMessage(const ConfirmationMessage& answer) {
    if (!answer.Confirm()) {
        HVLogger::Error(fmt::format("The server has not confirmed {}", answer.recordType().Name),
                        {{CEParamNameS::Status, answer.StatusText()}});
    }
    return answer.Confirm();
}

}  // namespace zarn
