#pragma once
#include <cstdint>

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// A plane's decisions: targets, taking off, and the end of its change between ground and air.
void thinkFlight(Battle& battle, Unit& un);
/// One tick along its plan.
void fly(Battle& battle, Unit& un);
/// The plane will change between ground and air.
void RequestTakeOffOrLanding(Unit& un);
/// The height from which and at which shots fly.
std::int16_t calcUnitAltitude(const Battle& battle, const Unit& un);
bool isHelicopterVersioned(const Battle& battle, const Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
