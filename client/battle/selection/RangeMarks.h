#pragma once
#include "client/battle/selection/GroundMarks.h"

namespace zarn::inline battle {
struct BuildingLevelType;
}

namespace zarn::inline script {
enum class BattleSideRelation : int;
}

/// The circles that say how far a building reaches.
namespace zarn::view::RangeMarks {

/// One for each range of the level's weapons, and one for its aura.
void AddWeaponsAndAura(GroundMarkSet& marks, const Transform& building, const BuildingLevelType& level);
/// Where the known mana towers of those sides ward off scrolls.
void AddScrollDefences(GroundMarkSet& marks, BattleSideRelation relation);

}  // namespace zarn::view::RangeMarks
