#pragma once
// The weapon of a hero's active ability fires one round: from Tick 0, where the order has put it, to its end.

namespace zarn::inline battle {

struct Battle;
struct Unit;
struct Weapon;

namespace UnitAct {

/// None for sweeps and charges, which run in their own ways.
Weapon* FindActiveAbilityWeapon(const Unit& un);
/// An ability that is about to begin breaks the hero's other rounds off, or waits for their shots.
void MakeWayForActiveAbility(const Battle& battle, Unit& un, Weapon& weapon);
/// One tick of its round; nothing while it is idle.
void FireActiveAbility(Battle& battle, Unit& un, Weapon& weapon);

}  // namespace UnitAct

}  // namespace zarn::inline battle
