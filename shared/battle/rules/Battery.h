#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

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

}  // namespace zarn::inline battle
