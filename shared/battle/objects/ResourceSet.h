#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

/// Amounts that missions name by an id.
struct ResourceSet : Entity {
    RECORD_CLASS(ResourceSet)
    Text Name;
    int Gold{};
    int Lumber{};
};

}  // namespace zarn
