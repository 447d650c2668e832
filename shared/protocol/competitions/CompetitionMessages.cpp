#include "shared/protocol/competitions/CompetitionMessages.h"

#include "shared/protocol/competitions/Competition.h"

namespace zarn {

RECORD(CompetitionRatingsRequest, PlayerMessages, "com.holmvik.zarn.messages.competition", 7000,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, CompetitionId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, StageIndex),
           FIELD(5, Faction),
           DOMAINS(DomainEnum::COMPETITION),
           TEXT("CompetitionRatingsRequest{competitionId=<CompetitionId>, faction=<Faction>, "
                "stageIndex=<StageIndex>} <Message>"),
       })

RECORD(CompetitionRatingsAnswer, PlayerMessages, "com.holmvik.zarn.messages.competition", 7001,
       {
           FIELD(1, AccountRatingInfos),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(CompetitionRatingsRequest),
           DOMAINS(DomainEnum::COMPETITION),
           TEXT("CompetitionRatingsAnswer{accountRatingInfos=<AccountRatingInfos>} "
                "<ConfirmationMessage>"),
       })

RECORD(CompetitionStageInfoRequest, PlayerMessages, "com.holmvik.zarn.messages.competition", 7002,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, CompetitionId),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, StageIndex),
           FIELD(5, Faction),
           DOMAINS(DomainEnum::COMPETITION),
           TEXT("CompetitionStageInfoRequest{competitionId=<CompetitionId>, faction=<Faction>, "
                "stageIndex=<StageIndex>} <Message>"),
       })

RECORD(CompetitionStageInfoAnswer, PlayerMessages, "com.holmvik.zarn.messages.competition", 7003,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, StageProgress),
           FIELD(4, Status),
           ANSWERS(CompetitionStageInfoRequest),
           DOMAINS(DomainEnum::COMPETITION),
           TEXT("CompetitionStageInfoAnswer{stageProgress=<StageProgress>} <ConfirmationMessage>"),
       })

}  // namespace zarn
