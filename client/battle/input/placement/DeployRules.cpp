#include "client/battle/input/placement/DeployRules.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/AwaitedOrders.h"
#include "shared/battle/commands/BuildingCommands.h"

namespace zarn::view {

namespace {

using Cell = ClientBattleCell;

int FreeMaskOf(const BuildingType& type) {
    if (ClientBuildingHelper::IsWater(type)) return Cell::WATER_BUILDING_FREE_CELL_MASK;
    return ClientBuildingHelper::IsBase(type) ? Cell::LAND_B_BUILDING_FREE_CELL_MASK
                                              : Cell::LAND_BUILDING_FREE_CELL_MASK;
}

/// Those under the fog do not count: that would give them away.
bool IsEnemyInTheWay(const Cell& ground) {
    return ground.IsClear() && !ground.CheckByMask(Cell::VIS_AND_INVIS_ENEMY_UNIT_MASK);
}

/// The map has a building once the battle has answered its order, which takes a second on servers.
bool IsOrderedAt(Point2I cell) {
    return AwaitedOrders::HasAny<AICommBuSet>([=](const AICommBuSet& order) {
        const BuildingType& type = *Entities().OwnSide().BuildingPrototypes[order.BuType];
        return RectI(order.X, order.Y, type.W, type.H).Contains(cell);
    });
}

bool IsAnyCell(const RectI& area, const auto& holds) {
    bool isAny = false;
    ForEachCellOf(area, [&](Point2I cell) { isAny = isAny || holds(cell); });
    return isAny;
}

/// The offsets that lie so far out, once around.
std::vector<Point2I> Ring(int radius) {
    if (radius == 0) return {{0, 0}};
    std::vector<Point2I> ring;
    Point2I offset{-radius, -radius};
    for (const Point2I step : {Point2I{1, 0}, Point2I{0, 1}, Point2I{-1, 0}, Point2I{0, -1}}) {
        for (int i = 0; i < 2 * radius; ++i) ring.push_back(std::exchange(offset, offset + step));
    }
    return ring;
}

}  // namespace

RectI DeployRules::Footprint(Point2I place) const { return {place.X, place.Y, Prototype.W, Prototype.H}; }

bool DeployRules::IsCellFree(Point2I cell) const {
    const Cell* const ground = Map.TryGetCell(cell);
    return ground && ground->CheckByMask(FreeMaskOf(Prototype) & ~Cell::VIS_AND_INVIS_ENEMY_UNIT_MASK) &&
           !IsEnemyInTheWay(*ground) && !IsOrderedAt(cell);
}

bool DeployRules::CanDeploy(Point2I place) const {
    const RectI footprint = Footprint(place);
    if (!RestrictionArea.Contains(footprint) ||
        IsAnyCell(footprint, [this](Point2I cell) { return !IsCellFree(cell); }))
        return false;
    return !ClientBuildingHelper::IsWater(Prototype) || IsAtShore(footprint);
}

std::optional<Refusal> DeployRules::RefusalAt(Point2I place) const {
    if (CanDeploy(place)) return {};
    if (!RestrictionArea.Contains(Footprint(place))) return Refusal::OutsideMarkedPlace;
    const auto isAnywhere = [&](const auto& holds) {
        return IsAnyCell(Footprint(place), [&](Point2I cell) {
            const Cell* const ground = Map.TryGetCell(cell);
            return ground && holds(*ground);
        });
    };
    const auto covers = [&](int mask) {
        return isAnywhere([mask](const Cell& ground) { return !ground.CheckByMask(mask); });
    };
    if (covers(Cell::DARK_MASK)) return Refusal::GroundIsUnexplored;
    if (ClientBuildingHelper::IsBase(Prototype) && covers(Cell::GOLD_MINE_MASK))
        return Refusal::TooNearToGoldMine;
    if (covers(Cell::BUILDING_CELL_MASK) || IsAnyCell(Footprint(place), IsOrderedAt))
        return Refusal::GroundIsTaken;
    if (isAnywhere(&IsEnemyInTheWay)) return Refusal::SomethingIsInTheWay;  // it may be invisible
    if (covers(Cell::CAMERA_INVISIBLE_MASK))
        return Refusal::PlaceIsOutOfView;  // after a press on the minimap
    return ClientBuildingHelper::IsWater(Prototype) ? Refusal::MustStandAtShore : Refusal::GroundIsUnfit;
}

bool DeployRules::IsAtShore(const RectI& footprint) const {
    RectI around = footprint;
    around.Inflate(1);
    if (!Map.Rect().Contains(around)) return false;
    const auto has = [this](int mask) {
        return [=, this](Point2I cell) { return !Map.Cell(cell).CheckByMask(mask); };
    };
    const int level = Map.Cell({footprint.XMin(), footprint.YMin()}).Level;
    const RectI wider{around.XMin(), footprint.YMin(), around.Width(), footprint.Height()};
    const RectI higher{footprint.XMin(), around.YMin(), footprint.Width(), around.Height()};
    return !IsAnyCell(footprint, [&](Point2I cell) { return Map.Cell(cell).Level != level; }) &&
           IsAnyCell(footprint, has(Cell::WATER_MASK)) &&
           (IsAnyCell(wider, has(Cell::LAND_MASK)) || IsAnyCell(higher, has(Cell::LAND_MASK)));
}

Point2I DeployRules::FindFreePosition(Point2I place, const std::function<bool(Point2I)>& isSeen) const {
    constexpr int kFarthestRing = 9;
    std::optional<Point2I> unseen;
    for (int radius = 0; radius <= kFarthestRing; ++radius) {
        std::vector<Point2I> ring = Ring(radius);
        std::erase_if(ring, [&](Point2I offset) { return !CanDeploy(place + offset); });
        std::ranges::stable_sort(ring, {},
                                 [](Point2I offset) { return offset.X * offset.X + offset.Y * offset.Y; });
        for (const Point2I offset : ring) {
            if (isSeen(place + offset)) return place + offset;
            if (!unseen) unseen = place + offset;
        }
    }
    return unseen.value_or(place);
}

}  // namespace zarn::view
