#pragma once
#include <string>
#include <vector>

#include "platform/reactive/Subscription.h"

namespace zarn::view {

class TestBattleClient;

/// Lets the battle run up to that tick, which is in the future, and holds it there as long as the handle
/// lasts. Not in lockstep.
[[nodiscard]] Subscription HoldAt(TestBattleClient& client, int tick);

/// All that a player sees and hears of the battle that is held, in words and in a fixed order: the entities
/// with their poses and the effects on them, what stands on the HUD, and the sounds that go on. What soon
/// passes by itself is left out. To say the same twice it looks from the same place.
std::vector<std::string> WhatIsShown(TestBattleClient& client);

}  // namespace zarn::view
