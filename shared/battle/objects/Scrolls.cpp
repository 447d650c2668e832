#include "shared/battle/objects/Scrolls.h"

#include "shared/battle/objects/BattleSide.h"
#include "shared/battle/objects/Building.h"
#include "shared/battle/objects/Unit.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn {

RECORD(Scroll, BattleLogic, "com.holmvik.zarn.entities.battle", 3098,
       {
           FIELD(1, Count),
           FIELD(2, Type),
           TEXT("Scroll{type=<Type:id>, count=<Count>}"),
       })

RECORD(ScrollActive, BattleLogic, "com.holmvik.zarn.entities.battle", 3099,
       {
           FIELD(1, ScrollType),
           FIELD(2, TickActive),
           FIELD(3, X),
           FIELD(4, Y),
           FIELD(5, Un),
           FIELD(6, ObjId),
           FIELD(7, Side),
           FIELD(8, Bu),
           TEXT("ScrollActive{scrollType=<ScrollType:id>, tickActive=<TickActive>, x=<X>, y=<Y>, "
                "objId=<ObjId>, un=<Un:id>, bu=<Bu:id>}"),
       })

}  // namespace zarn
