/*
 * Draws the graphics below an object as textured quads in the world. One walk over the tree serves
 * both the bounds and the drawing, and carries the alpha of the groups downwards. A graphic is
 * painted into a square picture without its colour, and the quad then adds colour, alpha and
 * place. Pictures of plain images are kept and shared.
 */
#include "platform/ui/WorldCanvas.h"

#include "platform/render/DrawList.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

constexpr int kPictureSize = 256;
constexpr float kFillSteps = 48;
constexpr std::size_t kMostPictures = 256;
constexpr Vector2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

const TemplateClass<WorldCanvas> kWorldCanvas([](WorldCanvas& canvas, DataFields& data) {
    data("SortingOrder", canvas.SortingOrder);
});

template <class Visit>
void ForEachGraphic(const Transform& place, float alpha, const Visit& visit) {
    // An inactive object ends the walk for everything below it too.
    if (!place.Object().IsActive()) return;
    if (const auto* rect = dynamic_cast<const RectTransform*>(&place)) {
        const RectTransform::Parts& parts = rect->GetParts();
        // Alphas multiply on the way down: a group of 0.5 within another of 0.5 gives 0.25. The
        // group counts for the graphic on its own object as well.
        if (parts.Group && parts.Group->IsEnabled()) alpha *= parts.Group->Alpha;
        if (parts.Graphic && parts.Graphic->IsEnabled()) visit(*parts.Graphic, alpha);
    }
    for (int i = 0; i < place.ChildCount(); ++i) ForEachGraphic(place.Child(i), alpha, visit);
}

Vector3 CornerOf(const Graphic& graphic, Vector2 corner) {
    const Rect rect = RectOf(graphic).LocalRect();
    return graphic.GetTransform().TransformPoint(
        {rect.X + corner.x * rect.Width, rect.Y + corner.y * rect.Height, 0});
}

/// The graphic without its colour, which the quad brings.
Texture Paint(Graphic& graphic) {
    const Rect rect = RectOf(graphic).LocalRect();
    // The picture has the same size for each graphic: a rectangle 128 wide is painted at two
    // pixels per unit, one 512 wide at half a pixel. Draw has left out empty rectangles, by which
    // this would divide.
    const Vector2 scale = Vector2(kPictureSize) / Vector2(rect.Width, rect.Height);
    const auto picture = std::make_shared<Picture>(kPictureSize, kPictureSize);
    Painter painter(*picture);
    painter.Place = {{scale.x, 0}, {0, scale.y}, -Vector2(rect.X, rect.Y) * scale};
    // The colour is taken out just for the painting, and put back for the quad and the next frame.
    const Color color = std::exchange(graphic.Color, {});
    graphic.Draw(painter);
    graphic.Color = color;
    return picture;
}

/// Images that look alike share a picture, and so are drawn in one call.
Texture PictureOf(Graphic& graphic) {
    const auto* const image = dynamic_cast<const Image*>(&graphic);
    if (!image || !image->Sprite || image->Tint() != Color{}) return Paint(graphic);
    static std::map<std::tuple<std::shared_ptr<const Sprite>, ImageType, ImageFill, bool, int>, Texture>
        painted;
    // A full store is emptied as a whole; pictures still in use are painted again when they are
    // next asked for.
    if (painted.size() == kMostPictures) painted.clear();
    // The fill is cut to steps of 1/48, so 0.50 and 0.51 both give step 24 and share a picture,
    // instead of a moving fill painting one for each small change.
    Texture& picture = painted[{image->Sprite, image->Type, image->Fill, image->FillsFromOtherEnd,
                                static_cast<int>(image->FillAmount * kFillSteps)}];
    if (!picture) picture = Paint(graphic);
    return picture;
}

}  // namespace

Bounds WorldCanvas::WorldBounds() const {
    Bounds box = Renderer::WorldBounds();
    ForEachGraphic(GetTransform(), 1, [&](const Graphic& graphic, float) {
        for (const Vector2 corner : kCorners) box.Encapsulate(CornerOf(graphic, corner));
    });
    return box;
}

void WorldCanvas::Draw(const Camera&, DrawList& list) {
    ForEachGraphic(GetTransform(), 1, [&](Graphic& graphic, float alpha) {
        const Rect rect = RectOf(graphic).LocalRect();
        const Color color = graphic.Color.WithAlpha(graphic.Color.A * alpha);
        // Leaves out this graphic alone; the walk goes on to those below it.
        if (color.A <= 0 || rect.Width <= 0 || rect.Height <= 0) return;
        std::array<DrawList::Corner, 4> quad;
        std::ranges::transform(kCorners, quad.begin(), [&](Vector2 corner) {
            return DrawList::Corner{CornerOf(graphic, corner), corner, color};
        });
        list.AddQuads(*this, quad, PictureOf(graphic));
    });
}

}  // namespace zarn
