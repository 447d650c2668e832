/*
 * Lines children up in a row or a column, spreads them evenly, or fans them out as a stack. The
 * row and the column measure their children while placing them, wrap themselves around the result,
 * stretch the children that ask for it and finally hang themselves in their parent. That order
 * matters, because stretching needs the group's final size and hanging keeps it. The flexible row
 * works the other way round: its width is given, and the growing children are fitted into it.
 */
#include "client/layout/LayoutGroups.h"

#include "client/layout/UIHelper.h"
#include "platform/scene/TemplateFile.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

const TemplateClass<ManualHorizontalLayoutGroup> kHorizontal;
const TemplateClass<ManualVerticalLayoutGroup> kVertical;
const TemplateClass<ManualFlexHorizontalLayoutGroup> kFlexHorizontal;
const TemplateClass<ManualExpandingGroup> kExpanding;
const TemplateClass<ManualOffsetLayoutGroup> kOffset;

// Turns an alignment into a fraction of the parent, counted from the left or the lower edge. Where
// Start has to mean the upper edge, the caller takes 1 minus this.
float AnchorOf(Alignment alignment) {
    switch (alignment) {
        case Alignment::Start:
            return 0;
        case Alignment::Center:
            return 0.5f;
        case Alignment::End:
            return 1;
    }
    throw ArgumentOutOfRangeException("alignment");
}

// Null both for a child without an element and for one whose element is not stretched, so callers
// need a single test.
ManualLayoutElement* StretchedElement(const RectTransform& child) {
    auto* element = child.Object().GetComponent<ManualLayoutElement>();
    return element && element->ElementFlexState == FlexState::Stretched ? element : nullptr;
}

// 0 means that the child keeps its own width.
float GrowOf(const RectTransform& child) {
    const auto* element = child.Object().GetComponent<ManualLayoutElement>();
    return element ? element->Grow : 0;
}

}  // namespace

void AbstractManualLayoutGroup::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    ReadPaddings(data, Paddings);
    data("Spacing", Spacing);
    data("MinSize", MinSize);
    data("LocalAlignment", LocalAlignment);
    data("GlobalAlignmentHorizontal", GlobalAlignmentHorizontal);
    data("GlobalAlignmentVertical", GlobalAlignmentVertical);
    data("KeepsAnchors", KeepsAnchors);
    data("ResetPositionOnRecalculate", ResetPositionOnRecalculate);
    data("IgnoreHorizontalSize", IgnoreHorizontalSize);
    data("IgnoreVerticalSize", IgnoreVerticalSize);
    data("IsCenteredWhileLessThanMinSize", IsCenteredWhileLessThanMinSize);
    data("AlignAreaMinWidth", AlignAreaMinWidth);
    data("AlignAreaMinHeight", AlignAreaMinHeight);
    data("RestoreItemsPivotOnRecalculate", RestoreItemsPivotOnRecalculate);
}

// Here x is the distance from the group's left edge. With Start and an upper padding of 3, the
// child sits 3 above the lower edge.
void AbstractManualLayoutGroup::PlaceInRow(RectTransform& child, float x) const {
    // Both paddings lift the child: the upper one at the lower edge, and the other way round.
    const int y = LocalAlignment == Alignment::Start ? Paddings.Top
                  : LocalAlignment == Alignment::End ? Paddings.Bottom
                                                     : 0;
    UIHelper::Hang(child, {0, AnchorOf(LocalAlignment)}, {x, y});
}

// Hanging a child replaces its pivot, so callers read the pivot beforehand and hand it back here
// once the child is in place.
void AbstractManualLayoutGroup::RestorePivot(RectTransform& child, Vector2 pivot) const {
    if (RestoreItemsPivotOnRecalculate) UIHelper::SetPivotWithCurrentPosition(child, pivot);
}

void AbstractManualLayoutGroup::StretchToOwnHeight(const std::vector<RectTransform*>& children) const {
    for (const RectTransform* child : children) {
        if (ManualLayoutElement* element = StretchedElement(*child)) element->SetHeight(Own().Size().y);
    }
}

// Takes the content without paddings, whereas MinSize is compared with the size that includes
// them. A side that is ignored keeps its present length.
void AbstractManualLayoutGroup::WrapAround(Vector2 content) const {
    const Vector2 needed = glm::max(MinSize, content + Paddings.Both());
    Own().SetSize(
        {IgnoreHorizontalSize ? Own().Size().x : needed.x, IgnoreVerticalSize ? Own().Size().y : needed.y});
}

void AbstractManualLayoutGroup::SetupAlignment() const {
    if (KeepsAnchors) return;
    // Read before the anchors change, because the size of an element stretched between anchors
    // depends on them. Once it hangs from a single point, the same numbers can be set as its size
    // delta.
    const Vector2 size = Own().Size();
    Vector2 anchor{AnchorOf(GlobalAlignmentHorizontal), 1 - AnchorOf(GlobalAlignmentVertical)};
    // Each axis is judged by itself: a group of 100 by 55 with an area of 101 by 0 is centred
    // across but not vertically.
    if (IsCenteredWhileLessThanMinSize && size.x < AlignAreaMinWidth) anchor.x = 0.5f;
    if (IsCenteredWhileLessThanMinSize && size.y < AlignAreaMinHeight) anchor.y = 0.5f;
    UIHelper::Hang(Own(), anchor, ResetPositionOnRecalculate ? Vector2(0) : Own().AnchoredPosition());
    Own().SetSizeDelta(size);
}

void ManualHorizontalLayoutGroup::Recalculate() {
    RecalculateSubLayouts();
    const std::vector<RectTransform*> children = ChildrenToPlace();
    float width = 0, tallest = 0;
    for (RectTransform* child : children) {
        const Vector2 pivot = child->Pivot();
        PlaceInRow(*child, Paddings.Left + width);
        RestorePivot(*child, pivot);
        tallest = std::max(tallest, child->SizeDelta().y);
        width += child->SizeDelta().x + Spacing;
    }
    // Takes off the gap after the last child. Children of 30 and 50 with a gap of 10 leave 100 -
    // 10 = 90. Without children this is -Spacing, and the maximum in WrapAround keeps the result
    // from falling below MinSize.
    WrapAround({width - Spacing, tallest});
    StretchToOwnHeight(children);
    SetupAlignment();
}

void ManualVerticalLayoutGroup::OnCreated() {
    // The flag is read only at creation, so it must be set by then for the column to follow the
    // screen. A column that wraps its children takes its width from them instead.
    if (!IgnoreHorizontalSize) return;
    Screen::Current().Resized.Add(this, &ManualVerticalLayoutGroup::MarkToRecalculateAtTheEndOfFrame);
}

void ManualVerticalLayoutGroup::Recalculate() {
    RecalculateSubLayouts();
    const std::vector<RectTransform*> children = ChildrenToPlace();
    const int x = LocalAlignment == Alignment::Start ? Paddings.Left
                  : LocalAlignment == Alignment::End ? -Paddings.Right
                                                     : 0;
    float height = 0, widest = 0;
    for (RectTransform* child : children) {
        // Taken to zero so that its old width does not count in widest; otherwise the column could
        // not become narrower than its stretched children were before.
        if (ManualLayoutElement* element = StretchedElement(*child)) element->SetWidth(0);
        const Vector2 pivot = child->Pivot();
        UIHelper::Hang(*child, {AnchorOf(LocalAlignment), 1}, {x, -Paddings.Top - height});
        RestorePivot(*child, pivot);
        widest = std::max(widest, child->SizeDelta().x);
        height += child->SizeDelta().y + Spacing;
    }
    WrapAround({widest, height - Spacing});
    // Needs the width that WrapAround has just settled. The alignment shift is added to the
    // position set in the loop above, so this must run once after each placing.
    for (const RectTransform* child : children) {
        if (ManualLayoutElement* element = StretchedElement(*child))
            element->SetWidth(Own().Size().x, LocalAlignment);
    }
    SetupAlignment();
}

void ManualFlexHorizontalLayoutGroup::DataParts(DataFields& data) {
    AbstractManualLayoutGroup::DataParts(data);
    data("StretchByAnchors", StretchByAnchors);
}

void ManualFlexHorizontalLayoutGroup::Recalculate() {
    RecalculateSubLayouts();
    const std::vector<RectTransform*> children = ChildrenToPlace();
    // One extra gap is added because the loop takes one off per child. For a width of 400, gaps of
    // 10, a fixed child of 40 and two growing ones, 410 - 50 - 10 - 10 leaves 340; Grow values of
    // 1 and 3 make that 85 and 255.
    float free = Own().Size().x - Paddings.Both().x + Spacing, totalGrow = 0;
    for (const RectTransform* child : children) {
        free -= Spacing + (GrowOf(*child) > 0 ? 0 : child->SizeDelta().x);
        totalGrow += GrowOf(*child);
    }
    float x = Paddings.Left;
    for (RectTransform* child : children) {
        const Vector2 pivot = child->Pivot();
        const bool grows = GrowOf(*child) > 0;
        const float width = grows ? GrowOf(*child) / totalGrow * free : child->SizeDelta().x;
        PlaceInRow(*child, x);
        if (grows) PlaceFlexible(*child, x, width);
        RestorePivot(*child, pivot);
        x += width + Spacing;
    }
    // The row neither resizes nor hangs itself, so MinSize and the global alignments have no
    // effect here.
    StretchToOwnHeight(children);
}

// With StretchByAnchors the width is held as fractions of the row: from 145 to 400 in a row of 400
// gives 0.3625 to 1, which is 510 wide once the row is 800. A row without width allows no such
// fractions, so the child gets a fixed width.
void ManualFlexHorizontalLayoutGroup::PlaceFlexible(RectTransform& child, float x, float width) const {
    const float whole = Own().Size().x, anchor = AnchorOf(LocalAlignment);
    if (!StretchByAnchors || whole <= 0) return child.SetSizeDelta({width, child.SizeDelta().y});
    child.SetAnchors({x / whole, anchor}, {(x + width) / whole, anchor});
    child.SetAnchoredPosition({0, 0});
    child.SetSizeDelta({0, child.SizeDelta().y});
}

void ManualExpandingGroup::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    data("Orientation", Direction);
}

void ManualExpandingGroup::Recalculate() {
    RecalculateSubLayouts();
    const std::vector<RectTransform*> children = ChildrenToPlace();
    for (std::size_t i = 0; i < children.size(); ++i) {
        // Leaves equal room before the first and after the last: three children stand at 0.25, 0.5
        // and 0.75. Vertically the first is the lowest.
        const float share = static_cast<float>(i + 1) / static_cast<float>(children.size() + 1);
        children[i]->SetAnchors(Direction == Orientation::Horizontal ? Vector2(share, 0.5f)
                                                                     : Vector2(0.5f, share));
        children[i]->SetAnchoredPosition({0, 0});
    }
}

void ManualOffsetLayoutGroup::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    ReadPaddings(data, Paddings);
    data("CellSize", CellSize);
    data("CellPositionOffset", CellPositionOffset);
    data("CellSizeOffset", CellSizeOffset);
    data("LocalAlignmentHorizontal", LocalAlignmentHorizontal);
    data("LocalAlignmentVertical", LocalAlignmentVertical);
}

void ManualOffsetLayoutGroup::Recalculate() {
    RecalculateSubLayouts();
    // The cell is a copy, so the growth from child to child does not pile up in CellSize over
    // several runs.
    Vector2 position{Paddings.Left, Paddings.Bottom}, extent = position, cell = CellSize;
    for (RectTransform* child : ChildrenToPlace()) {
        UIHelper::Hang(*child, {AnchorOf(LocalAlignmentHorizontal), AnchorOf(LocalAlignmentVertical)},
                       position);
        child->SetSizeDelta(cell);
        position += CellPositionOffset;
        // Overwritten on each pass, so the last child decides. The position is already one step
        // ahead by then, which the final subtraction makes good: three cells of 100 shifted by 20
        // give 100 + 60 - 20 = 140.
        extent = cell + glm::abs(position);
        cell += CellSizeOffset;
    }
    Own().SetSizeDelta(extent + Vector2(Paddings.Right, Paddings.Top) - glm::abs(CellPositionOffset));
}

}  // namespace zarn
