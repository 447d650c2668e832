/*
 * Draws an image by its type and tells whether a pointer hits it. Draw first settles the
 * rectangle, which may be smaller than the element to keep the sprite's proportions, and the
 * colour with its fade, then hands both to one way of drawing. Hits are tested against the same
 * rectangle, so that they agree with where the sprite is seen.
 */
#include "platform/ui/graphics/Image.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/ui/Look.h"

namespace zarn {

void Image::MakePlain() {
    RectOf(*this).SetSize({look::kRowHeight, look::kRowHeight});
    Color = look::kAccent;
    CornerRadius = look::kRadius;
}

Rect Image::DrawnRect() const {
    Rect rect = RectOf(*this).LocalRect();
    if (!PreservesAspect || !Sprite || rect.Width <= 0 || rect.Height <= 0) return rect;
    const Vector2 size = Sprite->Size();
    // The smaller of the two scales fits both sides. A sprite of 40 by 40 in 100 by 50 is scaled
    // by 1.25 to 50 by 50 and starts 25 further right.
    const Vector2 kept = size * std::min(rect.Width / size.x, rect.Height / size.y);
    return {rect.X + (rect.Width - kept.x) / 2, rect.Y + (rect.Height - kept.y) / 2, kept.x, kept.y};
}

void Image::Draw(Painter& painter) {
    const Rect rect = DrawnRect();
    const zarn::Color color = ShownColor();
    if (rect.Width <= 0 || rect.Height <= 0) return;
    // Asked first because a filled image can be drawn with or without a sprite; the branches after
    // the next one rely on having one.
    if (Type == ImageType::Filled) {
        DrawFilled(painter, rect, color);
    } else if (!Sprite) {
        if (!NeedsSprite) painter.FillRoundedRect(rect, CornerRadius, color);
    } else if (Type == ImageType::Sliced && !Sprite->Border.IsNone()) {
        DrawSliced(painter, rect, color);
    } else if (Type == ImageType::Tiled) {
        DrawTiled(painter, rect, color);
    } else {
        Sprite->Draw(painter, rect, color);
    }
}

void Image::DrawSliced(Painter& painter, const Rect& rect, const zarn::Color& color) const {
    const Margins& border = Sprite->Border;
    const Rect& part = Sprite->Part;
    // Borders wider than the element shrink together.
    const float narrow = std::min({1.0f, rect.Width / std::max(border.Left + border.Right, 1e-3f),
                                   rect.Height / std::max(border.Bottom + border.Top, 1e-3f)});
    // The four cuts along each axis, in the sprite and in the element. With borders of 10, a part
    // 40 wide is cut at 0, 10, 30 and 40, and an element 100 wide at 0, 10, 90 and 100, so only
    // the middle stretches. In an element 10 wide the borders shrink to 5 and the middle vanishes.
    const std::array from{0.0f, border.Left, part.Width - border.Right, part.Width};
    const std::array fromY{0.0f, border.Bottom, part.Height - border.Top, part.Height};
    const std::array to{0.0f, border.Left * narrow, rect.Width - border.Right * narrow, rect.Width};
    const std::array toY{0.0f, border.Bottom * narrow, rect.Height - border.Top * narrow, rect.Height};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            painter.DrawPart(Sprite->Pixels(),
                             {part.X + from[column], part.Y + fromY[row], from[column + 1] - from[column],
                              fromY[row + 1] - fromY[row]},
                             {rect.X + to[column], rect.Y + toY[row], to[column + 1] - to[column],
                              toY[row + 1] - toY[row]},
                             color);
        }
    }
}

void Image::DrawTiled(Painter& painter, const Rect& rect, const zarn::Color& color) const {
    const Rect& part = Sprite->Part;
    // The part's size is the step of the loops below, which would not end with a step of zero.
    if (part.Width < 1 || part.Height < 1) return;
    for (float y = 0; y < rect.Height; y += part.Height) {
        // The last row and column are cut off rather than squeezed: tiles of 40 fill 100 as 40, 40
        // and 20.
        const float height = std::min(part.Height, rect.Height - y);
        for (float x = 0; x < rect.Width; x += part.Width) {
            const float width = std::min(part.Width, rect.Width - x);
            painter.DrawPart(Sprite->Pixels(), {part.X, part.Y, width, height},
                             {rect.X + x, rect.Y + y, width, height}, color);
        }
    }
}

void Image::DrawFilled(Painter& painter, const Rect& rect, const zarn::Color& color) const {
    const float amount = std::clamp(FillAmount, 0.0f, 1.0f);
    if (amount == 0) return;
    // A full circle is the whole rectangle, which the code below draws without a fan.
    if (Fill == ImageFill::Radial && amount < 1) return DrawRadial(painter, rect, color);

    const bool across = Fill != ImageFill::Vertical;
    const Vector2 share = across ? Vector2{amount, 1} : Vector2{1, amount};
    const Vector2 start = FillsFromOtherEnd ? Vector2(1) - share : Vector2(0);
    const auto cut = [&](const Rect& whole) {
        return Rect{whole.X + start.x * whole.Width, whole.Y + start.y * whole.Height, share.x * whole.Width,
                    share.y * whole.Height};
    };
    // A drawing is laid out anew in the shortened place, while a picture is cropped by the same
    // shares as the rectangle.
    if (Sprite && Sprite->IsDrawing()) {
        Sprite->Draw(painter, cut(rect), color);
    } else if (Sprite) {
        painter.DrawPart(Sprite->Pixels(), cut(Sprite->Part), cut(rect), color);
    } else {
        painter.FillRoundedRect(cut(rect), CornerRadius, color);
    }
}

void Image::DrawRadial(Painter& painter, const Rect& rect, const zarn::Color& color) const {
    // A fan from the centre: the top, the corners that the angle has passed, and the end.
    const float angle = 2 * std::numbers::pi_v<float> * FillAmount * (FillsFromOtherEnd ? -1.0f : 1.0f);
    const Vector2 center = rect.Center(), half{rect.Width / 2, rect.Height / 2};
    const auto onEdge = [&](float at) {
        const Vector2 direction{std::sin(at), std::cos(at)};
        // Dividing by the longer side puts the point on the edge of a square, which is then
        // stretched to the rectangle. So an eighth of a turn meets the corner whatever the
        // proportions.
        return center + direction * half / std::max(std::abs(direction.x), std::abs(direction.y));
    };
    std::vector<Vector2> outline{center, onEdge(0)};
    // Corners lie at 0.125, 0.375, 0.625 and 0.875 of a turn. An amount of 0.3 passes only the
    // first; the sign of the angle decides which way round they are taken.
    for (float corner = 0.125f; corner < FillAmount; corner += 0.25f) {
        outline.push_back(onEdge(std::copysign(corner * 2 * std::numbers::pi_v<float>, angle)));
    }
    outline.push_back(onEdge(angle));
    if (Sprite) {
        painter.DrawPart(Sprite->Pixels(), Sprite->Part, rect, color, outline);
    } else {
        painter.FillPolygon(outline, color);
    }
}

bool Image::IsHit(Vector2 localPoint) const {
    if (MinimumAlphaForHits <= 0 || !Sprite) return true;
    const Rect rect = DrawnRect();
    if (!rect.Contains(localPoint)) return false;
    const Picture& source = Sprite->Pixels();
    const float x = Sprite->Part.X + (localPoint.x - rect.X) / rect.Width * Sprite->Part.Width;
    const float y = Sprite->Part.Y + (localPoint.y - rect.Y) / rect.Height * Sprite->Part.Height;
    const int column = std::clamp(static_cast<int>(x), 0, source.Width() - 1);
    // Sprites measure from the bottom and picture rows from the top. The clamps keep a point on
    // the far edge inside the picture.
    const int row = std::clamp(source.Height() - 1 - static_cast<int>(y), 0, source.Height() - 1);
    return ToColor(source.Row(row)[column]).A >= MinimumAlphaForHits;
}

}  // namespace zarn
