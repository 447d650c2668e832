#pragma once
#include <string>

#include "core/geometry/Points.h"
#include "platform/math/Math.h"

namespace zarn {

/// A rectangle of cells or pixels, without the column XMax and the row YMax. Its size may be zero or
/// negative.
class RectI {
 public:
    static const RectI Zero;

    constexpr RectI() = default;
    constexpr RectI(int xMin, int yMin, int width, int height)
        : m_xMin(xMin), m_yMin(yMin), m_width(width), m_height(height) {}
    /// Between two corners in any order; the larger one lies outside.
    constexpr RectI(Point2I p1, Point2I p2)
        : RectI(MinMaxRect(std::min(p1.X, p2.X), std::min(p1.Y, p2.Y), std::max(p1.X, p2.X),
                           std::max(p1.Y, p2.Y))) {}
    static constexpr RectI MinMaxRect(int xMin, int yMin, int xMax, int yMax) {
        return {xMin, yMin, xMax - xMin, yMax - yMin};
    }

    constexpr int XMin() const { return m_xMin; }
    constexpr int YMin() const { return m_yMin; }
    constexpr int XMax() const { return m_xMin + m_width; }
    constexpr int YMax() const { return m_yMin + m_height; }
    constexpr int Width() const { return m_width; }
    constexpr int Height() const { return m_height; }
    constexpr Point2I Center() const { return {m_xMin + m_width / 2, m_yMin + m_height / 2}; }
    float Diagonal() const;
    constexpr int DiagonalSqr() const { return m_width * m_width + m_height * m_height; }

    // An edge moves alone; the centre moves all of them.

    constexpr void SetXMin(int value) { *this = MinMaxRect(value, YMin(), XMax(), YMax()); }
    constexpr void SetYMin(int value) { *this = MinMaxRect(XMin(), value, XMax(), YMax()); }
    constexpr void SetXMax(int value) { m_width = value - m_xMin; }
    constexpr void SetYMax(int value) { m_height = value - m_yMin; }
    constexpr void SetWidth(int value) { m_width = value; }
    constexpr void SetHeight(int value) { m_height = value; }
    constexpr void SetCenter(Point2I value) {
        m_xMin = value.X - m_width / 2;
        m_yMin = value.Y - m_height / 2;
    }

    constexpr bool Contains(int x, int y) const {
        return x >= XMin() && x < XMax() && y >= YMin() && y < YMax();
    }
    constexpr bool Contains(Point2I point) const { return Contains(point.X, point.Y); }
    bool Contains(Vector2 point) const;
    bool Contains(Vector3 point) const { return Contains(Vector2(point)); }
    constexpr bool Contains(const RectI& rect) const {
        return rect.XMin() >= XMin() && rect.XMax() <= XMax() && rect.YMin() >= YMin() &&
               rect.YMax() <= YMax();
    }
    /// Also when the two only touch.
    constexpr bool Intersects(const RectI& rect) const {
        return rect.XMax() >= XMin() && XMax() >= rect.XMin() && rect.YMax() >= YMin() &&
               YMax() >= rect.YMin();
    }
    bool NearCenter(Vector2 point, int maxDistance) const;

    /// Grows to hold the other one too.
    constexpr void Union(const RectI& rect) {
        *this = MinMaxRect(std::min(XMin(), rect.XMin()), std::min(YMin(), rect.YMin()),
                           std::max(XMax(), rect.XMax()), std::max(YMax(), rect.YMax()));
    }
    constexpr void Inflate(int inflator) {
        *this = {m_xMin - inflator, m_yMin - inflator, m_width + 2 * inflator, m_height + 2 * inflator};
    }
    /// The nearest cell inside.
    constexpr Point2I EnsureWithinRect(Point2I point) const {
        const auto within = [](int value, int min, int max) {
            return value < min ? min : value < max ? value : max - 1;
        };
        return {within(point.X, XMin(), XMax()), within(point.Y, YMin(), YMax())};
    }
    /// What the two have in common; the size is not positive when that is nothing.
    constexpr RectI EnsureWithinRect(const RectI& rect) const {
        return MinMaxRect(std::max(XMin(), rect.XMin()), std::max(YMin(), rect.YMin()),
                          std::min(XMax(), rect.XMax()), std::min(YMax(), rect.YMax()));
    }

    friend constexpr bool operator==(const RectI&, const RectI&) = default;
    constexpr int GetHashCode() const { return m_xMin ^ (m_width << 2) ^ (m_yMin >> 2) ^ (m_height >> 1); }
    std::string ToString() const;

 private:
    int m_xMin = 0, m_yMin = 0, m_width = 0, m_height = 0;
};
inline constexpr RectI RectI::Zero;

}  // namespace zarn

template <>
struct std::hash<zarn::RectI> {
    std::size_t operator()(const zarn::RectI& rect) const { return rect.GetHashCode(); }
};
