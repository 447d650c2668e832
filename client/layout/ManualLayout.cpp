/*
 * Holds what the layouts share: when they recalculate, how they reach the layouts below them, and
 * which children they place. A call goes down the tree through RecalculateSubLayouts, so inner
 * sizes are settled before an outer layout reads them. RecalculateLayoutsAround first climbs to
 * the outermost layout and starts that descent there. Calls may be immediate or gathered into one
 * at the end of the frame.
 */
#include "client/layout/ManualLayout.h"

#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn {
namespace {

const TemplateClass<ManualLayoutElement> kManualLayoutElement;

}  // namespace

void LayoutPaddings::DataParts(DataFields& data) {
    data("Left", Left);
    data("Right", Right);
    data("Top", Top);
    data("Bottom", Bottom);
}

void ReadPaddings(DataFields& data, LayoutPaddings& paddings) {
    // Comes first, so that single sides given in "Paddings" are applied on top of the common
    // value.
    if (const auto all = data.Get<int>("Padding")) paddings = {*all, *all, *all, *all};
    data("Paddings", paddings);
}

void AbstractManualLayout::DataParts(DataFields& data) {
    data("RecalculateOnEnable", RecalculateOnEnable);
    data("IsSubLayoutsStatic", IsSubLayoutsStatic);
    data("IsNonStaticScrollView", IsNonStaticScrollView);
    data("MaxWidth", MaxWidth);
    data("MaxHeight", MaxHeight);
}

void AbstractManualLayout::OnEnabled() {
    if (RecalculateOnEnable) Recalculate();
}

void AbstractManualLayout::MarkToRecalculateAtTheEndOfFrame() {
    // Only the call that finds the flag unset starts a task; the others rely on the one already
    // waiting.
    if (!std::exchange(m_needToRecalculate, true)) Forget(RecalculateAtTheEndOfFrame(), shared_from_this());
}

Task<> AbstractManualLayout::RecalculateAtTheEndOfFrame() {
    co_await EndOfFrame(DestroyToken());
    // Clears the flag when the scope ends, after Recalculate. A mark made during that
    // recalculation therefore finds the flag still set and starts no second one.
    const Subscription unmark([this] { m_needToRecalculate = false; });
    Recalculate();
}

void AbstractManualLayout::MarkOnceThenRecalculate() {
    if (std::exchange(m_wasMarked, true)) return Recalculate();
    MarkToRecalculateAtTheEndOfFrame();
}

// Looks at direct children only, switched off ones included. Deeper layouts are reached when the
// layouts found here recalculate their own children.
void AbstractManualLayout::Init() {
    m_subLayouts.emplace();
    for (int i = 0; i < Own().ChildCount(); ++i) {
        if (auto* layout = Own().Child(i).Object().GetComponent<AbstractManualLayout>())
            m_subLayouts->push_back(layout);
    }
}

void AbstractManualLayout::RecalculateSubLayouts() {
    // With IsSubLayoutsStatic the first list is kept, so a child added later is missed until Init
    // is called again.
    if (!m_subLayouts || !IsSubLayoutsStatic) Init();
    for (const Live<AbstractManualLayout>& layout : *m_subLayouts) {
        // An entry in a kept list may have been destroyed since it was found.
        if (layout) layout->Recalculate();
    }
}

std::vector<RectTransform*> AbstractManualLayout::ChildrenToPlace() const {
    std::vector<RectTransform*> children;
    for (int i = 0; i < Own().ChildCount(); ++i) {
        const SceneObject& child = Own().Child(i).Object();
        const auto* element = child.GetComponent<ManualLayoutElement>();
        // Asks for the child's own switch, not its parents', so a layout can be worked out while
        // something above it is off.
        if (child.IsActiveSelf() && !(element && element->IgnoreInLayout)) children.push_back(&RectOf(child));
    }
    return children;
}

// Copies the content's size to the scroll view and its viewport, up to the limits: content of 300
// by 900 with a MaxHeight of 500 gives 300 by 500.
void AbstractManualLayout::RecalculateScroll() const {
    const ScrollView* scroll = IsNonStaticScrollView ? FindAbove<ScrollView>(Own()) : nullptr;
    if (!scroll || !scroll->HasContent()) return;
    Vector2 size = scroll->Content().SizeDelta();
    if (MaxWidth != 0) size.x = std::min(size.x, MaxWidth);
    if (MaxHeight != 0) size.y = std::min(size.y, MaxHeight);
    RectOf(*scroll).SetSize(size);
    scroll->Viewport().SetSize(size);
}

void ManualLayoutElement::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    data("IgnoreInLayout", IgnoreInLayout);
    data("Grow", Grow);
    data("FlexState", ElementFlexState);
    data("LeftPadding", LeftPadding);
    data("RightPadding", RightPadding);
}

void ManualLayoutElement::SetWidth(float width) { Own().SetSizeDelta({width, Own().SizeDelta().y}); }

void ManualLayoutElement::SetHeight(float height) { Own().SetSizeDelta({Own().SizeDelta().x, height}); }

// The shift is added to the present position, so the element must have been placed afresh; a
// second call would move it again. Centred paddings of 10 and 20 move it by -5.
void ManualLayoutElement::SetWidth(float width, Alignment localAlignment) {
    SetWidth(width - LeftPadding - RightPadding);
    const float shift = localAlignment == Alignment::Start ? LeftPadding
                        : localAlignment == Alignment::End ? -RightPadding
                                                           : (LeftPadding - RightPadding) / 2;
    Own().SetAnchoredPosition(Own().AnchoredPosition() + Vector2(shift, 0));
}

// An object may carry both a group and a ManualLayoutElement; the element is returned only if
// there is nothing else.
AbstractManualLayout* LayoutOf(const SceneObject& object) {
    for (AbstractManualLayout* layout : object.GetComponents<AbstractManualLayout>()) {
        if (!dynamic_cast<ManualLayoutElement*>(layout)) return layout;
    }
    return object.GetComponent<AbstractManualLayout>();
}

void RecalculateLayoutsAround(const SceneObject& element) {
    auto* outermost = LayoutOf(element);
    for (const Transform* above = element.GetTransform().Parent(); above; above = above->Parent()) {
        auto* layout = LayoutOf(above->Object());
        // The chain ends at the first parent without a layout, so layouts above such a gap are not
        // recalculated.
        if (!layout) break;
        outermost = layout;
    }
    if (outermost) outermost->Recalculate();
}

}  // namespace zarn
