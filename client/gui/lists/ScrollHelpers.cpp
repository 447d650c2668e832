/*
 * Turns the position of a scroll view into signals: a vibration when it is pulled past an end, and
 * the index of the child lying on a line across the viewport. Both components subscribe to
 * ValueChanged in OnCreated. The handler reacts at once, while the checker only notes the movement
 * and looks at its children every few frames.
 */
#include "client/gui/lists/ScrollHelpers.h"

#include "client/layout/LayoutGroups.h"
#include "client/phone/Vibro.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using UICollectionScroller::Bound;
using ScrollAxis = UICollectionScroller::Axis;

constexpr int kFramesBetweenChecks = 5;

const TemplateClass<UIScrollRectHandler> kUIScrollRectHandler;
const TemplateClass<UIMainScrollTabsChecker> kUIMainScrollTabsChecker;
const TemplateClass<ElasticScrollElementNestedObject> kElasticScrollElementNestedObject;
const TemplateClass<ElasticScrollElementView> kElasticScrollElementView;

}  // namespace

float ExtendedScrollRect::VerticalOverscrollPosition(const ScrollView& scrollRect) {
    const float scrolled = scrollRect.Scrolled().y;
    // With a range of 600, -200 is clamped to 0 and gives 200, and 800 is clamped to 600 and gives
    // -200; inside the range the result is 0.
    return std::clamp(scrolled, 0.0f, scrollRect.Range().y) - scrolled;
}

void UIScrollRectHandler::DataParts(DataFields& data) { data("VibrationEnable", VibrationEnable); }

void UIScrollRectHandler::OnCreated() {
    Live(Object().GetComponent<ScrollView>())->ValueChanged.Add(this, &UIScrollRectHandler::OnValueChanged);
}

void UIScrollRectHandler::OnValueChanged(Vector2 position) {
    const float elasticity = Live(Object().GetComponent<ScrollView>())->Elasticity;
    // The position is 1 at the top and 0 at the bottom. The exchange stores the new state and
    // returns the old one, so a pull counts only as it crosses the threshold, and again only after
    // coming back.
    if (!std::exchange(m_isReachedTop, position.y > 1 + elasticity) && m_isReachedTop) OnRectScrolledToTop();
    if (!std::exchange(m_isReachedBottom, position.y < -elasticity) && m_isReachedBottom)
        OnRectScrolledToBottom();
}

void UIScrollRectHandler::Vibrate() const {
    if (VibrationEnable) Vibro::Event(VibroEventType::NotifySuccess);
}

void UIMainScrollTabsChecker::DataParts(DataFields& data) {
    data("Axis", Axis);
    data("IsChildrenCountChanging", IsChildrenCountChanging);
    data("Padding", Padding);
    data("MinScrollDelta", MinScrollDelta);
    data("MaxScrollDelta", MaxScrollDelta);
}

void UIMainScrollTabsChecker::OnCreated() {
    if (const auto* group = Scroll().Content().Object().GetComponent<AbstractManualLayoutGroup>())
        m_groupSpacing = group->Spacing;
    CollectChildren();
    Scroll().ValueChanged.Add(this, &UIMainScrollTabsChecker::OnValueChanged);
}

void UIMainScrollTabsChecker::OnUpdate() {
    m_frames = (m_frames + 1) % kFramesBetweenChecks;
    // The flag is taken only on a check frame, so movement in between is kept for the next one.
    if (m_frames == 0 && std::exchange(m_hasMoved, false)) Check();
}

void UIMainScrollTabsChecker::ResetScroll() const {
    Scroll().SetScrolled(Vector2(0));
    Scroll().ValueChanged.Raise(Scroll().NormalizedPosition());
}

void UIMainScrollTabsChecker::CollectChildren() {
    const RectTransform& content = Scroll().Content();
    m_children.clear();
    for (int i = 0; i < content.ChildCount(); ++i) m_children.push_back(&content.Child(i).Object());
}

bool UIMainScrollTabsChecker::LiesOnTheLine(const SceneObject& child) const {
    const bool isVertical = Axis == ScrollAxis::Vertical;
    const Bound start = isVertical ? Bound::Up : Bound::Left, end = isVertical ? Bound::Bottom : Bound::Right;
    const auto distanceOf = [&](Bound edge) {
        const Vector2 offset = UICollectionScroller::GetOffset(Scroll(), RectOf(child), edge, start);
        // Offsets run from the child's edge to the viewport's start and y points up, so a child
        // below the top gives a positive y, while one to the right gives a negative x until the
        // sign is turned.
        return isVertical ? offset.y : -offset.x;
    };
    const float line = Padding.value_or(Scroll().Viewport().Size()[isVertical ? 1 : 0] / 2 -
                                        static_cast<float>(m_groupSpacing));
    // Both are strict, so a line exactly between two children hits neither.
    return distanceOf(start) < line && distanceOf(end) > line;
}

void UIMainScrollTabsChecker::Check() {
    if (IsChildrenCountChanging) CollectChildren();
    const auto hit = std::ranges::find_if(
        m_children, [this](const Live<SceneObject>& child) { return child && LiesOnTheLine(*child); });
    // Without a hit the last index stays, even at the ends of the way. Past this point the list is
    // not empty, so end() - 1 is valid.
    if (hit == m_children.end()) return;

    const Vector2 position = Scroll().NormalizedPosition();
    // Vertical positions fall from 1 to 0 on the way down.
    const float way = Axis == ScrollAxis::Vertical ? 1 - position.y : position.x;
    const auto shown = way <= MinScrollDelta   ? m_children.begin()
                       : way >= MaxScrollDelta ? m_children.end() - 1
                                               : hit;
    m_triggeredSceneObjectIndex.SetValue(static_cast<int>(shown - m_children.begin()));
}

void ElasticScrollElementNestedObject::DataParts(DataFields& data) {
    data("DefaultYPos", DefaultYPos);
    data("SelectedYPos", SelectedYPos);
}

}  // namespace zarn
