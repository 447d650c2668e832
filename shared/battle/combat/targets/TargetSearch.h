#pragma once

// Which enemy a unit or a building's weapon prefers. The lower a priority, the better the target.

namespace zarn::inline battle {

enum class UnitOccupationEnum : int;
struct Battle;
struct Dynamic;
struct Unit;
struct WeaponType;

namespace CheckAndCalc {

/// The best enemy in reach of a unit (`pos` 0) or of the weapon `pos` - 1 of a unit or building.
Dynamic* findEnemy(Battle& battle, Dynamic& dyn, int pos, bool ignoreDistMinEnemies);

int calcObjPriority(Battle& battle, Unit& un, Dynamic& obj);
int calcObjPriority(Battle& battle, Dynamic& subj, const WeaponType* weSubj, Dynamic& obj, int distance,
                    int distUndergo, int distSight, int distMin, int suiciderSplit);
bool isNewObjPriorThanCurr(Battle& battle, Unit& un, Dynamic& objNew, Dynamic* objCurr);

/// Whether its weapons reach the layer that `obj` is in.
bool isAiming(const Battle& battle, const Dynamic& subj, const Dynamic& obj);
/// Whether one of its weapons has `obj` for a target.
bool isAttacking(const Dynamic& subj, const Dynamic& obj);
/// The resistance of `obj` to the damage that `subj` would deal it.
int calcResist(const Battle& battle, const Dynamic& subj, const WeaponType* weSubj, const Dynamic& obj);
bool checkObjBeingTakenByAnotherSuicider(Battle& battle, const Unit& un, const Dynamic& obj,
                                         int suiciderSplit);
/// False for a sleeping creature that is to be left alone.
bool isEnemyEngageable(const Battle& battle, const Unit& un);

UnitOccupationEnum getObjOccupation(const Battle& battle, const Dynamic& obj);
int getMinWeaponDistanceByOccupationPix(const Unit& un, UnitOccupationEnum occupation);
int getMinWeaponDistanceByObjectivePix(const Battle& battle, const Unit& un, const Dynamic& obj);

}  // namespace CheckAndCalc
}  // namespace zarn::inline battle
