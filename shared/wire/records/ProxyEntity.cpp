/*
 * Defines two record types that register themselves at program start. EntityId travels before
 * EntityType, although the text shows them reversed.
 */
#include "shared/wire/records/ProxyEntity.h"

namespace zarn {

RECORD(ProxyEntity, Utils, "com.holmvik.zarn.entities", 10002,
       {
           FIELD(1, EntityId),
           FIELD(2, EntityType),
           TEXT("ProxyEntity{entityType=<EntityType>, entityId=<EntityId>}"),
       })

RECORD(Stub, Utils, "com.holmvik.zarn.entities", 10003, {})

}  // namespace zarn
