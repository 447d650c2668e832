#pragma once
#include <optional>
#include <span>

#include "platform/math/Math.h"

namespace zarn {

/// A box along the axes of the world.
struct Bounds {
    Vector3 Center{0}, Extents{0};  // half of its size

    static Bounds Between(Vector3 one, Vector3 other) {
        return {(one + other) * 0.5f, glm::abs(other - one) * 0.5f};
    }
    /// The smallest box around the points; an empty one at the origin without any.
    static Bounds Around(std::span<const Vector3> points);

    Vector3 Min() const { return Center - Extents; }
    Vector3 Max() const { return Center + Extents; }
    Vector3 Size() const { return Extents * 2.0f; }

    bool Contains(Vector3 point) const;
    void Encapsulate(Vector3 point) { *this = Between(glm::min(Min(), point), glm::max(Max(), point)); }
    void Encapsulate(const Bounds& other);
    Vector3 ClosestPoint(Vector3 point) const { return glm::clamp(point, Min(), Max()); }
    /// The box around this one once a matrix has moved and turned it.
    Bounds Transformed(const Matrix& matrix) const;
    /// How far along the ray it enters the box; 0 when it begins inside.
    std::optional<float> Intersect(const Ray& ray) const;

    friend bool operator==(const Bounds&, const Bounds&) = default;
};

/// All points whose product with the normal is -Distance.
struct Plane {
    Vector3 Normal{kUp};
    float Distance = 0;

    float DistanceTo(Vector3 point) const { return glm::dot(Normal, point) + Distance; }
    /// How far along the ray it meets the plane; none when it runs beside or away from it.
    std::optional<float> Intersect(const Ray& ray) const;
};

}  // namespace zarn
