/*
 * Lists the fields of AdventureStageType under fixed numbers for its record; number 6 is not in
 * use, and UnitType.h completes the type that Units and Heroes refer to.
 */
#include "shared/battle/rules/AdventureStageType.h"

#include "shared/battle/rules/UnitType.h"

namespace zarn::inline battle {

RECORD(AdventureStageType, Battle, "com.holmvik.zarn.entities.battle", 231,
       {
           FIELD(1, FoodForDiscardHero),
           FIELD(2, FoodForDiscardUnit),
           FIELD(3, FoodInit),
           FIELD(4, FoodPerMinute),
           FIELD(5, Heroes),
           FIELD(7, TickStart),
           FIELD(8, Units),
           FIELD(9, HeroesAmount),
       })

}  // namespace zarn::inline battle
