#pragma once

// How buildings shoot. `index` is a place in the building's Weapons.

namespace zarn::inline battle {

struct Battle;
struct Building;
struct Dynamic;

namespace BuildingAct {

void processWeapons(Battle& battle, Building& bu);
/// Keeps the weapon on its target and lets it fire, or drops the target and gives false.
bool checkDestination(Battle& battle, Building& bu, int index);
/// Looks for a target.
void checkEnemy(Battle& battle, Building& bu, int index);
void setEnemyWeapon(Battle& battle, Building& bu, int index, Dynamic& dyn);
void clearEnemyWeapon(Battle& battle, Building& bu, int index);
/// As clearEnemyWeapon, for all weapons of its level.
void ClearEnemyWeapons(Battle& battle, Building& bu);
void rotate(Battle& battle, Building& bu, int index);

/// Sends friendly units around the building against its attacker.
void warnNearbyFriends(Battle& battle, Building& bu);

void removeNuclearMissileAfterShooting(Battle& battle, Building& bu);
/// The silo is destroyed with its missile ready or launched.
void destroyNuclearMissile(Battle& battle, Building& bu);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
