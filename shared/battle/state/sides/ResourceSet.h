#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// Amounts that missions name by an id.
struct ResourceSet : Entity {
    RECORD_CLASS(ResourceSet)
    Text Name;
    int Gold{};
    int Lumber{};
};

}  // namespace zarn::inline battle
