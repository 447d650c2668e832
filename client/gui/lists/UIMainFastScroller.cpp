/*
 * Turns a request to show an element into one movement of the scroll view on the same object.
 * Public calls end in Glide, which stops the movement under way and then chooses between speed,
 * jump and time. ScrollAutoVerticalIfOutside gets there by way of a routine that first measures
 * the element a frame later.
 */
#include "client/gui/lists/UIMainFastScroller.h"

#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using namespace UICollectionScroller;
using ScrollAxis = UICollectionScroller::Axis;

const TemplateClass<UIMainFastScroller> kUIMainFastScroller;

// A view that is not horizontal counts as vertical, whatever its other flag says.
ScrollAxis AxesOf(const ScrollView& scroll) {
    if (!scroll.IsHorizontal) return ScrollAxis::Vertical;
    return scroll.IsVertical ? ScrollAxis::Horizontal | ScrollAxis::Vertical : ScrollAxis::Horizontal;
}

}  // namespace

void UIMainFastScroller::DataParts(DataFields& data) {
    data("ScrollTime", ScrollTime);
    data("ScrollSpeed", ScrollSpeed);
    data("TargetBound", TargetBound);
    data("RectBound", RectBound);
    data("CheckScrollEpsilonOnSmoothScrolling", CheckScrollEpsilonOnSmoothScrolling);
}

void UIMainFastScroller::ScrollTo(const Component& target, std::function<void(bool)> callback,
                                  std::function<void()> onScroll) {
    if (!target.Object().IsActive()) return;
    Glide(target.Object(), {AxesOf(ScrollRect()), TargetBound, RectBound},
          {CheckScrollEpsilonOnSmoothScrolling, std::move(callback), std::move(onScroll)});
}

// A speed wins over the time, so a ScrollTime of 0 jumps only while ScrollSpeed is empty.
void UIMainFastScroller::Glide(const SceneObject& target, Aim aim, SmoothScroll options) {
    // Two routines at once would both move the same scroll view.
    TryStopScroll();
    SceneObject& goal = const_cast<SceneObject&>(target);
    if (ScrollSpeed) {
        m_scrolling = StartRoutine(
            ScrollSmoothlyBySpeedAsync(&ScrollRect(), &goal, aim, *ScrollSpeed, std::move(options)));
    } else if (ScrollTime == Seconds(0)) {
        // The options are not passed on here, which is why a jump calls neither callback.
        UICollectionScroller::ScrollTo(ScrollRect(), RectOf(target), aim);
    } else {
        m_scrolling = StartRoutine(
            ScrollSmoothlyByTimeAsync(&ScrollRect(), &goal, aim, ScrollTime, std::move(options)));
    }
}

void UIMainFastScroller::ScrollAutoVerticalIfOutside(const Component& element) {
    TryStopScroll();
    StartRoutine(ScrollIfOutside(&element.Object()));
}

Routine UIMainFastScroller::ScrollIfOutside(Live<const SceneObject> element) {
    co_yield RoutineWait::NextFrame();  // its layout may still be to come
    if (!element) co_return;
    for (const Bound edge : {Bound::Up, Bound::Bottom}) {
        // The offset runs from the element's edge to the viewport's, with y growing upwards. An
        // element's top at 120 above a viewport's top at 100 gives -20, so the view glides until
        // both tops meet. An element that sticks out at both ends is aligned by its top, as that
        // is tried first.
        const float inside = GetOffset(ScrollRect(), RectOf(*element), edge, edge).y;
        if (edge == Bound::Up ? inside >= 0 : inside <= 0) continue;
        Glide(*element, {ScrollAxis::Vertical, edge, edge}, {});
        co_return;
    }
}

}  // namespace zarn
