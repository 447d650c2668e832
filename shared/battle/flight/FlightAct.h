#pragma once
#include <cstdint>

// A plane flies by its FlightMap, a plan of segments that is made in advance.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace FlightAct {

inline constexpr int AIRPORT_SLOTS_COUNT = 4;
// Results of planning, for peers that name them.
inline constexpr int FL_RES_OK = 0;
inline constexpr int FL_RES_TOO_CLOSE = 1;

// Velocity, in logic units a tick

/// The full velocity; less without fuel.
int calcFlight(const Battle& battle, const Unit& un);
/// At this point of the plan; 0 without one.
int getPlaneVelocity(const Battle& battle, const Unit& un);
/// Ticks from rest to full velocity.
int calcAccelerateLength(const Battle& battle, const Unit& un);
/// Rounded up.
int TicksToFly(int distance, int velocity);
/// Stretches the rest of the plan for a plane that has run out of fuel.
void recalcFlightMapOnVelocityDrop(const Battle& battle, Unit& un);

// Plans. Each of the builders gives the orientation in which the plane starts.

void clearFlightMap(const Battle& battle, Unit& un);
/// Makes a new plan by the plane's flight mode.
std::int16_t buildFlightMap(Battle& battle, Unit& un);
/// As buildFlightMap, in another mode, and with no memory of how near the target was.
std::int16_t PlanNewFlight(Battle& battle, Unit& un, std::int8_t flightMode);
std::int16_t buildExplosionWay(const Battle& battle, Unit& un, int vel);
std::int16_t buildWayHomeFromFactory(const Battle& battle, Unit& un);
std::int16_t buildFighterNextSegments(Battle& battle, Unit& un);
std::int16_t buildFighterPatrolSegments(Battle& battle, Unit& un);
/// Adds a run over the line between two points, and the way back.
std::int16_t buildBomberMainSegments(const Battle& battle, Unit& un, int x1, int y1, int x2, int y2,
                                     bool fromAirport);

// The cell where it lands

/// With `occupy` the plane takes the nearest free cell, and its dummy holds it.
void setLandingPlace(Battle& battle, Unit& un, int x, int y, bool occupy);
void occupyLandingPlace(Battle& battle, Unit& un, int x, int y);
/// Whether its dummy is still there.
bool HoldsLandingPlace(const Battle& battle, const Unit& un);
void cleanLandingPlace(Battle& battle, Unit& un);

}  // namespace FlightAct
}  // namespace zarn::inline battle
