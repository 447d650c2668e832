#pragma once

#include <span>
#include <vector>

#include "client/battle/map/ClientBattleCell.h"

namespace zarn::inline battle {
struct BattleMap;
}

namespace zarn::view {

/// The cells of the battle as the views know them. The ground must stand in the scene when it is made.
class ClientBattleMap {
 public:
    explicit ClientBattleMap(const BattleMap& map);

    const int Width, Height;
    RectI Rect() const { return {0, 0, Width, Height}; }

    bool IsValidCell(Point2I cell) const { return Rect().Contains(cell); }
    Point2I EnsureCellWithinMap(Point2I cell) const { return Rect().EnsureWithinRect(cell); }
    Point2I EnsureLogicPointWithinMap(Point2I point) const {
        return BattleMap3DUtils::EnsureLogicPointWithinMap(point, Width, Height);
    }

    /// Null beside the map, where Cell throws.
    ClientBattleCell* TryGetCell(Point2I cell) {
        return IsValidCell(cell) ? &m_cells[IndexOf(cell)] : nullptr;
    }
    ClientBattleCell& Cell(Point2I cell);

    /// Row by row; what lies beside the map is passed over.
    template <class Action>
    void ForEachCell(const RectI& area, Action action) {
        const RectI cells = Rect().EnsureWithinRect(area);
        for (int y = cells.YMin(); y < cells.YMax(); ++y) {
            for (int x = cells.XMin(); x < cells.XMax(); ++x) std::invoke(action, m_cells[IndexOf({x, y})]);
        }
    }

    // On the ground. There is one corner more than there are cells, each way.
    Vector3 CellWorldPoint(Point2I corner) const {
        return m_cellWorldPoints.at(corner.Y * (Width + 1) + corner.X);
    }
    Vector3 CenterCellWorldPoint(Point2I cell) const { return m_centerCellWorldPoints.at(IndexOf(cell)); }
    /// The quickest way to the ground within that cell; beside the map, the general one.
    ClientBattleSurfaceRaycaster RaycasterOf(Point2I cell);

    bool IsCameraVisibleCell(Point2I cell);
    bool PositionIsOnVisibleCell(Vector3 position);

    /// Takes a state for every cell, row by row, and says whether any has changed.
    bool UpdateFog(std::span<const BattleCellFoggyState> states);

 private:
    int IndexOf(Point2I cell) const { return cell.Y * Width + cell.X; }
    ClientBattleSurfaceRaycaster GetCellRaycaster(int x, int y) const;

    std::vector<ClientBattleCell> m_cells;
    std::vector<Vector3> m_cellWorldPoints, m_centerCellWorldPoints;
};

/// The ground for those who ask in every frame.
namespace BattleSurfaceUtils {

SurfaceRaycastHit RaycastDownOnSurfaceFast(Vector3 point);
inline Vector3 GetPointOnSurfaceFast(Vector3 point) { return RaycastDownOnSurfaceFast(point).Point; }
inline float GetHeightOnSurfaceFast(Vector3 point) { return GetPointOnSurfaceFast(point).y; }

}  // namespace BattleSurfaceUtils

}  // namespace zarn::view
