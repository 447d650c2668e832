#pragma once

// Life and energy that come and go with time.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace UnitAct {

void regenerate(Battle& battle, Unit& un);
/// Both say whether they added life.
bool tryRegenerateFromAura(Battle& battle, Unit& un);
bool tryRegenerateFromBasicRegen(Battle& battle, Unit& un);
/// This tick's share of a rate.
int getRegenerationAmount(const Battle& battle, const Unit& un, int healthPerMinute);
/// After a hit.
void resetRegenerationCooldown(Battle& battle, Unit& un);
/// Takes the mark of those that recover off a unit that is whole again.
void EndRegeneration(Battle& battle, Unit& un);
void heal(Battle& battle, Unit& un, int life);

/// Moves the time at which a point comes or goes on to that of the next one. Units and buildings keep the
/// part of a tick by which it is later.
void ScheduleNextPoint(int& tick, int& millitick, int pointsPerMinute);
void energyRegenerate(Battle& battle, Unit& un);
void energySpend(Battle& battle, Unit& un);

/// Gives a unit or building the maximum life that those bonuses make of its type's.
void setLifeBonus(Battle& battle, Dynamic& dyn, int effectPerc, int effectAbs);
void setLifeBonusInner(Battle& battle, Dynamic& dyn, int lifeTotalNew);

}  // namespace UnitAct
}  // namespace zarn::inline battle
