#pragma once

// How a unit and its weapons turn. An index of 0 is the body, 1 the first weapon.

namespace zarn::inline battle {

struct Battle;
struct Unit;
struct Weapon;

namespace UnitAct {

/// One tick of turning.
void rotate(Battle& battle, Unit& un, int objIndex);
/// The whole turn of the body at once. The view is not told.
void rotateImmediately(const Battle& battle, Unit& un);
/// Takes a new heading without stopping; what the eye sees follows over the next ticks. One that can back up
/// may change gear for it.
void TurnWhileWalking(const Battle& battle, Unit& un, int heading);
/// The degrees of one tick, with their sign.
int calcDOrient(const Unit& un, const Weapon* weapon, int objIndex, int speed);
/// Whether a weapon, counted from 0, points as it does without a target.
bool IsWeaponAtRest(const Battle& battle, const Unit& un, int index);
/// Chooses how the unit has to stand for its weapons to reach the target.
void thinkOfOrientDest(const Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
