#include "core/geometry/Util3d.h"

#include <cmath>
#include <limits>

namespace zarn {
namespace {

Vector3 AcrossAxis(Vector3 direction, Vector3 axis) {
    const float length = glm::dot(axis, axis);
    if (length < std::numeric_limits<float>::denorm_min()) return direction;
    return direction - axis * glm::dot(direction, axis) / length;
}

}  // namespace

float Util3d::NormalizeAngle360(float angle) { return std::fmod(std::fmod(angle, 360.f) + 360.f, 360.f); }

float Util3d::AngleAroundAxis(Vector3 dirA, Vector3 dirB, Vector3 axis) {
    constexpr float kShortest = 1e-15f;
    const Vector3 a = AcrossAxis(dirA, axis), b = AcrossAxis(dirB, axis);
    const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    if (lengths < kShortest) return 0;
    const float angle = glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)));
    return glm::dot(axis, glm::cross(a, b)) < 0 ? -angle : angle;
}

bool Util3d::IsBoundsEqual(const Bounds& one, const Bounds& other) {
    constexpr float kEpsilon = 1e-6f;
    return IsVectorEqual(one.Center, other.Center, kEpsilon) &&
           IsVectorEqual(one.Extents, other.Extents, kEpsilon);
}

bool Util3d::PointInTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point) {
    const Vector2 ab = b - a, ac = c - a, ap = point - a;
    const float bb = glm::dot(ab, ab), bc = glm::dot(ab, ac), cc = glm::dot(ac, ac);
    const float bp = glm::dot(ab, ap), cp = glm::dot(ac, ap);
    const float scale = 1 / (bb * cc - bc * bc);
    const float towardsB = (cc * bp - bc * cp) * scale, towardsC = (bb * cp - bc * bp) * scale;
    return towardsB > 0 && towardsC > 0 && towardsB + towardsC < 1;
}

bool Util3d::PointInPolygon(Vector2 point, std::span<const Vector2> polygon) {
    if (polygon.size() < 3) return false;
    bool isInside = false;
    Vector2 from = polygon.back();
    for (const Vector2 to : polygon) {
        const Vector2 left = from.x < to.x ? from : to, right = from.x < to.x ? to : from;
        const bool straddles = left.x < point.x && point.x <= right.x;
        const bool isBelow =
            (point.y - left.y) * (right.x - left.x) < (right.y - left.y) * (point.x - left.x);
        if (straddles && isBelow) isInside = !isInside;
        from = to;
    }
    return isInside;
}

RectI Util3d::RectToRecti(const Rect& rect) {
    const auto nearest = [](float edge) { return static_cast<int>(std::lrint(edge)); };
    return RectI::MinMaxRect(nearest(rect.X), nearest(rect.Y), nearest(rect.X + rect.Width),
                             nearest(rect.Y + rect.Height));
}

Rect Util3d::NormalizedRect(Vector2 one, Vector2 other) {
    const Vector2 corner = glm::min(one, other), size = glm::abs(other - one);
    return {corner.x, corner.y, size.x, size.y};
}

RectI Util3d::CalculateBounds(std::span<const Point2I> points) {
    if (points.empty()) return RectI::Zero;
    RectI bounds(points.front(), points.front());
    for (const Point2I point : points) bounds.Union({point, point});
    return bounds;
}

void Util3d::ProcessCells(const RectI& oldRect, const RectI& newRect, const ProcessCellAction& reset,
                          const ProcessCellAction& set) {
    for (int y = oldRect.YMin(); y < oldRect.YMax(); ++y) {
        for (int x = oldRect.XMin(); x < oldRect.XMax(); ++x) {
            if (!newRect.Contains(x, y)) reset(x, y);
        }
    }
    if (!set) return;
    for (int y = newRect.YMin(); y < newRect.YMax(); ++y) {
        for (int x = newRect.XMin(); x < newRect.XMax(); ++x) set(x, y);
    }
}

}  // namespace zarn
