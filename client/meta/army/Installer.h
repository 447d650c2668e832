#pragma once
#include "client/meta/frame/UIMainContext.h"

namespace zarn {
class Container;
}

namespace zarn::army {

/// The list of the player's army.
void UseArmyMain(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::army
