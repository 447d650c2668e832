#include "shared/battle/commands/BattleFlowCommands.h"

namespace zarn::inline battle {

RECORD(AICommBattleResume, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5550,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Tick),
           TEXT("AICommBattleResume{tick=<Tick>"),
       })

RECORD(AICommSurrender, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5560,
       {
           FIELD(1, Alive),
           AICOMM_FIELDS(2),
       })

RECORD(AICommSurrenderSpectator, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5563,
       {
           FIELD(1, AccountId),
           AICOMM_FIELDS(2),
           TEXT("AICommSpectatorDisconnect{accountId=<AccountId>"),
       })

RECORD(AICommWinPVE, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5561,
       {
           AICOMM_FIELDS(1),
       })

RECORD(AICommWinPVP, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5562,
       {
           AICOMM_FIELDS(1),
       })

RECORD(AICommTutorialFinished, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5551,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Gotomark),
           FIELD(3, GraphicsTick),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           FIELD(7, TutorialId),
           TEXT("AICommTutorialFinished{tutorialId=<TutorialId>, gotomark=<Gotomark>"),
       })

}  // namespace zarn::inline battle
