#include "client/battle/hud/menus/BuildingOffers.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entities/BattleEntities.h"

namespace zarn::view {

const BuildingType* FindFarm() {
    for (const auto& [id, type] : Entities().OwnSide().BuildingPrototypes) {
        if (type->Type == BuildingTypeEnum::FARM) return type.get();
    }
    return nullptr;
}

int CalcBuildingsAndPlans(const BuildingType& type) {
    return ClientBuildingHelper::CalcBuildingsByLevel(type.Levels[0]->Id) +
           ClientBuildingHelper::CalcBuildingPlans(type.Id);
}

// As BuildingAct::calcBuildingCostMultiplier has it, which would need the simulation's side.
BuildingCost CalcBuildingCost(const BuildingType& type) {
    constexpr int kLeastCostGrowth = 11;
    int percent = 100;
    if (type.CostMultiplier >= kLeastCostGrowth) {
        const int growth = type.CostMultiplier * 10 - Entities().OwnSide().NextBuildingDiscount;
        for (int count = CalcBuildingsAndPlans(type); count > 0; --count) percent = growth * percent / 100;
    }
    return {percent * type.Levels[0]->Gold / 100, percent * type.Levels[0]->Lumber / 100};
}

}  // namespace zarn::view
