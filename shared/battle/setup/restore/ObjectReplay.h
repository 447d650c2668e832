#pragma once

// A view that joins a loaded battle has seen nothing. These tell it of a side's objects as they are now, and
// need the battle to have an own side.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;

namespace SideAct {

/// With plans, missiles and walls.
void ReplayBuildings(Battle& battle, BattleSide& side);
/// With the mines that they are to lay.
void ReplayUnits(Battle& battle, BattleSide& side);

}  // namespace SideAct
}  // namespace zarn::inline battle
