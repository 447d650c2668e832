#pragma once

#include "client/gui/sides/BattleSideColor.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class Light;
class Material;
class PersistentDeviceQualityRepository;
}  // namespace zarn

namespace zarn::view {

struct BattleWeatherSettings;
class BattleScreen;

/// The root of the landscape: what it is like, and those of its parts that weather and quality change.
class ClientMapInstance final : public Component {
 public:
    /// Null while no map is loaded.
    static inline ClientMapInstance* Instance = nullptr;

    /// For the landscape that stands on the screen.
    static ClientMapInstance& AddTo(BattleScreen& screen);
    static MapBiomeEnum GetCurrentBiome();
    /// Something is built, or planned: what lay about on its cells is to go.
    static void TryBatch();

    MapBiomeEnum Biome = MapBiomeEnum::SUMMER;
    bool IsFleetAvailable = false;
    Live<zarn::Light> Light;
    std::vector<std::shared_ptr<Material>> TreeMaterials;
    std::shared_ptr<Material> WaterMaterial;
    std::shared_ptr<BattleWeatherSettings> WeatherSettings;

    void SetQualityMap(const PersistentDeviceQualityRepository& quality) const;
    /// All that lies about is there again, and the cells know what lies on them.
    void CleanableObjectsInitialize() const;

 private:
    void OnCreated() override { Instance = this; }
    void OnDestroyed() override;
};

}  // namespace zarn::view
