#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct CompetitionAccountRatingInfo;
struct CompetitionStageProgress;

/// Asks for the rating of a stage.
struct CompetitionRatingsRequest : Message {
    RECORD_CLASS(CompetitionRatingsRequest)
    using Answer = struct CompetitionRatingsAnswer;
    int CompetitionId{};
    FactionEnum Faction{};
    int StageIndex{};  // among the stages of the faction
};

struct CompetitionRatingsAnswer : ConfirmationMessage {
    RECORD_CLASS(CompetitionRatingsAnswer)
    List<Ref<CompetitionAccountRatingInfo>> AccountRatingInfos;  // in any order
};

/// Asks how far the player has come in a stage.
struct CompetitionStageInfoRequest : Message {
    RECORD_CLASS(CompetitionStageInfoRequest)
    using Answer = struct CompetitionStageInfoAnswer;
    int CompetitionId{};
    FactionEnum Faction{};
    int StageIndex{};  // among the stages of the faction
};

struct CompetitionStageInfoAnswer : ConfirmationMessage {
    RECORD_CLASS(CompetitionStageInfoAnswer)
    Ref<CompetitionStageProgress> StageProgress;
};

}  // namespace zarn
