#include "shared/protocol/competitions/Competition.h"

namespace zarn {

RECORD(CompetitionData, PlayerMessages, "com.holmvik.zarn.entities.competition", 8072,
       {
           FIELD(1, CompetitionId),
           FIELD(2, NameStringId),
           TEXT("CompetitionData{competitionId=<CompetitionId>, nameStringId=<NameStringId>}"),
       })

RECORD(CompetitionStageData, PlayerMessages, "com.holmvik.zarn.entities.competition", 8070,
       {
           FIELD(1, MatchingFinishDate),
           FIELD(2, MatchingIntervalMinutes),
           FIELD(3, MatchingStartDate),
           FIELD(4, MaxBattles),
           FIELD(5, StageFinishDate),
           FIELD(6, StageStartDate),
           TEXT("CompetitionStageData{stageStartDate=<StageStartDate>, "
                "matchingStartDate=<MatchingStartDate>, matchingFinishDate=<MatchingFinishDate>, "
                "stageFinishDate=<StageFinishDate>, "
                "matchingIntervalMinutes=<MatchingIntervalMinutes>, maxBattles=<MaxBattles>}"),
       })

RECORD(CompetitionStageProgress, PlayerMessages, "com.holmvik.zarn.entities.competition", 8071,
       {
           FIELD(1, BattlesPlayed),
           FIELD(2, Points),
           FIELD(3, Position),
           TEXT("CompetitionStageProgress{position=<Position>, points=<Points>, "
                "battlesPlayed=<BattlesPlayed>}"),
       })

RECORD(CompetitionStageInfo, PlayerMessages, "com.holmvik.zarn.entities.competition", 8068,
       {
           FIELD(1, StageData),
           FIELD(2, StageProgress),
           FIELD(3, Faction),
           TEXT("CompetitionStageInfo{faction=<Faction>, stageData=<StageData>, "
                "stageProgress=<StageProgress>}"),
       })

RECORD(Competition, PlayerMessages, "com.holmvik.zarn.entities.competition", 8067,
       {
           FIELD(1, CompetitionData),
           FIELD(2, MatchingIntervalMinutes),
           FIELD(3, Stages),
           FIELD(4, TrainingStageData),
           FIELD(5, DarkBPScaleId),
           FIELD(6, LightBPScaleId),
           MAP_VERSION(4),
           TEXT("Competition{competitionData=<CompetitionData>, "
                "matchingIntervalMinutes=<MatchingIntervalMinutes>, stages=<Stages>, "
                "trainingStageData=<TrainingStageData>, lightBPScaleId=<LightBPScaleId>, "
                "darkBPScaleId=<DarkBPScaleId>}"),
       })

RECORD(CompetitionConfiguration, PlayerMessages, "com.holmvik.zarn.entities.competition", 8066,
       {
           FIELD(1, ActiveCompetitions),
           TEXT("CompetitionConfiguration{activeCompetitions=<ActiveCompetitions>}"),
       })

RECORD(CompetitionAccountRatingInfo, PlayerMessages, "com.holmvik.zarn.entities.competition", 8069,
       {
           FIELD(1, AccountId),
           FIELD(2, Points),
           FIELD(3, Position),
           FIELD(4, Faction),
           TEXT("CompetitionAccountRatingInfo{accountId=<AccountId>, points=<Points>, "
                "position=<Position>, faction=<Faction>}"),
       })

}  // namespace zarn
