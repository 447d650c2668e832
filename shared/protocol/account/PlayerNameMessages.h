#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

/// Gives the player another name.
struct PlayerNameChangeRequest : Message {
    RECORD_CLASS(PlayerNameChangeRequest)
    using Answer = struct PlayerNameChangeAnswer;
    Text Name;
};

struct PlayerNameChangeAnswer : ConfirmationMessage {
    RECORD_CLASS(PlayerNameChangeAnswer)
    STATUSES(STATUS_ERROR = 1, STATUS_NAME_TAKEN = 2, STATUS_INVALID_NAME = 3, STATUS_NOT_ENOUGH_MONEY = 4)

    int PriceNameChange{};  // of the next change
};

}  // namespace zarn
