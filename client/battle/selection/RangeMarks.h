#pragma once
#include "client/battle/selection/GroundMarks.h"

namespace zarn::inline battle {
struct BuildingLevelType;
}

namespace zarn::inline script {
enum class BattleSideRelation : int;
}

namespace zarn::view {

class ClientBuilding;

// The circles that say how far a building reaches.
namespace RangeMarks {

/// One for each range of the level's weapons, and one for its aura.
void AddWeaponsAndAura(GroundMarkSet& marks, const Transform& building, const BuildingLevelType& level);

}  // namespace RangeMarks

/// Where the known mana towers of those sides ward off scrolls.
class ScrollDefenceMarks {
 public:
    explicit ScrollDefenceMarks(BattleSideRelation relation) : m_relation(relation) { Update(); }
    /// Towers come and go meanwhile.
    void Update();

 private:
    const BattleSideRelation m_relation;
    std::vector<const ClientBuilding*> m_towers;
    GroundMarkSet m_marks;
};

}  // namespace zarn::view
