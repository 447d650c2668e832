#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;
struct Weapon;

namespace WeaponAct {

/// One more tick of the round. With `dropTick` the next round follows its end.
void processShooting(Weapon& weapon, bool dropTick);

}  // namespace WeaponAct

namespace UnitAct {

/// A tick of a unit's weapons: they look to their targets, begin rounds and fire.
void thinkWeapons(Battle& battle, Unit& un);

/// Works out what auras and abilities do to the round that begins.
void calcWeaponRoundLen(Battle& battle, Unit& un, Weapon& weapon);
/// The tick in which a shot leaves when the round is stretched or squeezed.
int calcWeaponShotTick(const Weapon& weapon, int tick);

bool isActiveAbilityInterruptsAttacks(const Battle& battle, const Unit& un);
/// Whether the weapon of the hero's passive ability fires this round instead.
bool tryToReplaceWeaponWithAbilityPassive(Battle& battle, Unit& un, const Weapon& weapon);
void setReplaceWeaponParams(Weapon& weapon, Weapon& weaponAbilityPassive);

}  // namespace UnitAct
}  // namespace zarn::inline battle
