/*
 * Finds sprites in an atlas by name, and makes the whole numbers by which units, buildings and
 * boosts are sorted. Units and buildings share one formula, while a boost goes by its id alone.
 */
#include "client/gui/elements/GUIUtils.h"

#include "client/gui/ParamNames.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/battle/rules/BoostType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn {
namespace {

// Faction 2, order 3 and id 45 give 2,030,045. Orders must stay from 0 to 99, or they run into the
// next faction. Of an id the last four digits count, so 45 and 10,045 tie.
int OrderForSorting(const auto& prototype) {
    constexpr int kPerFaction = 1'000'000, kPerPlace = 10'000;
    return prototype.Fraction->Id * kPerFaction + prototype.Order * kPerPlace + prototype.Id % kPerPlace;
}

}  // namespace

std::shared_ptr<const Sprite> GUIUtils::GetSpriteByName(std::string_view spriteName,
                                                        const SpriteAtlas& spriteAtlas) {
    if (auto sprite = spriteAtlas.Find(spriteName)) return sprite;
    HVLogger::Error("GUIUtils.GetSpriteByName::Sprite icon not found in Atlas",
                    {{CEParamNameS::AtlasName, spriteAtlas.Name}, {CEParamNameS::IconName, spriteName}});
    return nullptr;
}

int GUIUtils::GetUnitTypeOrderForSorting(const UnitType& prototype) { return OrderForSorting(prototype); }

int GUIUtils::GetBuildingTypeOrderForSorting(const BuildingType& prototype) {
    return OrderForSorting(prototype);
}

int GUIUtils::GetBoostTypeOrderForSorting(const BoostType& prototype) { return prototype.Id; }

}  // namespace zarn
