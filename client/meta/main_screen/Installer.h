#pragma once
#include "client/meta/frame/UIMainContext.h"

namespace zarn {
class Container;
}

namespace zarn::main_screen {

/// The main screen with its tiles, both bars, and the scenery. The screen opens when the scene starts.
void UseMainScreen(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::main_screen
