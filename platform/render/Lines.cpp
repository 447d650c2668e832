#include "platform/render/Lines.h"

#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

struct RibbonPoint {
    Vector3 Place;
    float Width;  // in the world
    Color Tint;
};

/// Whether two colours can share one piece of a ribbon.
bool AreClose(const Color& one, const Color& other) {
    constexpr float kStep = 1.0f / 24;
    return std::abs(one.R - other.R) < kStep && std::abs(one.G - other.G) < kStep &&
           std::abs(one.B - other.B) < kStep && std::abs(one.A - other.A) < kStep;
}

/// Draws a flat band that faces the camera, in as few pieces as its colours allow. What lies behind the
/// camera is left out.
void DrawRibbon(const Camera& camera, Painter& painter, const std::vector<RibbonPoint>& ribbon) {
    struct Edge {
        Vector2 Middle, Side;
        Color Tint;
    };
    std::vector<Edge> edges;
    for (const RibbonPoint& point : ribbon) {
        const Vector3 middle = camera.WorldToScreenPoint(point.Place);
        if (middle.z < camera.NearDistance) continue;
        const Vector3 rim =
            camera.WorldToScreenPoint(point.Place + camera.GetTransform().Up() * (point.Width / 2));
        const float half = std::max(glm::distance(Vector2(middle), Vector2(rim)), 0.5f);
        const bool isNew = edges.empty() || glm::distance(edges.back().Middle, Vector2(middle)) > 0.5f;
        if (isNew) edges.push_back({Vector2(middle), Vector2(half), point.Tint});
    }
    if (edges.size() < 2) return;
    for (std::size_t i = 0; i < edges.size(); ++i) {
        const Vector2 way = edges[std::min(i + 1, edges.size() - 1)].Middle - edges[i > 0 ? i - 1 : 0].Middle;
        const float length = std::max(glm::length(way), 1e-3f);
        edges[i].Side *= Vector2(-way.y, way.x) / length;
    }
    std::vector<Vector2> outline;
    for (std::size_t first = 0, last = 1; last < edges.size(); first = last++) {
        while (last + 1 < edges.size() && AreClose(edges[first].Tint, edges[last].Tint)) ++last;
        outline.clear();
        for (std::size_t i = first; i <= last; ++i) outline.push_back(edges[i].Middle + edges[i].Side);
        for (std::size_t i = last + 1; i-- > first;) outline.push_back(edges[i].Middle - edges[i].Side);
        painter.FillPolygon(outline, Mix(edges[first].Tint, edges[last].Tint, 0.5f));
    }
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
    // Long pieces are cut up for their colours.
    constexpr int kCuts = 8;
    const std::vector<Vector3> points = WorldPoints();
    if (points.size() < 2) return;
    const auto count = static_cast<float>((std::ssize(points) - 1) * kCuts);
    std::vector<RibbonPoint> ribbon;
    for (int i = 0; i <= (std::ssize(points) - 1) * kCuts; ++i) {
        const Vector3& from = points[i / kCuts];
        const Vector3& to = points[std::min<std::size_t>(i / kCuts + 1, points.size() - 1)];
        const float part = static_cast<float>(i) / count;
        ribbon.push_back({Mix(from, to, static_cast<float>(i % kCuts) / kCuts),
                          Mix(StartWidth, EndWidth, part), Mix(StartColor, EndColor, part)});
    }
    DrawRibbon(camera, painter, ribbon);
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
    if (Time <= 0) return;
    const Seconds now = FrameLoop::Current().Now(FrameClock::Game);
    std::vector<RibbonPoint> ribbon;
    for (const Point& point : m_points) {
        const float age = std::min(static_cast<float>((now - point.Made) / Seconds(Time)), 1.0f);
        ribbon.push_back({point.Place, Mix(StartWidth, EndWidth, age), Colors.Evaluate(age)});
    }
    if (IsEmitting) ribbon.push_back({GetTransform().Position(), StartWidth, Colors.Evaluate(0)});
    DrawRibbon(camera, painter, ribbon);
}

}  // namespace zarn
