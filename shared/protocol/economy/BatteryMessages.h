#pragma once
#include "shared/wire/records/Message.h"

namespace zarn::inline battle {
struct Battery;
}

namespace zarn {

struct BatteryActivateRequest : Message {
    RECORD_CLASS(BatteryActivateRequest)
    using Answer = struct BatteryActivateAnswer;
    Ref<zarn::Battery> Battery;
};

struct BatteryActivateAnswer : ConfirmationMessage {
    RECORD_CLASS(BatteryActivateAnswer)
    STATUSES(STATUS_FAILURE = 1)
};

}  // namespace zarn
