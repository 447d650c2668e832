#pragma once
#include "platform/draw/Picture.h"

namespace zarn::art {

/// Every model with its name, for whoever works on them: `./run --models FILE`.
Picture DrawModelSheet();

}  // namespace zarn::art
