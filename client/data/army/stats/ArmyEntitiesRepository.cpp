/*
 * Makes the description of a prototype on the first request and keeps it by entity type and id for
 * later ones.
 */
#include "client/data/army/stats/ArmyEntitiesRepository.h"

#include "client/data/army/stats/ArmyEntityPlans.h"

namespace zarn {

// The returned reference stays valid while others are added, since a std::map does not move its
// elements.
const ArmyEntity& ArmyEntitiesRepository::GetArmyEntity(const Prototype& prototype) {
    const std::pair key(prototype.EntityType(), prototype.Id);
    const auto known = m_entities.find(key);
    return known == m_entities.end() ? m_entities.emplace(key, m_plans->Make(prototype)).first->second
                                     : known->second;
}

}  // namespace zarn
