#pragma once

// How a ground unit comes by a path. The search itself is in search/.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace PathAct {

/// The most places that a unit's path has.
inline constexpr int ROUTE_MAX = 96;
/// The most that one occupation reserves.
inline constexpr int PATH_MAX_CUT = 120;
/// The most steps of a route in the search, and of a path that it weighs.
inline constexpr int PATH_MAX_NEW = 200;
/// Ticks after which a unit that found another in its way tries it differently.
inline constexpr int PATH_WAIT_TICK = 10;

// Limits of the search before this one. No rule asks for them any more.
inline constexpr int UNIT_PATH_MAX = 50;
inline constexpr int EE_COUNT = 10;
inline constexpr int PATH_RECALC_COUNT = 5;
inline constexpr int PATH_WAIT_COUNT = 2;
inline constexpr int PATH_UNDERGO_RANGE = 5;
inline constexpr int FOLLOW_UNDERGO_RANGE = 1;
inline constexpr int OPT_CELLS_MAX = 50;

/// Replaces the unit's path by the best that it finds to that cell, and reserves it.
void calcOptimizedPath(Battle& battle, Unit& un, int destX, int destY);
/// Whether a path would bring the unit within reach of that target. Its own path and target stay.
bool CanComeWithinReach(Battle& battle, Unit& un, Dynamic& target);
/// False when the unit is on land and its target in the water, or the other way round, and no path brings it
/// within reach. Its own path stays. Newer battles ask CanGetAt before the unit takes the target.
bool isObjReachableAfterCalcPath(Battle& battle, const Unit& un);
/// Whether a reaper has to stand while its ability begins.
bool isReaperActiveAbilityStarting(const Battle& battle, const Unit& un);
/// Gives the order to move up: the unit stays where it is.
void cleanseMoveCommand(Battle& battle, Unit& un);
/// Reports the first step of the unit's path that joins no neighbours.
void validatePath(const Battle& battle, const Unit& un);

}  // namespace PathAct
}  // namespace zarn::inline battle
