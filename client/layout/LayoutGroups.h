#pragma once
#include "client/layout/ManualLayout.h"

// Layouts that put the children of their element side by side.
namespace zarn {

class AbstractManualLayoutGroup : public AbstractManualLayout {
 public:
    LayoutPaddings Paddings;
    int Spacing = 0;
    Vector2 MinSize{0};
    /// Where the children sit across the row or the column. In a row Start is the lower edge.
    Alignment LocalAlignment = Alignment::Start;
    /// Where the group hangs in its parent. Vertically Start is the upper edge.
    Alignment GlobalAlignmentHorizontal = Alignment::Start, GlobalAlignmentVertical = Alignment::Start;
    /// Leaves the group where its template or another layout has put it, in the place of the two above.
    bool KeepsAnchors = false;
    bool ResetPositionOnRecalculate = false;
    /// Whether the group keeps its width, or its height.
    bool IgnoreHorizontalSize = false, IgnoreVerticalSize = false;
    /// Whether it hangs in the middle while it is smaller than that area.
    bool IsCenteredWhileLessThanMinSize = false;
    float AlignAreaMinWidth = 0, AlignAreaMinHeight = 0;
    bool RestoreItemsPivotOnRecalculate = false;

    void DataParts(DataFields& data);

 protected:
    void PlaceInRow(RectTransform& child, float x) const;
    void RestorePivot(RectTransform& child, Vector2 pivot) const;
    void StretchToOwnHeight(const std::vector<RectTransform*>& children) const;
    void WrapAround(Vector2 content) const;
    void SetupAlignment() const;
};

class ManualHorizontalLayoutGroup final : public AbstractManualLayoutGroup {
 public:
    void Recalculate() override;
};

/// One that keeps its width, such as a list, lays its rows out anew when the screen has another size.
class ManualVerticalLayoutGroup final : public AbstractManualLayoutGroup {
 public:
    void Recalculate() override;

 private:
    void OnCreated() override;
};

/// A row that keeps its width, and shares what is left of it among the children that grow.
class ManualFlexHorizontalLayoutGroup final : public AbstractManualLayoutGroup {
 public:
    /// Whether those children follow when the row gets wider later.
    bool StretchByAnchors = false;

    void Recalculate() override;
    void DataParts(DataFields& data);

 private:
    void PlaceFlexible(RectTransform& child, float x, float width) const;
};

/// Spreads the children evenly over the element.
class ManualExpandingGroup final : public AbstractManualLayout {
 public:
    NESTED_ENUM(Orientation, Horizontal, Vertical)

    Orientation Direction = Orientation::Horizontal;

    void Recalculate() override;
    void DataParts(DataFields& data);
};

/// A fanned stack: each child is shifted and resized from the one before.
class ManualOffsetLayoutGroup final : public AbstractManualLayout {
 public:
    Vector2 CellSize{0}, CellPositionOffset{0}, CellSizeOffset{0};
    LayoutPaddings Paddings;
    /// Start is the left and the lower edge.
    Alignment LocalAlignmentHorizontal = Alignment::Start, LocalAlignmentVertical = Alignment::Start;

    void Recalculate() override;
    void DataParts(DataFields& data);
};

}  // namespace zarn
