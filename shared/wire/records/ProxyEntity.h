#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

/// Names an entity of another table by its type and id, without carrying it.
struct ProxyEntity : IObject {
    RECORD_CLASS(ProxyEntity)
    int EntityId{};
    int EntityType{};

    ProxyEntity() = default;
    ProxyEntity(int entityType, int entityId) : EntityId(entityId), EntityType(entityType) {}
};

/// An object without fields.
struct Stub : IObject {
    RECORD_CLASS(Stub)
};

}  // namespace zarn
