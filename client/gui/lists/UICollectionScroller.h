#pragma once
#include <functional>

#include "client/layout/UIHelper.h"
#include "platform/math/Geometry.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/values/Enum.h"

/// Brings an item of a scroll view into sight. Distances are normalized: 1 is the whole way that it can
/// scroll.
namespace zarn::UICollectionScroller {

/// The middle of a rectangle, or of one of its edges.
enum class Bound { Center, Left, Right, Up, Bottom };
FLAGS(Axis, Horizontal = 1, Vertical = 2)

inline constexpr float SCROLL_EPSILON = 10;

/// That point of the target is to lie on that point of the viewport.
struct Aim {
    UICollectionScroller::Axis Axis = UICollectionScroller::Axis::Vertical;
    Bound TargetBound = Bound::Center, ScrollRectBound = Bound::Center;
};

struct SmoothScroll {
    /// Stays where it is when the way is shorter than SCROLL_EPSILON.
    bool CheckScrollEpsilon = false;
    /// With false at the start and with true at the end.
    std::function<void(bool)> Callback;
    /// After each move on the way.
    std::function<void()> OnScrollCallback;
};

/// As far as the content allows.
void ScrollTo(ScrollView& scrollRect, const RectTransform& target, Aim aim = {});
// Both are for StartRoutine. The second follows a target that moves, and its speed is normalized.
Routine ScrollSmoothlyByTimeAsync(Live<ScrollView> scrollRect, Live<SceneObject> target, Aim aim,
                                  Seconds time, SmoothScroll options = {});
Routine ScrollSmoothlyBySpeedAsync(Live<ScrollView> scrollRect, Live<SceneObject> target, Aim aim,
                                   float maxSpeed, SmoothScroll options = {});

/// Empty without a source.
Bounds TransformBoundsTo(const RectTransform* source, const Transform& target);
/// From the target's point to the viewport's, in the units of that.
Vector2 GetOffset(const ScrollView& scrollRect, const RectTransform& target, Bound targetBound,
                  Bound scrollRectBound);
/// 0 where the content has no room to move.
float NormalizeScrollDistance(const ScrollView& scrollRect, Axis axis, float distance);
float GetNormalizedScrollDistance(const ScrollView& scrollRect, Axis axis, Vector2 offset);
void MoveScroll(ScrollView& scrollRect, Axis axis, float step);
/// Moves by the offset, and tells those who listen to the scroll view.
void SetScrollPosition(ScrollView& scrollRect, Axis axis, Vector2 offset);

float TimeToDistanceEase(float t);
float DistanceToSpeedEase(float p);

/// Of a list of pointers to components, the first whose middle is nearest to the point in the world; null for
/// none.
template <class Elements>
auto FindClosestElement(Vector2 point, const Elements& elements) -> std::ranges::range_value_t<Elements> {
    const auto closest = std::ranges::min_element(elements, {}, [point](const auto& element) {
        return glm::distance(UIHelper::GetRectTransformCenter(RectOf(*element)), point);
    });
    return closest == std::ranges::end(elements) ? nullptr : *closest;
}

}  // namespace zarn::UICollectionScroller
