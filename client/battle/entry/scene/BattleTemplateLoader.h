#pragma once
#include <map>
#include <memory>
#include <string>

#include "platform/scene/Live.h"
#include "platform/tasks/Task.h"
#include "platform/values/Text.h"

namespace zarn {
class PersistentDeviceQualityRepository;
class SceneObject;
}  // namespace zarn

namespace zarn::inline battle {
struct BuildingType;
struct CorpseType;
struct FireType;
struct MineType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

/// Null where there is none.
using ObjectTemplate = const SceneObject*;

struct ClientUnitTemplates {
    ObjectTemplate Model{};
};
using ClientBuildingTemplates = ClientUnitTemplates;
using ClientCorpseTemplates = ClientUnitTemplates;

/// A power is -1 where the template is no explosion.
struct ClientFireTemplates {
    ObjectTemplate Fire{}, Bullet{}, BoomGround{}, BoomLive{}, BoomUndead{}, BoomVehicle{}, BoomShip{},
        BoomBuilding{}, BoomWater{}, BoomAir{}, Funnel{};
    int PowerFire{}, PowerBoomGround{}, PowerBoomLive{}, PowerBoomUndead{}, PowerBoomVehicle{},
        PowerBoomShip{}, PowerBoomBuilding{}, PowerBoomWater{}, PowerBoomAir{}, PowerFunnel{};
};

struct ClientMineTemplates {
    ObjectTemplate Template{}, TemplatePlacing{}, Boom{}, Funnel{};
    int PowerBoom{}, PowerFunnel{};
};

/// Finds the templates of a battle's entities by their types, each once.
class BattleTemplateLoaderContext {
 public:
    static constexpr const char* DEFAULT_UNIT_TEMPLATE_NAME = "default/default_unit";
    static constexpr const char* DEFAULT_BUILDING_TEMPLATE_NAME = "default/default_building";
    static constexpr const char* BOX_DEFAULT_TEMPLATE_NAME = "other/bonus_box_small";
    static constexpr const char* BOX_DEFAULT_WATER_TEMPLATE_NAME = "other/bonus_box_water_small";
    static constexpr const char* BOX_BIG_TEMPLATE_NAME = "other/bonus_box_big";
    static constexpr const char* BOX_BIG_WATER_TEMPLATE_NAME = "other/bonus_box_water_big";
    static constexpr const char* SUMMON_STONE_TEMPLATE_NAME = "other/summon_stone";

    explicit BattleTemplateLoaderContext(std::shared_ptr<PersistentDeviceQualityRepository> quality)
        : m_quality(std::move(quality)) {}

    /// Those with the views' labels. A name that comes twice fails it.
    Task<> LoadAssetCatalogTemplatesAsync(CancellationToken token);
    /// One of those by the last part of the name, or else a built-in one. A failure is logged.
    ObjectTemplate LoadTemplate(const Text& name, int prototypeId) const;

    const ClientUnitTemplates& GetUnitTemplates(const UnitType& type);
    const ClientBuildingTemplates& GetBuildingTemplates(const BuildingType& type);
    const ClientCorpseTemplates& GetCorpseTemplates(const CorpseType& type);
    const ClientFireTemplates& GetFireTemplates(const FireType& type);
    const ClientMineTemplates& GetMineTemplates(const MineType& type);
    static int GetExplosionPower(ObjectTemplate effect);

    void Clear() { *this = BattleTemplateLoaderContext(m_quality); }

 private:
    using Models = std::map<int, ClientUnitTemplates>;

    const ClientUnitTemplates& GetModel(Models& models, int prototypeId, const Text& name) const;

    std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
    std::map<std::string, std::shared_ptr<SceneObject>, std::less<>> m_assetCatalogTemplates;
    Models m_units, m_buildings, m_corpses;
    std::map<int, ClientFireTemplates> m_fires;
    std::map<int, ClientMineTemplates> m_mines;
};

}  // namespace zarn::view
