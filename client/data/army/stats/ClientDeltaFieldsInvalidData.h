// Ready, but the game does not use it yet.
#pragma once
#include "shared/protocol/economy/DeltaFields.h"

namespace zarn {

struct ClientDeltaFieldsInvalidData {
    /// Stands for a line of numbers whose template nobody knows.
    static const DeltaFieldTemplate& InvalidTemplate();
};

}  // namespace zarn
