#pragma once

// Infantry do not walk through their friends. One that is in the way is passed on a circle, which is a slip;
// one that overlaps pushes the walker aside, which is a strafe. Neither changes the walker's cell.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// The nearest friend in the unit's layer. Its size and place are left in Battle::ClosestObjToSlip.
Unit* findClosestUnit(Battle& battle, const Unit& un, int xLogic, int yLogic);

/// Before a tick of a step: plans a slip or the way back from one.
void checkSlip(Battle& battle, Unit& un);
/// After it: moves the unit along its slip.
void FollowSlip(const Battle& battle, Unit& un);
void checkSlipStrafe(const Battle& battle, Unit& un);
/// Lets a slip begin where the unit is.
void initSlipCoordinate(const Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
