/*
 * Blends shapes, pictures and text into the pixels of a target. A drawing method prepares its
 * colour, maps its points with ToTarget, cuts the area to the clip and asks PartsToPaint where to
 * write; under a KeptLayer the same call notes the stroke's fingerprint. Upright rectangles,
 * rounded corners and glyphs are written straight into rows, while other shapes go through
 * FillOutline, which works out the coverage row by row. Callers count y upwards, the target's rows
 * count downwards.
 */
#include "platform/draw/Painter.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/Blend.h"
#include "platform/draw/KeptLayer.h"
#include "platform/values/Utf16.h"

namespace zarn {

using detail::FillSpan, detail::Over, detail::Scaled, detail::ToFactor;

namespace {

/// Far outside any picture, yet safe to compute with.
constexpr float kFar = 1e6f;

int Rounded(float value) {
    // Cut to the range first, since converting a float that no int can hold is undefined. Halves
    // go up: 2.5 becomes 3 and -2.5 becomes -2. Not a number ends up at -kFar, because fmax then
    // returns its other argument.
    return static_cast<int>(std::floor(std::fmin(std::fmax(value, -kFar), kFar) + 0.5f));
}

/// Adds what lies to the right of the line from `from` to `to` within the row of pixels at `top`. `cells`
/// holds differences: summed up from the left they say how much of each pixel is covered.
void AddEdge(std::vector<float>& cells, float left, float top, Vector2 from, Vector2 to) {
    if (from.y == to.y) return;
    // Edges that go down add and those that go up subtract, so to the right of a closed outline
    // the two cancel out.
    const float direction = from.y < to.y ? 1.0f : -1.0f;
    if (direction < 0) std::swap(from, to);
    const float start = std::max(from.y, top), end = std::min(to.y, top + 1);
    if (start >= end) return;

    const float slope = (to.x - from.x) / (to.y - from.y);
    // The caller gives two cells more than the area is wide, so even an edge held at the right end
    // has a next cell to write to. An edge to the left is held at 0 and still counts for the whole
    // row.
    const float last = static_cast<float>(cells.size()) - 2;
    float x0 = std::clamp(from.x + (start - from.y) * slope - left, 0.0f, last);
    float x1 = std::clamp(from.x + (end - from.y) * slope - left, 0.0f, last);
    if (x0 > x1) std::swap(x0, x1);
    const float height = (end - start) * direction;

    // Each pixel that the line crosses gets its share of the height, and of that what lies right of the line.
    const int first = static_cast<int>(x0), final = static_cast<int>(x1);
    // A line from 0.5 to 1.5 over the full height adds 0.125, 0.75 and 0.125 to three cells.
    // Summed up, the pixels are covered by 0.125, 0.875 and 1.
    for (int cell = first; cell <= final; ++cell) {
        const float in = std::max(x0, static_cast<float>(cell));
        const float out = std::min(x1, static_cast<float>(cell + 1));
        const float share = x1 > x0 ? height * (out - in) / (x1 - x0) : height;
        const float covered = static_cast<float>(cell + 1) - (in + out) / 2;
        cells[cell] += share * covered;
        cells[cell + 1] += share * (1 - covered);
    }
}

}  // namespace

Painter::Painter(Picture& target) : Painter(target, nullptr) {}

Painter::Painter(Picture& target, KeptLayer* layer)
    : m_target(target), m_clip{0, 0, target.Width(), target.Height()}, m_layer(layer) {}

std::span<const PixelArea> Painter::PartsToPaint(const Area& area, Fingerprint stroke) {
    if (area.IsEmpty()) return {};
    // The span needs something to point at, so the area is kept in m_onlyPart until the next
    // stroke.
    if (!m_layer) return {&(m_onlyPart = area), 1};
    if (m_layer->IsNoting()) {
        // The area belongs to the fingerprint, as a stroke may move without leaving its tiles.
        // When painting, Admit does not read the fingerprint, so this work is left out.
        stroke.Add(area);
        if (Effects.IsAny()) AddEffects(stroke);
    }
    return m_layer->Admit(area, stroke);
}

void Painter::SetClip(const Rect& clip) {
    const int height = m_target.Height();
    // Place has no part in this; the clip is in the target's pixels, counted upwards. In a height
    // of 117, a clip from 0 to 60 becomes the rows 57 to 116.
    m_clip = Area{std::max(Rounded(clip.X), 0), std::max(height - Rounded(clip.Y + clip.Height), 0),
                  std::min(Rounded(clip.X + clip.Width), m_target.Width()),
                  std::min(height - Rounded(clip.Y), height)};
}

void Painter::ResetClip() { m_clip = {0, 0, m_target.Width(), m_target.Height()}; }

Vector2 Painter::ToTarget(Vector2 point) const {
    const Vector2 placed = Place(point);
    return {placed.x, static_cast<float>(m_target.Height()) - placed.y};
}

Painter::Area Painter::UprightArea(const Rect& rect) const {
    // The two corners are rounded, not the size, so rectangles that share an edge meet without a
    // gap or an overlap.
    const Vector2 lower = ToTarget({rect.X, rect.Y});
    const Vector2 upper = ToTarget({rect.X + rect.Width, rect.Y + rect.Height});
    return {Rounded(lower.x), Rounded(upper.y), Rounded(upper.x), Rounded(lower.y)};
}

Painter::Area Painter::Clipped(const Area& area) const {
    return {std::max(area.Left, m_clip.Left), std::max(area.Top, m_clip.Top),
            std::min(area.Right, m_clip.Right), std::min(area.Bottom, m_clip.Bottom)};
}

std::array<Vector2, 4> Painter::Corners(const Rect& rect) const {
    const float right = rect.X + rect.Width, top = rect.Y + rect.Height;
    return {ToTarget({rect.X, rect.Y}), ToTarget({rect.X, top}), ToTarget({right, top}),
            ToTarget({right, rect.Y})};
}

void Painter::Clear(const Color& color) {
    // Replaces pixels instead of blending, and pays no heed to the clip, Alpha or Effects.
    const Pixel pixel = ToPixel(color);
    for (const Area& part :
         PartsToPaint({0, 0, m_target.Width(), m_target.Height()}, Fingerprint("Clear", pixel))) {
        for (int y = part.Top; y < part.Bottom; ++y)
            std::fill_n(m_target.Row(y) + part.Left, part.Width(), pixel);
    }
}

void Painter::FillRect(const Rect& rect, const Color& color) {
    const Pixel pixel = Prepared(color);
    // Returning before PartsToPaint keeps a stroke that paints nothing out of the tiles'
    // fingerprints.
    if (pixel == 0) return;
    if (!Place.IsUpright()) return FillOutline(Corners(rect), pixel);
    for (const Area& part : PartsToPaint(Clipped(UprightArea(rect)), Fingerprint("Rect", pixel))) {
        for (int y = part.Top; y < part.Bottom; ++y) {
            Pixel* const row = m_target.Row(y);
            FillSpan(row + part.Left, row + part.Right, InRow(pixel, y));
        }
    }
}

void Painter::FillRoundedRect(const Rect& rect, float radius, const Color& color) {
    // Opposite corners may meet but not overlap: a rectangle of 100 by 20 gets a radius of 10 at
    // most.
    radius = std::min({radius, rect.Width / 2, rect.Height / 2});
    if (radius <= 0) return FillRect(rect, color);
    const Pixel prepared = Prepared(color);
    if (prepared == 0) return;
    if (!KeepsCircles()) {
        m_points.clear();
        AddRoundedOutline(rect, radius);
        return FillOutline(m_points, prepared);
    }

    const Area whole = UprightArea(rect);
    radius *= Place.Up.y;
    // The whole shape goes into the fingerprint, since the clipped area alone does not tell where
    // the corners lie.
    for (const Area& part : PartsToPaint(Clipped(whole), Fingerprint("Rounded", whole, radius, prepared)))
        FillRounded(whole, part, radius, prepared);
}

void Painter::FillRounded(const Area& whole, const Area& area, float radius, Pixel color) {
    for (int y = area.Top; y < area.Bottom; ++y) {
        Pixel* row = m_target.Row(y);
        const Pixel pixel = InRow(color, y);
        const float fromEdge = static_cast<float>(std::min(y - whole.Top, whole.Bottom - 1 - y)) + 0.5f;
        const float up = radius - fromEdge;  // how far the row lies beyond the centres of the corners
        if (up <= 0) {
            FillSpan(row + area.Left, row + area.Right, pixel);
            continue;
        }
        const auto blendEdge = [&](int from, int to) {
            for (int x = std::max(from, area.Left); x < std::min(to, area.Right); ++x) {
                const float aside =
                    radius - static_cast<float>(std::min(x - whole.Left, whole.Right - 1 - x)) - 0.5f;
                // The edge fades over one pixel: a centre that lies right on the arc is covered by
                // half, and one half a pixel further in is covered fully.
                const float inside = aside <= 0 ? 1 : radius - std::sqrt(aside * aside + up * up) + 0.5f;
                if (inside <= 0) continue;
                row[x] = Over(row[x], Scaled(pixel, static_cast<unsigned>(std::min(inside, 1.0f) * 256)));
            }
        };
        // Only the pixels that the arc may touch are looked at one by one.
        const int corner = static_cast<int>(std::ceil(radius - detail::HalfChord(radius - 0.5f, up)));
        const int outside =
            static_cast<int>(std::max(radius - 0.5f - detail::HalfChord(radius + 0.5f, up), 0.0f));
        // Both ends stop at the middle of a narrow shape, since a pixel that both blended would
        // get the colour twice.
        const int left = std::min(whole.Left + corner, (whole.Left + whole.Right) / 2);
        const int right = std::max(whole.Right - corner, left);
        blendEdge(whole.Left + outside, left);
        if (std::max(left, area.Left) < std::min(right, area.Right)) {
            FillSpan(row + std::max(left, area.Left), row + std::min(right, area.Right), pixel);
        }
        blendEdge(right, whole.Right - outside);
    }
}

void Painter::FillCircle(Vector2 center, float radius, const Color& color) {
    FillRoundedRect({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, radius, color);
}

// The result is a view of m_points and lasts until these are filled again.
std::span<const Vector2> Painter::Placed(std::span<const Vector2> points) {
    m_points.clear();
    for (const Vector2 point : points) m_points.push_back(ToTarget(point));
    return m_points;
}

void Painter::FillPolygon(std::span<const Vector2> points, const Color& color) {
    FillOutline(Placed(points), Prepared(color));
}

void Painter::DrawLine(Vector2 from, Vector2 to, float width, const Color& color) {
    const float length = glm::length(to - from);
    // Without a length there is no direction, and the division below would be by zero.
    if (length == 0) return;
    // From (0, 0) to (10, 0) at a width of 2, aside is (0, 1), which gives a rectangle from -1 to
    // 1 in height with flat ends.
    const Vector2 along = (to - from) / length * (width / 2), aside{-along.y, along.x};
    FillPolygon(std::array{from + aside, to + aside, to - aside, from - aside}, color);
}

bool Painter::IsNear(std::span<const Vector2> points) {
    // Comparisons with not a number are false, so such points fail here too and FillOutline drops
    // the shape.
    return std::ranges::all_of(
        points, [](Vector2 point) { return std::abs(point.x) < kFar && std::abs(point.y) < kFar; });
}

Painter::Area Painter::AreaAround(std::span<const Vector2> points) const {
    Vector2 low(kFar), high(-kFar);
    for (const Vector2 point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    low = glm::max(glm::floor(low), Vector2(-kFar));
    high = glm::min(glm::ceil(high), Vector2(kFar));
    return Clipped({static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(high.x),
                    static_cast<int>(high.y)});
}

void Painter::CoverRow(std::span<const Vector2> points, const Area& area, int y) {
    m_coverage.assign(area.Right - area.Left + 2, 0.0f);
    for (std::size_t i = 0; i < points.size(); ++i) {
        AddEdge(m_coverage, static_cast<float>(area.Left), static_cast<float>(y), points[i],
                points[(i + 1) % points.size()]);
    }
    float sum = 0;
    for (float& cell : m_coverage) {
        sum += cell;
        // The sign depends on which way round the points go, so only the size counts. Overlapping
        // turns may sum up to more than 1.
        cell = std::min(std::abs(sum), 1.0f);
    }
}

void Painter::FillOutline(std::span<const Vector2> points, Pixel color) {
    if (points.size() < 3 || color == 0 || !IsNear(points)) return;
    const Area area = AreaAround(points);
    for (const Area& part : PartsToPaint(area, Fingerprint("Outline", points, color))) {
        for (int y = part.Top; y < part.Bottom; ++y) {
            // Computed for the whole area even if the part is small, so that a partial repaint
            // gets the same sums as a full one.
            CoverRow(points, area, y);
            Pixel* row = m_target.Row(y);
            const Pixel pixel = InRow(color, y);
            for (int x = part.Left; x < part.Right; ++x) {
                const unsigned factor = CoverageAt(x - area.Left);
                if (factor > 0) row[x] = Over(row[x], Scaled(pixel, factor));
            }
        }
    }
}

void Painter::DrawText(std::string_view text, Vector2 start, float size, const Color& color, bool bold) {
    Font& font = bold ? Font::Bold() : Font::Regular();
    while (!text.empty()) {
        // Takes the character off the front of the text, which is what ends the loop.
        const char32_t character = TakeCodePoint(text);
        DrawCharacter(font, character, start, size, color);
        start.x += font.Advance(character, size);
    }
}

void Painter::DrawCharacter(Font& font, char32_t character, Vector2 start, float size, const Color& color) {
    const float scale = glm::length(Place.Up);
    const int pixelSize = Rounded(size * scale);
    if (pixelSize <= 0) return;
    if (Place.IsUpright()) {
        const Vector2 pen = ToTarget(start);
        if (!(std::abs(pen.x) < kFar && std::abs(pen.y) < kFar)) return;
        // The pen is rounded to quarters of a pixel: 10.3 gives 41, which is pixel 10 and quarter
        // 1. Flooring and shifting keep this right to the left of 0, where -0.3 gives -1, which is
        // pixel -1 and quarter 3.
        const int quarters = static_cast<int>(std::floor(pen.x * 4 + 0.5f));
        DrawGlyph(font.GetGlyph(character, pixelSize, quarters & 3), quarters >> 2, Rounded(pen.y),
                  Prepared(color));
        return;
    }
    const Glyph& glyph = font.GetGlyph(character, pixelSize);
    if (glyph.Coverage.empty()) return;
    Picture picture(glyph.Width, glyph.Height);
    // The factor copies the coverage into all four bytes, so 0x80 becomes 0x80808080, a white that
    // DrawPicture can tint.
    std::ranges::transform(glyph.Coverage, picture.Row(0),
                           [](unsigned covered) { return covered * 0x01010101u; });
    // The glyph was rendered at the scaled size. Dividing by the scale goes back to the caller's
    // units, as DrawPicture applies Place once more.
    const auto place = [&](int pixels) { return static_cast<float>(pixels) / scale; };
    DrawPicture(picture,
                {start.x + place(glyph.Left), start.y + place(glyph.Top - glyph.Height), place(glyph.Width),
                 place(glyph.Height)},
                color);
}

void Painter::DrawGlyph(const Glyph& glyph, int left, int baseLine, Pixel color) {
    left += glyph.Left;
    const int top = baseLine - glyph.Top;
    const Area area = Clipped({left, top, left + glyph.Width, top + glyph.Height});
    // A font keeps its glyphs for good.
    for (const Area& part : PartsToPaint(area, Fingerprint(&glyph, left, top, color))) {
        for (int y = part.Top; y < part.Bottom; ++y) {
            // Moved back by left, so that the target's x can index the glyph's row directly: x
            // equal to left reads its first byte.
            const std::uint8_t* covered = glyph.Coverage.data() + (y - top) * glyph.Width - left;
            Pixel* row = m_target.Row(y);
            const Pixel pixel = InRow(color, y);
            for (int x = part.Left; x < part.Right; ++x)
                row[x] = Over(row[x], Scaled(pixel, ToFactor(covered[x])));
        }
    }
}

}  // namespace zarn
