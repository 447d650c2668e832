#pragma once
#include <cstdint>

#include "platform/values/Containers.h"

// Whom a shell hits, and with how much of its damage. Places are in logic units; results are of
// BulletTargetType.

namespace zarn::inline battle {

struct Aura;
struct AuraType;
struct Battle;
struct Bullet;
struct Dynamic;
struct Explosion;
struct Mine;
struct Unit;
struct Weapon;
struct WeaponType;

namespace ShotAct {

/// The shot of an ability leaves the ability's aura where it lands. Other heroes spread theirs themselves.
bool LeavesAuraOfAbility(const WeaponType& type);
std::int8_t generateShotImpact(Battle& battle, Bullet& b);
/// Gives `res` back unless it strikes something directly.
std::int8_t generateShotExplosion(Battle& battle, Bullet& b, int x, int y, std::int8_t res);
std::int8_t generateShotImpactUnit(Battle& battle, Bullet& b, Unit& un, int x, int y, int radius, int decr);
std::int8_t getBulletTargetTypeAtUnit(const Unit& un, std::int8_t defaultValue);
void generateExplosion(Battle& battle, const Explosion& explosion);
Aura* createExplosionAura(Battle& battle, const Bullet& b, AuraType& auraType);

/// For a unit, a building or a wall.
void DamageObject(Battle& battle, Dynamic& obj, Bullet& b, int perc, bool preciseHit);
/// A flame strikes in every tick, and gives an object only what it has not yet had of that percentage.
int TakeUndealtShare(Bullet& b, const Dynamic& obj, int perc);
bool HasHadAll(const Bullet& b, const Dynamic& obj);

Dynamic* findNextEnemyForLightningChain(Battle& battle, const Bullet& b, int radius,
                                        const Map<int, int>& damagedAlready, int aiming);
Weapon* findSubjWeaponByWeaponType(Dynamic* dyn, const WeaponType& weaponType);

void generateMineImpact(Battle& battle, Unit* detonator, Mine& m);
void generateMineImpactUnit(Battle& battle, Mine& m, Unit& un, int x, int y, int radius, int decr,
                            const Unit* detonator);

/// One tick of a cone of flame, whose front moves outwards.
void generateFireConeExplosion(Battle& battle, Bullet& b);
void generateFireConeImpactUnit(Battle& battle, Bullet& b, Unit& un);
/// The percentage of the damage that the point gets in this tick.
int isCoordInsideCone(const Battle& battle, const Bullet& b, int x, int y);

}  // namespace ShotAct

namespace UnitAct {

/// Once a tick: the delayed explosions whose time has come go off.
void processExplosion(Battle& battle);

}  // namespace UnitAct
}  // namespace zarn::inline battle
