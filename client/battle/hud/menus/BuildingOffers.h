#pragma once

namespace zarn::inline battle {
struct BuildingType;
}

namespace zarn::view {

/// Of the own side; null for a side without one.
const BuildingType* FindFarm();

/// Those of the player that stand, and those that are planned.
int CalcBuildingsAndPlans(const BuildingType& type);

struct BuildingCost {
    int Gold, Lumber;
};
/// Of the next one: some types get dearer with each that the player has.
BuildingCost CalcBuildingCost(const BuildingType& type);

}  // namespace zarn::view
