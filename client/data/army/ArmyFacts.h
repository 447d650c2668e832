#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// The groups of the army, in the order in which players see them.
ENUM(ArmyItemType, Hero, Unit, Building, Scroll)
/// A preview is shown before the player can use it.
ENUM(EntityAvailabilityState, Blocked, Preview, Open)

}  // namespace zarn
