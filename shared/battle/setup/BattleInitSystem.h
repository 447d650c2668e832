#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleMap;
struct BuildingLevelType;
struct BuildingType;
struct UnitStateType;
struct UnitType;
struct WeaponType;

/// Derives the values that the rules work with from those that the tables and the map were written with.
namespace BattleInitSystem {

void init(UnitType& unitType, int battleVersion);
void init(UnitStateType& unitStateType, int battleVersion);
/// Only the first call for a weapon does anything.
void init(WeaponType& weaponType);
void init(BuildingType& buildingType);
void init(BuildingLevelType& buildingLevelType);
void init(BattleMap& battleMap, Battle& battle);

// The same for a loaded battle: only what a snapshot does not carry.
void initSnapshot(BuildingType& buildingType);
void initSnapshot(BattleMap& battleMap, Battle& battle);

}  // namespace BattleInitSystem

}  // namespace zarn::inline battle
