#include "shared/script/commands/JumpCommands.h"

#include "shared/battle/goals/Flag.h"
#include "shared/battle/map/Coordinate.h"

namespace zarn::inline script {

RECORD(GAICommandChanceJump, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1181,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TotalChance),
           FIELD(7, Values),
           TEXT("GAICommandChanceJump{totalChance=<TotalChance>, values=<Values>"),
       })

RECORD(GAICommandRandomJump, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1150,
       {
           GAI_FIELDS(1),
           FIELD(5, IdFrom),
           FIELD(6, IdTo),
           FIELD(7, SideId),
           TEXT("GAICommandRandomJump{id_from=<IdFrom>, id_to=<IdTo>"),
       })

RECORD(GAICommandCounterJump, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1167,
       {
           GAI_FIELDS(1),
           FIELD(5, IdCounter),
           FIELD(6, SideId),
           FIELD(7, Values),
           FIELD(8, ExactCountMatch),
           TEXT("GAICommandCounterJump{idCounter=<IdCounter>, values=<Values>, "
                "exactCountMatch=<ExactCountMatch>"),
       })

RECORD(GAICommandTriggerJump, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1173,
       {
           GAI_FIELDS(1),
           FIELD(5, IdTrigger),
           FIELD(6, SideId),
           FIELD(7, Values),
           TEXT("GAICommandTriggerJump{idTrigger=<IdTrigger>, values=<Values>"),
       })

RECORD(GAICommandFlagJump, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1169,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Sides),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandFlagJump{xy=[<X>,<Y>], sides=<Sides>"),
       })

RECORD(GAICommandFlagJumpCancel, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1170,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("GAICommandFlagJumpCancel{xy=[<X>,<Y>]"),
       })

}  // namespace zarn::inline script
