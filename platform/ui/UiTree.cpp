/*
 * Finds the graphics of all canvases in drawing order, and paints them or tests them for hits.
 * Walk goes down each canvas and hands what is inherited, such as alpha and clip, from parent to
 * child. Painting first collects the visible graphics into a list, which then goes to a painter or
 * a kept layer. Hit tests use the same walk, so the last graphic hit is the topmost.
 */
#include "platform/ui/UiTree.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>

#include "platform/draw/KeptLayer.h"
#include "platform/render/Camera.h"
#include "platform/render/Graphics.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// What an element inherits from those above it.
struct Inherited {
    float Alpha = 1;
    bool TakesHits = true;
    Rect Clip;  // in pixels of the screen
    // Heights of the soft edges in screen pixels, taken from the nearest mask above.
    float SoftTop = 0, SoftBottom = 0;
    // False below a disabled canvas. The walk still goes on there, since a canvas with its own
    // order may be shown all the same.
    bool IsShown = true;
};

// The upright box around an element that may be turned. A square of side 10 turned by 45 degrees
// gets a box about 14 wide, so a point in the box need not be in the element.
Rect BoundsOf(const Placement& place, const Rect& rect) {
    const Vector2 corners[] = {place({rect.X, rect.Y}), place({rect.X + rect.Width, rect.Y}),
                               place({rect.X, rect.Y + rect.Height}),
                               place({rect.X + rect.Width, rect.Y + rect.Height})};
    Vector2 low = corners[0], high = corners[0];
    for (const Vector2 corner : corners) {
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect Common(const Rect& one, const Rect& other) {
    const float left = std::max(one.X, other.X), bottom = std::max(one.Y, other.Y);
    const float right = std::min(one.X + one.Width, other.X + other.Width);
    const float top = std::min(one.Y + one.Height, other.Y + other.Height);
    // Rectangles that lie apart give a size of 0, never a negative one; Enter stops at such a
    // clip.
    return {left, bottom, std::max(right - left, 0.0f), std::max(top - bottom, 0.0f)};
}

/// Visits the graphics on the screen in the order in which they are drawn.
template <class Visit>
class Walk {
 public:
    // The whole walk happens in the constructor, so making a Walk is all a caller does. Canvases
    // whose order is `belowOrder` or higher are left out.
    explicit Walk(Visit visit, int belowOrder = kAllCanvases) : m_visit(std::move(visit)) {
        for (const Canvas* root : Canvas::Roots()) m_layers.push_back({root, std::nullopt});
        const Vector2 screen = Screen::Current().Size();
        // Canvases with a place of their own in the order are added while the others are visited.
        while (!m_layers.empty()) {
            // Of equal orders the first is taken, so roots keep the order in which Roots gives
            // them.
            const auto next = std::ranges::min_element(
                m_layers, {}, [](const Layer& layer) { return layer.Top->SortOrder; });
            // A copy, because erasing ends the iterator and Enter may add to the list.
            const Layer layer = *next;
            if (layer.Top->SortOrder >= belowOrder) return;
            m_layers.erase(next);
            m_root = Canvas::RootOf(layer.Top->GetTransform());
            // A root starts with the whole screen as its clip; a nested canvas goes on with the
            // state saved when it was found.
            Enter(RectOf(*layer.Top),
                  layer.State ? *layer.State : Inherited{1, true, {0, 0, screen.x, screen.y}}, true);
        }
    }

 private:
    struct Layer {
        const Canvas* Top;
        std::optional<Inherited> State;
    };

    // The state is passed by value, so what an element changes reaches its descendants but not its
    // siblings.
    void Enter(const RectTransform& rect, Inherited state, bool isLayer = false) {
        const RectTransform::Parts& parts = rect.GetParts();
        if (parts.Canvas) {
            // Without `isLayer`, a canvas taken from the list would be put back into it again and
            // again.
            if (!isLayer && parts.Canvas->OverridesSorting) {
                // What is drawn apart from a list, such as an arrow at one of its rows, is not cut off by it.
                const Vector2 screen = Screen::Current().Size();
                state.Clip = {0, 0, screen.x, screen.y};
                state.SoftTop = state.SoftBottom = 0;
                m_layers.push_back({parts.Canvas, state});
                return;
            }
            // A layer counts only its own enabled state. Any other nested canvas is also hidden
            // when the one above it is.
            state.IsShown = parts.Canvas->IsEnabled() && (isLayer || state.IsShown);
        }
        if (parts.Group && parts.Group->IsEnabled()) {
            // Alphas multiply: a group of 0.5 within one of 0.5 gives 0.25, or 0.5 if the inner
            // one ignores its parents.
            if (parts.Group->IgnoresParentGroups) {
                state.Alpha = 1;
                state.TakesHits = true;
            }
            state.Alpha *= parts.Group->Alpha;
            state.TakesHits = state.TakesHits && parts.Group->BlocksHits;
        }
        const bool draws = state.IsShown && parts.Graphic && parts.Graphic->IsActiveAndEnabled();
        const bool masks = parts.Mask && parts.Mask->IsActiveAndEnabled();
        if (draws || masks) {
            const Placement place = m_root->PlacementOf(rect);
            const Rect bounds = BoundsOf(place, rect.LocalRect());
            // Visited before the clip is narrowed, so a mask does not cut the graphic of its own
            // element.
            if (draws) m_visit(*parts.Graphic, place, bounds, state);
            if (masks) {
                // Nested masks can only narrow the clip, while the soft edges of the inner mask
                // replace those of the outer one.
                state.Clip = Common(state.Clip, bounds);
                // The length of Up turns local units into pixels: a soft edge of 40 at half scale
                // covers 20.
                state.SoftTop = parts.Mask->SoftTop * glm::length(place.Up);
                state.SoftBottom = parts.Mask->SoftBottom * glm::length(place.Up);
            }
        }
        if (state.Clip.Width <= 0 || state.Clip.Height <= 0) return;
        for (int i = 0; i < rect.ChildCount(); ++i) {
            const Transform& place = rect.Child(i);
            if (!place.Object().IsActive()) continue;
            // A child without a RectTransform ends the branch, with all that is below it.
            if (const auto* child = dynamic_cast<const RectTransform*>(&place)) Enter(*child, state);
        }
    }

    Visit m_visit;
    boost::container::small_vector<Layer, 16> m_layers;
    const Canvas* m_root = nullptr;
};

/// Text may stand out of its element, so elements are only skipped when they are well out of sight.
bool CanBeSeen(const Rect& bounds, const Rect& clip) {
    // The longer side is the margin all around: an element of 100 by 20 is skipped once it is 100
    // pixels or more outside the clip.
    const float margin = std::max(bounds.Width, bounds.Height);
    return bounds.X - margin < clip.X + clip.Width && bounds.X + bounds.Width + margin > clip.X &&
           bounds.Y - margin < clip.Y + clip.Height && bounds.Y + bounds.Height + margin > clip.Y;
}

/// A graphic that can be seen, and how it stands on the screen.
struct Shown {
    // Not owned, so the list must not outlive the graphics. It is used up within the call that
    // collects it.
    Graphic* What;
    Placement Place;
    Inherited State;

    void Draw(Painter& painter, Vector2 scale = Vector2(1)) const {
        painter.Place = {Place.Right * scale, Place.Up * scale, Place.Origin * scale};
        painter.Alpha = State.Alpha;
        const Rect& clip = State.Clip;
        painter.SetClip({clip.X * scale.x, clip.Y * scale.y, clip.Width * scale.x, clip.Height * scale.y});
        // Set as a whole for each graphic, so no effect is left over from the one before.
        painter.Effects = {.Grey = What->Grey,
                           .Light = What->Light,
                           .SoftTop = State.SoftTop * scale.y,
                           .SoftBottom = State.SoftBottom * scale.y};
        if (What->Gradient) painter.Shade(*What->Gradient, RectOf(*What).LocalRect());
        What->Draw(painter);
    }
};

std::vector<Shown> ShownGraphics(int belowOrder) {
    std::vector<Shown> shown;
    Walk(
        [&shown](Graphic& graphic, const Placement& place, const Rect& bounds, const Inherited& state) {
            if (state.Alpha > 0 && CanBeSeen(bounds, state.Clip)) shown.push_back({&graphic, place, state});
        },
        belowOrder);
    return shown;
}

/// A picture of another size shows the whole screen, too.
Vector2 ScaleOf(const Painter& painter) {
    // A 640 by 360 picture of a 1280 by 720 screen gives 0.5. The lower limit of 1 prevents a
    // division by zero.
    return painter.Size() / glm::max(Screen::Current().Size(), Vector2(1));
}

}  // namespace

template <class Drawn>
static void DrawAll(Painter& painter, const std::vector<Shown>& graphics, Drawn drawn) {
    const Vector2 scale = ScaleOf(painter);
    for (const Shown& graphic : graphics) {
        graphic.Draw(painter, scale);
        drawn(*graphic.What);
    }
    // Whoever paints next must not inherit the last graphic's effects, place, alpha or clip.
    painter.Effects = {};
    painter.Place = {};
    painter.Alpha = 1;
    painter.ResetClip();
}

void DrawUi(Painter& painter, int belowOrder) {
    DrawAll(painter, ShownGraphics(belowOrder), [](const Graphic&) {});
}

void DrawUi(Painter& painter, const std::function<void(const Graphic&)>& drawn) {
    DrawAll(painter, ShownGraphics(kAllCanvases), drawn);
}

static void DrawUi(KeptLayer& layer, const std::vector<Shown>& graphics) {
    const Screen& screen = Screen::Current();
    // The layer has the screen's size, so no scale is needed. A piece's number is its place in the
    // drawing order.
    layer.Paint(screen.Width(), screen.Height(), static_cast<int>(graphics.size()),
                [&graphics](Painter& painter, int piece) { graphics[piece].Draw(painter); });
}

void DrawUi(KeptLayer& layer) { DrawUi(layer, ShownGraphics(kAllCanvases)); }

bool HasAnythingToDraw() { return !Camera::All().empty() || !ShownGraphics(kAllCanvases).empty(); }

bool DrawScreenIntoWindow(KeptLayer& layer) {
    // One list serves both the drawing and the result, which saves a second walk.
    const std::vector<Shown> graphics = ShownGraphics(kAllCanvases);
    Graphics::ClearWindow();
    for (Camera* camera : Camera::All()) camera->DrawIntoWindow();
    DrawUi(layer, graphics);
    Graphics::BlendIntoWindow(layer);
    return !Camera::All().empty() || !graphics.empty();
}

void DrawScreen(Painter& painter, int belowOrder) {
    painter.Clear({0, 0, 0});
    const Vector2 scale = ScaleOf(painter);
    // The cameras draw in screen units, too, so they get the same scale as the user interface.
    painter.Place = {{scale.x, 0}, {0, scale.y}};
    Camera::DrawAll(painter);
    DrawUi(painter, belowOrder);
}

template <class Found>
static void ForEachHit(Vector2 screenPoint, Found found) {
    // Alpha plays no part here: a graphic that is fully transparent can still be hit.
    Walk([&](Graphic& graphic, const Placement&, const Rect& bounds, const Inherited& state) {
        if (!graphic.TakesHits || !state.TakesHits || !bounds.Contains(screenPoint) ||
            !state.Clip.Contains(screenPoint)) {
            return;
        }
        const RectTransform& rect = RectOf(graphic);
        const Vector2 local = Canvas::ScreenToLocal(rect, screenPoint);
        // The tests above use upright boxes; this one is exact for turned elements and lets the
        // graphic decide about its own shape.
        if (rect.LocalRect().Contains(local) && graphic.IsHit(local)) found(graphic.Object());
    });
}

std::vector<SceneObject*> UiRayCast(Vector2 screenPoint) {
    std::vector<SceneObject*> hits;
    ForEachHit(screenPoint, [&](SceneObject& object) { hits.push_back(&object); });
    std::ranges::reverse(hits);
    return hits;
}

SceneObject* TopmostAt(Vector2 screenPoint) {
    SceneObject* topmost = nullptr;
    // Each later hit lies above the earlier ones, so the last one stays.
    ForEachHit(screenPoint, [&](SceneObject& object) { topmost = &object; });
    return topmost;
}

}  // namespace zarn
