#pragma once

// What players and scripts order about buildings. Results are AICommErrorCodes; a refusal changes nothing.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct BuildingType;

/// The building that an order names, or why there is none.
struct OrderedBuilding {
    Building* Bu = nullptr;
    int Error = 0;
};

namespace BuildingAct {
OrderedBuilding FindOwnBuilding(const Battle& battle, const BattleSide& side, int id);
OrderedBuilding FindLivingOwnBuilding(const Battle& battle, const BattleSide& side, int id);
}  // namespace BuildingAct

namespace BuildingBuySystem {
/// Pays for a building and lays its plan. `boosted`: out of the redeploy supply.
int process(Battle& battle, BattleSide& side, int buType, int x, int y, int angle, bool boosted,
            int requestId, bool validateHq);
int innerExecute(Battle& battle, BattleSide& side, BuildingType& buildingType, int x, int y, int angle,
                 bool boosted, int requestId, bool validateHq);
}  // namespace BuildingBuySystem

namespace BuildingUpgradeSystem {
int process(Battle& battle, BattleSide& side, int buildingId);
}

namespace BuildingUpgradeCancelSystem {
int process(Battle& battle, BattleSide& side, int buildingId);
}

namespace RemoveBuildingSystem {
/// Removes a building, a wall or a plan.
int process(Battle& battle, BattleSide& side, int id);
}  // namespace RemoveBuildingSystem

}  // namespace zarn::inline battle
