#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "platform/draw/Blend.h"
#include "platform/draw/Fingerprint.h"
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
        const auto [x0, x1, right] = ColumnsAt(x);
        const auto [y0, y1, down] = RowsAt(y);
        const Pixel *upper = Row(y0), *lower = Row(y1);
        return Between(Between(upper[x0], upper[x1], right), Between(lower[x0], lower[x1], right), down);
    }

    /// The two columns or rows that a place lies between, and how near it is to the second, up to 256.
    struct Neighbours {
        int First, Second;
        unsigned Share;
    };
    Neighbours ColumnsAt(float x) const { return Around(x, m_left, m_right); }
    Neighbours RowsAt(float y) const { return Around(y, m_top, m_bottom); }
    const Pixel* Row(int y) const { return m_picture.Row(y); }

 private:
    static Neighbours Around(float place, int least, int most) {
        const float before = std::floor(place -= 0.5f);
        return {std::clamp(static_cast<int>(before), least, most),
                std::clamp(static_cast<int>(before) + 1, least, most),
                static_cast<unsigned>((place - before) * 256)};
    }

    const Picture& m_picture;
    int m_left, m_top, m_right, m_bottom;
};

/// Samples whole rows of a picture that is not turned. They all have the same columns, and a row of the
/// picture that is needed twice in succession is stretched only once.
class RowStretcher {
 public:
    /// For `count` of the places that begin at `x` in each row, after `skipped` others.
    RowStretcher(const Sampler& sampler, float x, float step, int skipped, int count) : m_sampler(sampler) {
        m_columns.reserve(count);
        for (int i = skipped; i < skipped + count; ++i)
            m_columns.push_back(sampler.ColumnsAt(x + step * static_cast<float>(i)));
    }

    void Sample(float y, std::span<Pixel> result) {
        const auto [first, second, share] = m_sampler.RowsAt(y);
        if (m_lower.Number == first && m_upper.Number != first) std::swap(m_upper, m_lower);
        const Pixel *upper = Stretch(m_upper, first), *lower = Stretch(m_lower, second);
        for (std::size_t i = 0; i < result.size(); ++i) result[i] = Between(upper[i], lower[i], share);
    }

 private:
    struct Line {
        int Number = -1;
        std::vector<Pixel> Pixels;
    };

    const Pixel* Stretch(Line& line, int number) const {
        if (std::exchange(line.Number, number) == number) return line.Pixels.data();
        line.Pixels.resize(m_columns.size());
        std::ranges::transform(m_columns, line.Pixels.begin(), [from = m_sampler.Row(number)](auto columns) {
            return Between(from[columns.First], from[columns.Second], columns.Share);
        });
        return line.Pixels.data();
    }

    const Sampler& m_sampler;
    std::vector<Sampler::Neighbours> m_columns;
    Line m_upper, m_lower;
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
    if (!IsNear(outline)) return;
    const std::span<const Area> pieces = PartsToPaint(
        area, Fingerprint(&picture, picture.Stamp(), part, std::span(corners), upright, outline, tintPixel));
    if (pieces.empty()) return;

    const Sampler sampler(picture, part);
    const bool tinted = tintPixel != 0xffffffff, hasEffects = Effects.IsAny();
    const bool inside = part.X >= 0 && part.Y >= 0 && part.X + part.Width <= picture.Width() &&
                        part.Y + part.Height <= picture.Height();
    const bool exact = upright && inside && across.x == part.Width && down.y == part.Height &&
                       part.X == std::floor(part.X) && part.Y == std::floor(part.Y);
    const auto top = static_cast<float>(picture.Height()) - part.Y - part.Height;
    const Vector2 first = Vector2(area.Left, area.Top) + 0.5f - corners[1];

    const auto sampleTurned = [&](float x, float y) {
        const float u = (x * down.y - y * down.x) / extent, v = (across.x * y - across.y * x) / extent;
        const bool isOutside = u < 0 || u >= 1 || v < 0 || v >= 1;
        return isOutside ? 0 : sampler.At(part.X + u * part.Width, top + v * part.Height);
    };
    std::vector<Pixel> line;
    for (const Area& piece : pieces) {
        // Places count from the whole area, so that a piece is rounded just as it would be there.
        const int skipped = piece.Left - area.Left, width = piece.Width();
        std::optional<RowStretcher> stretcher;
        if (upright && !exact) {
            stretcher.emplace(sampler, part.X + first.x / across.x * part.Width, part.Width / across.x,
                              skipped, width);
        }
        // One short loop for each thing that happens to a row: the compiler does many pixels at once in
        // those.
        line.resize(width);
        for (int y = piece.Top; y < piece.Bottom; ++y) {
            const float rowY = first.y + static_cast<float>(y - area.Top);
            if (exact) {
                const Pixel* const from =
                    picture.Row(sampler.Top() + static_cast<int>(rowY)) + sampler.Left();
                std::copy_n(from + static_cast<int>(first.x) + skipped, width, line.begin());
            } else if (stretcher) {
                stretcher->Sample(top + rowY / down.y * part.Height, line);
            } else {
                for (int i = 0; i < width; ++i)
                    line[i] = sampleTurned(first.x + static_cast<float>(skipped + i), rowY);
            }
            if (tinted) {
                for (Pixel& pixel : line) pixel = Multiplied(pixel, tintPixel);
            }
            if (hasEffects) {
                const Pixel rowTint = TintOfRow(y);
                for (Pixel& pixel : line) pixel = WithEffects(pixel, rowTint);
            }
            if (!outline.empty()) {
                CoverRow(outline, area, y);
                for (int i = 0; i < width; ++i) line[i] = Scaled(line[i], CoverageAt(skipped + i));
            }
            Pixel* const row = m_target.Row(y) + piece.Left;
            std::ranges::transform(std::span(row, width), line, row, Over);
        }
    }
}

}  // namespace zarn
