#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "core/geometry/Points.h"
#include "core/pools/InstantiateLocation.h"

namespace zarn::inline battle {
struct BuildingLevelType;
struct BuildingType;
struct CorpseType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

class ClientCorpse;

/// Makes the objects of entities, and gets rid of them. A template that is missing is logged, and something
/// plain stands in for it. Units and corpses come from the pool; buildings and their kin do not.
namespace BattleTemplateHelper {

ClientUnit& CreateUnit(const UnitType& prototype, const InstantiateLocation& location);
/// It lies a little beside that place.
ClientCorpse& CreateCorpse(const CorpseType& prototype, const InstantiateLocation& location);

struct EntityModel {
    SceneObject& Object;
    bool IsBadModel;
};

/// The model alone: for a building, a plan, a gold mine or a preview.
EntityModel CreateBuilding(const BuildingType& prototype, Point2I cell, float angle, Transform& parent);
/// As CreateBuilding, of a unit, in the middle of that cell. It is not from the pool.
EntityModel CreateUnitModel(const UnitType& prototype, Point2I cell, float angle, Transform& parent);
Vector3 GetPrototypePosition(const BuildingType& prototype, Point2I cell);

ClientBuildingGround& CreateBuildingGround(ClientBattleSide& side, const BuildingType& prototype,
                                           const BuildingLevelType& level, Vector3 position, float angle,
                                           ClientBuildingVisibleState visibleState, bool isUpgrade);
/// One that belongs to the building at once.
void CreateBuildingGround(ClientBuilding& building);
void CreateBuildingUpgradeGround(ClientBuilding& building);

}  // namespace BattleTemplateHelper

}  // namespace zarn::view
