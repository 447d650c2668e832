#pragma once
#include "platform/values/Enum.h"

// The hows and whys that the rules give a view along with what happened.

namespace zarn::inline battle {

ENUM(UnitPreCreateTypeEnum, NECROMANCER_SKELETON, SCROLL_RESURRECTION, DEATH_QUEEN_RAISE, SCROLL_FAKE_UNIT,
     SCROLL_MIRROR_IMAGE, ZOMBIE)
ENUM(PeasantConstructionStopTypeEnum, OTHER, CANCEL, OBJECT_DESTROYED, NOT_ENOUGH_RESOURCES, COMPLETE)
ENUM(UnitMoveEnum, WALK, FLY, SPURT)
ENUM(HealthChangeEnum, DAMAGE, REGENERATE, GAI, REPAIR, HEAL)
ENUM(BuConstrEnum, INSTANTLY, DEPLOY, NORMAL)
ENUM(UnitTrainEnum, TRAIN, RAISE_DEAD)
ENUM(DestroyBuildingEnum, NORMAL, REMOVE, SILENT)
ENUM(HeroSlotStateEnum, EMPTY, ACTIVE, NON_ACTIVE, DEAD, DEAD_RESURRECT)

}  // namespace zarn::inline battle
