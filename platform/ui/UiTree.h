#pragma once
#include <functional>
#include <limits>
#include <vector>

#include "platform/draw/Painter.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {

inline constexpr int kAllCanvases = std::numeric_limits<int>::max();

/// Draws the canvases of the loaded scenes, in their order, as far as that is below the one given.
void DrawUi(Painter& painter, int belowOrder = kAllCanvases);
/// Draws all canvases, and calls `drawn` after each graphic.
void DrawUi(Painter& painter, const std::function<void(const Graphic&)>& drawn);
/// Draws all that the user sees: what the cameras show, and the user interface above it.
void DrawScreen(Painter& painter, int belowOrder = kAllCanvases);

/// Whether there is anything of that. A scene that only leads to the next one has nothing.
bool HasAnythingToDraw();

/// Brings a layer of the screen's size up to date, with all canvases.
void DrawUi(KeptLayer& layer);
/// What DrawScreen shows, frame after frame: the cameras draw straight into the window, and the layer is laid
/// over it. False where there was nothing to draw.
bool DrawScreenIntoWindow(KeptLayer& layer);

/// The objects whose graphics lie under a screen point, the topmost first.
std::vector<SceneObject*> UiRayCast(Vector2 screenPoint);
/// Only the topmost; null when there is none.
SceneObject* TopmostAt(Vector2 screenPoint);

}  // namespace zarn
