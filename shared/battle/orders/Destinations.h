#pragma once

// A unit has one goal: a target, or without one a cell. It moves while its Distance is above its Undergo.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// The Undergo of a unit that walks right up to its target.
inline constexpr int kUndergoOfTouch = 150 * 150;

// The goal

/// The one way to give a unit its goal cell.
void setUnObjXY(Battle& battle, Unit& un, int x, int y);
/// Measures both anew, and gives up a path that is no longer needed.
void setUnDistanceAndUndergo(Battle& battle, Unit& un);
void setUnDistance(const Battle& battle, Unit& un);
/// The Undergo of a unit on its way to its present goal.
int CalcUndergo(const Battle& battle, const Unit& un);
/// Sends a new unit to its building's rally point.
void followNotDefaultRallyPoint(Battle& battle, Unit& un, int x, int y, bool lumberHarvestTask);

// Whether to move

bool checkDistanceForStartMoving(const Battle& battle, const Unit& un);
bool checkDistanceForStartMoving(const Battle& battle, const Unit& un, int unOrient);
/// Whether the target's own step brings it within reach.
bool verifyObjApproachingCloserThenUndergo(const Battle& battle, const Unit& un);
/// True when the rest of the path is a detour, and worth planning again.
bool checkPathOptimalWhileObjClose(const Battle& battle, const Unit& un);

// The post that it guards

void setDefend(const Battle& battle, Unit& un, int x, int y);
/// As setDefend, in battles in which every unit guards the place that it is sent to.
void DefendIfAlways(const Battle& battle, Unit& un, int x, int y);
bool isDefendAt(const Battle& battle, const Unit& un, int x, int y);
/// Whether it neither flees nor guards a place when it has to give a target up, but goes on with its patrol.
bool GoesOnPatrolling(const Battle& battle, const Unit& un);

// The answer to an order, for the player's own units

/// Has the view told when the unit begins to act, if that is soon.
void AwaitAction(const Battle& battle, Unit& un);
/// True, once, when the view waits for that.
bool TakeAwaitedAction(const Battle& battle, Unit& un);

// How far from home it is, for the statistics

/// In percent of the way between the bases.
int calcUnitBaseDistance(const Battle& battle, const Unit& un);
inline int calcStatBaseDistance(const Battle&, const Unit&) { return 1000; }

}  // namespace UnitAct
}  // namespace zarn::inline battle
