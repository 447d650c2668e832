#pragma once

namespace zarn::inline battle {

enum class UnitOccupationEnum : int;
struct Battle;
struct Unit;

namespace UnitAct {

/// Puts the unit on a cell, or with `cross` on its crosscell, and drops its path.
void teleportUnit(Battle& battle, Unit& un, int x, int y, bool cross);
/// As teleportUnit, for a unit whose path and step are settled already.
void teleportUnitInner(Battle& battle, Unit& un, int x, int y, bool cross);
/// Whoever takes off, lands, dives or surfaces does it by this.
void changeUnitOccupation(Battle& battle, Unit& un, UnitOccupationEnum occupation);

}  // namespace UnitAct
}  // namespace zarn::inline battle
