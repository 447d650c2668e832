#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

/// A part of the battle's screen that the mission script points at.
struct Widget : IObject {
    RECORD_CLASS(Widget)
    Text Name;
    int Type{};  // how it is pointed at
};

}  // namespace zarn
