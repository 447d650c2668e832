#pragma once
#include "shared/protocol/serialization/Message.h"

namespace zarn {

/// Refills the energy of heroes.
struct Battery : Entity {
    RECORD_CLASS(Battery)
    int Capacity{};
    int Price{};
    Text Name;
    Text Desc;
    Text Icon;

    Battery() = default;
    Battery(int id, int capacity, int price) : Capacity(capacity), Price(price) { Id = id; }
};

struct BatteryActivateRequest : Message {
    RECORD_CLASS(BatteryActivateRequest)
    Ref<zarn::Battery> Battery;
};

struct BatteryActivateAnswer : ConfirmationMessage {
    RECORD_CLASS(BatteryActivateAnswer)
    STATUSES(STATUS_FAILURE = 1)
};

}  // namespace zarn
