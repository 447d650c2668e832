#include "shared/script/commands/OutcomeCommands.h"

namespace zarn::inline script {

RECORD(GAICommandWinCondition, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1189,
       {
           FIELD(1, Amount),
           FIELD(2, Condition),
           GAI_FIELDS(3),
           FIELD(7, SideId),
           TEXT("GAICommandWinCondition{condition=<Condition>, amount=<Amount>"),
       })

RECORD(GAICommandLost, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1132,
       {
           FIELD(1, Amount),
           FIELD(2, Condition),
           GAI_FIELDS(3),
           FIELD(7, SideId),
           TEXT("GAICommandLost{condition=<Condition>, amount=<Amount>"),
       })

RECORD(GAICommandAliveAllianceWin, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1184,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, SwitchOff),
           TEXT("GAICommandAliveAllianceWin{switchOff=<SwitchOff>"),
       })

RECORD(GAICommandSettings, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1153,
       {
           FIELD(1, Cp),
           FIELD(2, Delay),
           FIELD(3, Difficulty),
           FIELD(4, Enabled),
           FIELD(5, Energy),
           FIELD(6, FractSwitch),
           FIELD(7, SideId),
           FIELD(8, WinDelay),
           TEXT("GAICommandSettings{winDelay=<WinDelay>, energy=<Energy>, cp=<Cp>"),
       })

RECORD(GAICommandDeployMode, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1118,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Time),
           TEXT("GAICommandDeployMode{time=<Time>"),
       })

RECORD(GAICommandCaptureTimePercentMultiplier, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1401,
       {
           GAI_FIELDS(1),
           FIELD(5, PercentMultiplier),
           FIELD(6, SideId),
           TEXT("GAICommandCaptureTimePercentMultiplier{, percentMultiplier=<PercentMultiplier>"),
       })

RECORD(GAICommandTimer, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1156,
       {
           FIELD(1, Color),
           GAI_FIELDS(2),
           FIELD(6, Hidden),
           FIELD(7, SideId),
           FIELD(8, StringId),
           FIELD(9, Tick),
           FIELD(10, Uptomark),
           TEXT("GAICommandTimer{uptomark=<Uptomark>, tick=<Tick>, stringId=<StringId>, color=<Color>, "
                "hidden=<Hidden>"),
       })

}  // namespace zarn::inline script
