/*
 * Turns lines and trails into flat bands of quads. Both renderers build a list of ribbon points in
 * the world, each with its width and colour, and hand it to DrawRibbon. A line is given its points
 * from outside; a trail gathers them itself in OnLateUpdate and lets them go once they reach the
 * age Time.
 */
#include "platform/render/Lines.h"

#include "platform/render/DrawList.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

struct RibbonPoint {
    Vector3 Place;
    float Width;  // in the world
    Color Tint;
};

/// A flat band that faces the camera. Its texture is stretched along the whole of it.
void DrawRibbon(const Renderer& renderer, const Camera& camera, DrawList& list,
                const std::vector<RibbonPoint>& ribbon) {
    const Vector3 ahead = camera.GetTransform().Forward();
    const int last = static_cast<int>(ribbon.size()) - 1;
    const auto rim = [&](int index, float side) -> DrawList::Corner {
        const RibbonPoint& point = ribbon[index];
        // Runs from the point before to the one after; at the ends, the point itself stands in for
        // the missing neighbour. Quads that meet at a point share its rim, so no gap opens.
        const Vector3 way = ribbon[std::min(index + 1, last)].Place - ribbon[std::max(index - 1, 0)].Place;
        const Vector3 across = glm::cross(ahead, way);
        // A width of 0.5 puts the rims 0.25 to each side. The small bound avoids a division by
        // zero where the way runs straight ahead or has no length.
        const Vector3 offset = across * ((side - 0.5f) * point.Width / std::max(glm::length(across), 1e-6f));
        return {
            point.Place + offset, {static_cast<float>(index) / static_cast<float>(last), side}, point.Tint};
    };
    std::vector<DrawList::Corner> corners;
    for (int i = 0; i < last; ++i)
        corners.insert(corners.end(), {rim(i, 0), rim(i, 1), rim(i + 1, 1), rim(i + 1, 0)});
    if (!corners.empty()) list.AddQuads(renderer, corners);
}

}  // namespace

std::vector<Vector3> LineRenderer::WorldPoints() const {
    std::vector<Vector3> points = Points;
    if (UsesWorldSpace) return points;
    for (Vector3& point : points) point = GetTransform().TransformPoint(point);
    return points;
}

Bounds LineRenderer::WorldBounds() const { return Bounds::Around(WorldPoints()); }

void LineRenderer::Draw(const Camera& camera, DrawList& list) {
    const std::vector<Vector3> points = WorldPoints();
    // A single point would make the share below 0 / 0.
    if (points.size() < 2) return;
    std::vector<RibbonPoint> ribbon;
    for (const Vector3& point : points) {
        const float part = static_cast<float>(ribbon.size()) / static_cast<float>(points.size() - 1);
        ribbon.push_back({point, Mix(StartWidth, EndWidth, part), Mix(StartColor, EndColor, part)});
    }
    DrawRibbon(*this, camera, list, ribbon);
}

void TrailRenderer::OnLateUpdate() {
    const Seconds now = GameTime();
    while (!m_points.empty() && now - m_points.front().Made >= Seconds(Time)) m_points.pop_front();
    const Vector3 place = GetTransform().Position();
    const bool hasMoved =
        m_points.empty() || glm::distance(m_points.back().Place, place) >= MinVertexDistance;
    if (IsEmitting && Time > 0 && hasMoved) m_points.push_back({place, now});
}

// A trail that is switched on again elsewhere must not draw a line from its old place.
void TrailRenderer::OnDisabled() {
    Renderer::OnDisabled();
    Clear();
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds box = Renderer::WorldBounds();
    for (const Point& point : m_points) box.Encapsulate(point.Place);
    return box;
}

void TrailRenderer::Draw(const Camera& camera, DrawList& list) {
    if (Time <= 0) return;
    const Seconds now = GameTime();
    std::vector<RibbonPoint> ribbon;
    for (const Point& point : m_points) {
        // 0 for a new point, 1 at the end of the trail: after 2 of 5 seconds it is 0.4.
        const float age = std::min(static_cast<float>((now - point.Made) / Seconds(Time)), 1.0f);
        ribbon.push_back({point.Place, Mix(StartWidth, EndWidth, age), Colors.Evaluate(age)});
    }
    // Points are set MinVertexDistance apart or more; this one closes the gap to the object.
    if (IsEmitting) ribbon.push_back({GetTransform().Position(), StartWidth, Colors.Evaluate(0)});
    DrawRibbon(*this, camera, list, ribbon);
}

}  // namespace zarn
