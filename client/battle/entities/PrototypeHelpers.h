#pragma once
#include "client/battle/entities/BattleEntities.h"
#include "shared/battle/rules/BoostType.h"
#include "shared/battle/rules/MineType.h"

// What the views work out from the types of boosts and mines.
namespace zarn::view {

namespace ClientBoostHelper {

/// In ticks, for the player.
inline int GetBoostDuration(const BoostType& type) {
    return type.Time * (100 + std::max(Entities().OwnSide().BoostBonus(), 0)) / 100;
}

}  // namespace ClientBoostHelper

enum class ClientMineSurfaces { None = 0, Land = 1, Water = 2 };

namespace ClientMineHelper {

/// It lies where those come along whom it is meant for.
inline ClientMineSurfaces GetMineSurfaces(const MineType& type) {
    if (type.Category == UnitCategoryEnum::VEHICLE) return ClientMineSurfaces::Land;
    return type.Category == UnitCategoryEnum::SHIP ? ClientMineSurfaces::Water : ClientMineSurfaces::None;
}

}  // namespace ClientMineHelper

}  // namespace zarn::view
