#pragma once
// The longer steps of UnitAct::think.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// What a unit does next that stands at its goal. True for a mine sweeper whose last walk this may be.
bool ThinkOnArrival(Battle& battle, Unit& un);

/// Somebody stood in the way, or the unit was changing its state. A step is only ever taken in its own tick,
/// so the path is of no more use.
bool HasMissedItsStep(const Battle& battle, const Unit& un);
/// Turns a unit that got a new order in the middle of a step to the first step of its new path.
void ThinkOfFirstStep(Battle& battle, Unit& un);

// `standing` says that its body was at rest when the thought began.

/// Plans a new path where the old one has run out, is late or has become a detour.
void ThinkOfPath(Battle& battle, Unit& un, bool standing);
/// Whether it sets off, rolls on, brakes or stays.
void ThinkOfMotion(Battle& battle, Unit& un, bool standing);

}  // namespace UnitAct

}  // namespace zarn::inline battle
