/*
 * Brings a target inside a scroll view to a chosen point of the viewport, at once or smoothly. The
 * offset is measured in the viewport's own space, divided by the scroll range and handed to
 * MoveScroll, which keeps the position within 0 to 1. The smooth ways are routines framed by Begin
 * and End: the callback gets false at the start and true once the way is done, even if there was
 * none to go.
 */
#include "client/gui/lists/UICollectionScroller.h"

#include "core/tasks/SafeInvoke.h"

namespace zarn::UICollectionScroller {
namespace {

Vector2 PointOf(Vector2 center, Vector2 extents, Bound bound) {
    switch (bound) {
        case Bound::Center:
            return center;
        case Bound::Left:
            return center - Vector2(extents.x, 0);
        case Bound::Right:
            return center + Vector2(extents.x, 0);
        case Bound::Up:
            return center + Vector2(0, extents.y);
        case Bound::Bottom:
            return center - Vector2(0, extents.y);
    }
    throw ArgumentOutOfRangeException("bound");
}

Vector2 OffsetOf(const ScrollView& scrollRect, const SceneObject& target, Aim aim) {
    return GetOffset(scrollRect, RectOf(target), aim.TargetBound, aim.ScrollRectBound);
}

void TellPosition(const ScrollView& scrollRect) {
    scrollRect.ValueChanged.Raise(scrollRect.NormalizedPosition());
}

/// Says whether there is a way to go; otherwise the scroll has ended already.
bool Begin(const SmoothScroll& options, const ScrollView& scrollRect, const SceneObject& target, Aim aim) {
    HVSafeInvoke(options.Callback, false);
    if (!options.CheckScrollEpsilon || glm::length(OffsetOf(scrollRect, target, aim)) >= SCROLL_EPSILON)
        return true;
    HVSafeInvoke(options.Callback, true);
    return false;
}

void End(const SmoothScroll& options, const ScrollView& scrollRect) {
    TellPosition(scrollRect);
    HVSafeInvoke(options.Callback, true);
}

Seconds FrameLength() { return FrameLoop::Current().Delta(FrameClock::Game); }

}  // namespace

Bounds TransformBoundsTo(const RectTransform* source, const Transform& target) {
    if (!source) return {};
    std::array<Vector3, 4> corners = source->WorldCorners();
    for (Vector3& corner : corners) corner = target.InverseTransformPoint(corner);
    return Bounds::Around(corners);
}

Vector2 GetOffset(const ScrollView& scrollRect, const RectTransform& target, Bound targetBound,
                  Bound scrollRectBound) {
    const RectTransform& viewport = scrollRect.Viewport();
    const Bounds bounds = TransformBoundsTo(&target, viewport);
    // Points from the target to the viewport's point, with y up: a row 850 below the middle gives
    // y = 850.
    return PointOf(viewport.LocalRect().Center(), viewport.Size() / 2.0f, scrollRectBound) -
           PointOf(Vector2(bounds.Center), Vector2(bounds.Extents), targetBound);
}

float NormalizeScrollDistance(const ScrollView& scrollRect, Axis axis, float distance) {
    const float range = scrollRect.Range()[axis == Axis::Vertical ? 1 : 0];
    // Content that fits has no range, and 0 then means no movement instead of a division by zero.
    return range > 0 ? distance / range : 0;
}

float GetNormalizedScrollDistance(const ScrollView& scrollRect, Axis axis, Vector2 offset) {
    return HasFlag(axis, Axis::Vertical) ? NormalizeScrollDistance(scrollRect, Axis::Vertical, offset.y)
                                         : NormalizeScrollDistance(scrollRect, Axis::Horizontal, offset.x);
}

void MoveScroll(ScrollView& scrollRect, Axis axis, float step) {
    Vector2 position = scrollRect.NormalizedPosition();
    if (HasFlag(axis, Axis::Horizontal)) position.x = std::clamp(position.x - step, 0.0f, 1.0f);
    // Subtracting suits both axes. Over a range of 1600, an offset of 850 is a step of 0.53 and
    // takes y from 1 at the top to 0.47; a target on the right has a negative offset and so raises
    // x.
    if (HasFlag(axis, Axis::Vertical)) position.y = std::clamp(position.y - step, 0.0f, 1.0f);
    scrollRect.SetNormalizedPosition(position);
}

void SetScrollPosition(ScrollView& scrollRect, Axis axis, Vector2 offset) {
    // One axis at a time, as GetNormalizedScrollDistance gives just the vertical distance when
    // both flags are set.
    for (const Axis one : {Axis::Vertical, Axis::Horizontal}) {
        if (HasFlag(axis, one))
            MoveScroll(scrollRect, one, GetNormalizedScrollDistance(scrollRect, one, offset));
    }
    TellPosition(scrollRect);
}

void ScrollTo(ScrollView& scrollRect, const RectTransform& target, Aim aim) {
    SetScrollPosition(scrollRect, aim.Axis, OffsetOf(scrollRect, target.Object(), aim));
}

// Level at both ends and 0.5 at t = 0.5, so the motion starts and stops gently.
float TimeToDistanceEase(float t) { return t * t * t * (t * (6 * t - 15) + 10); }

float DistanceToSpeedEase(float p) {
    // Gives 0.06 at p = 0 and p = 1, and full speed from about 0.21 to 0.79. It must not be 0 at
    // the start, or the scroll would never set off.
    const float fromMiddle = 2.4f * p - 1.2f;
    return std::clamp(1.5f - fromMiddle * fromMiddle, 0.0f, 1.0f);
}

Routine ScrollSmoothlyByTimeAsync(Live<ScrollView> scrollRect, Live<SceneObject> target, Aim aim,
                                  Seconds time, SmoothScroll options) {
    if (!Begin(options, *scrollRect, *target, aim)) co_return;
    const float distance =
        GetNormalizedScrollDistance(*scrollRect, aim.Axis, OffsetOf(*scrollRect, *target, aim));
    float moved = 0;
    for (Seconds timer{0}; timer <= time;) {
        timer += FrameLength();
        const float goal =
            distance * (timer < time ? TimeToDistanceEase(static_cast<float>(timer / time)) : 1);
        // Each step is the difference between two goals, so the steps add up to the distance
        // whatever the frame lengths, unless MoveScroll stops them at an end.
        MoveScroll(*scrollRect, aim.Axis, goal - std::exchange(moved, goal));
        if (options.OnScrollCallback) options.OnScrollCallback();
        co_yield RoutineWait::NextFrame();
    }
    End(options, *scrollRect);
}

Routine ScrollSmoothlyBySpeedAsync(Live<ScrollView> scrollRect, Live<SceneObject> target, Aim aim,
                                   float maxSpeed, SmoothScroll options) {
    if (!Begin(options, *scrollRect, *target, aim)) co_return;
    // No further than the content can go, or a target near its end would never be reached.
    const auto remaining = [&] {
        const float position = scrollRect->NormalizedPosition()[HasFlag(aim.Axis, Axis::Vertical) ? 1 : 0];
        const float distance =
            GetNormalizedScrollDistance(*scrollRect, aim.Axis, OffsetOf(*scrollRect, *target, aim));
        // A step can take the position down to 0 or up to 1. From 1, a distance of 1.09 becomes 1,
        // which can be reached.
        return std::clamp(distance, position - 1, position);
    };
    const float whole = remaining();
    // Measured anew each frame, so a moving target is followed. If whole is 0 the loop is skipped,
    // and so is the division by it.
    for (float left = whole; left != 0; left = remaining()) {
        const float limit = static_cast<float>(FrameLength().count()) * maxSpeed *
                            DistanceToSpeedEase((whole - left) / whole);
        MoveScroll(*scrollRect, aim.Axis, std::clamp(left, -limit, limit));
        // This step covered all that was left; leaving here avoids waiting for a rounded remainder
        // to become exactly 0.
        if (std::abs(left) <= limit) break;
        if (options.OnScrollCallback) options.OnScrollCallback();
        co_yield RoutineWait::NextFrame();
    }
    End(options, *scrollRect);
}

}  // namespace zarn::UICollectionScroller
