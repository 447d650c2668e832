#pragma once

#include <span>

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/ClientBattleSideOwn.h"

/// What the player's side may build and train now, and what it lacks for the rest. The simulation decides
/// when the order arrives; these answers only say what the menus offer. Ids of levels count normalized.
namespace zarn::view::ClientBuildingHelper {

inline constexpr int kUnlimitedCount = -1, kUnknownLevel = std::numeric_limits<int>::max();

inline bool IsWater(const BuildingType& type) { return type.Type == BuildingTypeEnum::SHIPYARD; }
inline bool IsBase(const BuildingType& type) { return type.Type == BuildingTypeEnum::HQ; }
inline bool IsBarracks(const ClientBuilding& building) {
    return !building.PrototypeLevel().Barracks.IsEmpty();
}
inline bool IsRallyPointAllowed(const ClientBuilding& building) { return IsBarracks(building); }
bool IsResearched(const BuildingType& type);
/// How wide a ring around it is.
float GetActionScale(const ClientBuilding& building);
/// Shipyards, or the other buildings that train; headquarters do not count.
bool IsTrainingBuildingsAvailable(bool water);

// Levels

/// Throws HVKeyNotFoundException for a level that the side does not have.
const ClientBuildingLevelTypeInfo& GetLevelInfo(int levelPrototypeId);
inline const ClientBuildingLevelTypeInfo& GetBuildingContribution(const BuildingLevelType& level) {
    return GetLevelInfo(level.Id);
}
// These three log what they do not find, and give null or kUnknownLevel.
const BuildingLevelType* GetLevelPrototypeById(int id);
int GetLevelIndexByLevelPrototype(const BuildingLevelType& level);
int GetLevelWhenUnitAvailable(const BuildingType& type, const UnitType& unitType);

// How many there are, and may be

/// Those that have reached the level, or a higher one.
int CalcBuildingsByLevel(int levelPrototypeId);
int CalcBuildingsConstructed(int levelPrototypeId);
int CalcBuildingPlans(int prototypeId);
int CalcNotApprovedBuildings(const BuildingType& type);
/// With those that are ordered, planned or on their way to the level.
int CalcBuildingsByLevelIncludeProcessed(const BuildingType& type, int level);
int GetActiveBuildingCount(const BuildingType& type);
int CalcBuildingCountLimit(const BuildingLevelType& level);
bool IsBuildingLimitExceeded(const ClientBuildingLevelTypeInfo& info);
bool IsAccessibleLevelPrototype(const BuildingLevelType& level);

// Units

/// Those of the levels that the unit needs which no finished building has, from its entry `first` on. Of the
/// type of `from` only that very building counts.
std::vector<ClientBuildingLevelTypeInfo> GetBuildingsNeededForHint(const ClientBuilding* from,
                                                                   const UnitType& unitType, int first = 0);
inline bool HasNeededBuildings(const UnitType& unitType) {
    return GetBuildingsNeededForHint(nullptr, unitType).empty();
}
/// All of them stand but the first, which is the one that trains.
bool IsAltarExists(const Array<int>& barracks);
bool IsUnitAvailableInBuilding(const ClientBuilding& building, const UnitType& unitType);
bool IsUnitAvailable(const UnitType& unitType);
/// Those that train it, whatever else it needs.
std::vector<ClientBuilding*> GetBuildingsByUnitType(const UnitType& unitType);

/// As the simulation asks before it begins to train one. The dead rise without food.
bool IsFoodLackingFor(const ClientBuilding& building, const UnitType& unitType);

struct TrainingCount {
    int Count = 0;
    float MaxProgress = 0;
};
// Whom the player has taken back does not count, though the battle may not have answered yet.
TrainingCount GetUnitTrainingCount(const ClientBuilding& building, const UnitType& unitType);
TrainingCount GetTotalTrainingCount(const UnitType& unitType, std::span<ClientBuilding* const> buildings);

}  // namespace zarn::view::ClientBuildingHelper
