#pragma once

#include "platform/values/Enum.h"

namespace zarn::view {

// clang-format off
FLAGS(ClientUnitStates,
      None = 0, Active = 2, PreDead = 4, Dead = 8, Erased = 16, Unpooled = 32, Pooled = 64,
      CameraInvisible = 256, FogInvisible = 512, Repairing = 1024,
      VisibilityUndefined = 4096, NeedSetVisibility = 8192, FullInvisible = 16384,
      Processing = 32768, SpecialMode = 65536, UserSpecialMode = 131072, OutlanderMode = 262144,
      ShieldEmit = 524288, UnderShield = 1048576, FoggerEmit = 2097152,
      Targeted = 4194304, Selected = 8388608, InForest = 16777216, SlotIn = 33554432,
      Defunct = 112)

/// The orders that a state of a unit's type allows.
FLAGS(ClientUnitStateSpecType,
      Movable = 1, Patrol = 2, Bombard = 4, Bomber = 8, ToSiege = 16, FromSiege = 32, ToShield = 64,
      FromShield = 128, ToFog = 256, FromFog = 512, Repair = 1024, ReturnRes = 2048, MineGround = 4096,
      MineBuilding = 8192, FighterGuard = 16384, AircraftRebase = 32768, HoldPosition = 65536, Hide = 131072,
      Unhide = 262144, DemineGround = 524288, DontShoot = 1048576, CanShoot = 2097152, TakePositions = 4194304,
      SameSpeed = 8388608, Stop = 1073741824)
// clang-format on

namespace ClientUnitStateSpecTypeEx {
inline constexpr ClientUnitStateSpecType UNDEFINED{-1}, ALL{0x40FFFFFF};
}

FLAGS(ClientUnitStyles, None = 0, IsBadModel = 1, Amphibian = 2)
ENUM(ClientUnitProcessState, None, Creating, Training, Idle, Moving, Jumping, MineLaying, TranslateToSpec,
     TranslateFromSpec, Dying, Harvest, Construction)
/// One that is `Hidden` is seen by those who share its side's fog.
ENUM(ClientUnitVisibleState, Undefined = -1, Invisible, Hidden, Visible, Detected)
ENUM(ClientUnitResurrectionType, Undefined = -1, ScrollResurrection = 1, DarkQueenResurrection)
ENUM(ClientUnitWeaponStateOwnership, NormalState, SpecialState, Both)
ENUM(ClientUnitCargoType, Lumber, Gold)
ENUM(ClientAbilityType, ActiveAbility, PassiveAbility, Construction, HarvestLumber, MineLay = 99)

}  // namespace zarn::view
