/*
 * Turns a list of rows into a grid by translating between cells and rows. A changed number of
 * cells reaches the base list as rows added or dropped at its end, and the measuring that follows
 * refills the rows in sight, which brings moved items to their new cells. That refill reads the
 * cell count, so the count is set before the base class is called.
 */
#include "platform/ui/controls/RecyclingGrid.h"

namespace zarn {

void RecyclingGrid::OnItemsInserted(int, int count, bool freezeEndEdge, bool keepVelocity) {
    ChangeCount(m_cellCount + count, freezeEndEdge, keepVelocity);
}

void RecyclingGrid::OnItemsRemoved(int, int count, bool freezeEndEdge, bool keepVelocity) {
    ChangeCount(m_cellCount - count, freezeEndEdge, keepVelocity);
}

void RecyclingGrid::OnItemsReset(int count, bool keepVelocity) {
    m_cellCount = count;
    RecyclingList::OnItemsReset(RowsFor(count), keepVelocity);
}

void RecyclingGrid::ChangeCount(int count, bool freezeEndEdge, bool keepVelocity) {
    m_cellCount = count;
    // With three cells to a row, going from 7 to 9 cells leaves 3 rows; the call with a count of 0
    // still matters, as it refills them.
    const int before = ItemCount(), rows = RowsFor(count);
    if (rows >= before) {
        RecyclingList::OnItemsInserted(before, rows - before, freezeEndEdge, keepVelocity);
    } else {
        RecyclingList::OnItemsRemoved(rows, before - rows, freezeEndEdge, keepVelocity);
    }
}

std::shared_ptr<ViewsHolder> RecyclingGrid::CreateViewsHolder(int index) {
    auto row = std::make_shared<Row>();
    row->InitEmpty("Row", Scroll().Content(), index);
    const int cells = std::max(CellsPerRow, 1);
    for (int i = 0; i < cells; ++i) {
        row->Cells.push_back(CreateCellViewsHolder());
        row->Cells.back()->Init(ItemTemplate(), RectOf(row->Root()), -1);
        // Equal shares of the row, with the spacing between them.
        const auto share = [cells](int place) {
            return static_cast<float>(place) / static_cast<float>(cells);
        };
        // With three cells and a spacing of 12, the middle cell gives up 4 on both sides and the
        // outer ones 8 on their inner side, so all stay equally wide.
        const float before = CellSpacing * share(i), behind = CellSpacing * (1 - share(i + 1));
        RectTransform& rect = RectOf(row->Cells.back()->Root());
        const bool isColumn = Scroll().IsHorizontal;
        if (isColumn) {
            // Y points up, so the first cell takes the topmost share.
            rect.SetAnchors({0, 1 - share(i + 1)}, {1, 1 - share(i)});
            rect.SetOffsets({0, behind}, {0, -before});
        } else {
            rect.SetAnchors({share(i), 0}, {share(i + 1), 1});
            rect.SetOffsets({before, 0}, {-behind, 0});
        }
    }
    return row;
}

void RecyclingGrid::UpdateViewsHolder(ViewsHolder& holder) {
    Row& row = static_cast<Row&>(holder);
    int index = row.ItemIndex * static_cast<int>(row.Cells.size());
    for (const auto& cell : row.Cells) {
        const bool isUsed = index < m_cellCount;
        // Cells beyond the last item get -1, by which VisibleCells passes them over.
        cell->ItemIndex = isUsed ? index++ : -1;
        cell->Root().SetActive(isUsed);
        if (isUsed) UpdateCellViewsHolder(*cell);
    }
}

void RecyclingGrid::OnCopied(const CopyMap& copies) {
    RecyclingList::OnCopied(copies);
    m_cellCount = 0;
}

}  // namespace zarn
