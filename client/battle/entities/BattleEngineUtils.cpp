#include "client/battle/entities/BattleEngineUtils.h"
#include "client/battle/logic/ParamNames.h"

namespace zarn::view {

void BattleEngineUtils::ReplacingMaterialNeutral(Renderer& renderer, MaterialCopies& copies,
                                                 const ReplaceMaterialDelegate& replaceDelegate) {
    if (renderer.SharedMaterials.empty() || !renderer.SharedMaterials.front()) {
        return HVLogger::Error("Error replacing of material: renderer.sharedMaterial is null",
                               {{CEParamNameS::RendererName, renderer.Object().Name}});
    }
    std::shared_ptr<Material>& material = renderer.SharedMaterials.front();
    std::shared_ptr<Material>& copy = copies[material];
    if (!copy) {
        copy = std::make_shared<Material>(*material);
        copy->Name += " (neutral)";
        replaceDelegate(*copy);
    }
    material = copy;
}

}  // namespace zarn::view
