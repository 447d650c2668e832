#include "client/battle/map/ClientMapInstance.h"

#include "client/app/config/DeviceQuality.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/map/AdaptiveJobsBatchingProcessor.h"
#include "client/battle/weather/WeatherProfile.h"
#include "platform/render/Atmosphere.h"

namespace zarn::view {

ClientMapInstance& ClientMapInstance::AddTo(BattleScreen& screen) {
    ClientMapInstance& map = screen.MapObject().AddComponent<ClientMapInstance>();
    map.IsFleetAvailable = screen.Land().Has(art::Ground::seabed);
    map.Light = &screen.Terrain().Sun;
    map.TreeMaterials = {screen.Terrain().Foliage};
    map.WaterMaterial = screen.Terrain().Water;
    map.WeatherSettings =
        BuiltInResources::Current().Load<BattleWeatherSettings>("Battle/Weather/Changeable");
    return map;
}

void ClientMapInstance::OnDestroyed() {
    if (Instance == this) Instance = nullptr;
}

MapBiomeEnum ClientMapInstance::GetCurrentBiome() {
    if (Instance) return Instance->Biome;
    HVLogger::Warning(
        "ClientMapInstance.GetCurrentBiome::Map not ClientMapInstance not found. Returning default "
        "biome... ");
    return MapBiomeEnum::SUMMER;
}

void ClientMapInstance::TryBatch() {
    if (!Instance) return;
    if (auto* const processor = Instance->Object().GetComponent<AdaptiveJobsBatchingProcessor>())
        processor->Batch();
}

void ClientMapInstance::SetQualityMap(const PersistentDeviceQualityRepository& quality) const {
    for (zarn::Light* light : Object().GetComponentsInChildren<zarn::Light>(Inactive::Include))
        light->CastsShadows = quality.Shadows.Value();
}

void ClientMapInstance::CleanableObjectsInitialize() const {
    Object().ForEachObject(Inactive::Include, [](SceneObject& object) {
        if (object.Tag != art::kCleanableTag) return;
        const Point2I place = BattleMap3DUtils::CellUnderPoint(object.GetTransform().Position());
        if (ClientBattleCell* const cell = Entities().Map.TryGetCell(place))
            cell->RegisterCleanableObject(object);
    });
}

}  // namespace zarn::view
