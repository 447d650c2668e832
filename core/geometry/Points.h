#pragma once
#include <algorithm>
#include <functional>
#include <string>

#include "platform/values/Integers.h"

namespace zarn {

/// A point or a cell of whole numbers; they wrap around.
struct Point2I {
    int X = 0, Y = 0;

    static const Point2I Zero, One;

    friend constexpr Point2I operator+(Point2I a, Point2I b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Point2I operator-(Point2I a, Point2I b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Point2I operator-(Point2I a) { return Point2I() - a; }
    friend constexpr Point2I operator*(Point2I a, int d) { return {a.X * d, a.Y * d}; }
    friend constexpr Point2I operator*(int d, Point2I a) { return a * d; }
    friend constexpr Point2I operator/(Point2I a, int d) { return {Div(a.X, d), Div(a.Y, d)}; }
    friend constexpr bool operator==(Point2I, Point2I) = default;

    static constexpr int DistanceSqr(Point2I a, Point2I b) {
        const Point2I d = a - b;
        return d.X * d.X + d.Y * d.Y;
    }
    static constexpr Point2I Min(Point2I a, Point2I b) { return {std::min(a.X, b.X), std::min(a.Y, b.Y)}; }
    static constexpr Point2I Max(Point2I a, Point2I b) { return {std::max(a.X, b.X), std::max(a.Y, b.Y)}; }

    constexpr int GetHashCode() const { return X ^ (Y << 2); }
    std::string ToString() const;
};
inline constexpr Point2I Point2I::Zero{0, 0}, Point2I::One{1, 1};

struct Point3I {
    int X = 0, Y = 0, Z = 0;

    static const Point3I Zero, One;

    friend constexpr Point3I operator+(Point3I a, Point3I b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr Point3I operator-(Point3I a, Point3I b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr Point3I operator-(Point3I a) { return Point3I() - a; }
    friend constexpr Point3I operator*(Point3I a, int d) { return {a.X * d, a.Y * d, a.Z * d}; }
    friend constexpr Point3I operator*(int d, Point3I a) { return a * d; }
    friend constexpr Point3I operator/(Point3I a, int d) { return {Div(a.X, d), Div(a.Y, d), Div(a.Z, d)}; }
    friend constexpr bool operator==(Point3I, Point3I) = default;

    static constexpr int DistanceSqr(Point3I a, Point3I b) {
        const Point3I d = a - b;
        return d.X * d.X + d.Y * d.Y + d.Z * d.Z;
    }
    static constexpr Point3I Min(Point3I a, Point3I b) {
        return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)};
    }
    static constexpr Point3I Max(Point3I a, Point3I b) {
        return {std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z)};
    }

    constexpr int GetHashCode() const { return X ^ (Y << 2) ^ (Z >> 2); }
    std::string ToString() const;
};
inline constexpr Point3I Point3I::Zero{0, 0, 0}, Point3I::One{1, 1, 1};

}  // namespace zarn

template <>
struct std::hash<zarn::Point2I> {
    std::size_t operator()(zarn::Point2I point) const { return point.GetHashCode(); }
};
template <>
struct std::hash<zarn::Point3I> {
    std::size_t operator()(zarn::Point3I point) const { return point.GetHashCode(); }
};
