#include "shared/script/Script.h"

#include "shared/script/BuildingPlans.h"
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

RECORD(GAISideRelation, BattleLogic, "com.holmvik.zarn.entities.gai", 3127,
       {
           FIELD(1, Relation),
           FIELD(2, ShareFog),
           TEXT("GAISideRelation{relation=<Relation>, shareFog=<ShareFog>}"),
       })

RECORD(GAISideConfig, BattleLogic, "com.holmvik.zarn.entities.gai", 3125,
       {
           FIELD(1, AllianceId),
           FIELD(2, Bot),
           FIELD(3, Color),
           FIELD(4, Faction),
           FIELD(5, Relations),
           FIELD(6, SideId),
           FIELD(7, TemplateId),
           FIELD(8, Neutral),
           TEXT("GAISideConfig{sideId=<SideId>, color=<Color>, allianceId=<AllianceId>, "
                "faction=<Faction>, templateId=<TemplateId>, isBot=<Bot>, neutral=<Neutral>, "
                "relations=<Relations>}"),
       })

RECORD(GAIConfig, BattleLogic, "com.holmvik.zarn.entities.gai", 3122,
       {
           FIELD(1, Sides),
           FIELD(2, FixedRandom),
           FIELD(3, RandomSeed),
           FIELD(4, Arena),
           TEXT("GAIConfig{sides=<Sides>}"),
       })

RECORD(GAI, BattleLogic, "com.holmvik.zarn.entities.gai", 3119,
       {
           FIELD(1, Buildings),
           FIELD(2, Commands),
           FIELD(3, Config),
       })

}  // namespace zarn::inline script
