#include "client/battle/stage/BattleTemplateHelper.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/buildings/ClientBuildingGround.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientCorpse.h"
#include "client/battle/units/ClientUnit.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/math/Random.h"
#include "platform/physics/Collider.h"

namespace zarn::view::BattleTemplateHelper {

namespace {

SceneObjectPoolController& Pool() { return *ClientBattleContext::PoolController; }

const SceneObject* FindUnitTemplate(const UnitType& prototype) {
    const SceneObject* const original = Stage().Templates.GetUnitTemplate(prototype);
    if (!original) {
        HVLogger::Error("CreateUnit::The unit template is not found",
                        {{CEParamNameI::UnitPrototypeId, prototype.Id},
                         {CEParamNameS::TemplateName, prototype.ModelName}});
    }
    return original;
}

void CreateGroundOf(ClientBuilding& building, const BuildingLevelType& level, bool isUpgrade) {
    CreateBuildingGround(building.Side(), building.Prototype(), level, building.Position(), building.Angle(),
                         building.VisibleState(), isUpgrade)
        .SetBuilding(building);
}

}  // namespace

ClientUnit& CreateUnit(const UnitType& prototype, const InstantiateLocation& location) {
    const SceneObject* const original = FindUnitTemplate(prototype);
    ClientUnit& unit = *Pool().Instantiate<ClientUnit>(
        original ? *original : *Stage().Templates.GetUnitTemplate(prototype, true), location,
        GetterComponentOption::Required);
    if (!original) unit.SetIsBadModel();
    return unit;
}

ClientCorpse& CreateCorpse(const CorpseType& prototype, const InstantiateLocation& location) {
    constexpr float CORPSE_POSITION_RANGE_LOWEST = -0.1f, CORPSE_POSITION_RANGE_HIGHEST = 0.1f;
    const SceneObject* original = Stage().Templates.GetCorpseTemplate(prototype);
    if (!original) {
        HVLogger::Error(
            "CreateUnit::The corpse is not instantiated",
            {{CEParamNameI::UnitPrototypeId, prototype.Id}, {CEParamNameS::TemplateName, prototype.Model}});
        original = Stage().Templates.GetCorpseTemplate(prototype, true);
    }
    ClientCorpse& corpse =
        *Pool().Instantiate<ClientCorpse>(*original, location, GetterComponentOption::Required);
    const auto aside = [] {
        return Random::Range(CORPSE_POSITION_RANGE_LOWEST, CORPSE_POSITION_RANGE_HIGHEST);
    };
    corpse.GetTransform().SetPosition(corpse.GetTransform().TransformPoint({aside(), 0, aside()}));
    return corpse;
}

Vector3 GetPrototypePosition(const BuildingType& prototype, Point2I cell) {
    return BattleSurfaceUtils::GetPointOnSurfaceFast(BattleMap3DUtils::CellToCellWorldPoint(cell) +
                                                     Vector3(prototype.W, 0, prototype.H) / 2.0f);
}

EntityModel CreateBuilding(const BuildingType& prototype, Point2I cell, float angle, Transform& parent) {
    const SceneObject* const original = Stage().Templates.GetBuildingTemplate(prototype);
    if (!original) {
        HVLogger::Error("CreateBuilding::The building template is not found",
                        {{CEParamNameI::BuildingPrototypeId, prototype.Id},
                         {CEParamNameS::TemplateName, prototype.ModelName}});
    }
    const CopyOptions place{&parent, GetPrototypePosition(prototype, cell),
                            BattleMap3DUtils::Orientate(angle)};
    return {SceneObject::Copy(original ? *original : *Stage().Templates.GetBuildingTemplate(prototype, true),
                              place),
            !original};
}

EntityModel CreateUnitModel(const UnitType& prototype, Point2I cell, float angle, Transform& parent) {
    const SceneObject* const original = FindUnitTemplate(prototype);
    const CopyOptions place{&parent, Entities().Map.CenterCellWorldPoint(cell), FromEuler({0, -angle, 0})};
    return {
        SceneObject::Copy(original ? *original : *Stage().Templates.GetUnitTemplate(prototype, true), place),
        !original};
}

ClientBuildingGround& CreateBuildingGround(ClientBattleSide& side, const BuildingType& prototype,
                                           const BuildingLevelType& level, Vector3 position, float angle,
                                           ClientBuildingVisibleState visibleState, bool isUpgrade) {
    constexpr float kAboveWater = 0.3f;
    HVLogger::AssertFmt(prototype.W == prototype.H,
                        "CreateBuildingGround::Building is not square dimensions (buildingPrototypeId={0}, "
                        "width={1}, height={2})",
                        prototype.Id, int{prototype.W}, int{prototype.H});
    SurfaceRaycastHit ground = BattleSurfaceUtils::RaycastDownOnSurfaceFast(position);
    if (ground.Collider && ground.Collider->Object().Layer == LayerManager::LAYER_WATER &&
        side.Faction == FactionEnum::LIGHT)
        ground.Point.y += kAboveWater;

    const CopyOptions place{&Stage().BuildingsNode, ground.Point, BattleMap3DUtils::Orientate(angle)};
    auto& site = SceneObject::Copy(Stage().Templates.GetGroundTemplate(prototype.W), place)
                     .AddComponent<ClientBuildingGround>();
    site.Initiate(side, prototype, level);
    site.Birth(visibleState, isUpgrade);
    return site;
}

void CreateBuildingGround(ClientBuilding& building) {
    CreateGroundOf(building, building.PrototypeLevel(), false);
}

void CreateBuildingUpgradeGround(ClientBuilding& building) {
    HVLogger::AssertIsNotNull(building.PrototypeLevelNext());
    CreateGroundOf(building, *building.PrototypeLevelNext(), true);
}

}  // namespace zarn::view::BattleTemplateHelper
