#pragma once
#include "client/meta/talents/tree/TalentsTreeView.h"

namespace zarn::talents {

/// What the tree shows, held against what the player has.
class TreeState {
 public:
    using Cell = TalentsTreeItemElementData;

    TreeState(std::shared_ptr<MilestonesRepository> milestones, TalentsTreeAdapter& adapter)
        : m_milestones(std::move(milestones)), m_adapter(&adapter) {}

    TalentsTreeAdapter& Adapter() const { return *m_adapter; }
    /// Everything is shown as it is by now.
    void ShowAll() const;
    /// The cells whose state is not shown yet, in the order of the tree.
    std::vector<Cell*> Outdated() const;

    const MilestoneData& MilestoneOf(const Cell& cell) const;
    /// Null for none.
    std::shared_ptr<MilestoneData> Next(const MilestoneData& milestone) const {
        return m_milestones->GetNextMilestone(milestone);
    }
    /// Brings the lines up to date, and gives the corners at which they glow only now.
    std::vector<TalentsTracksCornerType> UpdateTracks(Cell& cell) const;
    std::vector<TalentsTracksCornerType> UpdateTracks(TalentsTreeItemModelMilestone& milestone) const;

 private:
    std::shared_ptr<MilestonesRepository> m_milestones;
    TalentsTreeAdapter* m_adapter;
};

/// Shows what has come of researching a cell: its lines light up, and one after the other what they lead to.
/// Cancelling the token leaves it where it is; TreeState::ShowAll then shows the rest.
class ResearchAnimation {
 public:
    ResearchAnimation(TreeState tree, CancellationToken token)
        : m_tree(std::move(tree)), m_token(std::move(token)) {}

    /// Plays nothing for a cell that has not changed.
    Task<> PlayAsync(int elementId);
    /// Whether the player can see all of it.
    bool IsInSight() const;

 private:
    using Cell = TreeState::Cell;
    using Corners = std::vector<TalentsTracksCornerType>;

    Ref<Tween> Fill(TalentsTracksView& tracks, TalentsTracksCornerType corner, bool isLoud = true);
    void AppendResearched(Sequence& sequence, Cell& cell);
    void AppendMilestone(Sequence& sequence, const MilestoneData& milestone, bool opens);
    void AppendDependents(Sequence& sequence, const std::vector<Cell*>& cells);
    Ref<Tween> AnimateCell(Cell& cell);

    const TreeState m_tree;
    const CancellationToken m_token;
    int m_firstElementId = 0, m_lastElementId = 0;
};

}  // namespace zarn::talents
