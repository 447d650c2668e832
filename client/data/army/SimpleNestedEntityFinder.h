// Ready, but the game does not use it yet.
#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct SimpleNestedEntityFinder {
    /// The state or the weapon of a unit that has that id; the last of several. Null for none and for all
    /// other types. EntityResolver finds records without knowing where they stand.
    static Ref<Entity> FindNestedEntity(const Entity& rootEntity, int entityType, int entityId);
};

}  // namespace zarn
