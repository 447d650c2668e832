#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

struct UnitType;

/// Units of one kind that wait for their training.
struct QueueElement : IObject {
    RECORD_CLASS(QueueElement)
    Ref<UnitType> UnType;
    int Count{};
    int EnergySpent{};

    QueueElement() = default;
    QueueElement(int count, Ref<UnitType> unitType) : UnType(std::move(unitType)), Count(count) {}
};

}  // namespace zarn
