#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

/// A command of the debug tools, for test servers.
struct UniversalDebugRequest : Message {
    RECORD_CLASS(UniversalDebugRequest)
    using Answer = struct UniversalDebugAnswer;
    Text Command;  // in JSON
};

struct UniversalDebugAnswer : ConfirmationMessage {
    RECORD_CLASS(UniversalDebugAnswer)
    STATUSES(STATUS_CHEATER = 2)

    Text Message;
};

}  // namespace zarn
