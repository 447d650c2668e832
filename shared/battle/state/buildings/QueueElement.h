#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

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

}  // namespace zarn::inline battle
