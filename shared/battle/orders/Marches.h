#pragma once
#include "platform/values/Containers.h"

// Units that move together: along a route of the script, as a caravan, or as the escort of others.

namespace zarn::inline script {
struct GAIAttackInfo;
struct GAICoordinate;
}  // namespace zarn::inline script

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// For a unit that stands on its goal: waits for the others, or heads for the route's next point.
void checkRoutePoint(Battle& battle, Unit& un);

// Caravans

/// Whether all stand in one cluster with those that have reached the point.
bool checkCaravanGather(const Battle& battle, GAIAttackInfo& attack);
void caravanGatherClear(const Battle& battle, GAIAttackInfo& attack);
/// Makes room at a point for those that cannot reach it. True when a unit was sent away.
bool caravanDispersal(Battle& battle, const List<Ref<Unit>>& units, int routePos, const GAICoordinate& point);

// Escorts

/// Whether its kind goes along with others rather than to a place of its own.
bool IsEscort(const Unit& un);
/// Heads for the middle of those that the unit follows.
void followUnits(Battle& battle, Unit& un);
/// As followUnits, and gives up the path when the goal has moved.
void tryToFollowUnits(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
