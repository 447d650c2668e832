/*
 * Lists the fields of Battery under fixed numbers, 4 being unused, and gives the text form that
 * prints each of them.
 */
#include "shared/battle/rules/Battery.h"

namespace zarn::inline battle {

RECORD(Battery, Battle, "com.holmvik.zarn.entities.heroes", 192,
       {
           FIELD(1, Capacity),
           FIELD(2, Desc),
           FIELD(3, Icon),
           FIELD(5, Name),
           FIELD(6, Price),
           TEXT("Battery{capacity=<Capacity>, price=<Price>, name='<Name>', desc='<Desc>', "
                "icon='<Icon>'} <Entity>"),
       })

}  // namespace zarn::inline battle
