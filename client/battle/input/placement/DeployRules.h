#pragma once
#include <functional>

#include "client/battle/input/Refusals.h"
#include "core/geometry/RectI.h"

namespace zarn::inline battle {
struct BuildingType;
}

namespace zarn::view {

class ClientBattleMap;

/// Where a building may be put, as far as the player can see. A building's place is the cell of its
/// footprint with the lowest numbers.
struct DeployRules {
    static constexpr RectI kUnlimited{-16383, -16383, 32767, 32767};

    ClientBattleMap& Map;
    const BuildingType& Prototype;
    RectI RestrictionArea = kUnlimited;

    RectI Footprint(Point2I place) const;
    /// Nothing on the cell hinders it. Enemies under the fog do not: that would give them away.
    bool IsCellFree(Point2I cell) const;
    /// A shipyard also has to stand level, in the water and at the land.
    bool CanDeploy(Point2I place) const;
    /// What is wrong with the place, to tell the player; nothing where it can be put.
    std::optional<Refusal> RefusalAt(Point2I place) const;
    /// The nearest to that place, ring by ring, where the building is seen; else the nearest of all; else the
    /// place itself.
    Point2I FindFreePosition(Point2I place, const std::function<bool(Point2I)>& isSeen) const;

 private:
    bool IsAtShore(const RectI& footprint) const;
};

/// Calls the action with each cell of the area, row by row.
void ForEachCellOf(const RectI& area, const auto& action) {
    for (int y = area.YMin(); y < area.YMax(); ++y) {
        for (int x = area.XMin(); x < area.XMax(); ++x) action(Point2I{x, y});
    }
}

}  // namespace zarn::view
