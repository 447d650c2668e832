#include "client/battle/buildings/ClientBuildingHelper.h"

#include "client/app/utils/EntityUtils.h"
#include "client/battle/buildings/BuildingTemplateSettings.h"
#include "client/battle/buildings/ClientBuildingPlan.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/AwaitedOrders.h"
#include "shared/battle/commands/BuildingCommands.h"
#include "shared/battle/commands/PurchaseCommands.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view::ClientBuildingHelper {

namespace {

using EntityUtils::NormalizePrototypeId;
using Process = ClientBuildingProcessState;

constexpr const char* kUnknownLevelType =
    "ClientBattleHelper.GetLevelIndexByLevelPrototype::Unknown buildingLevelType";

const ClientBattleSideOwn& Own() { return Entities().OwnSide(); }

/// The rules of one faction may name a level by the id that its twin has in the other.
const ClientBuildingLevelTypeInfo* FindLevelInfo(int levelPrototypeId) {
    for (const auto normalize : {NormalizePrototypeId, EntityUtils::NormalizeFactlessPrototypeId}) {
        for (const auto& [id, info] : Own().BuildingPrototypesMap()) {
            if (normalize(id) == normalize(levelPrototypeId)) return &info;
        }
    }
    return nullptr;
}

std::span<ClientBuilding* const> BuildingsOfLevel(int levelPrototypeId) {
    const ClientBuildingLevelTypeInfo* const info = FindLevelInfo(levelPrototypeId);
    const auto& byLevel = Own().BuildingsByLevelPrototype();
    const auto found = byLevel.find(NormalizePrototypeId(info ? info->LevelPrototype->Id : levelPrototypeId));
    if (found == byLevel.end()) return {};
    return found->second;
}

bool IsConstructed(const ClientBuilding* building) {
    return building->ProcessState() != Process::Constructing;
}

bool IsAnyActive(int levelPrototypeId) {
    return std::ranges::any_of(BuildingsOfLevel(levelPrototypeId), &ClientBuilding::IsActive);
}

bool Lists(const BuildingLevelType& level, const UnitType& unitType) {
    return std::ranges::any_of(level.Barracks,
                               [&](const Ref<UnitType>& listed) { return listed.get() == &unitType; });
}

bool Trains(const ClientBuilding& building, const UnitType& unitType) {
    return building.IsActive() && Lists(building.PrototypeLevel(), unitType) &&
           !building.IsUnitTrainingDisabled();
}

TrainingCount CountQueued(const ClientBuilding& building, const UnitType& unitType) {
    TrainingCount training;
    for (const UnitTrainingQueueItem& item : building.UnitTrainingQueue()) {
        if (item.Prototype == &unitType) training.Count += item.Count;
    }
    if (building.TrainedUnit() == &unitType) training.MaxProgress = building.UnitTrainingProgress();
    return training;
}

TrainingCount WithoutReturned(TrainingCount training, const UnitType& unitType, const auto& isFrom) {
    const int returned = AwaitedOrders::Count<AICommCancelBuyUnit>(
        [&](const auto& order) { return order.UnType == unitType.Id && isFrom(order.Bu); });
    return {std::max(training.Count - returned, 0), training.MaxProgress};
}

}  // namespace

bool IsResearched(const BuildingType& type) {
    return !type.Levels.IsEmpty() && type.Levels[0]->AvailableEnum == EntityAvailableEnum::AVAILABLE;
}

float GetActionScale(const ClientBuilding& building) { return building.TemplateSettings().SelectionScale; }

bool IsTrainingBuildingsAvailable(bool water) {
    return std::ranges::any_of(Own().Buildings(), [=](const ClientBuilding* building) {
        return IsBarracks(*building) && !building->IsHeadquarters() &&
               IsWater(building->Prototype()) == water;
    });
}

const ClientBuildingLevelTypeInfo& GetLevelInfo(int levelPrototypeId) {
    const ClientBuildingLevelTypeInfo* const info = FindLevelInfo(levelPrototypeId);
    if (!info) throw HVKeyNotFoundException("The key is not found in the dictionary", levelPrototypeId);
    return *info;
}

const BuildingLevelType* GetLevelPrototypeById(int id) {
    if (const auto* const info = FindLevelInfo(id)) return info->LevelPrototype;
    HVLogger::Error(kUnknownLevelType);
    return nullptr;
}

int GetLevelIndexByLevelPrototype(const BuildingLevelType& level) {
    if (const auto* const info = FindLevelInfo(level.Id)) return info->Level;
    HVLogger::Error(kUnknownLevelType);
    return kUnknownLevel;
}

int GetLevelWhenUnitAvailable(const BuildingType& type, const UnitType& unitType) {
    for (int level = 0; level < type.Levels.Count(); ++level) {
        if (Lists(*type.Levels[level], unitType)) return level;
    }
    HVLogger::Error("ClientBattleHelper.GetLevelWhenUnitAvailable::Unknown unitType");
    return kUnknownLevel;
}

int CalcBuildingsByLevel(int levelPrototypeId) { return std::ssize(BuildingsOfLevel(levelPrototypeId)); }

int CalcBuildingsConstructed(int levelPrototypeId) {
    return std::ranges::count_if(BuildingsOfLevel(levelPrototypeId), IsConstructed);
}

int CalcBuildingPlans(int prototypeId) {
    return std::ranges::count_if(Entities().BuildingPlans, [=](const ClientBuildingPlan* plan) {
        return plan->Prototype().Id == prototypeId;
    });
}

int CalcNotApprovedBuildings(const BuildingType& type) {
    return AwaitedOrders::Count<AICommBuSet>([&](const auto& order) { return order.BuType == type.Id; }) +
           std::ranges::count_if(Entities().NotApprovedBuildings,
                                 [&](const auto& order) { return order.second.Prototype == &type; });
}

int CalcBuildingsByLevelIncludeProcessed(const BuildingType& type, int level) {
    const auto isOnItsWay = [=](const ClientBuilding* building) {
        return building->ProcessState() == Process::Upgrading && building->UpgradeLevel() + 1 == level;
    };
    const int coming = level == 0
                           ? CalcNotApprovedBuildings(type)
                           : std::ranges::count_if(BuildingsOfLevel(type.Levels[level - 1]->Id), isOnItsWay);
    return coming + CalcBuildingsByLevel(type.Levels[level]->Id) + CalcBuildingPlans(type.Id);
}

int GetActiveBuildingCount(const BuildingType& type) {
    return std::ranges::count_if(Own().Buildings(), [&](const ClientBuilding* building) {
        return building->Prototype().Id == type.Id && IsConstructed(building);
    });
}

int CalcBuildingCountLimit(const BuildingLevelType& level) {
    if (level.HqCount.Length() == 0) return kUnlimitedCount;
    int highest = -1;
    for (const auto& [id, buildings] : Own().BuildingsByLevelPrototype()) {
        if (EntityUtils::NormalizeFactlessPrototypeId(id) != level.HqBldLevel) continue;
        for (const ClientBuilding* building : buildings) {
            if (IsConstructed(building)) highest = std::max(highest, building->UpgradeLevel());
        }
    }
    if (highest < 0) return level.HqCount[0] == kUnlimitedCount ? kUnlimitedCount : 0;
    return highest < level.HqCount.Length() ? level.HqCount[highest] : kUnlimitedCount;
}

bool IsBuildingLimitExceeded(const ClientBuildingLevelTypeInfo& info) {
    const int limit = CalcBuildingCountLimit(*info.LevelPrototype);
    return limit != kUnlimitedCount &&
           CalcBuildingsByLevelIncludeProcessed(*info.Prototype, info.Level) >= limit;
}

bool IsAccessibleLevelPrototype(const BuildingLevelType& level) {
    const auto isMet = [](const Ref<Contribution>& need) {
        return CalcBuildingsConstructed(need->Id) >= need->Count;
    };
    return !IsBuildingLimitExceeded(GetLevelInfo(level.Id)) &&
           std::ranges::all_of(level.ParsedContribs, isMet);
}

std::vector<ClientBuildingLevelTypeInfo> GetBuildingsNeededForHint(const ClientBuilding* from,
                                                                   const UnitType& unitType, int first) {
    std::vector<ClientBuildingLevelTypeInfo> needed;
    for (int i = first; i < unitType.Barracks.Length(); ++i) {
        const ClientBuildingLevelTypeInfo& info = GetLevelInfo(unitType.Barracks[i]);
        const bool isFound = from && &from->Prototype() == info.Prototype
                                 ? from->IsActive() && from->UpgradeLevel() >= info.Level
                                 : IsAnyActive(unitType.Barracks[i]);
        if (!isFound) needed.push_back(info);
    }
    return needed;
}

bool IsAltarExists(const Array<int>& barracks) {
    for (int i = 1; i < barracks.Length(); ++i) {
        if (!IsAnyActive(barracks[i])) return false;
    }
    return true;
}

bool IsUnitAvailableInBuilding(const ClientBuilding& building, const UnitType& unitType) {
    return Trains(building, unitType) && IsAltarExists(unitType.Barracks);
}

bool IsUnitAvailable(const UnitType& unitType) {
    return std::ranges::any_of(Own().Buildings(), [&](const ClientBuilding* building) {
        return IsUnitAvailableInBuilding(*building, unitType);
    });
}

std::vector<ClientBuilding*> GetBuildingsByUnitType(const UnitType& unitType) {
    std::vector<ClientBuilding*> trainers = Own().Buildings();
    std::erase_if(trainers, [&](const ClientBuilding* building) { return !Trains(*building, unitType); });
    return trainers;
}

bool IsFoodLackingFor(const ClientBuilding& building, const UnitType& unitType) {
    if (building.Prototype().Type == BuildingTypeEnum::ALTAR_UNDEAD) return false;
    const ClientBattleSide& side = building.Side();
    return side.Food.Value() + unitType.Food > side.FoodMax.Value();
}

TrainingCount GetUnitTrainingCount(const ClientBuilding& building, const UnitType& unitType) {
    return WithoutReturned(CountQueued(building, unitType), unitType,
                           [&](int buildingId) { return buildingId == building.Id(); });
}

TrainingCount GetTotalTrainingCount(const UnitType& unitType, std::span<ClientBuilding* const> buildings) {
    TrainingCount total;
    for (const ClientBuilding* building : buildings) {
        const TrainingCount training = CountQueued(*building, unitType);
        total = {total.Count + training.Count, std::max(total.MaxProgress, training.MaxProgress)};
    }
    return WithoutReturned(total, unitType, [](int) { return true; });
}

}  // namespace zarn::view::ClientBuildingHelper
