/*
 * Describes the records of two kinds of rule data, BoostType and TroopType, by giving each field a
 * fixed number. Neither has logic here.
 */
#include "shared/battle/rules/BoostType.h"

namespace zarn::inline battle {

// Number 7 is skipped, so the numbers can't be taken from the position in the list. The text form
// names no fields, while the one of TroopType prints all nine.
RECORD(BoostType, Battle, "com.holmvik.zarn.entities", 1,
       {
           FIELD(1, Act),
           FIELD(2, Atlas),
           FIELD(3, Category),
           FIELD(4, Description),
           FIELD(5, Effect),
           FIELD(6, Icon),
           FIELD(8, Name),
           FIELD(9, Rank),
           FIELD(10, Target),
           FIELD(11, Time),
           FIELD(12, Type),
           TEXT("BoostType{} <Prototype>"),
       })

RECORD(TroopType, Battle, "com.holmvik.zarn.entities", 2,
       {
           FIELD(1, Contrib),
           FIELD(2, Description),
           FIELD(3, Icon),
           FIELD(5, Level),
           FIELD(6, Name),
           FIELD(7, PauseTime),
           FIELD(8, Power),
           FIELD(9, Rank),
           FIELD(10, Units),
           TEXT("TroopType{name='<Name>', icon='<Icon>', description='<Description>', power=<Power>, "
                "level=<Level>, rank=<Rank>, contrib='<Contrib>', units='<Units>', "
                "pauseTime=<PauseTime>} <Prototype>"),
       })

}  // namespace zarn::inline battle
