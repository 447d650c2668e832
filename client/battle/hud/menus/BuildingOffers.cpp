#include "client/battle/hud/menus/BuildingOffers.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entities/BattleEntities.h"
#include "shared/battle/buildings/Plans.h"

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

BuildingCost CalcBuildingCost(const BuildingType& type) {
    const int percent = BuildingAct::CostPercentOfNext(type, CalcBuildingsAndPlans(type),
                                                       Entities().OwnSide().NextBuildingDiscount);
    return {percent * type.Levels[0]->Gold / 100, percent * type.Levels[0]->Lumber / 100};
}

}  // namespace zarn::view
