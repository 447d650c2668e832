#include "shared/battle/objects/BattleAlliance.h"

#include "shared/battle/objects/BattleSide.h"
#include "shared/battle/objects/BonusChest.h"
#include "shared/battle/objects/Counters.h"
#include "shared/battle/objects/Flag.h"
#include "shared/battle/objects/Quest.h"
#include "shared/battle/objects/SideStates.h"

namespace zarn {

RECORD(Loss, BattleLogic, "com.holmvik.zarn.entities.battle", 3073,
       {
           FIELD(1, Amount),
           FIELD(2, Condition),
           FIELD(3, Objects),
       })

RECORD(BattleAlliance, BattleLogic, "com.holmvik.zarn.entities.battle", 78,
       {
           FIELD(1, Alive),
           // open: FIELD(2, BuEraseFogged),
           FIELD(3, ChatMarkerIndex),
           FIELD(4, Dark),
           FIELD(5, EmptyChests),
           FIELD(6, EnemyArmy),
           FIELD(7, Flags),
           FIELD(8, Fog),
           // open: FIELD(9, FogGenerators),
           // open: FIELD(10, FoggedBuilding),
           // open: FIELD(11, FoggedUnits),
           FIELD(12, HashAir),
           // open: FIELD(13, HashBuEnemy),
           // open: FIELD(14, HashBuOwn),
           // open: FIELD(15, HashUnEnemy),
           // open: FIELD(16, HashUnOwn),
           FIELD(18, Losses),
           // open: FIELD(19, Mines),
           FIELD(20, Quests),
           FIELD(21, Sides),
           // open: FIELD(22, WallEraseFogged),
           FIELD(23, WinDelay),
           FIELD(24, PlayerType),
           // open: FIELD(25, WinCondition),
           TEXT("BattleAlliance{} <Entity>"),
       })

}  // namespace zarn
