/*
 * Places children in equal cells, in columns of mixed heights or in wrapping rows, then fits the
 * element around them. Each Recalculate lets the child layouts settle first, then walks
 * ChildrenToPlace in sibling order while local counters track the next free spot. Those counters
 * are not kept, so each run starts again from the upper left corner.
 */
#include "client/layout/Grids.h"

#include "client/layout/UIHelper.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

// Anchors count from the lower left, so 1 is the upper edge and offsets down from it are negative.
constexpr Vector2 kUpperLeft{0, 1};

const TemplateClass<ManualGridGroup> kGrid;
const TemplateClass<ManualFlexGridGroupVertical> kFlexGrid;
const TemplateClass<ManualFlexGridGroupNotResizableVertical> kWrappingRows;

}  // namespace

void AbstractManualGrid::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    ReadPaddings(data, Paddings);
    data("Spacing", Spacing);
}

void ManualGridGroup::DataParts(DataFields& data) {
    AbstractManualGrid::DataParts(data);
    data("CellSize", CellSize);
    data("ConstraintsCount", ConstraintsCount);
    data("IsHorizontal", IsHorizontal);
    data("IsFlow", IsFlow);
    data("IgnoreDisabled", IgnoreDisabled);
}

int ManualGridGroup::CountedChildren() const {
    int count = 0;
    for (int i = 0; i < Own().ChildCount(); ++i)
        count += !IgnoreDisabled || Own().Child(i).Object().IsActiveSelf();
    return count;
}

// Each cell brings one gap, so the surplus one comes off: 2 columns of 100 with gaps of 10 give
// 220 - 10 = 210, plus paddings.
Vector2 ManualGridGroup::SizeFor(int columns, int rows) const {
    return (CellSize + Spacing) * Vector2(columns, rows) - Spacing + Paddings.Both();
}

// Divides the width into inLastRow + 1 parts of whole percents and centres a cell on each border.
// With 3 cells of 100, gaps of 10 and 2 children left, the width is 330, the first centre lies at
// 33 percent, 108.9, and the left edge at 58.9.
float ManualGridGroup::SpreadX(int column, int inLastRow) const {
    const int wholePercent = Div(100, inLastRow + 1) * (column + 1);
    const float width = SizeFor(ConstraintsCount, 0).x + (inLastRow == 1 ? 0 : Spacing.x);
    return width / 100 * wholePercent - CellSize.x / 2;
}

void ManualGridGroup::Recalculate() {
    // Rem and Div below would otherwise divide by zero.
    if (ConstraintsCount < 1) {
        return HVLogger::Error("ManualGridGroup.Recalculate::Constraints count field has incorrect value");
    }
    RecalculateSubLayouts();
    const int total = CountedChildren();
    const int inLastRow = IsFlow && total > 1 ? Rem(total, ConstraintsCount) : 0;
    int placed = 0, columns = 0, rows = 0;
    for (RectTransform* child : ChildrenToPlace()) {
        const int along = Rem(placed, ConstraintsCount), line = Div(placed, ConstraintsCount);
        const int column = IsHorizontal ? along : line, row = IsHorizontal ? line : along;
        Vector2 corner = (CellSize + Spacing) * Vector2(column, row) + Vector2(Paddings.Left, Paddings.Top);
        // Holds only for the unfinished last row; inLastRow is 0 when that row is full.
        if (placed >= total - inLastRow) corner.x = SpreadX(column, inLastRow);
        UIHelper::Hang(*child, kUpperLeft, {corner.x, -corner.y});
        child->SetSizeDelta(CellSize);
        columns = std::max(columns, column + 1);
        rows = std::max(rows, row + 1);
        ++placed;
    }
    Own().SetSizeDelta(SizeFor(columns, rows));
    // Has to follow the new size, since the scroll view is fitted to its content's current size.
    RecalculateScroll();
}

void ManualFlexGridGroupVertical::Recalculate() {
    RecalculateSubLayouts();
    const float height = Own().SizeDelta().y;
    float columnX = 0, columnWidth = 0, filled = 0;
    for (RectTransform* child : ChildrenToPlace()) {
        if (child->Object().GetComponent<ManualLayoutElement>()) {
            throw HVNotImplementedException(
                "ManualFlexGridGroupVertical doesn't know how to work with non-ignored ManualLayoutElement");
        }
        const Vector2 size = child->SizeDelta();
        // The gap counts towards the room needed: at height 200, after two children of 60 with
        // gaps of 10, a third needs 10 + 140 + 60 = 210 and opens a new column.
        if (height - Paddings.Bottom < Spacing.y + filled + size.y) {
            columnX += columnWidth + Spacing.x;
            columnWidth = filled = 0;
        }
        UIHelper::Hang(*child, kUpperLeft, {columnX + Paddings.Left, -(filled + Paddings.Top)});
        filled += size.y + Spacing.y;
        columnWidth = std::max(columnWidth, size.x);
    }
    Own().SetSizeDelta({columnX + columnWidth + Paddings.Both().x, height});
}

void ManualFlexGridGroupNotResizableVertical::DataParts(DataFields& data) {
    AbstractManualGrid::DataParts(data);
    data("CellHeight", CellHeight);
    data("AllowWidthResize", AllowWidthResize);
}

void ManualFlexGridGroupNotResizableVertical::Recalculate() {
    RecalculateSubLayouts();
    const std::vector<RectTransform*> children = ChildrenToPlace();
    const float available = Own().Size().x - Paddings.Both().x;
    Vector2 position{Paddings.Left, -Paddings.Top};
    float tallest = 0;
    for (RectTransform* child : children) {
        child->SetSizeDelta({child->SizeDelta().x, CellHeight});
        const Vector2 size = child->Size();
        if (available < position.x + size.x) position = {Paddings.Left, position.y - size.y - Spacing.y};
        // Still too wide after the wrap, so the element itself is widened; available keeps its old
        // value for the later children.
        if (AllowWidthResize && available < position.x + size.x)
            Own().SetSize({position.x + size.x, Own().Size().y});
        tallest = std::max(tallest, size.y);
        child->SetAnchoredPosition(position);
        position.x += size.x + Spacing.x;
    }
    Own().SetSize({Own().Size().x, children.empty() ? 0 : tallest - position.y + Paddings.Bottom});
}

}  // namespace zarn
