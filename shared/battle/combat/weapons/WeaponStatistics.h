#pragma once
// What each kind of weapon fires and hits, for Battle::Statistics. No rule reads it.

namespace zarn::inline battle {

struct Bullet;
struct Dynamic;
struct WeaponType;

namespace WeaponStatistics {

void countRound(WeaponType& type, const Dynamic* target);
void countShot(WeaponType& type, const Dynamic& target);
void countHit(const Bullet& b, const Dynamic& victim, bool isPrecise, int damage);

}  // namespace WeaponStatistics

}  // namespace zarn::inline battle
