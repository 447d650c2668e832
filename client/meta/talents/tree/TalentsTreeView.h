#pragma once
#include <span>

#include "client/gui/animator/HVTweener.h"
#include "client/meta/talents/tree/TalentsTreeViews.h"
#include "platform/ui/controls/RecyclingList.h"

namespace zarn::talents {

/// A milestone, or the cells that stand one above the other behind it.
struct TalentsTreeColumn {
    std::optional<TalentsTreeItemModelMilestone> Milestone;
    std::vector<TalentsTreeItemElementData> Cells;
};

/// The strip of all columns. Only those in sight have views.
class TalentsTreeAdapter final : public RecyclingList {
 public:
    /// Both have the player's id of what was pressed; a milestone also the faction of the half.
    Event<int> ElementPressed;
    Event<int, FactionEnum> MilestonePressed;
    Event<> ScrollPositionChanged;

    void SetColumns(std::vector<TalentsTreeColumn> columns) { m_columns.ResetItems(std::move(columns)); }
    /// To change them; UpdateVisible shows it.
    std::span<TalentsTreeColumn> Columns();
    /// From the left; -1 for a cell that the tree does not have.
    int ColumnOf(int elementId) const;
    /// Null where the tree has no such cell or milestone.
    TalentsTreeItemElementData* FindElement(int elementId);
    TalentsTreeItemModelMilestone* FindMilestone(int milestoneId);

    // Null while it is not in sight.

    TalentsTreeTalentView* GetElementViewIfVisible(int elementId) const;
    TalentsTreeMilestoneColumnView* GetMilestoneViewIfVisible(int milestoneId) const;
    /// Shows what the columns say by now.
    void UpdateVisible();

    /// Puts its column into the middle; does nothing for one that the tree does not have.
    void ScrollToElement(int elementId, bool instantly) { ScrollToColumn(ColumnOf(elementId), instantly); }
    void ScrollToMilestone(int milestoneId, bool instantly) {
        ScrollToColumn(ColumnOfMilestone(milestoneId), instantly);
    }
    /// How far it lies outside of the viewport less a margin: below 0 to the left, above 0 to the right.
    double GetElementSignedVisibility(int elementId, double margin) const;
    bool IsElementVisibleInsideFullViewport(int elementId) const {
        return GetElementSignedVisibility(elementId, Spacing) == 0;
    }
    double GetElementSignedVisibilityInsideScreen(int elementId) const {
        return GetElementSignedVisibility(elementId, Padding.Left);
    }

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void CollectItemsSizes(std::vector<double>& sizes) override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    bool IsRecyclable(const ViewsHolder& holder, int index) override;
    void OnScrollPositionChanged(double) override { ScrollPositionChanged.Raise(); }

 private:
    struct ElementsHolder;
    struct MilestoneHolder;
    int ColumnOfMilestone(int milestoneId) const;
    void ScrollToColumn(int column, bool instantly);

    std::string m_talentsColumnTemplate, m_milestoneColumnTemplate;
    float m_talentsColumnWidth = 260, m_milestoneColumnWidth = 300;
    Seconds m_smoothScrollDuration{0.6};
    ItemStore<TalentsTreeColumn> m_columns;
};

/// The tab with the tree. Its button leads back to where the player is.
class TalentsTreeView final : public UIElement {
 public:
    Part<TalentsTreeAdapter> Adapter{this, "Strip"};
    Part<UIButton> ToCurrentLeagueButton{this, "ToCurrent"};

    /// At the side where that place lies.
    void ShowButton(bool isToTheRight);
    void HideButton();

 private:
    void OnDisabled() override;

    Part<RectTransform> m_arrow{this, "Arrow"};
    Part<HVTweener> m_animatorShow{this, "ShowToCurrent"}, m_animatorHide{this, "HideToCurrent"};
};

}  // namespace zarn::talents
