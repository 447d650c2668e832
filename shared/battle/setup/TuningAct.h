#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct BuildingLevelType;
struct BuildingType;
struct UnitType;
struct WeaponType;

/// Brings a side's rule types to the values with which a fresh battle begins. First come all units, then all
/// buildings, since these make the training of units faster. A battle that goes on from a snapshot has the
/// values already.
struct TuningAct {
    static void tuningUnitType(const Battle& battle, UnitType& unitType);
    static void tuningBuildingType(const Battle& battle, const BattleSide& side, BuildingType& buildingType);

    static void tuningWeaponType(const Battle& battle, WeaponType& weaponType);
    static void tuningBuildingLevelType(const BattleSide& side, BuildingLevelType& buildingLevelType);
};

}  // namespace zarn::inline battle
