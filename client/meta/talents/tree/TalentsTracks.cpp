#include "client/meta/talents/tree/TalentsTracks.h"

#include "client/data/talents/MilestonesRepository.h"
#include "client/meta/talents/TalentsVisuals.h"

namespace zarn::talents {
namespace {

using Corner = TalentsTracksCornerType;
using Connection = TalentsTracksConnectionType;

constexpr int FIRST_ELEMENT_X = 0;
constexpr int TOP_ELEMENT_Y = 0, MID_ELEMENT_Y = 1;
constexpr int DOUBLE_STEP_COUNT = 2;

int X(const ElementData& element) { return element.Element->Column; }
int Y(const ElementData& element) { return element.Element->Row; }
bool IsResearched(const ElementData& element) { return element.State.Value() == ElementState::Researched; }

class TracksBuilder {
 public:
    explicit TracksBuilder(FactionEnum faction) : m_faction(faction) {}

    void Add(Corner corner, Connection connection, int steps, bool isComposite, bool glows) {
        m_tracks.push_back({connection, corner, steps, false, isComposite, FactionEnum::NONE});
        if (glows) m_tracks.push_back({connection, corner, steps, true, isComposite, m_faction});
    }

    void AddToContributor(const ElementData& element, const ElementData& contributor) {
        const int steps = X(element) - X(contributor);
        const bool glows = IsResearched(contributor);
        if (Y(contributor) == Y(element)) return Add(Corner::Left, Connection::Forward, steps, false, glows);
        const bool isAbove = Y(contributor) < Y(element);
        const Corner corner = isAbove ? Corner::TopLeft : Corner::BottomLeft;
        const Connection joint = isAbove ? Connection::Top : Connection::Bottom;
        if (steps == 1) return Add(corner, Connection::Forward, 1, false, glows);
        // What is bent runs between the middle row and another one.
        if (Y(element) == MID_ELEMENT_Y) return Add(corner, joint, DOUBLE_STEP_COUNT, true, glows);
        Add(Corner::Left, joint, steps, true, glows);
    }

    void AddToDependents(const ElementData& element, const MilestoneData& milestone) {
        for (const auto& dependent : milestone.Elements) {
            const int steps = X(*dependent) - X(element);
            if (!TalentsTrackDataHelper::DependsOn(*dependent, element) || steps < DOUBLE_STEP_COUNT ||
                Y(*dependent) == Y(element))
                continue;  // the dependent draws the whole line
            const bool isBelow = Y(*dependent) > Y(element);
            const Connection joint = isBelow ? Connection::Bottom : Connection::Top;
            if (Y(element) == MID_ELEMENT_Y) {
                Add(isBelow ? Corner::BottomRight : Corner::TopRight, joint, DOUBLE_STEP_COUNT, true,
                    IsResearched(element));
            } else {
                Add(Corner::Right, joint, steps, true, IsResearched(element));
            }
        }
    }

    /// From a cell of the first column to the milestone, or from one that leads on to the next milestone.
    void AddToMilestone(const ElementData& element, bool isNext, bool glows) {
        if (Y(element) == MID_ELEMENT_Y) {
            if (!isNext) Add(Corner::Left, Connection::Forward, 1, false, glows);
        } else if (Y(element) == TOP_ELEMENT_Y) {
            Add(isNext ? Corner::BottomRight : Corner::BottomLeft, Connection::Bottom, DOUBLE_STEP_COUNT,
                true, glows);
        } else {
            Add(isNext ? Corner::TopRight : Corner::TopLeft, Connection::Top, DOUBLE_STEP_COUNT, true, glows);
        }
    }

    /// Of several lines that leave at the same corner only the longest is drawn.
    TalentsTracks TakeLongest() {
        TalentsTracks longest;
        for (const TalentsTrackData& track : m_tracks) {
            const auto same = std::ranges::find_if(longest, [&](const TalentsTrackData& other) {
                return other.CornerType == track.CornerType && other.IsGlow == track.IsGlow;
            });
            if (same == longest.end()) {
                longest.push_back(track);
            } else if (track.StepsCount > same->StepsCount) {
                *same = track;
            }
        }
        return longest;
    }
    TalentsTracks TakeAll() { return std::move(m_tracks); }

 private:
    const FactionEnum m_faction;
    TalentsTracks m_tracks;
};

}  // namespace

bool TalentsTrackDataHelper::DependsOn(const ElementData& element, const ElementData& contributor) {
    return element.Element->Contrib.Contains(contributor.Element->Id);
}

TalentsTracks TalentsTrackDataHelper::CalculateTracksForElement(const ElementData& element,
                                                                const MilestoneData& milestone,
                                                                const MilestoneData* next) {
    TracksBuilder tracks(TalentsUtils::GetFactionForMilestone(milestone));
    if (X(element) == FIRST_ELEMENT_X) {
        tracks.AddToDependents(element, milestone);
        tracks.AddToMilestone(element, false, element.State.Value() != ElementState::Locked);
        return tracks.TakeLongest();
    }
    for (const auto& contributor : element.ContributingElements)
        tracks.AddToContributor(element, *contributor);
    tracks.AddToDependents(element, milestone);
    const auto follows = [&element](const auto& other) { return DependsOn(*other, element); };
    if (next && std::ranges::any_of(next->Elements, follows))
        tracks.AddToMilestone(element, true, IsResearched(element));
    return tracks.TakeLongest();
}

TalentsTracks TalentsTrackDataHelper::CalculateTracksForMilestone(const MilestoneData& milestone,
                                                                  const MilestoneData* previous) {
    const auto isFirst = [](const auto& element) { return X(*element) == FIRST_ELEMENT_X; };
    const auto first = std::ranges::find_if(milestone.Elements, isFirst);
    if (first == milestone.Elements.end()) return {};
    TalentsTracks tracks;
    if (previous && !(*first)->ContributingElements.empty()) {
        const bool isBent = Y(*(*first)->ContributingElements[0]) != MID_ELEMENT_Y;
        const bool glows = std::ranges::any_of(milestone.Elements, [&](const auto& element) {
            return isFirst(element) &&
                   std::ranges::any_of(element->ContributingElements,
                                       [](const auto& contributor) { return IsResearched(*contributor); });
        });
        TracksBuilder incoming(TalentsUtils::GetFactionForMilestone(*previous));
        incoming.Add(Corner::Left, isBent ? Connection::Top : Connection::Forward, 1, isBent, glows);
        tracks = incoming.TakeAll();
    }
    if (Y(**first) == MID_ELEMENT_Y) return tracks;
    TracksBuilder outgoing(TalentsUtils::GetFactionForMilestone(milestone));
    outgoing.Add(Corner::Right, Connection::Top, 1, true, milestone.IsAvailable.Value());
    std::ranges::copy(outgoing.TakeAll(), std::back_inserter(tracks));
    return tracks;
}

}  // namespace zarn::talents
