#pragma once
#include <functional>
#include <span>

#include "core/geometry/RectI.h"
#include "platform/math/Geometry.h"

/// Geometry of the battlefield. Its ground is the plane of x and z, so a point (x, y) lies at (x, 0, y).
namespace zarn::Util3d {

inline constexpr float GRAVITATION = 0.015f;
inline const Plane PlaneUp;

/// From 0 up to, but without, 360.
constexpr int NormalizeAngle360(int angle) { return (angle % 360 + 360) % 360; }
float NormalizeAngle360(float angle);
/// In degrees, from -180 to 180, between the shadows of the two on the plane across the axis.
float AngleAroundAxis(Vector3 dirA, Vector3 dirB, Vector3 axis);

inline Vector2 Vector3To2(Vector3 v) { return {v.x, v.z}; }
inline Vector3 Vector2To3(float x, float y) { return {x, 0, y}; }
inline Vector3 Vector2To3(Vector2 v) { return Vector2To3(v.x, v.y); }
template <class Vector>
Vector CenterPoint(Vector p0, Vector p1) {
    return (p0 + p1) * 0.5f;
}

/// Whether all components of two vectors or rotations differ by less than epsilon.
template <class Vector>
bool IsVectorEqual(const Vector& one, const Vector& other, float epsilon) {
    for (int i = 0; i < Vector::length(); ++i) {
        if (!(std::abs(one[i] - other[i]) < epsilon)) return false;
    }
    return true;
}
bool IsBoundsEqual(const Bounds& one, const Bounds& other);

/// The edges are outside.
bool PointInTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point);
bool PointInPolygon(Vector2 point, std::span<const Vector2> polygon);

/// Each edge goes to the nearest whole number, halves to the even one.
RectI RectToRecti(const Rect& rect);
/// Between two corners in any order.
Rect NormalizedRect(Vector2 one, Vector2 other);
inline Bounds CalculateBounds(std::span<const Vector3> points) { return Bounds::Around(points); }
RectI CalculateBounds(std::span<const Point2I> points);

using ProcessCellAction = std::function<void(int x, int y)>;
/// For a rectangle that has moved: resets the cells that it has left, then sets all that it covers, row by
/// row.
void ProcessCells(const RectI& oldRect, const RectI& newRect, const ProcessCellAction& reset,
                  const ProcessCellAction& set = nullptr);

}  // namespace zarn::Util3d
