#pragma once
#include "shared/battle/paths/Obstacles.h"
#include "shared/battle/paths/Path.h"
#include "shared/battle/paths/Place.h"

// The walker of the path search, Path::Pui: the unit as it would be along the way.

namespace zarn::inline battle::PathAct {

inline Place placeOf(const PathUnitInfo& walker) { return {walker.X, walker.Y, walker.Cross}; }
using battle::placeOf;

/// Finds out when and how the unit could begin a new path, and at what speeds.
void initPathInfo(Battle& battle, const Unit& un);
/// Lets the next segment begin where the unit is.
void startWalker(Battle& battle, const Unit& un);
/// Puts the walker at the end of Path::PathCurr.
void routeLastStep(Battle& battle, const Unit& un);

/// Tries the walker's step to a place of the map, against the ground, what stands there and the reservations.
/// What the unit's side has never seen does not block.
Obstacle askForCellTime(Battle& battle, const Unit& un, Place to);
/// Times the step of a unit that reserves nothing, and so never waits.
void initStepParams(Battle& battle, const Unit& un, int x, int y);
/// Takes the step that was tried last. A blocked one is timed as if it were free.
void routeNextStep(const Battle& battle, PathUnitInfo& pui, Place to, Obstacle res);

/// The speed on that ground.
int walkerSpeed(const PathUnitInfo& walker, const Unit& un, const BattleCellBasic& place);
/// Ticks that it would take the walker to stop.
int calcBrakingTicks(const PathUnitInfo& walker, const Unit& un);
/// Ticks before it can walk in that direction. Up to a right angle it turns as it walks.
int calcRotateDelay(const Battle& battle, const Unit& un, int orient);

}  // namespace zarn::inline battle::PathAct
