#pragma once
#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/selection/GroundMarks.h"

// Where new units gather: those of a building, and those of the arena.

namespace zarn::view {

class ClientBuilding;

/// A line from each owner to its point. Owners with the same cell share one.
class BattleActionEffectRallyPointManager {
 public:
    struct RallyPoint {
        Vector3 Owner;
        Point2I Cell;
        friend bool operator==(const RallyPoint&, const RallyPoint&) = default;
    };

    /// In place of those before; the same again cost nothing.
    void RallyPointShow(std::vector<RallyPoint> points);
    /// Those of an order that was just given, for a moment.
    static void RallyPointShowOrdered(std::span<const RallyPoint> points);

 private:
    static void Draw(std::span<const RallyPoint> points, GroundMarkSet& marks);

    std::vector<RallyPoint> m_points;
    GroundMarkSet m_marks;
};

/// Shows the rally points of the selected building, or those of all that train units of a category.
class UIBuildingRallyPointsVisualizer {
 public:
    explicit UIBuildingRallyPointsVisualizer(std::optional<RallyPointShowCategory> category = {})
        : m_category(category) {}

    std::vector<ClientBuilding*> BarrackBuildings() const;
    std::vector<BattleActionEffectRallyPointManager::RallyPoint> Points() const;
    /// In every frame: buildings come and go, and their points change.
    void Update();

 private:
    const std::optional<RallyPointShowCategory> m_category;
    BattleActionEffectRallyPointManager m_rallyPointManager;
};

/// Orders it for the visualizer's buildings, and says whether there are any. That of a headquarters goes to
/// a tree next to the cell.
bool SetRallyPoint(const UIBuildingRallyPointsVisualizer& visualizer, Point2I cell);

/// Shows the assembly point of the player's spawn zone. Outside the arena it throws.
class UIArenaRallyPointVisualizer {
 public:
    /// If one is set.
    void Show();
    void HideAll() { m_rallyPointManager.RallyPointShow({}); }

 private:
    void ShowInCell(Point2I cell);

    Point2I m_spawnZone;
    BattleActionEffectRallyPointManager m_rallyPointManager;
};

/// Waits for the tap that sets either kind.
class GHRallyPointSet final : public GHAbstractClickHandler {
 public:
    std::function<void(Point2I cell)> OnCellTapped;

    void OnStop() override;

 private:
    void OnBattleMapClick(const Gesture& gesture) override;
};

}  // namespace zarn::view
