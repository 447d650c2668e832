#pragma once

// Early in a battle, a large group near a player's base fights worse. All results are percentages.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// Brings the unit's RushDecrPerc up to date. The battle has to have a Rush.
void setUnRushDecr(const Battle& battle, Unit& un);
int calcUnRushDecr(const Battle& battle, const Unit& un);
/// How deep it is in an enemy's base.
int calcUnRushAreaPerc(const Battle& battle, const Unit& un);
/// The food of its friends nearby, and its own.
int calcRushNearbyFood(const Battle& battle, const Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
