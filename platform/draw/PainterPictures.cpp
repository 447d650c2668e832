#include <algorithm>
#include <cmath>

#include "platform/draw/Blend.h"
#include "platform/draw/Painter.h"

namespace zarn {
namespace {

using detail::Between, detail::Multiplied, detail::Over, detail::Scaled;

/// Reads a part of a picture between its pixels, and never beyond the part: neighbours in an atlas must not
/// shine through at the edges.
class Sampler {
 public:
    Sampler(const Picture& picture, const Rect& part)
        : m_picture(picture),
          m_left(std::clamp(static_cast<int>(part.X), 0, picture.Width() - 1)),
          m_top(
              std::clamp(picture.Height() - static_cast<int>(part.Y + part.Height), 0, picture.Height() - 1)),
          m_right(std::clamp(static_cast<int>(part.X + part.Width) - 1, m_left, picture.Width() - 1)),
          m_bottom(std::clamp(picture.Height() - static_cast<int>(part.Y) - 1, m_top, picture.Height() - 1)) {
    }

    int Left() const { return m_left; }
    int Top() const { return m_top; }

    /// Places are counted from the upper left corner of the picture.
    Pixel At(float x, float y) const {
        const float column = std::floor(x -= 0.5f), line = std::floor(y -= 0.5f);
        const auto right = static_cast<unsigned>((x - column) * 256);
        const auto down = static_cast<unsigned>((y - line) * 256);
        const int x0 = std::clamp(static_cast<int>(column), m_left, m_right);
        const int x1 = std::clamp(static_cast<int>(column) + 1, m_left, m_right);
        const Pixel* upper = m_picture.Row(std::clamp(static_cast<int>(line), m_top, m_bottom));
        const Pixel* lower = m_picture.Row(std::clamp(static_cast<int>(line) + 1, m_top, m_bottom));
        return Between(Between(upper[x0], upper[x1], right), Between(lower[x0], lower[x1], right), down);
    }

 private:
    const Picture& m_picture;
    int m_left, m_top, m_right, m_bottom;
};

}  // namespace

void Painter::DrawPart(const Picture& picture, const Rect& part, const Rect& rect, const Color& tint,
                       std::span<const Vector2> within) {
    const Pixel tintPixel = Prepared(tint);
    if (tintPixel == 0 || picture.Width() == 0 || picture.Height() == 0) return;
    if (part.Width <= 0 || part.Height <= 0) return;

    // The corners in the target, and from them where each pixel comes from.
    const bool upright = Place.IsUpright();
    std::array<Vector2, 4> corners = Corners(rect);
    if (upright) {
        const Area whole = UprightArea(rect);
        const auto left = static_cast<float>(whole.Left), right = static_cast<float>(whole.Right);
        const auto top = static_cast<float>(whole.Top), bottom = static_cast<float>(whole.Bottom);
        corners = {Vector2{left, bottom}, Vector2{left, top}, Vector2{right, top}, Vector2{right, bottom}};
    }
    const Vector2 across = corners[2] - corners[1], down = corners[0] - corners[1];
    const float extent = across.x * down.y - across.y * down.x;
    if (!(std::abs(extent) >= 1e-3f)) return;

    if (part.Width >= 2 * glm::length(across) && part.Height >= 2 * glm::length(down)) {
        const Rect half{part.X / 2, part.Y / 2, part.Width / 2, part.Height / 2};
        return DrawPart(picture.Half(), half, rect, tint, within);
    }

    const std::span<const Vector2> outline = Placed(within);
    const Area area = AreaAround(corners);
    if (area.IsEmpty() || !IsNear(outline)) return;

    const Sampler sampler(picture, part);
    const bool tinted = tintPixel != 0xffffffff, hasEffects = Effects.IsAny();
    const bool inside = part.X >= 0 && part.Y >= 0 && part.X + part.Width <= picture.Width() &&
                        part.Y + part.Height <= picture.Height();
    const bool exact = upright && inside && across.x == part.Width && down.y == part.Height &&
                       part.X == std::floor(part.X) && part.Y == std::floor(part.Y);
    const auto top = static_cast<float>(picture.Height()) - part.Y - part.Height;
    for (int y = area.Top; y < area.Bottom; ++y) {
        Pixel* row = m_target.Row(y);
        if (!outline.empty()) CoverRow(outline, area, y);
        const Pixel rowTint = hasEffects ? TintOfRow(y) : 0;
        const auto blend = [&](int x, Pixel pixel) {
            if (tinted) pixel = Multiplied(pixel, tintPixel);
            if (hasEffects) pixel = WithEffects(pixel, rowTint);
            if (!outline.empty()) pixel = Scaled(pixel, CoverageAt(x - area.Left));
            row[x] = Over(row[x], pixel);
        };
        if (exact) {
            const Pixel* from = picture.Row(sampler.Top() + y - static_cast<int>(corners[1].y)) +
                                sampler.Left() - static_cast<int>(corners[1].x);
            for (int x = area.Left; x < area.Right; ++x) blend(x, from[x]);
            continue;
        }
        for (int x = area.Left; x < area.Right; ++x) {
            const Vector2 point =
                Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - corners[1];
            const float u = (point.x * down.y - point.y * down.x) / extent;
            const float v = (across.x * point.y - across.y * point.x) / extent;
            if (u < 0 || u >= 1 || v < 0 || v >= 1) continue;
            blend(x, sampler.At(part.X + u * part.Width, top + v * part.Height));
        }
    }
}

}  // namespace zarn
