#pragma once
#include <array>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/draw/Font.h"
#include "platform/draw/Picture.h"

namespace zarn {

class Fingerprint;
class KeptLayer;

/// Whole pixels of a picture, rows from the top down. `Right` and `Bottom` are the first ones outside.
struct PixelArea {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    bool IsEmpty() const { return Left >= Right || Top >= Bottom; }
};

/// Where points of a plane come to lie on another: turned, stretched and moved.
struct Placement {
    Vector2 Right{1, 0}, Up{0, 1}, Origin{0, 0};

    Vector2 operator()(Vector2 point) const { return Right * point.x + Up * point.y + Origin; }
    /// What is drawn with it stays upright.
    bool IsUpright() const { return Right.y == 0 && Up.x == 0 && Right.x > 0 && Up.y > 0; }
};

/// One unit in each of eight directions: what is drawn at all of these gives an outline.
inline constexpr Vector2 kAllAround[] = {{1, 0},  {0.7f, 0.7f},   {0, 1},  {-0.7f, 0.7f},
                                         {-1, 0}, {-0.7f, -0.7f}, {0, -1}, {0.7f, -0.7f}};

/// A colour that changes from the top to the bottom.
struct Shading {
    Color Top, Bottom;
};

/// What is done to colours on their way into the picture.
struct PaintEffects {
    struct Shade {
        Shading Colors;
        float TopRow = 0, BottomRow = 0;
    };
    std::array<Shade, 2> Shades;  // an element's, and that of its sprite
    int ShadeCount = 0;
    /// Takes the colours out, and puts this one over the grey.
    std::optional<Color> Grey;
    /// How much white is added, from 0 to 1.
    float Light = 0;
    /// Over how many pixels things fade out towards the upper and the lower edge of the clip.
    float SoftTop = 0, SoftBottom = 0;

    bool IsAny() const { return ShadeCount > 0 || Grey || Light > 0 || SoftTop > 0 || SoftBottom > 0; }
};

/// Draws into a picture:
///
///     Painter painter(picture);
///     painter.Clear({0.1f, 0.1f, 0.2f});
///     painter.FillCircle({100, 50}, 20, {1, 0, 0});
///
/// Points are screen points: pixels from the lower left corner, y upwards.
class Painter {
 public:
    explicit Painter(Picture& target);

    /// Everything that follows is placed so, and multiplied by the alpha.
    Placement Place;
    float Alpha = 1;
    PaintEffects Effects;
    /// Adds to the effects: what follows is multiplied by colours that run from the top of `over` to its
    /// bottom.
    void Shade(const Shading& shading, const Rect& over);

    /// Only this part of the picture is drawn into, whatever the placement.
    void SetClip(const Rect& clip);
    void ResetClip();
    Vector2 Size() const { return {m_target.Width(), m_target.Height()}; }

    void Clear(const Color& color);
    /// Upright rectangles and pictures begin and end at whole pixels, so their edges are sharp and neighbours
    /// meet.
    void FillRect(const Rect& rect, const Color& color);
    void FillRoundedRect(const Rect& rect, float radius, const Color& color);
    /// The rim of a rounded rectangle, inside it and at least one pixel wide.
    void DrawBorder(const Rect& rect, float radius, float width, const Color& color);
    void FillCircle(Vector2 center, float radius, const Color& color);
    /// Any outline that does not cross itself.
    void FillPolygon(std::span<const Vector2> points, const Color& color);
    void DrawLine(Vector2 from, Vector2 to, float width, const Color& color);

    /// Fills the rectangle with the picture, whose colours are multiplied by `tint`.
    void DrawPicture(const Picture& picture, const Rect& rect, const Color& tint = {}) {
        DrawPart(picture, WholeOf(picture), rect, tint);
    }
    /// Draws a part of the picture, given in its own pixels from its lower left corner.
    /// Where an outline is given, only what lies within it is drawn.
    void DrawPart(const Picture& picture, const Rect& part, const Rect& rect, const Color& tint = {},
                  std::span<const Vector2> within = {});

    /// One line of plain text; `start` is the left end of its base line.
    void DrawText(std::string_view text, Vector2 start, float size, const Color& color, bool bold = false);
    void DrawCharacter(Font& font, char32_t character, Vector2 start, float size, const Color& color);

 private:
    friend class KeptLayer;
    using Area = PixelArea;

    Painter(Picture& target, KeptLayer* layer);
    /// Every stroke asks what it is to paint of its area: all of it, unless the target is a kept layer.
    /// `stroke` stands for all that its pixels depend on, but for the area and the effects.
    std::span<const Area> PartsToPaint(const Area& area, Fingerprint stroke);
    void AddEffects(Fingerprint& stroke) const;

    static Rect WholeOf(const Picture& picture) {
        return {0, 0, static_cast<float>(picture.Width()), static_cast<float>(picture.Height())};
    }
    Vector2 ToTarget(Vector2 point) const;
    Area UprightArea(const Rect& rect) const;
    Area Clipped(const Area& area) const;
    Pixel Prepared(const Color& color) const { return ToPixel(color.WithAlpha(color.A * Alpha)); }
    Pixel InRow(Pixel pixel, int y) const {
        return Effects.IsAny() ? WithEffects(pixel, TintOfRow(y)) : pixel;
    }
    Pixel TintOfRow(int y) const;
    Pixel WithEffects(Pixel pixel, Pixel rowTint) const;
    bool KeepsCircles() const { return Place.IsUpright() && Place.Right.x == Place.Up.y; }
    // These paint a part of a shape that takes up `whole`.
    void FillRounded(const Area& whole, const Area& part, float radius, Pixel color);
    void FillBorder(const Area& whole, const Area& part, float radius, float width, Pixel color);
    void AddRoundedOutline(const Rect& rect, float radius);
    void FillTurnedBorder(const Rect& rect, float radius, float width, Pixel color);
    std::array<Vector2, 4> Corners(const Rect& rect) const;
    std::span<const Vector2> Placed(std::span<const Vector2> points);
    // Outlines of points in the target.
    static bool IsNear(std::span<const Vector2> points);
    Area AreaAround(std::span<const Vector2> points) const;
    void FillOutline(std::span<const Vector2> points, Pixel color);
    /// Works out how much of each pixel of a row lies within the outline.
    void CoverRow(std::span<const Vector2> points, const Area& area, int y);
    unsigned CoverageAt(int column) const {
        return static_cast<unsigned>(m_coverage[column] * 256 + 0.5f);  // up to 256
    }
    void DrawGlyph(const Glyph& glyph, int left, int baseLine, Pixel color);

    Picture& m_target;
    Area m_clip;
    std::vector<Vector2> m_points;
    std::vector<float> m_coverage;
    KeptLayer* m_layer;
    Area m_onlyPart;
};

}  // namespace zarn
