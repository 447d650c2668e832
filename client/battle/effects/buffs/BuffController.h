#pragma once

#include <unordered_map>

#include "client/battle/effects/buffs/BuffEffects.h"
#include "client/battle/entities/Neighbours.h"

namespace zarn::view {

/// Keeps one effect for each buff of a unit, building, tree or gold mine, from the first time that the buff
/// is laid on it until the last is over or the entity has left the battle.
class BuffController final : public IBuffs {
 public:
    BuffController();

    void BuffOn(ClientEntity& entity, const BuffType& buff) override;
    void BuffOff(ClientEntity& entity, const BuffType& buff) override;
    void BuffClear(ClientUnit& unit) override;
    void BuffShow(ClientUnit& unit, bool shown) override;
    bool HasBuffs(const ClientEntity& entity) const override { return m_buffs.contains(&entity); }
    std::vector<const BuffType*> GetBuffs(const ClientEntity& entity) const override;
    void Clear() { m_buffs.clear(); }

 private:
    using Effects = std::vector<std::unique_ptr<AbstractBuffEffect>>;

    AbstractBuffEffect* Find(const ClientEntity& entity, const BuffType& buff) const;

    std::unordered_map<const ClientEntity*, Effects> m_buffs;  // no list is empty
    std::vector<Subscription> m_departures;
};

}  // namespace zarn::view
