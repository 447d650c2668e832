/*
 * Draws one layer of a scalable drawing: a box, polygon, icon, soft shape or nested drawing. A
 * layer is read from data, where some fields decide its shape or replace earlier ones, so the
 * order of reading matters. Drawing then finds its place within the sprite, paints the outline,
 * sets up any shading and hands over to the painter call for the shape. Soft shapes come from
 * small shared pictures, and a nested drawing can be kept as a picture between calls.
 */
#include "platform/ui/graphics/Drawing.h"

#include <boost/container/small_vector.hpp>

#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {
namespace {

constexpr int kSoftSize = 64;

/// White, and as opaque as `opacity` says of a point from (-1, -1) to (1, 1).
Picture SoftPicture(int height, float (*opacity)(Vector2)) {
    Picture picture(kSoftSize, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < kSoftSize; ++x) {
            // Takes the middle of each pixel, so the first of 64 lies at -0.984, and a picture of
            // height 1 has its only row at y = 0. Opacities outside 0 to 1 are cut off by
            // smoothstep, which leaves the corners of a round shape clear.
            const Vector2 point = (Vector2(x, y) + 0.5f) / Vector2(kSoftSize, height) * 2.0f - 1.0f;
            picture.Row(y)[x] = ToPixel(Color{}.WithAlpha(glm::smoothstep(0.0f, 1.0f, opacity(point))));
        }
    }
    return picture;
}

const Picture& PictureOf(DrawingShape shape) {
    // Made once, on first use. The order has to match the enumeration from `Glow` on, since the
    // index is the distance from it. The last picture is fully opaque in the middle, up to 0.375
    // to either side, because 1.6 * 0.625 = 1.
    static const Picture pictures[] = {
        SoftPicture(kSoftSize, [](Vector2 point) { return 1 - glm::length(point); }),
        SoftPicture(1, [](Vector2 point) { return (1 + point.x) / 2; }),
        SoftPicture(1, [](Vector2 point) { return (1 - point.x) / 2; }),
        SoftPicture(1, [](Vector2 point) { return 1.6f * (1 - std::abs(point.x)); })};
    return pictures[static_cast<int>(shape) - static_cast<int>(DrawingShape::Glow)];
}

Shading Raised(const Color& color) {
    // White and black take the opacity of the color, so only its brightness changes.
    return {Mix(color, Color{1, 1, 1, color.A}, 0.3f), Mix(color, Color{0, 0, 0, color.A}, 0.25f)};
}

/// A small picture of the whole screen is made from what the screen has: it would take as long to draw it
/// anew, and then again for the screen.
bool CanBeDrawnAs(const Picture& kept, glm::ivec2 pixels) {
    // A picture less than twice as wide as needed must match exactly; a larger one only needs the
    // same proportions. One of 1920 x 1080 serves for 480 x 270 and, with a difference of 1920,
    // just about for 480 x 271, but not for 480 x 272.
    if (2 * pixels.x > kept.Width()) return kept.Width() == pixels.x && kept.Height() == pixels.y;
    const int difference = kept.Width() * pixels.y - kept.Height() * pixels.x;
    return std::abs(difference) <= std::max(kept.Width(), kept.Height());  // less than a pixel
}

}  // namespace

void DrawingLayer::DataParts(DataFields& data) {
    data("Shape", Shape);
    data("Area", Area);
    data("IsSquare", IsSquare);
    data("Radius", Radius);
    data("Border", Border);
    data("Points", Points);
    // Points, a nested drawing or an icon settle the shape by themselves, whatever `Shape` said,
    // so they are looked at after it.
    if (!Points.empty()) Shape = DrawingShape::Polygon;
    data("Drawing", Inner);
    data("IsKept", IsKept);
    if (Inner) Shape = DrawingShape::Drawing;
    if (const auto icon = data.Get<std::string>("Icon")) SetIcon(*icon);
    // One number sets all four sides. `Insets` is read afterwards and can replace them one by one.
    if (const auto inset = data.Get<float>("Inset")) Inset = Vector4(*inset);
    data("Insets", Inset);

    const Color color = data.Get<Color>("Color").value_or(Color{});
    Colors = {color, data.Get<Color>("To").value_or(color)};
    if (data.Get<bool>("Raised").value_or(false)) {
        // Takes the place of a second color given as `To`.
        Colors = Raised(color);
        if (Shape == DrawingShape::Icon) Outline = Mix(color, Color{0, 0, 0, color.A}, 0.85f);
    }
    // Read last, so that an outline given in the data wins over the dark one of a raised icon.
    data("Outline", Outline);
}

void DrawingLayer::SetIcon(std::string_view name) {
    Shape = DrawingShape::Icon;
    IsSquare = true;
    IconFont = &Font::Open(ThemeValue<std::string>("IconFont"));
    IconCode = IconFont->CharacterNamed(name);
    if (IconCode == 0) throw FormatException(fmt::format("There is no icon '{}'", name));
}

Rect DrawingLayer::PlaceIn(const Rect& sprite) const {
    const Vector2 corner{sprite.X, sprite.Y}, whole{sprite.Width, sprite.Height};
    const Vector2 low = corner + whole * Vector2(Area.x, Area.y) + Vector2(Inset.x, Inset.y);
    const Vector2 high = corner + whole * Vector2(Area.z, Area.w) - Vector2(Inset.z, Inset.w);
    // `Area` holds fractions of the sprite and `Inset` units. A sprite of 100 x 60 with insets of
    // 5 leaves 90 x 50; a square layer becomes 50 x 50, centered at x = 25 to 75. Insets that are
    // too large give a negative size, which Draw() skips.
    const Vector2 size = IsSquare ? Vector2(std::min(high.x - low.x, high.y - low.y)) : high - low;
    return {(low.x + high.x - size.x) / 2, (low.y + high.y - size.y) / 2, size.x, size.y};
}

void DrawingLayer::Draw(Painter& painter, const Rect& sprite, const Color& tint) const {
    const Rect place = PlaceIn(sprite);
    if (place.Width <= 0 || place.Height <= 0) return;
    // Goes first so that the shape covers its inner part, and before the shading so that it keeps
    // a single color.
    if (Outline) DrawOutline(painter, place, *Outline * tint);
    if (Colors.Top == Colors.Bottom) return DrawShape(painter, place, Colors.Top * tint);

    // The effects belong to the painter, so they are put back for whatever it draws next.
    const PaintEffects before = painter.Effects;
    painter.Shade(Colors, place);
    DrawShape(painter, place, tint);
    painter.Effects = before;
}

void DrawingLayer::DrawOutline(Painter& painter, const Rect& place, const Color& color) const {
    // A twenty-fifth of the shorter side within limits: 50 units give 2, while 20 would give 0.8
    // and get 1.5.
    const float width = std::clamp(std::min(place.Width, place.Height) * 0.04f, 1.5f, 4.0f);
    // Drawing the shape again, shifted each way, gives an outline to any shape without knowing its
    // contour.
    for (const Vector2 way : kAllAround) {
        DrawShape(painter, {place.X + way.x * width, place.Y + way.y * width, place.Width, place.Height},
                  color);
    }
}

void DrawingLayer::DrawShape(Painter& painter, const Rect& place, const Color& color) const {
    switch (Shape) {
        case DrawingShape::Box:
            if (Border > 0) return painter.DrawBorder(place, Radius, Border, color);
            return painter.FillRoundedRect(place, Radius, color);
        case DrawingShape::Polygon: {
            // Up to 16 points need no memory from the heap.
            boost::container::small_vector<Vector2, 16> outline;
            for (const Vector2 point : Points) {
                outline.push_back({place.X + point.x * place.Width, place.Y + point.y * place.Height});
            }
            return painter.FillPolygon({outline.data(), outline.size()}, color);
        }
        case DrawingShape::Icon:
            return DrawIcon(painter, place, color);
        case DrawingShape::Drawing:
            return Inner ? DrawInner(painter, place, color) : void();
        default:
            return painter.DrawPicture(PictureOf(Shape), place, color);
    }
}

void DrawingLayer::DrawInner(Painter& painter, const Rect& place, const Color& color) const {
    const Vector2 scale{painter.Place.Right.x, painter.Place.Up.y};
    // The size in real pixels: 20 x 10 units at a scale of 2 need a picture of 40 x 20.
    const glm::ivec2 pixels = glm::round(Vector2(place.Width, place.Height) * scale);
    const bool fits =
        pixels.x > 0 && pixels.y > 0 && pixels.x <= painter.Size().x && pixels.y <= painter.Size().y;
    // A turned drawing, one larger than the target or one that rounds to no pixels is drawn
    // directly, as an upright picture would not serve it.
    if (!IsKept || !fits || !painter.Place.IsUpright()) return Inner->Draw(painter, place, color);

    if (!m_kept || !CanBeDrawnAs(*m_kept, pixels)) {
        const auto picture = std::make_shared<Picture>(pixels.x, pixels.y);
        Painter inside(*picture);
        inside.Place.Right.x = scale.x;
        inside.Place.Up.y = scale.y;
        // Drawn without the color, which is applied when the picture is painted; a new tint
        // therefore needs no new picture.
        Inner->Draw(inside, {0, 0, place.Width, place.Height});
        // Replaced only when the new picture is complete. Later calls use it as long as its size
        // suits them.
        m_kept = picture;
    }
    painter.DrawPicture(*m_kept, place, color);
}

void DrawingLayer::DrawIcon(Painter& painter, const Rect& place, const Color& color) const {
    const float size = place.Height;
    // The character is placed by its baseline, so it is raised by the descent to keep the parts
    // below the line inside the place.
    painter.DrawCharacter(*IconFont, IconCode, {place.X, place.Y + IconFont->Descent(size)}, size, color);
}

}  // namespace zarn
