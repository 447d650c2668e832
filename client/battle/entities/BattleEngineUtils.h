#pragma once
#include <functional>
#include <map>

#include "platform/render/Renderer.h"

namespace zarn::view::BattleEngineUtils {

/// The copy of each material that has one.
using MaterialCopies = std::map<std::shared_ptr<Material>, std::shared_ptr<Material>>;
using ReplaceMaterialDelegate = std::function<void(Material&)>;

/// Gives the renderer the neutral copy of its material. One that has to be made is handed to the delegate.
void ReplacingMaterialNeutral(Renderer& renderer, MaterialCopies& copies,
                              const ReplaceMaterialDelegate& replaceDelegate);

}  // namespace zarn::view::BattleEngineUtils
