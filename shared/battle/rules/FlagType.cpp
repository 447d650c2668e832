/*
 * Lists the fields of FlagType under fixed numbers for its record, with 6 left out and no text
 * form given.
 */
#include "shared/battle/rules/FlagType.h"

namespace zarn::inline battle {

RECORD(FlagType, Battle, "com.holmvik.zarn.entities.battle", 230,
       {
           FIELD(1, CaptureRadius),
           FIELD(2, CaptureTime),
           FIELD(3, Effect),
           FIELD(4, H),
           FIELD(5, Hint),
           FIELD(7, Name),
           FIELD(8, ViewTemplate),
           FIELD(9, W),
       })

}  // namespace zarn::inline battle
