#pragma once
#include "core/geometry/RectI.h"
#include "platform/math/Geometry.h"

namespace zarn {
class RectTransform;
}

/// The smallest rectangles around things, in the units of the interface and as seen from the middle of the
/// screen.
namespace zarn::view::ScreenRects {

Rect OfElement(const RectTransform& element);
Rect OfBox(const Bounds& box);
Rect OfCells(RectI cells);

}  // namespace zarn::view::ScreenRects
