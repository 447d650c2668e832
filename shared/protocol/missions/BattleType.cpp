/*
 * Describes two entities of the mission data as records, the kind of a battle and the limits of a
 * rating change. Both number their own fields from 2.
 */
#include "shared/protocol/missions/BattleType.h"

namespace zarn {

// VisualRatingType in this record is a value of VisualRatingTypeEnum, not a reference to the
// record of the same name below, which holds the same enum in its field Type. The pattern leaves
// it out.
RECORD(BattleType, Mission, "com.holmvik.zarn.entities", 307,
       {
           FIELD(2, MatchingRatingBonusCoeff),
           FIELD(3, MatchingRatingSensitivityCoeff),
           FIELD(4, MissionType),
           FIELD(5, MultiplayerMissionType),
           FIELD(6, PlayersConfig),
           FIELD(7, SinglePlayerMissionType),
           FIELD(8, VisualRatingType),
           TEXT("BattleType{missionType=<MissionType>, "
                "singlePlayerMissionType=<SinglePlayerMissionType>, "
                "multiplayerMissionType=<MultiplayerMissionType>, playersConfig=<PlayersConfig>, "
                "matchingRatingSensitivityCoeff=<MatchingRatingSensitivityCoeff>, "
                "matchingRatingBonusCoeff=<MatchingRatingBonusCoeff>} <Entity>"),
       })

RECORD(VisualRatingType, Mission, "com.holmvik.zarn.entities", 308,
       {
           FIELD(2, LeagueNumber),
           FIELD(3, LossMax),
           FIELD(4, LossMin),
           FIELD(5, Type),
           FIELD(6, WinMax),
           FIELD(7, WinMin),
           TEXT("VisualRatingType{type=<Type>, leagueNumber=<LeagueNumber>, lossMin=<LossMin>, "
                "lossMax=<LossMax>, winMin=<WinMin>, winMax=<WinMax>} <Entity>"),
       })

}  // namespace zarn
