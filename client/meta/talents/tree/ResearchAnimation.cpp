#include "client/meta/talents/tree/ResearchAnimation.h"

#include "client/meta/talents/TalentsVisuals.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"

namespace zarn::talents {
namespace {

using Corner = TalentsTracksCornerType;
using enum SoundEventType;

std::vector<Corner> Replace(TalentsTracks& shown, TalentsTracks tracks) {
    const auto glowsAt = [&shown](Corner corner) {
        return std::ranges::any_of(
            shown, [=](const TalentsTrackData& track) { return track.IsGlow && track.CornerType == corner; });
    };
    std::vector<Corner> newCorners;
    for (const TalentsTrackData& track : tracks) {
        if (track.IsGlow && !glowsAt(track.CornerType)) newCorners.push_back(track.CornerType);
    }
    shown = std::move(tracks);
    return newCorners;
}

}  // namespace

const MilestoneData& TreeState::MilestoneOf(const Cell& cell) const {
    const int id = cell.Element->Element->MilestoneId;
    return **std::ranges::find(m_milestones->Milestones(), id,
                               [](const auto& milestone) { return milestone->Milestone->Id; });
}

std::vector<Corner> TreeState::UpdateTracks(Cell& cell) const {
    const MilestoneData& milestone = MilestoneOf(cell);
    return Replace(cell.Tracks, TalentsTrackDataHelper::CalculateTracksForElement(*cell.Element, milestone,
                                                                                  Next(milestone).get()));
}

std::vector<Corner> TreeState::UpdateTracks(TalentsTreeItemModelMilestone& model) const {
    const MilestoneData* previous = nullptr;
    for (const auto& milestone : m_milestones->Milestones()) {
        if (milestone == model.Milestone) break;
        previous = milestone.get();
    }
    const MilestoneData& milestone = *model.Milestone;
    const bool isOpen = milestone.IsAvailable.Value();
    model.IsOpenToLight = isOpen && milestone.AvailableByLightDivision.Value();
    model.IsOpenToDark = isOpen && milestone.AvailableByDarkDivision.Value();
    return Replace(model.Tracks, TalentsTrackDataHelper::CalculateTracksForMilestone(milestone, previous));
}

void TreeState::ShowAll() const {
    for (TalentsTreeColumn& column : m_adapter->Columns()) {
        if (column.Milestone) UpdateTracks(*column.Milestone);
        for (Cell& cell : column.Cells) {
            cell.State = cell.Element->State.Value();
            cell.Faction = TalentsUtils::GetFactionForMilestone(MilestoneOf(cell));
            UpdateTracks(cell);
        }
    }
    m_adapter->UpdateVisible();
}

auto TreeState::Outdated() const -> std::vector<Cell*> {
    std::vector<Cell*> outdated;
    for (TalentsTreeColumn& column : m_adapter->Columns()) {
        for (Cell& cell : column.Cells) {
            if (cell.State != cell.Element->State.Value()) outdated.push_back(&cell);
        }
    }
    return outdated;
}

Task<> ResearchAnimation::PlayAsync(int elementId) {
    std::vector<Cell*> changed = m_tree.Outdated();
    const auto researched = std::ranges::find(changed, elementId, &Cell::Id);
    if (researched == changed.end()) co_return;
    Cell& cell = **researched;
    changed.erase(researched);

    const MilestoneData& milestone = m_tree.MilestoneOf(cell);
    const std::shared_ptr<MilestoneData> next = m_tree.Next(milestone);
    const auto isBehind = [&next](const Cell* other) {
        return next && other->Element->Element->MilestoneId == next->Milestone->Id;
    };
    const bool opensNext = std::ranges::any_of(
        changed, [&](const Cell* other) { return isBehind(other) && other->State == ElementState::Locked; });
    const bool leadsOn = next && std::ranges::any_of(next->Elements, [&](const auto& element) {
                             return TalentsTrackDataHelper::DependsOn(*element, *cell.Element);
                         });
    // What was open already gets another line that glows.
    if (!opensNext && !leadsOn) {
        for (const auto& element : milestone.Elements) {
            Cell* const dependent = m_tree.Adapter().FindElement(element->Element->Id);
            if (TalentsTrackDataHelper::DependsOn(*element, *cell.Element) &&
                std::ranges::find(changed, dependent) == changed.end())
                changed.push_back(dependent);
        }
    }
    m_firstElementId = m_lastElementId = elementId;
    if (!changed.empty()) {
        const auto columnOf = [this](const Cell* one) { return m_tree.Adapter().ColumnOf(one->Id()); };
        m_lastElementId = (*std::ranges::max_element(changed, {}, columnOf))->Id();
    }

    const Ref<Sequence> sequence = NewSequence({.Owner = &m_tree.Adapter().Object()});
    AppendResearched(*sequence, cell);
    if (opensNext || leadsOn) {
        AppendMilestone(*sequence, *next, opensNext);
        const Ref<Sequence> together = NewSequence();
        for (Cell* other : changed) together->Join(AnimateCell(*other));
        sequence->Append(together);
    } else {
        AppendDependents(*sequence, changed);
    }
    co_await sequence->Ended(m_token);
}

bool ResearchAnimation::IsInSight() const {
    return m_tree.Adapter().IsElementVisibleInsideFullViewport(m_firstElementId) &&
           m_tree.Adapter().IsElementVisibleInsideFullViewport(m_lastElementId);
}

Ref<Tween> ResearchAnimation::Fill(TalentsTracksView& tracks, Corner corner, bool isLoud) {
    const Ref<Sequence> fill = NewSequence();
    if (isLoud) {
        fill->Append(
            [this] { PlayLoop(UIMetaMilestoneElementTrackFill, TalentsTracksView::kFillTime, m_token); });
    }
    fill->Append(tracks.FillTrack(corner));
    return fill;
}

void ResearchAnimation::AppendResearched(Sequence& sequence, Cell& cell) {
    const Corners corners = m_tree.UpdateTracks(cell);
    cell.State = cell.Element->State.Value();
    TalentsTreeTalentView* const view = m_tree.Adapter().GetElementViewIfVisible(cell.Id());
    if (!view) return;
    view->Init(cell);
    view->PlayFlash();
    PlaySound(UIMetaMilestoneElementResearched);
    for (const Corner corner : corners) sequence.Join(Fill(*view->Tracks, corner));
}

void ResearchAnimation::AppendMilestone(Sequence& sequence, const MilestoneData& milestone, bool opens) {
    TalentsTreeAdapter& adapter = m_tree.Adapter();
    TalentsTreeItemModelMilestone& model = *adapter.FindMilestone(milestone.Milestone->Id);
    const Corners corners = m_tree.UpdateTracks(model);
    TalentsTreeMilestoneColumnView* const view = adapter.GetMilestoneViewIfVisible(milestone.Milestone->Id);
    if (!view) return;
    view->Tracks->SetTracks(model.Tracks);
    const auto fill = [&](Corner corner) {
        if (std::ranges::find(corners, corner) != corners.end())
            sequence.Append(Fill(*view->Tracks, corner, opens));
    };
    fill(Corner::Left);
    if (!opens) return;
    sequence.Append(view->InitMilestoneWithOpenSequence(model, m_token));
    fill(Corner::Right);
}

/// Lines in one piece light up at once. Those in two go on where the first piece ends, one after the other.
void ResearchAnimation::AppendDependents(Sequence& sequence, const std::vector<Cell*>& cells) {
    const auto goesOn = [](const TalentsTrackData& track) {
        return track.IsGlow && track.PartOfCompositeTrack;
    };
    std::vector<Ref<Tween>> later;
    for (Cell* cell : cells) {
        const Ref<Tween> animation = AnimateCell(*cell);
        if (std::ranges::any_of(cell->Tracks, goesOn)) {
            later.push_back(animation);
        } else {
            sequence.Join(animation);
        }
    }
    for (const Ref<Tween>& animation : later) sequence.Append(animation);
}

Ref<Tween> ResearchAnimation::AnimateCell(Cell& cell) {
    const Ref<Sequence> animation = NewSequence();
    const Corners corners = m_tree.UpdateTracks(cell);
    TalentsTreeTalentView* const view = m_tree.Adapter().GetElementViewIfVisible(cell.Id());
    if (!view) return animation;
    view->Tracks->SetTracks(cell.Tracks);
    for (const Corner corner : corners) animation->Append(Fill(*view->Tracks, corner));
    animation->Append([this, &cell] {
        const ElementState before = std::exchange(cell.State, cell.Element->State.Value());
        // By now the first view may show another cell.
        TalentsTreeTalentView* const view = m_tree.Adapter().GetElementViewIfVisible(cell.Id());
        if (!view) return;
        view->Init(cell);
        if (cell.State == before || cell.State != ElementState::Available) return;
        view->PlayFlash();
        PlaySound(UIMetaMilestoneElementUnlocked);
    });
    return animation;
}

}  // namespace zarn::talents
