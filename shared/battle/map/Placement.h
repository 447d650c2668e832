#pragma once

// Where the map and the spatial hashes have a unit.

namespace zarn::inline battle {

struct Battle;
struct BattleCellBasic;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// Enters a living unit in the hashes of all groups. It has to leave them before its square, its side or its
/// being in the air changes.
void addToHash(Battle& battle, Unit& un);
void eraseFromHash(Battle& battle, Unit& un);
/// Gives the unit another cell, and moves it in the hashes when that lies in another square.
void MoveInHash(Battle& battle, Unit& un, int x, int y);
/// Counts a plane that takes off (1) or lands (-1) in its enemies' hashes.
void CountInAirHashes(Battle& battle, const Unit& un, int change);

/// The cell or crosscell on which the unit stands; for one off the map, the nearest.
BattleCellBasic& getUnitCell(const Battle& battle, const Unit& un);
/// The one that it enters.
BattleCellBasic& getUnitCellNext(const Battle& battle, const Unit& un);
/// Puts the object, or nothing, in the place unless something is there that is no part of the unit.
void trySetDynamicForUnit(const Battle& battle, const Unit& un, BattleCellBasic& cell, Dynamic* object);

}  // namespace UnitAct
}  // namespace zarn::inline battle
