#pragma once
#include "platform/ui/controls/RecyclingList.h"

namespace zarn {

/// A recycled list whose items stand side by side: each of its rows holds several cells. Indices of items are
/// those of cells here; RecyclingList's own indices, sizes and movements are those of rows.
///
///     std::shared_ptr<ViewsHolder> CreateCellViewsHolder() override;  // only collects its views
///     void UpdateCellViewsHolder(ViewsHolder& cell) override;
class RecyclingGrid : public RecyclingList {
 public:
    int CellsPerRow = 1;
    float CellSpacing = 0;

    int CellCount() const { return m_cellCount; }
    int RowOf(int cell) const { return cell / std::max(CellsPerRow, 1); }
    /// The cells in sight, row by row.
    template <class Cell = ViewsHolder>
    std::vector<Cell*> VisibleCells() const {
        std::vector<Cell*> cells;
        for (const auto& row : VisibleHolders()) {
            for (const auto& cell : static_cast<const Row&>(*row).Cells) {
                if (cell->ItemIndex >= 0) cells.push_back(static_cast<Cell*>(cell.get()));
            }
        }
        return cells;
    }

    void OnItemsInserted(int index, int count, bool freezeEndEdge, bool keepVelocity) override;
    void OnItemsRemoved(int index, int count, bool freezeEndEdge, bool keepVelocity) override;
    void OnItemsReset(int count, bool keepVelocity) override;

 protected:
    virtual std::shared_ptr<ViewsHolder> CreateCellViewsHolder() = 0;
    virtual void UpdateCellViewsHolder(ViewsHolder& cell) = 0;

    std::shared_ptr<ViewsHolder> CreateViewsHolder(int row) final;
    void UpdateViewsHolder(ViewsHolder& row) final;
    void OnCopied(const CopyMap& copies) override;

 private:
    struct Row final : ViewsHolder {
        std::vector<std::shared_ptr<ViewsHolder>> Cells;
    };
    int RowsFor(int cells) const { return cells == 0 ? 0 : RowOf(cells - 1) + 1; }
    void ChangeCount(int count, bool freezeEndEdge, bool keepVelocity);

    int m_cellCount = 0;
};

}  // namespace zarn
