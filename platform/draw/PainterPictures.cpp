#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "platform/draw/Blend.h"
#include "platform/draw/Fingerprint.h"
#include "platform/draw/Painter.h"

namespace zarn {
namespace {

using detail::Between, detail::Scaled;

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
        std::copy_n(upper, result.size(), result.begin());
        detail::MixRow(result, lower, share);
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

/// A part of a picture as it lies in the target, row by row.
class PlacedPart {
 public:
    /// `corners` are those of the whole part, from the lower left one clockwise; `area` is what can be seen.
    PlacedPart(const Picture& picture, const Rect& part, std::span<const Vector2, 4> corners, bool isUpright,
               const PixelArea& area)
        : m_picture(picture),
          m_part(part),
          m_sampler(picture, part),
          m_across(corners[2] - corners[1]),
          m_down(corners[0] - corners[1]),
          m_first(Vector2(area.Left, area.Top) + 0.5f - corners[1]),
          m_area(area),
          m_isUpright(isUpright) {
        const bool isInside = part.X >= 0 && part.Y >= 0 && part.X + part.Width <= picture.Width() &&
                              part.Y + part.Height <= picture.Height();
        m_isExact = isUpright && isInside && m_across.x == part.Width && m_down.y == part.Height &&
                    part.X == std::floor(part.X) && part.Y == std::floor(part.Y);
    }

    /// The rows to read next are those of a piece of the area. Places still count from the whole area, so
    /// that a piece is rounded just as it would be there.
    void Begin(const PixelArea& piece) {
        m_skipped = piece.Left - m_area.Left;
        if (m_isUpright && !m_isExact) {
            m_stretcher.emplace(m_sampler, m_part.X + m_first.x / m_across.x * m_part.Width,
                                m_part.Width / m_across.x, m_skipped, piece.Width());
        }
    }

    void Read(int y, std::span<Pixel> row) {
        const float down = m_first.y + static_cast<float>(y - m_area.Top);
        const float top = static_cast<float>(m_picture.Height()) - m_part.Y - m_part.Height;
        if (m_isExact) {
            const Pixel* const from =
                m_picture.Row(m_sampler.Top() + static_cast<int>(down)) + m_sampler.Left();
            std::copy_n(from + static_cast<int>(m_first.x) + m_skipped, row.size(), row.begin());
        } else if (m_stretcher) {
            m_stretcher->Sample(top + down / m_down.y * m_part.Height, row);
        } else {
            ReadTurned(down, top, row);
        }
    }

 private:
    void ReadTurned(float y, float top, std::span<Pixel> row) const {
        const float extent = m_across.x * m_down.y - m_across.y * m_down.x;
        for (int i = 0; i < std::ssize(row); ++i) {
            const float x = m_first.x + static_cast<float>(m_skipped + i);
            const float u = (x * m_down.y - y * m_down.x) / extent,
                        v = (m_across.x * y - m_across.y * x) / extent;
            const bool isOutside = u < 0 || u >= 1 || v < 0 || v >= 1;
            row[i] = isOutside ? 0 : m_sampler.At(m_part.X + u * m_part.Width, top + v * m_part.Height);
        }
    }

    const Picture& m_picture;
    const Rect m_part;
    const Sampler m_sampler;
    const Vector2 m_across, m_down;  // its sides
    const Vector2 m_first;           // from its upper left corner to the middle of the area's first pixel
    const PixelArea m_area;
    const bool m_isUpright;
    bool m_isExact;  // pixel for pixel
    int m_skipped = 0;
    std::optional<RowStretcher> m_stretcher;
};

}  // namespace

void Painter::DrawPart(const Picture& picture, const Rect& part, const Rect& rect, const Color& tint,
                       std::span<const Vector2> within) {
    const Pixel tintPixel = Prepared(tint);
    if (tintPixel == 0 || picture.Width() == 0 || picture.Height() == 0) return;
    if (part.Width <= 0 || part.Height <= 0) return;

    const bool isUpright = Place.IsUpright();
    std::array<Vector2, 4> corners = Corners(rect);
    if (isUpright) {
        const Area whole = UprightArea(rect);
        const auto left = static_cast<float>(whole.Left), right = static_cast<float>(whole.Right);
        const auto top = static_cast<float>(whole.Top), bottom = static_cast<float>(whole.Bottom);
        corners = {Vector2{left, bottom}, Vector2{left, top}, Vector2{right, top}, Vector2{right, bottom}};
    }
    const Vector2 across = corners[2] - corners[1], down = corners[0] - corners[1];
    const float extent = std::abs(across.x * down.y - across.y * down.x);
    if (!(extent >= 1e-3f)) return;  // also where a corner is no number

    if (part.Width >= 2 * glm::length(across) && part.Height >= 2 * glm::length(down)) {
        const Rect half{part.X / 2, part.Y / 2, part.Width / 2, part.Height / 2};
        return DrawPart(picture.Half(), half, rect, tint, within);
    }

    const std::span<const Vector2> outline = Placed(within);
    const Area area = AreaAround(corners);
    if (!IsNear(outline)) return;
    const std::span<const Area> pieces = PartsToPaint(
        area,
        Fingerprint(&picture, picture.Stamp(), part, std::span(corners), isUpright, outline, tintPixel));
    if (pieces.empty()) return;

    PlacedPart placed(picture, part, corners, isUpright, area);
    const bool isTinted = tintPixel != 0xffffffff, hasEffects = Effects.IsAny();
    std::vector<Pixel> line;
    for (const Area& piece : pieces) {
        placed.Begin(piece);
        line.resize(piece.Width());
        for (int y = piece.Top; y < piece.Bottom; ++y) {
            // One short loop for each thing that happens to a row: many pixels are done at once then.
            placed.Read(y, line);
            if (isTinted) detail::TintRow(line, tintPixel);
            if (hasEffects) {
                const Pixel rowTint = TintOfRow(y);
                for (Pixel& pixel : line) pixel = WithEffects(pixel, rowTint);
            }
            if (!outline.empty()) {
                CoverRow(outline, area, y);
                for (int i = 0; i < piece.Width(); ++i)
                    line[i] = Scaled(line[i], CoverageAt(piece.Left - area.Left + i));
            }
            detail::DrawRow({m_target.Row(y) + piece.Left, line.size()}, line.data());
        }
    }
}

}  // namespace zarn
