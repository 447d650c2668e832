#pragma once
#include <optional>
#include <vector>

#include "core/screen/SafeAreaRectTransformHandler.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/RectTransform.h"
#include "platform/values/Enum.h"

namespace zarn {

class DataFields;

ENUM(Alignment, Start, Center, End)
ENUM(FlexState, Normal, Stretched)

struct LayoutPaddings {
    int Left = 0, Right = 0, Top = 0, Bottom = 0;

    Vector2 Both() const { return {Left + Right, Top + Bottom}; }
    void DataParts(DataFields& data);
};

/// Sizes and places elements, and only when it is asked to. It asks the layouts of its children first.
class AbstractManualLayout : public IManualLayout {
 public:
    bool RecalculateOnEnable = false;
    /// Whether the children's layouts are looked for only once.
    bool IsSubLayoutsStatic = true;
    /// Of the content of a scroll view that grows with it, up to these sizes; 0 is no limit.
    bool IsNonStaticScrollView = false;
    float MaxWidth = 0, MaxHeight = 0;

    /// However often it is called, there is one recalculation in a frame.
    void MarkToRecalculateAtTheEndOfFrame();
    /// The first call marks, the later ones recalculate at once.
    void MarkOnceThenRecalculate();
    /// Looks for the children's layouts anew.
    void Init();

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnCopied(const CopyMap&) override { m_needToRecalculate = m_wasMarked = false; }

    RectTransform& Own() const { return RectOf(*this); }
    /// The children that are switched on and not ignored.
    std::vector<RectTransform*> ChildrenToPlace() const;
    void RecalculateSubLayouts();
    void RecalculateScroll() const;

 private:
    Task<> RecalculateAtTheEndOfFrame();

    NotCopied<std::optional<std::vector<Live<AbstractManualLayout>>>> m_subLayouts;
    bool m_needToRecalculate = false, m_wasMarked = false;
};

/// What a group needs to know of one of its children.
class ManualLayoutElement final : public AbstractManualLayout {
 public:
    bool IgnoreInLayout = false;
    /// Its share of the free room in a flexible row.
    float Grow = 0;
    /// Stretched: as high as its row, or as wide as its column but for the paddings.
    FlexState ElementFlexState = FlexState::Normal;
    float LeftPadding = 0, RightPadding = 0;

    void Recalculate() override { RecalculateSubLayouts(); }
    void SetWidth(float width);
    void SetWidth(float width, Alignment localAlignment);
    void SetHeight(float height);
    void DataParts(DataFields& data);
};

/// The layout on the object that does the placing, rather than its ManualLayoutElement; null for none.
AbstractManualLayout* LayoutOf(const SceneObject& object);

/// After a change of the element: recalculates the outermost of the layouts that hold it, one in the other.
void RecalculateLayoutsAround(const SceneObject& element);

/// Takes "Padding" for all sides, and "Paddings" for single ones.
void ReadPaddings(DataFields& data, LayoutPaddings& paddings);

}  // namespace zarn
