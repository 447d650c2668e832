#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "platform/draw/Painter.h"
#include "platform/values/Enum.h"

namespace zarn {

class DataFields;
class Sprite;

/// A glow is a soft round light. The three others fade out sideways.
ENUM(DrawingShape, Box, Polygon, Icon, Drawing, Glow, FadeLeft, FadeRight, FadeBoth)

/// One shape of a sprite that is drawn instead of painted, so that it is sharp at every size. Frames and
/// icons are lists of these, the lowest first:
///
///     [{"Radius": 12, "Color": "$Wood", "Raised": true},
///      {"Radius": 12, "Border": 3, "Color": "$Gold"},
///      {"Icon": "castle", "Area": [0.2, 0.2, 0.8, 0.8]}]
struct DrawingLayer {
    DrawingShape Shape = DrawingShape::Box;
    /// From the top to the bottom. Files say "Color", and "To" for another one below; "Raised" makes the two
    /// out of one colour and gives an icon an outline.
    Shading Colors;
    std::optional<Color> Outline;

    /// Where in the sprite: left, bottom, right and top as shares of it, and then that many units further in.
    Vector4 Area{0, 0, 1, 1}, Inset{0};
    /// Makes the place square, so that circles stay round. Icons always are.
    bool IsSquare = false;

    float Radius = 0;
    float Border = 0;             // of a box that is not filled
    std::vector<Vector2> Points;  // of a polygon, as shares of its place
    Font* IconFont = nullptr;
    char32_t IconCode = 0;
    /// Another sprite, tinted by the colour. In a list its name alone stands for all of it.
    std::shared_ptr<const Sprite> Inner;

    /// For large scenery that is slow to draw: it is kept as a picture for as long as its size stays.
    bool IsKept = false;

    void DataParts(DataFields& data);
    /// By its name in the theme's "IconFont"; throws FormatException where there is none.
    void SetIcon(std::string_view name);
    void Draw(Painter& painter, const Rect& sprite, const Color& tint) const;

 private:
    Rect PlaceIn(const Rect& sprite) const;
    void DrawShape(Painter& painter, const Rect& place, const Color& color) const;
    void DrawIcon(Painter& painter, const Rect& place, const Color& color) const;
    void DrawOutline(Painter& painter, const Rect& place, const Color& color) const;
    void DrawInner(Painter& painter, const Rect& place, const Color& color) const;

    mutable std::shared_ptr<const Picture> m_kept;
};

using Drawing = std::vector<DrawingLayer>;

}  // namespace zarn
