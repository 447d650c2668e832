#pragma once
#include <cstdint>

// What stands in a unit's way, when it plans and when it sets off.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace PathAct {

/// What checkObstacle finds. The numbers are also what a step weighs when routes are compared.
enum Obstacle : std::int8_t { kFree = 0, kBlocked = 1, kOffMap = 2 };

/// Whether its search goes by the schedules of the places.
bool ReservesItsWay(const Unit& un);
/// Tries a step of the path search. With `calcPath` its timing is left in Path::Pui.
Obstacle checkObstacle(Battle& battle, const Unit& un, int x, int y, bool cross, bool calcPath);
/// Whether the object blocks a unit that reserves nothing.
bool checkObstacleDyn(const Battle& battle, const Unit& un, int x, int y, const Dynamic& object);

/// What is there in the layer in which the unit moves.
Dynamic* getDynamicOnCellForPath(const Battle& battle, const Unit& un, int x, int y, bool cross);
/// Whether a side knows nothing of the object while it does not see the place.
bool isDynNonVisibleUnderFog(const Battle& battle, const Dynamic& object);
/// Whether it is an enemy's wall, and this search may lead through those.
bool IsWallToBreak(const Battle& battle, const Unit& un, const Dynamic& object);
/// Whether a path may lead through it.
bool isDynamicPassable(const Battle& battle, const Unit& un, const Dynamic* object, int x, int y, bool cross);
/// Whether the unit may step there now.
bool isDynamicNextCellPassable(const Battle& battle, const Unit& un, const Dynamic* object, int x, int y,
                               bool cross);
/// Whether the place is a crosscell on the outline of a building or gold mine.
bool isTargetCross(const Dynamic& dyn, int x, int y, bool cross);

}  // namespace PathAct
}  // namespace zarn::inline battle
