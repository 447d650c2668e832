#include "shared/battle/records/Widget.h"

namespace zarn {

RECORD(Widget, BattleLogic, "com.holmvik.zarn.entities.battle", 3132,
       {
           FIELD(1, Name),
           FIELD(2, Type),
       })

}  // namespace zarn
