#include "shared/script/commands/FlowCommands.h"

namespace zarn::inline script {

RECORD(GAICommandMarkup, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1137,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, Multiple),
           FIELD(7, SideId),
           TEXT("GAICommandMarkup{id=<Id>, multiple=<Multiple>"),
       })

RECORD(GAICommandMarkupEnd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1138,
       {
           FIELD(1, Delay),
           FIELD(2, DelayBack),
           FIELD(3, Difficulty),
           FIELD(4, Enabled),
           FIELD(5, FractSwitch),
           FIELD(6, Frozen),
           FIELD(7, GoBack),
           FIELD(8, Id),
           FIELD(9, SideId),
           TEXT("GAICommandMarkupEnd{id=<Id>"),
       })

RECORD(GAICommandLoopStart, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1131,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandLoopEnd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1130,
       {
           FIELD(1, Count),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandLoopEnd{count=<Count>"),
       })

RECORD(GAICommandGroupSetBegin, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1178,
       {
           FIELD(1, Collapsed),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandGroupSetBegin{collapsed=<Collapsed>"),
       })

RECORD(GAICommandGroupSetEnd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1179,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

}  // namespace zarn::inline script
