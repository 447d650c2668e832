#pragma once
// What each kind of weapon fires and hits, for Battle::Statistics. No rule reads it.

namespace zarn::inline battle {

struct Bullet;
struct Dynamic;
struct WeaponType;

namespace WeaponStatistics {

void CountRound(WeaponType& type, const Dynamic* target);
void CountShot(WeaponType& type, const Dynamic& target);
void CountHit(const Bullet& b, const Dynamic& victim, bool isPrecise, int damage);

}  // namespace WeaponStatistics

}  // namespace zarn::inline battle
