#pragma once
#include <memory>
#include <string_view>

// The rest of GUIUtils stands beside what it serves: UIButton.h, TimeAndNumberTexts.h, ScreenFitting.h and
// EntityUtils.h.
namespace zarn {

inline namespace battle {
struct BoostType;
struct BuildingType;
struct UnitType;
}  // namespace battle
class Sprite;
class SpriteAtlas;

namespace GUIUtils {

void SetEnabledForComponents(const auto& components, bool isEnabled) {
    for (const auto& component : components) component->SetEnabled(isEnabled);
}
void SetActiveForObjects(const auto& objects, bool isActive) {
    for (const auto& object : objects) object->SetActive(isActive);
}

/// Null, and an error in the log, where the atlas has none.
std::shared_ptr<const Sprite> GetSpriteByName(std::string_view spriteName, const SpriteAtlas& spriteAtlas);

// By faction, by the place in menus, and by id.
int GetUnitTypeOrderForSorting(const UnitType& prototype);
int GetBuildingTypeOrderForSorting(const BuildingType& prototype);
int GetBoostTypeOrderForSorting(const BoostType& prototype);

}  // namespace GUIUtils

}  // namespace zarn
