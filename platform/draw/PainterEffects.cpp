/*
 * Changes colours on their way into the picture. TintOfRow gathers what depends on the row, shades
 * and soft edges, in one pixel; WithEffects multiplies a colour by it, then applies grey and
 * light. AddEffects puts the same settings into a stroke's fingerprint, so a new effect has to be
 * added there as well.
 */
#include <algorithm>
#include <cmath>

#include "platform/draw/Blend.h"
#include "platform/draw/Fingerprint.h"
#include "platform/draw/Painter.h"

namespace zarn {
namespace {

using detail::Multiplied, detail::Scaled;

Pixel Greyed(Pixel pixel) {
    // The weights add up to 256, so white stays 255; opaque red gives 76.
    const unsigned brightness =
        ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
    return (pixel & 0xff000000) | brightness * 0x010101;
}

Pixel Lightened(Pixel pixel, float light) {
    const unsigned alpha = pixel >> 24;
    const auto added = static_cast<unsigned>(light * static_cast<float>(alpha));
    // In a premultiplied pixel no part may exceed alpha: with alpha 128 and light 0.5, 100 + 64 is
    // cut to 128.
    const auto part = [&](int shift) { return std::min((pixel >> shift & 255) + added, alpha) << shift; };
    return alpha << 24 | part(16) | part(8) | part(0);
}

}  // namespace

void Painter::Shade(const Shading& shading, const Rect& over) {
    // A third shade is ignored.
    if (Effects.ShadeCount == std::ssize(Effects.Shades)) return;
    const float middle = over.Center().x;
    Effects.Shades[Effects.ShadeCount++] = {shading, ToTarget({middle, over.Y + over.Height}).y,
                                            ToTarget({middle, over.Y}).y};
}

void Painter::AddEffects(Fingerprint& stroke) const {
    for (const PaintEffects::Shade& shade : std::span(Effects.Shades).first(Effects.ShadeCount))
        stroke.Add(Fingerprint(shade.Colors.Top, shade.Colors.Bottom, shade.TopRow, shade.BottomRow));
    if (Effects.Grey) stroke.Add(*Effects.Grey);
    stroke.Add(Fingerprint(Effects.Light, Effects.SoftTop, Effects.SoftBottom, m_clip));
}

Pixel Painter::TintOfRow(int y) const {
    const float row = static_cast<float>(y) + 0.5f;
    Color tint;
    for (const PaintEffects::Shade& shade : std::span(Effects.Shades).first(Effects.ShadeCount)) {
        const float height = shade.BottomRow - shade.TopRow;
        // From row 10 to 20, y = 12 gives 0.25. Without height the top colour is taken, instead of
        // dividing by zero.
        const float down = height == 0 ? 0 : std::clamp((row - shade.TopRow) / height, 0.0f, 1.0f);
        tint = tint * Mix(shade.Colors.Top, shade.Colors.Bottom, down);
    }
    if (Effects.SoftTop > 0)
        tint.A *= std::min((row - static_cast<float>(m_clip.Top)) / Effects.SoftTop, 1.0f);
    if (Effects.SoftBottom > 0) {
        tint.A *= std::min((static_cast<float>(m_clip.Bottom) - row) / Effects.SoftBottom, 1.0f);
    }
    return ToPixel(tint);
}

Pixel Painter::WithEffects(Pixel pixel, Pixel rowTint) const {
    pixel = Multiplied(pixel, rowTint);
    // Grey follows the tint, so shades lose their hue too; light comes last and stays white.
    if (Effects.Grey) pixel = Multiplied(Greyed(pixel), ToPixel(*Effects.Grey));
    return Effects.Light > 0 ? Lightened(pixel, Effects.Light) : pixel;
}

}  // namespace zarn
