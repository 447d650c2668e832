#pragma once
#include "platform/values/Enum.h"

// Enums that several rule tables share.

namespace zarn::inline battle {

/// Whether players can have a kind of unit, building or scroll.
ENUM(EntityAvailableEnum, NOT_AVAILABLE_AT_ALL = -1, NOT_AVAILABLE_CAN_BE_SHOWN = 0, AVAILABLE = 2)

ENUM(UnitCategoryEnum, INFANTRY = 1, VEHICLE, AIRCRAFT, SHIP, VEHICLE_SPEC = 6)

/// The layer in which a unit stands or moves. Sets of them are bits: bit n for the value n.
ENUM(UnitOccupationEnum, GROUND, AIR_HELICOPTER, WATER, AIR_FIGHTER, AIR_BOMBER, SUBWATER, COUNT)

/// How heavily a unit or building is armoured; damage differs by it.
ENUM(ArmorTypeEnum, LIGHT, MEDIUM, HEAVY, COUNT)

}  // namespace zarn::inline battle
