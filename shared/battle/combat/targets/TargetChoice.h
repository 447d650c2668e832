#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

// What a unit attacks, heals or raises. Position 0 is the unit's own target, which it walks to; position n is
// that of its weapon n - 1.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct Dynamic;
struct EmptyTarget;
struct Unit;
struct Weapon;
struct WeaponType;

namespace UnitAct {

void checkEnemy(Battle& battle, Unit& un, int pos);
void checkEnemyForUnit(Battle& battle, Unit& un);
/// Says whether the weapon was given a target. `distanceMin` is squared.
bool checkEnemyForWeapon(Battle& battle, Unit& un, int pos, Weapon& weapon, int distanceMin);
/// For a weapon that takes no target on the way to the unit's own; says whether that is so now.
bool DropWeaponTargetWhileWalking(Battle& battle, Unit& un, int pos);
void checkEnemyHealer(Battle& battle, Unit& un, int pos);
void checkEnemyNecromancer(Battle& battle, Unit& un, int pos);
/// Lets a bot's unit shell the enemy's fog generators; says whether one is in range.
bool checkGAIEnemyFoggers(Battle& battle, Unit& un);
/// Whether it needs no unit or building to aim at.
bool CanFireAtPoints(const WeaponType& type);
bool isFoggerAwayOfTarget(const EmptyTarget& target, const Unit& fogger, int radius);

/// Makes it the unit's own target. Without `anyDistance` friends are called only to one that is near.
void setEnemy(Battle& battle, Unit& un, Dynamic& obj, bool warnFriends, bool anyDistance);
void warnNearbyFriends(Battle& battle, Unit& un, Dynamic& obj);
/// Whether it comes when a unit or building nearby calls for help against that enemy.
bool AnswersCallAgainst(Battle& battle, Unit& un, Dynamic& enemy);
/// Drops the target and stays.
void cleanObj(Battle& battle, Unit& un);
/// Gives up the path, and heads for the cell where it is.
void StayInCell(Battle& battle, Unit& un);
/// Gives up a path that is under way or cut short.
void DropPathInProgress(Battle& battle, Unit& un);
/// Takes it out of the script's attack and of the group that it marches with.
void removeUnitFromAttack(Battle& battle, Unit& un);

// Searches in the hash. The last four numbers, where they stand, are the first and the last square.

/// Whether an enemy's plane flies within `radius` squares.
bool checkEnemyAir(const Battle& battle, const Unit& un, int radius);
Unit* findAllyToHealInHashSight(Battle& battle, Unit& un, int radius, int hX1, int hY1, int hX2, int hY2);
Dynamic* findEnemyBuInHashSight(Battle& battle, Unit& un, int radius, int minRadius, int unmoveableWeaponDist,
                                const BattleSide& side, int hX1, int hY1, int hX2, int hY2, int aiming,
                                int towerPriorityType);
int calcBuPriority(const Battle& battle, const Building& bu, int towerPriorityType);
/// How many units of `un`'s layer stand around `unObj`, or how much life they have when whole.
int calcGroupOfEnemies(Battle& battle, const Unit& un, const Unit& unObj, const Grid<Ref<Unit>>& hashUn,
                       int radius, bool calcLifeSum);

/// Whether it is still a target for this unit: for a healer a wounded friend, for a necromancer a corpse.
bool objAliveAndVisible(const Battle& battle, const Unit& un, const Dynamic& obj);
/// Whether its blows would do anything to that enemy.
bool CanHurt(const Battle& battle, const Unit& un, const Dynamic& enemy);
bool objOKForReaperAfterActive(const Battle& battle, const Dynamic& obj);
bool isPeasantForCheckEnemy(const Battle& battle, const Unit& un);
bool wispedByDriadAlready(const Battle& battle, const Unit& un, const Dynamic& obj);
bool carrierObjTooFar(Battle& battle, Unit& un);
bool unIsNecromancerDisarmed(const Battle& battle, const Unit& un);
bool unIsNecromancerArmed(const Battle& battle, const Unit& un);
bool attackedByZombie(const Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
