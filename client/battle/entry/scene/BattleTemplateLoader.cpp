#include "client/battle/entry/scene/BattleTemplateLoader.h"

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/DeviceQuality.h"
#include "client/battle/logic/BattleViews.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/data/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/BuiltInResources.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/MineType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {
namespace {

using Loader = BattleTemplateLoaderContext;
using Fire = ClientFireTemplates;

struct FirePart {
    ObjectTemplate Fire::* Template;
    int Fire::* Power;
};

constexpr FirePart kFireParts[] = {{&Fire::Fire, &Fire::PowerFire},
                                   {&Fire::Bullet, nullptr},
                                   {&Fire::BoomGround, &Fire::PowerBoomGround},
                                   {&Fire::BoomLive, &Fire::PowerBoomLive},
                                   {&Fire::BoomUndead, &Fire::PowerBoomUndead},
                                   {&Fire::BoomVehicle, &Fire::PowerBoomVehicle},
                                   {&Fire::BoomShip, &Fire::PowerBoomShip},
                                   {&Fire::BoomBuilding, &Fire::PowerBoomBuilding},
                                   {&Fire::BoomWater, &Fire::PowerBoomWater},
                                   {&Fire::BoomAir, &Fire::PowerBoomAir},
                                   {&Fire::Funnel, &Fire::PowerFunnel}};

}  // namespace

Task<> Loader::LoadAssetCatalogTemplatesAsync(CancellationToken token) {
    m_assetCatalogTemplates.clear();
    for (const std::string& label : ClientBattleContext::Views().PreloadLabels()) {
        ResourcesLoader& loader = ClientBattleContext::BattleResourcesLoader();
        for (const auto& loaded : co_await loader.LoadResourcesAsync<SceneObject>(label, nullptr, token)) {
            if (!m_assetCatalogTemplates.emplace(loaded->Name, loaded).second)
                throw HVException("Two templates have one name",
                                  {{CEParamNameS::TemplateName, loaded->Name}});
        }
    }
}

ObjectTemplate Loader::LoadTemplate(const Text& name, int prototypeId) const {
    if (name.IsEmpty()) return nullptr;
    const std::string path = name.Str();
    const auto preloaded = m_assetCatalogTemplates.find(path.substr(path.find_last_of("/\\") + 1));
    if (preloaded != m_assetCatalogTemplates.end()) return preloaded->second.get();
    try {
        return BuiltInResources::Current().LoadTemplate(path);
    } catch (const std::exception&) {
        HVLogger::Exception("BattleTemplateLoaderContext::Failed to load a template",
                            {{CEParamNameI::PrototypeId, prototypeId}, {CEParamNameS::TemplateName, name}},
                            std::current_exception());
        return nullptr;
    }
}

const ClientUnitTemplates& Loader::GetModel(Models& models, int prototypeId, const Text& name) const {
    const auto [found, isNew] = models.try_emplace(prototypeId);
    if (isNew) found->second.Model = LoadTemplate(name, prototypeId);
    return found->second;
}

const ClientUnitTemplates& Loader::GetUnitTemplates(const UnitType& type) {
    return GetModel(m_units, type.Id, type.ModelName);
}

const ClientBuildingTemplates& Loader::GetBuildingTemplates(const BuildingType& type) {
    return GetModel(m_buildings, type.Id, type.ModelName);
}

const ClientCorpseTemplates& Loader::GetCorpseTemplates(const CorpseType& type) {
    return GetModel(m_corpses, type.Id, type.Model);
}

const ClientFireTemplates& Loader::GetFireTemplates(const FireType& type) {
    const auto [found, isNew] = m_fires.try_emplace(type.Id);
    Fire& fire = found->second;
    if (!isNew) return fire;
    std::vector<std::string> names = ClientBattleContext::Views().FireTemplateNames(type.Id);
    names.resize(std::size(kFireParts));
    for (auto name = names.begin(); const FirePart& part : kFireParts) {
        // Most templates serve both qualities.
        const ObjectTemplate ofQuality = LoadTemplate(m_quality->GetTemplateResourceName(*name), type.Id);
        fire.*part.Template = ofQuality ? ofQuality : LoadTemplate(*name, type.Id);
        if (part.Power) fire.*part.Power = GetExplosionPower(fire.*part.Template);
        ++name;
    }
    return fire;
}

const ClientMineTemplates& Loader::GetMineTemplates(const MineType& type) {
    const auto [found, isNew] = m_mines.try_emplace(type.Id);
    ClientMineTemplates& mine = found->second;
    if (!isNew) return mine;
    mine.Template = LoadTemplate(type.ViewTemplate, type.Id);
    mine.TemplatePlacing = LoadTemplate(type.TemplatePlacing, type.Id);
    mine.Boom = LoadTemplate(type.TemplateBoom, type.Id);
    mine.Funnel = LoadTemplate(type.TemplateFunnel, type.Id);
    mine.PowerBoom = GetExplosionPower(mine.Boom);
    mine.PowerFunnel = GetExplosionPower(mine.Funnel);
    return mine;
}

int Loader::GetExplosionPower(ObjectTemplate effect) {
    return effect ? ClientBattleContext::Views().ExplosionPower(*effect) : -1;
}

}  // namespace zarn::view
