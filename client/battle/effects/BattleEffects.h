#pragma once

#include <memory>

namespace zarn::view {

/// All that shows the flashes, buffs and auras of one run of a battle. It is made after the entities and ends
/// before them.
class BattleEffects {
 public:
    BattleEffects();
    ~BattleEffects();

    /// The battle has its pool controller.
    void CreatePools();
    /// The entities are about to be reset.
    void Reset();

 private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};

}  // namespace zarn::view
