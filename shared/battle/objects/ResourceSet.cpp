#include "shared/battle/objects/ResourceSet.h"

namespace zarn {

RECORD(ResourceSet, Battle, "com.holmvik.zarn.entities.battle", 234,
       {
           FIELD(1, Gold),
           FIELD(3, Lumber),
           FIELD(4, Name),
       })

}  // namespace zarn
