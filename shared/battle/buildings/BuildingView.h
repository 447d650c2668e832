#pragma once
#include "platform/values/Containers.h"

// What the view is told of buildings and walls, which it hears of only between their creation and erasure.

namespace zarn::inline battle {

enum class BuConstrEnum : int;
enum class BuildingStateEnum : int;
enum class BuildingVisibleEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct Dynamic;
struct FogInfo;
struct Wall;
struct Weapon;

namespace BuildingAct {

/// How far a bar of progress is filled.
inline float ShareDone(int done, int total) { return total > 0 ? static_cast<float>(done) / total : 1; }
BuConstrEnum ConstructionMode(BuildingStateEnum state, bool deploy);
/// By fog, who sees what the side has just placed.
Array<BuildingVisibleEnum> VisibleToOwnerOnly(const Battle& battle, const BattleSide& side);

/// Tells the view of what a side has just placed.
void ShowPlaced(Battle& battle, Building& building, int requestId, int level);
void ShowPlaced(Battle& battle, Wall& wall, int requestId);
void addCommandBuildingCreate(Battle& battle, Building& building, int requestId, BuConstrEnum instantly,
                              int startTick, int duration, BuildingVisibleEnum visible, int level);
void addCommandBuildingCreate(Battle& battle, Wall& building, int requestId, BuConstrEnum instantly,
                              int startTick, int duration, BuildingVisibleEnum visible, int level);
/// Says nothing of a target that the view does not know.
void addCommandBuildingWeaponTargeting(Battle& battle, Building& building, Weapon& weapon, Dynamic* target);
void addCommandBuildingVisible(Battle& battle, Building& bu, BuildingVisibleEnum visible);
void addCommandBuildingVisible(Battle& battle, Wall& bu, BuildingVisibleEnum visible);
void addCommandBuildingErase(Battle& battle, Building& bu);
void addCommandBuildingErase(Battle& battle, Wall& bu);
/// Erases it from the view, after a silent destruction where there was none.
void checkBuDestroyedAndErase(Battle& battle, Building& bu);
void checkBuDestroyedAndErase(Battle& battle, Wall& bu);

/// Drops what a fog group remembers and is gone: what `obj` covers, or without one what the group sees now.
void clearFoggedBuIntersections(Battle& battle, FogInfo& fogInfo, Dynamic* obj);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
