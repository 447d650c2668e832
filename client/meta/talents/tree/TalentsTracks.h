#pragma once
#include <vector>

#include "platform/values/Enum.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct ElementData;
struct MilestoneData;
}  // namespace zarn

namespace zarn::talents {

/// Where a line leaves its cell. The left ones lead back to what opens the cell, the right ones on to what it
/// opens.
ENUM(TalentsTracksCornerType, Left, TopLeft, TopRight, Right, BottomRight, BottomLeft)
/// Whether it ends straight, or in a joint towards the row above or below.
ENUM(TalentsTracksConnectionType, Forward, Top, Bottom)

/// A piece of a line of the tree. Every cell and every milestone has its own pieces, as only those in sight
/// are drawn; a line between different rows may consist of one piece at each end.
struct TalentsTrackData {
    TalentsTracksConnectionType ConnectionType{};
    TalentsTracksCornerType CornerType{};
    int StepsCount = 1;  // in columns
    bool IsGlow = false;
    bool PartOfCompositeTrack = false;
    FactionEnum Faction{};  // whose colour it glows in

    friend bool operator==(const TalentsTrackData&, const TalentsTrackData&) = default;
};
using TalentsTracks = std::vector<TalentsTrackData>;

namespace TalentsTrackDataHelper {

/// Where nothing follows on the milestone, `next` is null.
TalentsTracks CalculateTracksForElement(const ElementData& element, const MilestoneData& milestone,
                                        const MilestoneData* next);
/// `previous` is null for the first one.
TalentsTracks CalculateTracksForMilestone(const MilestoneData& milestone, const MilestoneData* previous);

bool DependsOn(const ElementData& element, const ElementData& contributor);

}  // namespace TalentsTrackDataHelper

}  // namespace zarn::talents
