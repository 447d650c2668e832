#pragma once
#include <span>

#include "client/net/messages/ConnectorStateErrors.h"
#include "core/logging/HVLogger.h"
#include "shared/wire/records/Message.h"

namespace zarn::net {

/// What a status of an answer means for the logon.
struct Refusal {
    int Status;
    ConnectorStateErrors Error;
    /// No fault of the client or the server: only a warning in the log.
    bool IsOrdinary = false;
};

/// Logs that the server has not confirmed `what`. A status that is not among the known ones means Denied.
inline ConnectorStateErrors ErrorOfRefusal(const ConfirmationMessage& answer, std::string_view what,
                                           std::span<const Refusal> known) {
    const auto found = std::ranges::find(known, answer.Status, &Refusal::Status);
    const Refusal refusal =
        found != known.end() ? *found : Refusal{answer.Status, ConnectorStateErrors::Denied};
    const std::string text =
        fmt::format("The server has not confirmed {} (status={})", what, answer.StatusText());
    if (refusal.IsOrdinary) {
        HVLogger::Warning(text);
    } else {
        HVLogger::Error(text);
    }
    return refusal.Error;
}

}  // namespace zarn::net
