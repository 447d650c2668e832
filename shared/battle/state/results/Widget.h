#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// A part of the battle's screen that the mission script points at.
struct Widget : IObject {
    RECORD_CLASS(Widget)
    Text Name;
    int Type{};  // how it is pointed at
};

}  // namespace zarn::inline battle
