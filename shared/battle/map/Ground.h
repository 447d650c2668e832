#pragma once

namespace zarn::inline battle {

struct BattleMap;
struct Place;
struct Unit;

/// The piece of ground that a place belongs to, for a unit that walks as this one does; 0 where it never can.
/// Ways lead only from one place of a piece to another, whatever stands on them now.
/// For who takes no crosscells, each counts as its cell.
int PieceOfGround(const BattleMap& map, const Unit& un, Place place);

}  // namespace zarn::inline battle
