/*
 * Searches the states of a unit and then the weapons of each state for a record of the given type
 * and id, and logs an error for a root that is no unit.
 */
#include "client/data/army/SimpleNestedEntityFinder.h"

#include "core/logging/HVLogger.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn {

Ref<Entity> SimpleNestedEntityFinder::FindNestedEntity(const Entity& rootEntity, int entityType,
                                                       int entityId) {
    const auto* const unit = dynamic_cast<const UnitType*>(&rootEntity);
    if (!unit) {
        HVLogger::Error(fmt::format("SimpleNestedEntityFinder: Invalid root entity type. Desired entityType: "
                                    "{}, nested entity id: {}",
                                    entityType, entityId),
                        "SimpleNestedEntityFinder: Invalid root entity type");
        return nullptr;
    }
    Ref<Entity> found;
    const auto look = [&](const auto& entities) {
        for (const auto& entity : entities) {
            // The type is compared too, so a state and a weapon with the same id are told apart.
            // The search goes on after a match: if two states hold a matching weapon, the one in
            // the later state is returned.
            if (entity->EntityType() == entityType && entity->Id == entityId) found = entity;
        }
    };
    look(unit->States);
    for (const Ref<UnitStateType>& state : unit->States) look(state->Weapons);
    return found;
}

}  // namespace zarn
