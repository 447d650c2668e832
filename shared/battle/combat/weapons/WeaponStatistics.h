#pragma once
// What each kind of weapon fires and hits, for Battle::Statistics. No rule reads it.

namespace zarn::inline battle {

struct Dynamic;
struct Unit;
struct WeaponType;

namespace WeaponStatistics {

void countRound(WeaponType& type, const Dynamic* target);
void countShot(WeaponType& type, const Dynamic& target);
void countHit(WeaponType& type, const Unit& victim, bool wasTarget, bool isPrecise, int damage);

}  // namespace WeaponStatistics

}  // namespace zarn::inline battle
