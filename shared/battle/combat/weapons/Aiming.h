#pragma once
#include <cstdint>

#include "platform/values/Ref.h"

// What a unit's weapons point at. `pos` is a weapon's place in the list plus one, `index` the place itself.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;
struct UnitType;
struct Weapon;
struct WeaponType;

namespace WeaponAct {

/// For that state of a unit, or that level of a building.
Ref<Weapon> create(Battle& battle, WeaponType& type, int state);

}  // namespace WeaponAct

namespace UnitAct {

void createUnitWeapons(Battle& battle, const UnitType& unType, Unit& un);
Ref<Weapon> createWeapon(Battle& battle, Unit& un, WeaponType& weType, int unState, int index);

void setEnemyWeapon(Battle& battle, Unit& un, int pos, Dynamic& obj, bool ignoreOrient = false);
void clearEnemyWeapon(Battle& battle, Unit& un, int pos);
/// A weapon with a narrow arc takes the unit's target once it has turned.
void trySetEnemyWeaponOnRotate(Battle& battle, Unit& un, Weapon& weapon, int pos);
/// Keeps the weapon's target, and lets it fire once it points there, or drops it.
void checkDestinationForWeapons(Battle& battle, Unit& un, int pos, Weapon& weapon, Dynamic& destObj,
                                bool destVisible, bool destAlive, bool shootDespiteDistanceTooSmall,
                                bool needToRetreat);
/// Tells the view, unless it does not know the target.
void addCommandUnitWeaponTargeting(Battle& battle, Unit& un, Weapon& weapon, Dynamic* target);

/// Breaks off rounds at other targets than the unit's own, as long as no shot has left.
void stopShootingOnObjChange(Battle& battle, Unit& un, bool anyway);
/// Stops the weapons that can stop now.
void seizeFire(Battle& battle, Unit& un);
/// Between two rounds, and once the shots of one have left.
bool CanBreakOffRound(const Weapon& weapon);
/// Turns the weapons to rest; true once they are there.
bool checkWeaponsOrient(Battle& battle, Unit& un);

/// Whether the target lies in the weapon's arc.
bool verifyWeaponOrient(Battle& battle, Unit& un, int pos, Dynamic& obj);
bool verifyAimOrient(Battle& battle, Unit& un, int orientDiap, Dynamic& obj, int index);
std::int16_t calcWeaponRestingOrient(const Battle& battle, const Unit& un, int index, int orient);
/// Squared; a sniper in a forest has less.
int CalcFiringRange(const Battle& battle, const Unit& un, const WeaponType& type);
bool priorityWeaponCantTakeObj(const Battle& battle, const Unit& un, int index);
bool isUnitShooting(const Unit& un);
bool isWeaponShooting(const Unit& un, int index);
void SetWeaponShooting(Unit& un, int index, bool shoots);

}  // namespace UnitAct
}  // namespace zarn::inline battle
