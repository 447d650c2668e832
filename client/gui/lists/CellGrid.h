#pragma once

namespace zarn {

/// A grid of cells, of which some rows can be seen at once.
struct CellGrid {
    int InRow, InView;

    /// How many empty cells fill up the view, or else the last row. Full rows need none.
    int CountPlaceholders(int cells) const {
        if (cells % InRow == 0) return 0;
        return cells > InView ? InRow - cells % InRow : InView - cells;
    }
};

}  // namespace zarn
