#include "client/battle/map/ClientMapInstance.h"

#include "client/app/config/DeviceQuality.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/map/AdaptiveJobsBatchingProcessor.h"
#include "client/battle/weather/WeatherProfile.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

/// On particles that belong to the landscape: a weak device has fewer of them, or none.
class ParticleSystemTemplateSettings final : public Component {
 public:
    void DataParts(DataFields& data) {
        data("MediumQualityMaxParticlesCount", m_mediumQualityMaxParticlesCount);
    }

    void SetQuality(ClientGraphicsQualityLevel level) const {
        using enum ClientGraphicsQualityLevel;
        if (level != Low && level != Medium && level != High)
            throw ArgumentOutOfRangeException(fmt::format("qualityLevel={}", std::to_underlying(level)));
        for (const auto& [particles, ownMaxParticles] : m_particles) {
            particles->MaxParticles = level == Medium ? m_mediumQualityMaxParticlesCount : ownMaxParticles;
            particles->Object().SetActive(level != Low);
        }
    }

 private:
    void OnCreated() override {
        for (ParticleSystem* particles : Object().GetComponentsInChildren<ParticleSystem>())
            m_particles.emplace_back(particles, particles->MaxParticles);
    }

    int m_mediumQualityMaxParticlesCount = 2;
    NotCopied<std::vector<std::pair<ParticleSystem*, int>>> m_particles;  // with what they have by themselves
};

/// The fog does not darken particles, so they are drawn only while their place is in sight.
class ParticlesInSight final : public Component {
 private:
    void OnUpdate() override {
        const bool isInSight =
            BattleEntities::Exists() &&
            Entities().Map.Cell(BattleMap3DUtils::CellUnderPoint(GetTransform().Position())).IsClear();
        Object().GetComponent<ParticleSystemRenderer>()->SetEnabled(isInSight);
    }
};

const TemplateClass<ParticlesInSight> kParticlesInSight;
const TemplateClass<ParticleSystemTemplateSettings> kParticleSystemTemplateSettings;

/// The sun glitters on the water here and there.
void AddGlitter(Transform& map, const art::Landscape& land) {
    constexpr int kSpacing = 7;  // cells
    const Live original = BuiltInResources::Current().LoadTemplate("Battle/Glitter");
    for (int y = kSpacing / 2; y < land.Height; y += kSpacing) {
        for (int x = 0; x < land.Width; ++x) {
            const auto isWater = [&](int step) { return land.GroundAt(x + step, y) == art::Ground::seabed; };
            if (!isWater(-1) || !isWater(0) || !isWater(1)) continue;
            SceneObject::Copy(*original, {&map, Vector3(x + 0.5f, 0, y + 0.5f)});
            x += kSpacing;
        }
    }
}

const char* WeatherOf(MapBiomeEnum biome) {
    return biome == MapBiomeEnum::WINTER      ? "Battle/Weather/Wintry"
           : biome == MapBiomeEnum::WASTELAND ? "Battle/Weather/Dry"
                                              : "Battle/Weather/Changeable";
}

}  // namespace

ClientMapInstance& ClientMapInstance::AddTo(BattleScreen& screen) {
    ClientMapInstance& map = screen.MapObject().AddComponent<ClientMapInstance>();
    map.Biome = EnumFromName<MapBiomeEnum>(screen.Land().Biome).value_or(MapBiomeEnum::SUMMER);
    map.IsFleetAvailable = screen.Land().Has(art::Ground::seabed);
    map.Light = &screen.Terrain().Sun;
    map.TreeMaterials = {screen.Terrain().Foliage};
    map.WaterMaterial = screen.Terrain().Water;
    map.WeatherSettings = BuiltInResources::Current().Load<BattleWeatherSettings>(WeatherOf(map.Biome));
    AddGlitter(map.GetTransform(), screen.Land());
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
    for (const auto* particles :
         Object().GetComponentsInChildren<ParticleSystemTemplateSettings>(Inactive::Include))
        particles->SetQuality(quality.BattleGraphicsLevel.Value());
    for (zarn::Light* light : Object().GetComponentsInChildren<zarn::Light>(Inactive::Include))
        light->CastsShadows = quality.Shadows.Value();
}

void ClientMapInstance::CleanableObjectsInitialize() const {
    Object().ForEachObject(Inactive::Include, [](SceneObject& object) {
        if (object.Tag != art::kCleanableTag) return;
        object.SetActive(true);
        const Point2I place = BattleMap3DUtils::CellUnderPoint(object.GetTransform().Position());
        if (ClientBattleCell* const cell = Entities().Map.TryGetCell(place))
            cell->RegisterCleanableObject(object);
    });
    TryBatch();
}

}  // namespace zarn::view
