#include "shared/protocol/dictionaries/ChangeEntity.h"

namespace zarn {

RECORD(ChangeEntity, Entities, "com.holmvik.zarn.entities", 6001,
       {
           FIELD(1, Entity),
           FIELD(2, ValuesMap),
           FIELD(3, ResourceVersion),
           FIELD(4, BuildNumber),
           FIELD(5, StagedResourceVersions),
           TEXT("ChangeEntity{entity=<Entity>, value=<ValuesMap>, "
                "stagedResourceVersions=<StagedResourceVersions>, resourceVersion=<ResourceVersion>, "
                "buildNumber=<BuildNumber>}"),
       })

RECORD(ChangeEntityNotification, PlayerMessages, "com.holmvik.zarn.messages.special", 200,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entities),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChangeEntityNotification{entities=<Entities>} <Message>"),
       })

}  // namespace zarn
