#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

// Where a building may stand. Places are its upper left cell; `dark` is what the side has explored, or absent
// where that does not matter.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct BuildingType;
struct Coordinate;

namespace BuildingAct {

/// One of AICommErrorCodes. Looks at the ground alone, not at what stands on it.
int verifyBuildingSetLocation(Battle& battle, const BuildingType& buType, int x, int y, const Grid<int>* dark,
                              bool validateHq);
int verifyShipyardSetLocation(Battle& battle, const BuildingType& buType, int x, int y,
                              const Grid<int>* dark);
bool isCellOccupiedForGroundBuilding(const Battle& battle, const Grid<int>* dark, int x, int y);
bool shouldValidateBuildingForGoldMineDistance(const Battle& battle, const BuildingType& buType,
                                               bool validateHq);

/// Starts a turret on the nearest cell that takes one; none when there is no such cell.
Building* placeTurret(Battle& battle, BattleSide& side, BuildingType& buType, int x, int y);

}  // namespace BuildingAct

namespace SideAct {

/// Places a building for nothing and moves units out of its way; none when it does not fit.
Building* placeBuilding(Battle& battle, BattleSide& side, BuildingType& buType, int x, int y, int angle,
                        int level, int base, bool buildInitially);
/// The nearest place where it fits, or none.
Ref<Coordinate> findBuildingCoord(Battle& battle, const BuildingType& buType, int x, int y);

}  // namespace SideAct
}  // namespace zarn::inline battle
