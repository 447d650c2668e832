#include "shared/protocol/missions/MissionDescription.h"

#include "shared/battle/rules/Fraction.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn {

RECORD(MissionDescription, Mission, "com.holmvik.zarn.entities", 70,
       {
           FIELD(1, UnlockAll),
           FIELD(2, Desc),
           UNSTORED(3, Fraction, Ref<Fraction>),
           FIELD(4, Gai),
           FIELD(6, LumberAmount),
           FIELD(7, Map),
           FIELD(8, MapRotation),
           FIELD(9, Name),
           FIELD(10, PveSatellite),
           FIELD(12, Icon),
           FIELD(13, MissionType),
           FIELD(14, MultiplayerMissionType),
           FIELD(15, PlayersConfig),
           FIELD(16, BattlePass),
           FIELD(17, RewardAmount),
           FIELD(18, RewardType),
           FIELD(19, RewardTypeId),
           FIELD(20, VisualRating),
           FIELD(21, Aims),
           FIELD(22, ReqMission),
           FIELD(23, Goal),
           FIELD(24, BattleType),
           FIELD(25, FactionEnum),
           FIELD(26, LeagueId),
           FIELD(27, Order),
           FIELD(28, FeatureToggle),
           FIELD(29, MissionProbability),
           FIELD(30, ResourceSetId),
           FIELD(31, PointsParamsId),
           TEXT("MissionDescription{map=<Map>, mapRotation=<MapRotation>, gai='<Gai>', name=<Name>, "
                "desc=<Desc>, icon='<Icon>', factionEnum=<FactionEnum>, battleType=<BattleType>, "
                "goal=<Goal>, reqMission=<ReqMission:id>, featureToggle=<FeatureToggle>, "
                "pointsParamsId=<PointsParamsId>, leagueId=<LeagueId>, order=<Order>, "
                "missionProbability=<MissionProbability>} <Entity>"),
       })

RECORD(Goal, Mission, "com.holmvik.zarn.entities", 184,
       {
           FIELD(3, Products),
           FIELD(4, StarAmount),
           FIELD(5, VisualRating),
           FIELD(6, Desc),
           FIELD(7, ObjectiveId),
           FIELD(8, GoalType),
           FIELD(9, PointsAmount),
           TEXT("Goal{desc='<Desc>', starAmount=<StarAmount>, visualRating=<VisualRating>, "
                "objectiveId=<ObjectiveId>, goalType=<GoalType>, pointsAmount=<PointsAmount>}"),
       })

RECORD(PointsParams, Mission, "com.holmvik.zarn.entities", 310,
       {
           FIELD(1, BldLostMultiplierMin),
           FIELD(2, BldLostMultiplierStart),
           FIELD(3, FoodLostMultiplierMin),
           FIELD(4, FoodLostMultiplierStart),
           FIELD(6, Star1RequiredPoints),
           FIELD(7, Star2RequiredPoints),
           FIELD(8, Star3RequiredPoints),
           FIELD(9, TimeSpentMultiplierMin),
           FIELD(10, TimeSpentMultiplierStart),
           TEXT("PointsParams{star1RequiredPoints=<Star1RequiredPoints>, "
                "star2RequiredPoints=<Star2RequiredPoints>, "
                "star3RequiredPoints=<Star3RequiredPoints>, "
                "bldLostMultiplierStart=<BldLostMultiplierStart>, "
                "bldLostMultiplierMin=<BldLostMultiplierMin>, "
                "foodLostMultiplierStart=<FoodLostMultiplierStart>, "
                "foodLostMultiplierMin=<FoodLostMultiplierMin>, "
                "timeSpentMultiplierStart=<TimeSpentMultiplierStart>, "
                "timeSpentMultiplierMin=<TimeSpentMultiplierMin>} <Entity>"),
       })

RECORD(Chapter, Mission, "com.holmvik.zarn.entities", 181,
       {
           UNSTORED(1, Fraction, Ref<Fraction>),
           FIELD(3, Missions),
           FIELD(4, Name),
           FIELD(5, Order),
           FIELD(6, TemplateName),
           FIELD(12, Availability),
           UNSTORED(13, Division, Ref<Division>),
           FIELD(14, DivisionProxy),
           FIELD(15, FactionEnum),
           TEXT("Chapter{name=<Name>, templateName='<TemplateName>', order=<Order>, "
                "factionEnum=<FactionEnum>, missions=<Missions:id>, availability=<Availability>, "
                "divisionProxy=<DivisionProxy>} <Entity>"),
       })

RECORD(MissionTriggerType, Mission, "com.holmvik.zarn.entities", 309,
       {
           FIELD(2, MissionId),
           FIELD(3, Trigger),
           FIELD(4, TriggeredEntityId),
           FIELD(5, TriggeredEntityType),
           TEXT("MissionTriggerType{missionId=<MissionId>, trigger=<Trigger>, "
                "triggeredEntityType=<TriggeredEntityType>, triggeredEntityId=<TriggeredEntityId>} "
                "<Entity>"),
       })

RECORD(TriggerType, Meta, "com.holmvik.zarn.entities", 500,
       {
           FIELD(1, EntityId),
           FIELD(2, EntityTypeId),
           FIELD(4, TriggerTypeEnum),
           TEXT("TriggerType{triggerTypeEnum=<TriggerTypeEnum>, entityTypeId=<EntityTypeId>, "
                "entityId=<EntityId>}"),
       })

}  // namespace zarn
