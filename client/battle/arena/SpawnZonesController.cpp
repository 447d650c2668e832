#include "client/battle/arena/SpawnZonesController.h"

#include "client/art/Models.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/ComponentEventExecutor.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/objects/EventObjects.h"
#include "client/battle/units/WorkerEngine.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/EngineUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<SpawnZonesController> kSpawnZonesController;

}  // namespace

SpawnZonesController& SpawnZonesController::Current() {
    static Live<SpawnZonesController> current;
    if (!current) {
        const SceneObject* const original =
            BuiltInResources::Current().LoadTemplate("Battle/Arena/SpawnZones");
        current =
            BattleTemplateHelper::CreateOnMap(original, Vector3(0)).GetComponent<SpawnZonesController>();
    }
    return *current;
}

void SpawnZonesController::DataParts(DataFields& data) {
    data("SpawnZone", m_spawnZone);
    data("FinalSpawnLifetime", m_finalSpawnLifetime);
}

void SpawnZonesController::OnSpawnZoneInitialized(int sideId, Point2I cell, int radius) {
    const ClientBattleSide& side = Entities().Side(sideId);
    Live<SceneObject>& zone = m_spawnZonesBySides[sideId];
    if (zone) zone->Destroy();
    const SceneObject* const original = BuiltInResources::Current().LoadTemplate(m_spawnZone);
    if (!original)
        HVLogger::Error("SpawnZonesController.OnSpawnZoneInitialized::The spawn zone template is not found",
                        {{CEParamNameS::TemplateName, m_spawnZone}});
    zone = &BattleTemplateHelper::CreateOnMap(original, Entities().Map.CenterCellWorldPoint(cell));
    zone->GetTransform().SetLocalScale(Vector3(radius + 0.5f));
    art::SetSideColor(*zone, side.Appearance.BuildingColor);
    Minimap().ArenaSpawnZoneAdd(zone->GetTransform().Position(), side);
    SafeRaise(Buses::Arena.ArenaSpawnZoneInitialized, *zone);
}

void SpawnZonesController::SetNextStageTick(int tick) {
    if (tick >= 0) StartRoutine(PlayStageStart(tick));
}

Routine SpawnZonesController::PlayStageStart(int tick) {
    co_yield WaitForBattleTick(tick - kBlinkTicks);
    SafeRaise(Buses::Arena.ArenaSpawnZoneStartBlinking, SetEffectsActive("LoopSpawn", true));
    co_yield WaitForBattleTick(tick);
    SafeRaise(Buses::Arena.ArenaUnitsSpawned, SetEffectsActive("FinalSpawn", true));
    co_yield RoutineWait::For(m_finalSpawnLifetime);
    SetEffectsActive("LoopSpawn", false);
    SetEffectsActive("FinalSpawn", false);
}

std::vector<SceneObject*> SpawnZonesController::SetEffectsActive(std::string_view name, bool active) const {
    std::vector<SceneObject*> effects;
    for (const auto& [sideId, zone] : m_spawnZonesBySides) {
        if (const Transform* const effect = zone->GetTransform().FindChild(name))
            effects.push_back(&effect->Object());
    }
    EngineUtils::SetActive(effects, active);
    return effects;
}

}  // namespace zarn::view
