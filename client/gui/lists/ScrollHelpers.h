#pragma once
#include <vector>

#include "client/gui/elements/UIElement.h"
#include "client/gui/lists/UICollectionScroller.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

namespace ExtendedScrollRect {

/// How far the content is pulled down beyond its top; less than 0 where it is pulled up beyond its bottom.
float VerticalOverscrollPosition(const ScrollView& scrollRect);
inline float VerticalAbsOverscrollPosition(const ScrollView& scrollRect) {
    return std::abs(VerticalOverscrollPosition(scrollRect));
}

}  // namespace ExtendedScrollRect

/// Lets the phone vibrate once when the scroll view on its object is pulled well beyond its top or bottom.
class UIScrollRectHandler final : public Component {
 public:
    bool VibrationEnable = false;

    void OnRectScrolledToTop() const { Vibrate(); }
    void OnRectScrolledToBottom() const { Vibrate(); }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    void OnValueChanged(Vector2 position);
    void Vibrate() const;

    bool m_isReachedTop = false, m_isReachedBottom = false;
};

/// Tells which child of the content lies on a line across the scroll view on its object, so that tabs can
/// follow.
class UIMainScrollTabsChecker final : public Component {
 public:
    UICollectionScroller::Axis Axis = UICollectionScroller::Axis::Horizontal;
    bool IsChildrenCountChanging = false;
    /// How far the line is from the left or the top; without one it is near the middle.
    std::optional<float> Padding;
    /// So near to the start or the end of the way, the first or the last child counts.
    float MinScrollDelta = 0.01f, MaxScrollDelta = 0.99f;

    IReadOnlyReactiveProperty<int>& TriggeredSceneObjectIndex() const { return m_triggeredSceneObjectIndex; }
    void SetTriggeredSceneObjectIndex(int index) { m_triggeredSceneObjectIndex = index; }
    bool IsScrollBlocked() const { return !Scroll().IsEnabled(); }
    void BlockScroll() const { Scroll().SetEnabled(false); }
    void UnblockScroll() const { Scroll().SetEnabled(true); }
    /// Back to the first child.
    void ResetScroll() const;

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnEnabled() override { Check(); }
    void OnUpdate() override;

 private:
    ScrollView& Scroll() const { return *Live(Object().GetComponent<ScrollView>()); }
    void OnValueChanged(Vector2) { m_hasMoved = true; }
    void CollectChildren();
    bool LiesOnTheLine(const SceneObject& child) const;
    void Check();

    NotCopied<ReactiveProperty<int>> m_triggeredSceneObjectIndex;
    NotCopied<std::vector<Live<SceneObject>>> m_children;
    int m_groupSpacing = 0, m_frames = 0;
    bool m_hasMoved = false;
};

/// A part of an element that an elastic list lifts while the element is the chosen one.
class ElasticScrollElementNestedObject final : public Component {
 public:
    float DefaultYPos = 0, SelectedYPos = 0;

    void DataParts(DataFields& data);
};

class ElasticScrollElementView : public UIElement {
 public:
    RectTransform& ElementRoot() const { return m_elementRoot ? *m_elementRoot : RectOf(*this); }
    std::vector<ElasticScrollElementNestedObject*> NestedObjects() const {
        return Object().GetComponentsInChildren<ElasticScrollElementNestedObject>(Inactive::Include);
    }

 private:
    OptionalPart<RectTransform> m_elementRoot{this, "ElementRoot"};
};

}  // namespace zarn
