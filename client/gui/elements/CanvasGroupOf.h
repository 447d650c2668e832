#pragma once
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"

namespace zarn {

/// By which an object and all below it fade, and take presses or not. Throws where it has none.
inline CanvasGroup& CanvasGroupOf(const SceneObject& object) {
    return *Live(object.GetComponent<CanvasGroup>());
}
inline CanvasGroup& CanvasGroupOf(const Component& element) { return CanvasGroupOf(element.Object()); }

}  // namespace zarn
