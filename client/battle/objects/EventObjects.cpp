#include "client/battle/objects/EventObjects.h"

#include "client/art/Models.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/entry/scene/BattleTemplateLoader.h"
#include "client/battle/logic/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "platform/math/Random.h"
#include "platform/render/Renderer.h"
#include "platform/scene/BuiltInResources.h"
#include "shared/battle/rules/FlagType.h"

namespace zarn::view::BattleTemplateHelper {

namespace {

using Loader = BattleTemplateLoaderContext;

Transform& OthersNode() { return ClientBattleContext::Screen->OthersNode(); }

float MapRotation() {
    return ClientBattleContext::Session.BattleMapInfo
               ? ClientBattleContext::Session.BattleMapInfo->MapRotation
               : 0;
}

const char* GetEventObjectTemplateName(ClientEventObjectModelType model, bool isWater) {
    using enum ClientEventObjectModelType;
    if (model == SummonStone) return Loader::SUMMON_STONE_TEMPLATE_NAME;
    if (model == BigBox) return isWater ? Loader::BOX_BIG_WATER_TEMPLATE_NAME : Loader::BOX_BIG_TEMPLATE_NAME;
    if (model != Default)
        HVLogger::Error("Invalid EventObjectModelType", {{CEParamNameS::Model, std::to_string(int(model))}});
    return isWater ? Loader::BOX_DEFAULT_WATER_TEMPLATE_NAME : Loader::BOX_DEFAULT_TEMPLATE_NAME;
}

/// Null without a template.
SceneObject* CreateEventObject(Point2I cell, ClientEventObjectModelType model) {
    constexpr float kAskew = 30;
    ClientBattleMap& map = Entities().Map;
    const bool isWater = !map.Cell(cell).CheckByMask(ClientBattleCell::WATER_MASK);
    const SceneObject* const original =
        BuiltInResources::Current().LoadTemplate(GetEventObjectTemplateName(model, isWater));
    if (!original) return nullptr;
    const Quaternion rotation = BattleMap3DUtils::Orientate(Random::Range(-kAskew, kAskew) - MapRotation());
    return &SceneObject::Copy(*original, {&OthersNode(), map.CenterCellWorldPoint(cell), rotation});
}

}  // namespace

SceneObject& CreateOnMap(const SceneObject* original, Vector3 position) {
    if (original)
        return SceneObject::Copy(*original,
                                 {&OthersNode(), position, BattleMap3DUtils::Orientate(MapRotation())});
    SceneObject& cube = SceneObject::Create("Cube", &OthersNode());
    cube.GetTransform().SetPosition(position);
    cube.AddComponent<MeshFilter>().Mesh = std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1)));
    cube.AddComponent<MeshRenderer>().SharedMaterials = {art::Models::Standard().MaterialOf("Lit")};
    return cube;
}

SceneObject& CreateFlag(const FlagType& flagType, Point2I cell) {
    const SceneObject* const original =
        BuiltInResources::Current().LoadTemplate("Battle/Objects/" + flagType.ViewTemplate.Str());
    if (!original)
        HVLogger::Error("BattleTemplateHelper.CreateFlag::The flag template is not found",
                        {{CEParamNameS::TemplateName, flagType.ViewTemplate}});
    return CreateOnMap(original,
                       Entities().Map.CellWorldPoint(cell) + Vector3(flagType.W, 0, flagType.H) / 2.0f);
}

SceneObject& CreateBonusBox(Point2I cell, ClientEventObjectModelType model) {
    SceneObject* const box = CreateEventObject(cell, model);
    return box ? *box : *Live(CreateEventObject(cell, ClientEventObjectModelType::Default));
}

SceneObject& CreateCheckPoint(Point2I cell, ClientEventObjectModelType model) {
    if (SceneObject* const seen =
            model == ClientEventObjectModelType::Default ? nullptr : CreateEventObject(cell, model))
        return *seen;
    SceneObject& point = SceneObject::Create("checkPoint", &OthersNode());
    point.GetTransform().SetPosition(Entities().Map.CenterCellWorldPoint(cell));
    return point;
}

}  // namespace zarn::view::BattleTemplateHelper
