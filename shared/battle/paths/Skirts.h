#pragma once

// A large unit stands on one cell, and keeps the eight around it and the four crosscells between them with
// its skirt. Skirts may overlap each other.

namespace zarn::inline battle {

struct Battle;
struct BattleCellBasic;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// Puts a large unit on the map with its skirt, and reserves all its places.
void putSkirt(Battle& battle, Unit& un);
/// Spreads the skirt around the next place of the path.
void addSkirt(Battle& battle, Unit& un);
/// Takes that back.
void cancelSkirt(Battle& battle, Unit& un);
/// Pulls the skirt after a unit that enters its next cell or, with `totally`, takes it off the map.
void removeSkirt(Battle& battle, Unit& un, bool totally);

void addSkirtToCell(Battle& battle, BattleCellBasic& place, Dynamic& skirt);
void removeSkirtFromCell(Battle& battle, BattleCellBasic& place, Dynamic& skirt);
/// These two change only the place's list of skirts.
void addSkirtToGroundCellStacked(Battle& battle, BattleCellBasic& place, Dynamic& skirt);
void removeSkirtFromGroundCellStacked(Battle& battle, BattleCellBasic& place, Dynamic& skirt);

}  // namespace UnitAct
}  // namespace zarn::inline battle
