/*
 * Boxes are kept as a centre and half sizes and are built, grown, turned and met by rays here, as
 * planes are. Distances along a ray count in lengths of its direction, and an empty optional means
 * that it meets nothing.
 */
#include "platform/math/Geometry.h"

#include <algorithm>
#include <limits>

namespace zarn {

Bounds Bounds::Around(std::span<const Vector3> points) {
    if (points.empty()) return {};
    Vector3 min = points.front(), max = min;
    for (const Vector3& point : points) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Between(min, max);
}

bool Bounds::Contains(Vector3 point) const {
    return glm::all(glm::lessThanEqual(glm::abs(point - Center), Extents));
}

void Bounds::Encapsulate(const Bounds& other) {
    Encapsulate(other.Min());
    Encapsulate(other.Max());
}

Bounds Bounds::Transformed(const Matrix& matrix) const {
    Vector3 extents(0);
    // Each column is where an axis of the box goes; absolute values add up its reach whatever the
    // sign. Half sizes of 2 and 1, turned a quarter about z, become 1 and 2.
    for (int axis = 0; axis < 3; ++axis) extents += glm::abs(Vector3(matrix[axis])) * Extents[axis];
    return {Vector3(matrix * Vector4(Center, 1)), extents};
}

std::optional<float> Bounds::Intersect(const Ray& ray) const {
    // The ray is inside the box where its stretches between all three pairs of sides overlap.
    // Starting at 0 drops what lies behind: a box from -4 to -2 leaves at -2, before it enters.
    float enter = 0, leave = std::numeric_limits<float>::infinity();
    const Vector3 min = Min(), max = Max();
    for (int axis = 0; axis < 3; ++axis) {
        const float origin = ray.Origin[axis], direction = ray.Direction[axis];
        // A ray along the sides never crosses them, so it only has to begin between them.
        if (direction == 0) {
            if (origin < min[axis] || origin > max[axis]) return std::nullopt;
            continue;
        }
        const float one = (min[axis] - origin) / direction, other = (max[axis] - origin) / direction;
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<float> Plane::Intersect(const Ray& ray) const {
    const float along = glm::dot(ray.Direction, Normal);
    if (along == 0) return std::nullopt;
    const float distance = -DistanceTo(ray.Origin) / along;
    // From height 3 straight down to the ground this is -3 / -1 = 3. A ray that begins on the
    // plane gets none.
    return distance > 0 ? std::optional(distance) : std::nullopt;
}

}  // namespace zarn
