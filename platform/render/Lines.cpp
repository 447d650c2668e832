#include "platform/render/Lines.h"

#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

/// One piece of a line whose width counts in the world.
void DrawPiece(const Camera& camera, Painter& painter, Vector3 from, Vector3 to, float width,
               const Color& color) {
    const std::array ends{from, to};
    const std::vector<Vector2> points = camera.ProjectPolygon(ends);
    if (points.size() < 2) return;
    const Vector3 middle = (from + to) * 0.5f;
    const float pixels =
        glm::distance(Vector2(camera.WorldToScreenPoint(middle)),
                      Vector2(camera.WorldToScreenPoint(middle + camera.GetTransform().Up() * width)));
    painter.DrawLine(points.front(), points[1], std::max(pixels, 1.0f), color);
}

}  // namespace

std::vector<Vector3> LineRenderer::WorldPoints() const {
    std::vector<Vector3> points = Points;
    if (UsesWorldSpace) return points;
    for (Vector3& point : points) point = GetTransform().TransformPoint(point);
    return points;
}

Bounds LineRenderer::WorldBounds() const { return Bounds::Around(WorldPoints()); }

void LineRenderer::Draw(const Camera& camera, Painter& painter) {
    const std::vector<Vector3> points = WorldPoints();
    for (std::size_t i = 1; i < points.size(); ++i) {
        const float part = (static_cast<float>(i) - 0.5f) / static_cast<float>(points.size() - 1);
        DrawPiece(camera, painter, points[i - 1], points[i], Mix(StartWidth, EndWidth, part),
                  Mix(StartColor, EndColor, part));
    }
}

void TrailRenderer::OnLateUpdate() {
    const Seconds now = FrameLoop::Current().Now(FrameClock::Game);
    while (!m_points.empty() && now - m_points.front().Made >= Seconds(Time)) m_points.pop_front();
    const Vector3 place = GetTransform().Position();
    const bool hasMoved =
        m_points.empty() || glm::distance(m_points.back().Place, place) >= MinVertexDistance;
    if (IsEmitting && Time > 0 && hasMoved) m_points.push_back({place, now});
}

void TrailRenderer::OnDisabled() {
    Renderer::OnDisabled();
    Clear();
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds box = Renderer::WorldBounds();
    for (const Point& point : m_points) box.Encapsulate(point.Place);
    return box;
}

void TrailRenderer::Draw(const Camera& camera, Painter& painter) {
    if (Time <= 0 || m_points.empty()) return;
    const Seconds now = FrameLoop::Current().Now(FrameClock::Game);
    for (std::size_t i = 0; i < m_points.size(); ++i) {
        const bool isLast = i + 1 == m_points.size();
        if (isLast && !IsEmitting) return;
        const Vector3 next = isLast ? GetTransform().Position() : m_points[i + 1].Place;
        const float age = std::min(static_cast<float>((now - m_points[i].Made) / Seconds(Time)), 1.0f);
        DrawPiece(camera, painter, m_points[i].Place, next, Mix(StartWidth, EndWidth, age),
                  Colors.Evaluate(age));
    }
}

}  // namespace zarn
