#pragma once
#include <optional>
#include <vector>

#include "core/geometry/RectI.h"
#include "platform/tasks/Clock.h"

namespace zarn {
class Painter;
}

namespace zarn::view {

/// The rectangle that the player spans. Its corners also know the ground under them, to stay there when the
/// camera moves.
class UIBattleSelectionRectangleRenderer {
 public:
    void SetStartPoint(Vector2 screenPoint) { Set(m_start, screenPoint); }
    void SetEndPoint(Vector2 screenPoint) { Set(m_end, screenPoint); }
    void RecalculatePoints();
    RectI SelectionScreenRect() const;

    /// That rectangle is seen for a moment.
    void ShowAndSelfHide(const RectI& screenRect);
    void Clear() { *this = {}; }
    void Draw(Painter& screen) const;

 private:
    struct Corner {
        Vector2 OnScreen{0};
        Vector3 OnGround{0};
    };

    void Set(Corner& corner, Vector2 screenPoint);

    Corner m_start, m_end;
    bool m_isShown = false;
    std::optional<Seconds> m_hideTime;
};

/// The lasso that the player draws; it too sticks to the ground.
class UIBattleSelectionPolygonRenderer {
 public:
    void AddPoint(Vector2 screenPoint);
    void SetCurrentPoint(Vector2 screenPoint) { m_currentScreenPoint = screenPoint; }
    void RecalculatePoints();
    const std::vector<Vector2>& SelectionScreenPolygon() const { return m_selectionScreenPolygon; }

    void Clear() { *this = {}; }
    void Draw(Painter& screen) const;

 private:
    std::vector<Vector2> m_selectionScreenPolygon;
    std::vector<Vector3> m_selectionWorldPolygon;
    Vector2 m_currentScreenPoint{0};
};

}  // namespace zarn::view
