/*
 * Paints the rim of a rounded rectangle. DrawBorder hands a rim as wide as half the shape to
 * FillRoundedRect and otherwise takes one of two ways. Where circles stay circles, FillBorder
 * works out pixels from their distance to the edge, once for each part that PartsToPaint returns.
 * Under other placements, FillTurnedBorder collects both edges in the shared m_points and fills
 * them as one outline.
 */
#include <algorithm>
#include <cmath>

#include "platform/draw/Blend.h"
#include "platform/draw/Fingerprint.h"
#include "platform/draw/Painter.h"

namespace zarn {

using detail::FillSpan, detail::Over, detail::Scaled;

void Painter::AddRoundedOutline(const Rect& rect, float radius) {
    constexpr int kSteps = 8;  // in a quarter of a circle
    for (int i = 0; i < 4 * (kSteps + 1); ++i) {
        const int quarter = i / (kSteps + 1);
        // Taking away `quarter` lets neighbouring corners share an angle: i = 8 and i = 9 both
        // give 90 degrees, one around the right centre, one around the left. The step between them
        // is the straight side.
        const float angle = static_cast<float>(i - quarter) * 90 / kSteps * kDegreesToRadians;
        const bool right = quarter == 0 || quarter == 3, top = quarter < 2;
        m_points.push_back(
            ToTarget({rect.X + (right ? rect.Width - radius : radius) + std::cos(angle) * radius,
                      rect.Y + (top ? rect.Height - radius : radius) + std::sin(angle) * radius}));
    }
}

void Painter::FillTurnedBorder(const Rect& rect, float radius, float width, Pixel color) {
    // One outline: around the outside, and back around the inside.
    m_points.clear();
    AddRoundedOutline(rect, radius);
    m_points.push_back(m_points.front());
    const auto inside = std::ssize(m_points);
    AddRoundedOutline({rect.X + width, rect.Y + width, rect.Width - 2 * width, rect.Height - 2 * width},
                      std::max(radius - width, 0.0f));
    m_points.push_back(m_points[inside]);
    // The inner ring runs the opposite way, and the seam is walked there and back, so both rings
    // make one outline that does not cross itself.
    std::reverse(m_points.begin() + inside, m_points.end());
    FillOutline(m_points, color);
}

void Painter::DrawBorder(const Rect& rect, float radius, float width, const Color& color) {
    const float most = std::min(rect.Width, rect.Height) / 2;
    if (width >= most) return FillRoundedRect(rect, radius, color);
    const Pixel prepared = Prepared(color);
    if (prepared == 0) return;
    radius = std::clamp(radius, 0.0f, most);
    if (!KeepsCircles()) return FillTurnedBorder(rect, radius, width, prepared);

    const Area whole = UprightArea(rect);
    radius *= Place.Up.y;
    // Whole pixels keep straight sides sharp: 1.4 at scale 2 is 2.8 and becomes 3.
    width = std::max(std::round(width * Place.Up.y), 1.0f);
    for (const Area& part :
         PartsToPaint(Clipped(whole), Fingerprint("Border", whole, radius, width, prepared)))
        FillBorder(whole, part, radius, width, prepared);
}

void Painter::FillBorder(const Area& whole, const Area& area, float radius, float width, Pixel color) {
    const int corner = static_cast<int>(std::ceil(std::max(radius, width)));
    const int left = std::min(whole.Left + corner, (whole.Left + whole.Right) / 2);
    const int right = std::max(whole.Right - corner, left);
    for (int y = area.Top; y < area.Bottom; ++y) {
        Pixel* row = m_target.Row(y);
        const Pixel pixel = InRow(color, y);
        const float down = static_cast<float>(std::min(y - whole.Top, whole.Bottom - 1 - y)) + 0.5f;
        const auto blendSide = [&](int from, int to) {
            for (int x = std::max(from, area.Left); x < std::min(to, area.Right); ++x) {
                const float across = static_cast<float>(std::min(x - whole.Left, whole.Right - 1 - x)) + 0.5f;
                const float depth = across < radius && down < radius
                                        ? radius - glm::length(Vector2(radius - across, radius - down))
                                        : std::min(across, down);
                // The line softens over a pixel at either edge: with width 2, depths 0.5 and 1.5
                // give 1, 2.5 gives 0, and 0.2 on an arc gives 0.7.
                const float covered = std::min({depth + 0.5f, width - depth + 0.5f, 1.0f});
                if (covered > 0) row[x] = Over(row[x], Scaled(pixel, static_cast<unsigned>(covered * 256)));
            }
        };
        // Only the pixels that the line may touch are looked at one by one.
        const float up = std::max(radius - down, 0.0f);
        const float hollow = detail::HalfChord(radius - width - 0.5f, up);
        // In a middle row with radius 6 and width 2, `hollow` is 3.5 and `inner` 3, so three
        // columns are looked at instead of six.
        const int inner = hollow > 0 ? static_cast<int>(std::ceil(radius - hollow)) : corner;
        const int outer =
            static_cast<int>(std::max(radius - 0.5f - detail::HalfChord(radius + 0.5f, up), 0.0f));
        blendSide(whole.Left + outer, std::min(whole.Left + inner, left));
        // These are the rows of the upper and lower sides: with width 2, `down` is 0.5 or 1.5. The
        // corners end where this span begins, since a translucent pixel painted twice would come
        // out too strong.
        if (down < width && std::max(left, area.Left) < std::min(right, area.Right)) {
            FillSpan(row + std::max(left, area.Left), row + std::min(right, area.Right), pixel);
        }
        blendSide(std::max(whole.Right - inner, right), whole.Right - outer);
    }
}

}  // namespace zarn
