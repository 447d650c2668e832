/*
 * Gives integer points and rectangles their text forms, and measures rectangles against float
 * points.
 */
#include <fmt/format.h>

#include <cmath>

#include "core/geometry/RectI.h"

namespace zarn {

std::string Point2I::ToString() const { return fmt::format("({}, {})", X, Y); }

std::string Point3I::ToString() const { return fmt::format("({}, {}, {})", X, Y, Z); }

float RectI::Diagonal() const { return static_cast<float>(std::sqrt(static_cast<double>(DiagonalSqr()))); }

// The lower edges belong to the rectangle and the upper ones do not, so neighbours share no point.
bool RectI::Contains(Vector2 point) const {
    return point.x >= static_cast<float>(XMin()) && point.x < static_cast<float>(XMax()) &&
           point.y >= static_cast<float>(YMin()) && point.y < static_cast<float>(YMax());
}

bool RectI::NearCenter(Vector2 point, int maxDistance) const {
    const Vector2 offset = Vector2(Center().X, Center().Y) - point;
    // Comparing squares saves the root; a point exactly at maxDistance is not near.
    return glm::dot(offset, offset) < static_cast<float>(maxDistance * maxDistance);
}

std::string RectI::ToString() const {
    return fmt::format("({}, {}, {}, {})", m_xMin, m_yMin, m_width, m_height);
}

}  // namespace zarn
