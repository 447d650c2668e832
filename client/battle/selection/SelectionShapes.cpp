/*
 * Draws the rectangle and the lasso of a selection in progress. A point comes in as a screen
 * position and is stored together with the ground under it; RecalculatePoints projects that ground
 * back to the screen, so it has to run after the camera has moved and before Draw, which reads the
 * screen positions alone.
 */
#include "client/battle/selection/SelectionShapes.h"

#include "client/battle/input/InputSurroundings.h"
#include "client/battle/selection/GroundMarks.h"
#include "core/geometry/Util3d.h"
#include "platform/draw/Painter.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

constexpr float kOutlineWidth = 2, kBorderPadding = 2, kDashLength = 10, kGapLength = 6;  // pixels
constexpr Seconds kSelfHideDelay{0.3};

Vector2 Projected(Vector3 point) { return FieldCamera().CachedCamera().WorldToScreenPoint(point); }
Color Outline() { return ColorOf(Mark::Selected); }
Color Inside() { return Outline().WithAlpha(0.18f); }

void DrawDashes(Painter& screen, Vector2 from, Vector2 to) {
    const float length = glm::distance(from, to);
    // A line of 40 pixels gets dashes from 0 to 10, 16 to 26 and 32 to 40, the last one cut at the
    // end. With a length of 0 the loop does not run, so nothing is divided by it.
    for (float start = 0; start < length; start += kDashLength + kGapLength)
        screen.DrawLine(Mix(from, to, start / length),
                        Mix(from, to, std::min((start + kDashLength) / length, 1.0f)), kOutlineWidth,
                        Outline());
}

}  // namespace

void UIBattleSelectionRectangleRenderer::Set(Corner& corner, Vector2 screenPoint) {
    corner = {screenPoint, GroundUnder(screenPoint)};
    m_isShown = true;
}

void UIBattleSelectionRectangleRenderer::RecalculatePoints() {
    for (Corner* corner : {&m_start, &m_end}) corner->OnScreen = Projected(corner->OnGround);
}

RectI UIBattleSelectionRectangleRenderer::SelectionScreenRect() const {
    const Rect rect = Util3d::NormalizedRect(m_start.OnScreen, m_end.OnScreen);
    const auto rounded = [](float value) { return static_cast<int>(std::lrint(value)); };
    return {rounded(rect.X), rounded(rect.Y), rounded(rect.Width), rounded(rect.Height)};
}

void UIBattleSelectionRectangleRenderer::ShowAndSelfHide(const RectI& screenRect) {
    SetStartPoint({screenRect.XMin(), screenRect.YMin()});
    SetEndPoint({screenRect.XMax(), screenRect.YMax()});
    // The setters leave the hide time in place, so Clear has to come before the next rectangle
    // that shall stay.
    m_hideTime = UnscaledTime() + kSelfHideDelay;
}

void UIBattleSelectionRectangleRenderer::Draw(Painter& screen) const {
    if (!m_isShown || (m_hideTime && UnscaledTime() >= *m_hideTime)) return;
    // The padding is added after the corners are sorted, so it grows outwards whichever way the
    // player drags: corners (50, 10) and (20, 40) give 18 to 52 across and 8 to 42 up.
    const Rect rect = Util3d::NormalizedRect(glm::min(m_start.OnScreen, m_end.OnScreen) - kBorderPadding,
                                             glm::max(m_start.OnScreen, m_end.OnScreen) + kBorderPadding);
    screen.FillRect(rect, Inside());
    screen.DrawBorder(rect, 0, kOutlineWidth, Outline());
}

void UIBattleSelectionPolygonRenderer::AddPoint(Vector2 screenPoint) {
    m_selectionScreenPolygon.push_back(screenPoint);
    m_selectionWorldPolygon.push_back(GroundUnder(screenPoint));
}

void UIBattleSelectionPolygonRenderer::RecalculatePoints() {
    // Writes over the screen points in place, which needs both lists to be equally long; AddPoint
    // sees to that.
    std::ranges::transform(m_selectionWorldPolygon, m_selectionScreenPolygon.begin(), Projected);
}

void UIBattleSelectionPolygonRenderer::Draw(Painter& screen) const {
    const std::vector<Vector2>& points = m_selectionScreenPolygon;
    if (points.size() > 2) screen.FillPolygon(points, Inside());
    // The last fixed point is joined to the current one. The dashed closing line waits for a
    // second point, as with one it would lie on this solid line.
    for (std::size_t i = 0; i < points.size(); ++i)
        screen.DrawLine(points[i], i + 1 < points.size() ? points[i + 1] : m_currentScreenPoint,
                        kOutlineWidth, Outline());
    if (points.size() > 1) DrawDashes(screen, points.front(), m_currentScreenPoint);
}

}  // namespace zarn::view
