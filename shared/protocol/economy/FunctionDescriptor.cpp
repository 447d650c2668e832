#include "shared/protocol/economy/FunctionDescriptor.h"

namespace zarn {

RECORD(FunctionDescriptor, Utils, "com.holmvik.zarn.function", 10004,
       {
           FIELD(1, ClassName),
           FIELD(2, EntityId),
           FIELD(3, EntityType),
           FIELD(4, FieldName),
           FIELD(5, FunctionName),
           FIELD(6, Value),
           TEXT("FunctionDescriptor{functionName='<FunctionName>', className='<ClassName>', "
                "fieldName='<FieldName>', entityId=<EntityId>, entityType=<EntityType>, "
                "value=<Value>}"),
       })

}  // namespace zarn
