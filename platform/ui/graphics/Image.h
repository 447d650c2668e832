#pragma once
#include "platform/ui/graphics/Graphic.h"
#include "platform/ui/graphics/Sprite.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(ImageType, Simple, Sliced, Tiled, Filled)
ENUM(ImageFill, Horizontal, Vertical, Radial)

/// Shows a sprite, or a plain rectangle where there is none.
class Image final : public Graphic {
 public:
    std::shared_ptr<const zarn::Sprite> Sprite;
    ImageType Type = ImageType::Simple;
    bool PreservesAspect = false;

    /// How much of a filled image is drawn, from 0 to 1: from the left or the bottom, or clockwise from the
    /// top.
    float FillAmount = 1;
    ImageFill Fill = ImageFill::Horizontal;
    bool FillsFromOtherEnd = false;

    /// Pointers do not find the image where its sprite is less opaque.
    float MinimumAlphaForHits = 0;

    /// Rounds the corners of the plain rectangle.
    float CornerRadius = 0;
    /// Shows nothing in the place of the plain rectangle.
    bool NeedsSprite = false;

    void MakePlain();
    void Draw(Painter& painter) override;
    bool IsHit(Vector2 localPoint) const override;

 private:
    Rect DrawnRect() const;
    void DrawSliced(Painter& painter, const Rect& rect, const zarn::Color& color) const;
    void DrawTiled(Painter& painter, const Rect& rect, const zarn::Color& color) const;
    void DrawFilled(Painter& painter, const Rect& rect, const zarn::Color& color) const;
    void DrawRadial(Painter& painter, const Rect& rect, const zarn::Color& color) const;
};

}  // namespace zarn
