#pragma once

// Crossing several cells at once: the jump of the firebat, a throw, and the spurts of stonehorn and champion.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// Lets a firebat or champion set off for its target when it can.
void processJumpsAndSpurts(Battle& battle, Unit& un);

/// Prepares a jump next to the target; `dist2` is the longest, squared.
bool tryToJump(Battle& battle, Unit& un, int dist2);
/// One tick of a jump or throw. True when a throw has ended in a stun.
bool jump(Battle& battle, Unit& un);

/// What tryStonehornSpurt comes to.
enum SpurtStart : int { kSpurtBegun = 0, kSpurtOutOfReach = 1, kSpurtWithoutLanding = 2 };

/// The point is in logic units.
SpurtStart tryStonehornSpurt(Battle& battle, Unit& un, int xAbs, int yAbs);
void spurtStonehorn(Battle& battle, Unit& un);

bool tryChampionSpurt(Battle& battle, Unit& un);
/// One tick of the champion's.
void spurt(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
