#pragma once
#include <memory>

#include "client/data/army/stats/ArmyEntity.h"

namespace zarn {

class ArmyEntityPlans;
struct Prototype;

/// What players are told of everything in the army.
class ArmyEntitiesRepository {
 public:
    explicit ArmyEntitiesRepository(std::shared_ptr<ArmyEntityPlans> plans) : m_plans(std::move(plans)) {}

    /// Throws ArgumentOutOfRangeException for what is no unit, building or scroll.
    const ArmyEntity& GetArmyEntity(const Prototype& prototype);

 private:
    const std::shared_ptr<ArmyEntityPlans> m_plans;
    std::map<std::pair<int, int>, ArmyEntity> m_entities;  // by the types and ids
};

}  // namespace zarn
