#pragma once
#include "client/layout/ManualLayout.h"

namespace zarn {

class AbstractManualGrid : public AbstractManualLayout {
 public:
    LayoutPaddings Paddings;
    Vector2 Spacing{0};

    void DataParts(DataFields& data);
};

/// Cells of one size, so many to a row or to a column.
class ManualGridGroup final : public AbstractManualGrid {
 public:
    Vector2 CellSize{0};
    int ConstraintsCount = 0;
    /// Whether rows are filled first.
    bool IsHorizontal = false;
    /// Whether a last row that is not full is spread over the width.
    bool IsFlow = false;
    /// Whether children that are switched off are left out when that row is counted.
    bool IgnoreDisabled = false;

    void Recalculate() override;
    void DataParts(DataFields& data);

 private:
    int CountedChildren() const;
    Vector2 SizeFor(int columns, int rows) const;
    float SpreadX(int column, int inLastRow) const;
};

/// Children of their own sizes fill columns from the top; the element keeps its height and grows wider.
class ManualFlexGridGroupVertical final : public AbstractManualGrid {
 public:
    void Recalculate() override;
};

/// Children of one height fill rows from the left; the element grows higher. They keep their anchors.
class ManualFlexGridGroupNotResizableVertical final : public AbstractManualGrid {
 public:
    float CellHeight = 0;
    /// Whether it grows for a child that is wider than a row.
    bool AllowWidthResize = false;

    void Recalculate() override;
    void DataParts(DataFields& data);
};

}  // namespace zarn
