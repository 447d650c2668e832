#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::ecs {

/// What holding a flag gives: every Interval ticks one of the owner's counters grows by CounterValue.
struct IncrementCounterComponent : IObject {
    RECORD_CLASS(IncrementCounterComponent)
    int SideId{};
    int CounterId{};
    int Interval{};
    int CounterValue{};

    /// Takes everything over but the side.
    void copyValues(const IncrementCounterComponent& other);
};

}  // namespace zarn::ecs
