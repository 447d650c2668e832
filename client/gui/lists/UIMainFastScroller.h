#pragma once
#include "client/gui/lists/UICollectionScroller.h"

namespace zarn {

class DataFields;

/// Lets the scroll view on its object glide to an element. A new way takes the place of the last.
class UIMainFastScroller final : public Component {
 public:
    Seconds ScrollTime{0.5};  // 0 jumps
    /// In the place of the time: how much of the whole way it goes in a second.
    std::optional<float> ScrollSpeed;
    /// These points of the element and of the viewport are to meet.
    UICollectionScroller::Bound TargetBound{}, RectBound{};
    /// Whether it stays where it is when the element is nearly there.
    bool CheckScrollEpsilonOnSmoothScrolling = true;

    ScrollView& ScrollRect() const { return *Live(Object().GetComponent<ScrollView>()); }
    /// `callback` hears false at the start and true at the end, and `onScroll` each step. A jump tells
    /// nobody. What is hidden has no place to go to.
    void ScrollTo(const Component& target, std::function<void(bool)> callback = {},
                  std::function<void()> onScroll = {});
    /// No further than it takes to see all of the element.
    void ScrollAutoVerticalIfOutside(const Component& element);
    void TryStopScroll() { StopRoutine(m_scrolling); }

    void DataParts(DataFields& data);

 private:
    void Glide(const SceneObject& target, UICollectionScroller::Aim aim,
               UICollectionScroller::SmoothScroll options);
    Routine ScrollIfOutside(Live<const SceneObject> element);

    RoutineHandle m_scrolling;
};

}  // namespace zarn
