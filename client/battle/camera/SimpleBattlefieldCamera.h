// Ready, but the game does not use it yet.
#pragma once
#include "client/battle/camera/AbstractBattlefieldCamera.h"

namespace zarn::view {

/// The rig alone, for a scene without a battle's map: it goes anywhere, and tells no cell of it.
class SimpleBattlefieldCamera final : public AbstractBattlefieldCamera {};

}  // namespace zarn::view
