#pragma once
#include <cstdint>

#include "platform/values/Ref.h"

// A shot from the weapon to its end.

namespace zarn::inline battle {

enum class UnitOccupationEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct Bullet;
struct Dynamic;
struct Unit;
struct Weapon;
struct WeaponType;

namespace ShotAct {

/// The results of `act`.
inline constexpr std::int8_t BULLET_ACTION_NO = 0;  // it flies on
inline constexpr std::int8_t BULLET_ACTION_END = 1;
inline constexpr std::int8_t BULLET_ACTION_DAMAGE = 2;

/// Fires the weapon of a unit or, without one, of a building; nothing at a target that is gone. `weType`
/// replaces the weapon's own, `chainBullet` is the lightning that jumps on, and an accurate shot does not
/// miss. The angles are the sector that its explosion reaches.
Bullet* generateShot(Battle& battle, Unit* un, Building* bu, Weapon* weapon, Dynamic& obj,
                     Bullet* chainBullet = nullptr, WeaponType* weType = nullptr, bool accurateShot = false,
                     int angleFrom = -1, int angleTo = -1);
/// A blank bullet of that type from the battle's stack.
Ref<Bullet> TakeBullet(Battle& battle, WeaponType& type);
/// One that carries the damage of a blow without a flight. The caller gives it back to the stack.
Ref<Bullet> TakeBulletForBlow(Battle& battle, WeaponType& type, BattleSide& side, UnitOccupationEnum layer);
/// Both tell the view, unless it does not know the target.
void addCommandBulletCreate(Battle& battle, Bullet& bullet, Weapon* weapon, Bullet* chainBullet);
void addCommandBulletTargeting(Battle& battle, Bullet& bullet);
bool isBulletVisual(const Bullet& bullet);

/// Early in a tick: the shell strikes if it has arrived; if not, a guided one is aimed anew.
std::int8_t act(Battle& battle, Bullet& b);
void guide(Battle& battle, Bullet& b);
/// After the units have moved: the shell moves, and the view hears where a guided one will go next.
void fly(Battle& battle, Bullet& b);
void guideSecond(Battle& battle, Bullet& b);
bool isTorpedoInWater(Battle& battle, Bullet& b);

}  // namespace ShotAct
}  // namespace zarn::inline battle
