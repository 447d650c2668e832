#include "shared/battle/combat/weapons/WeaponStatistics.h"

#include "shared/battle/buildings/Building.h"
#include "shared/battle/map/ObjectKinds.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/battle/units/Unit.h"

namespace zarn::inline battle {

namespace {

constexpr int kBuildings = static_cast<int>(ArmorTypeEnum::COUNT);
constexpr int kOtherTargets = kBuildings + 1;

int ColumnOf(const Dynamic* target) {
    if (const Unit* un = ObjectAs<Unit>(target)) return static_cast<int>(un->StateType().ArmorType);
    return ObjectIs<Building>(target) ? kBuildings : kOtherTargets;
}

/// A type that no side has set up keeps no statistics.
void Add(Array<int>& row, const Dynamic* target, int amount) {
    if (const int column = ColumnOf(target); column < row.Length()) row[column] += amount;
}

}  // namespace

void WeaponStatistics::countRound(WeaponType& type, const Dynamic* target) { Add(type.RoundsMade, target, 1); }

void WeaponStatistics::countShot(WeaponType& type, const Dynamic& target) { Add(type.ShotsMade, &target, 1); }

void WeaponStatistics::countHit(WeaponType& type, const Unit& victim, bool wasTarget, bool isPrecise, int damage) {
    Add(wasTarget ? type.TargetImpacts : type.OffTargetImpacts, &victim, 1);
    if (isPrecise) Add(wasTarget ? type.TargetImpactsPrecise : type.OffTargetImpactsPrecise, &victim, 1);
    Add(wasTarget ? type.TargetDamage : type.OffTargetDamage, &victim, damage);
}

}  // namespace zarn::inline battle
