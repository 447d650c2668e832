#include "shared/battle/objects/Hash.h"

#include "shared/battle/objects/BattleSide.h"
#include "shared/battle/objects/Building.h"
#include "shared/battle/objects/Flag.h"
#include "shared/battle/objects/Unit.h"

namespace zarn {

RECORD(Hash, BattleLogic, "com.holmvik.zarn.entities.battle", 3069,
       {
           FIELD(1, Flags),
           FIELD(2, HashAir),
           FIELD(3, HashBuEnemy),
           FIELD(4, HashBuOwn),
           FIELD(5, HashUnEnemy),
           FIELD(6, HashUnOwn),
           FIELD(7, Sides),
       })

}  // namespace zarn
