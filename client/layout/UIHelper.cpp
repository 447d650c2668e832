/*
 * Places rectangles by anchor and pivot and measures them in the world. The edge helpers work from
 * the corners that WorldCorners returns, and the clamp compares their x values to decide where a
 * header stays.
 */
#include "client/layout/UIHelper.h"

namespace zarn {
namespace {

// These serve as indexes into WorldCorners, so their order must match the order of its result.
enum Corner { LowerLeft, UpperLeft, UpperRight, LowerRight };

}  // namespace

void UIHelper::Hang(RectTransform& rect, Vector2 anchor, Vector2 anchoredPosition) {
    rect.SetAnchors(anchor);
    rect.SetPivot(anchor);
    rect.SetAnchoredPosition(anchoredPosition);
}

void UIHelper::SetPivotWithCurrentPosition(RectTransform& rect, Vector2 pivot) {
    // Moving pivot x from 0 to 1 at width 100 and scale 1 gives a shift of -100, so without
    // rotation the position grows by 100. Pivot and position are read before SetPivot changes
    // them.
    const Vector2 shift = Vector2(rect.LocalScale()) * rect.Size() * (rect.Pivot() - pivot);
    const Vector3 position = rect.LocalPosition() - rect.Rotation() * Vector3(shift, 0);
    rect.SetPivot(pivot);
    rect.SetLocalPosition(position);
}

Vector2 UIHelper::GetRectTransformLeft(const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    return {corners[LowerLeft].x, (corners[LowerLeft].y + corners[UpperLeft].y) / 2};
}

Vector2 UIHelper::GetRectTransformRight(const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    return {corners[LowerRight].x, (corners[UpperRight].y + corners[LowerRight].y) / 2};
}

Vector2 UIHelper::GetRectTransformCenter(const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    return (corners[LowerLeft] + corners[UpperRight]) / 2.0f;
}

void UIHelper::ClampHorizontalPositionWithinParentAndViewport(RectTransform& rect,
                                                              const RectTransform& parent,
                                                              const RectTransform& viewport) {
    const float edge = GetRectTransformLeft(viewport).x;
    const float parentLeft = GetRectTransformLeft(parent).x, parentRight = GetRectTransformRight(parent).x;
    const float width = GetRectTransformRight(rect).x - GetRectTransformLeft(rect).x;
    // With a parent from 0 to 1000 and a width of 200 at scale 1, an edge at -50 gives 0, one at
    // 900 gives 800, and one at 300 is followed. This needs a rect anchored and pivoted at the
    // parent's left.
    if (edge <= parentLeft) {
        rect.SetAnchoredPosition({0, rect.AnchoredPosition().y});
    } else if (edge >= parentRight - width) {
        rect.SetAnchoredPosition({parent.Size().x - rect.Size().x, rect.AnchoredPosition().y});
    } else {
        rect.SetPosition({edge, rect.Position().y, rect.Position().z});
        rect.SetRotation(kNoRotation);
    }
}

}  // namespace zarn
