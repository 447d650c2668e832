#pragma once
#include <vector>

#include "platform/draw/Painter.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Graphic.h"

namespace zarn {

/// Draws every canvas of the loaded scenes, in their order.
void DrawUi(Painter& painter);
/// Draws all that the user sees: what the cameras show, and the user interface above it.
void DrawScreen(Painter& painter);

/// The objects whose graphics lie under a screen point, the topmost first.
std::vector<SceneObject*> UiRayCast(Vector2 screenPoint);
/// Only the topmost; null when there is none.
SceneObject* TopmostAt(Vector2 screenPoint);

}  // namespace zarn
