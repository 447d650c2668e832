#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// A competition runs in stages. Every faction has stages of its own, and every stage has a rating of the
// accounts that take part.

namespace zarn {

struct CompetitionData : IObject {
    RECORD_CLASS(CompetitionData)
    int CompetitionId{};
    int NameStringId{};  // of the localized name
};

/// When a stage takes place. Its dates follow one another: start, matching from, matching until, finish.
struct CompetitionStageData : IObject {
    RECORD_CLASS(CompetitionStageData)
    DateTime StageStartDate;
    DateTime MatchingStartDate;
    DateTime MatchingFinishDate;
    DateTime StageFinishDate;
    int MatchingIntervalMinutes{};
    int MaxBattles{};  // of one player
};

/// How far the player has come in a stage.
struct CompetitionStageProgress : IObject {
    RECORD_CLASS(CompetitionStageProgress)
    int Position{};
    int Points{};
    int BattlesPlayed{};

    CompetitionStageProgress() = default;
    CompetitionStageProgress(int position, int points, int battlesPlayed)
        : Position(position), Points(points), BattlesPlayed(battlesPlayed) {}
};

struct CompetitionStageInfo : IObject {
    RECORD_CLASS(CompetitionStageInfo)
    FactionEnum Faction{};
    Ref<CompetitionStageData> StageData;
    Ref<CompetitionStageProgress> StageProgress;
};

struct Competition : IObject {
    RECORD_CLASS(Competition)
    Ref<zarn::CompetitionData> CompetitionData;
    int MatchingIntervalMinutes{};           // from one start of matching to the next
    List<Ref<CompetitionStageInfo>> Stages;  // of both factions; a stage's index counts those of its own
    Ref<CompetitionStageData> TrainingStageData;

    // The battle pass of each faction
    int LightBPScaleId{};
    int DarkBPScaleId{};
};

/// The competitions that the player can see.
struct CompetitionConfiguration : IObject {
    RECORD_CLASS(CompetitionConfiguration)
    List<Ref<Competition>> ActiveCompetitions;
};

/// An account's line in the rating of a stage.
struct CompetitionAccountRatingInfo : IObject {
    RECORD_CLASS(CompetitionAccountRatingInfo)
    int AccountId{};
    int Points{};
    int Position{};
    FactionEnum Faction{};
};

}  // namespace zarn
