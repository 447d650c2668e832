#pragma once

// A walking unit that gets a new order turns in the middle of its step, from wherever it is.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// Notes from where a unit that is in a step, and has to go elsewhere, will start again.
void BeginFastResponse(const Battle& battle, Unit& un);
/// Takes the place of thinking while the unit waits for its new path.
void thinkFastResponse(Battle& battle, Unit& un);
/// Moves a unit that has stopped between places to the one over which it stands.
void shiftFastRespondedUnit(Battle& battle, Unit& un);
/// Lets a unit whose next place is taken by `next` wait, give up or plan again. True when it has a new path.
bool thinkOfObstacle(Battle& battle, Unit& un, const Dynamic* next);

}  // namespace UnitAct
}  // namespace zarn::inline battle
