#pragma once
#include "client/app/errors/AnswerStatusErrorHandler.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "shared/wire/records/Message.h"

namespace zarn::lobby {

/// For a request of whose refusals only an unavailable server has words of its own.
inline AnswerStatusErrorHandler::ContentByAnswerStatus WhenUnavailable(LocalizationStringIds header,
                                                                       std::uint16_t errorId) {
    return {{ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE,
             {header, LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, errorId}}};
}

}  // namespace zarn::lobby
