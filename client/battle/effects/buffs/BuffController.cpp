#include "client/battle/effects/buffs/BuffController.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/units/ClientUnit.h"
#include "client/sound/ParamNames.h"

namespace zarn::view {

namespace {

/// The icons of a unit look for themselves.
void UpdateIcons(ClientEntity& entity) {
    if (auto* const building = dynamic_cast<ClientBuilding*>(&entity)) building->UpdateBuffs();
}

}  // namespace

BuffController::BuffController() {
    const auto forget = [this](ClientEntity& entity) { m_buffs.erase(&entity); };
    m_departures.push_back(Entities().Units.Removed.Subscribe(forget));
    m_departures.push_back(Entities().Buildings.Removed.Subscribe(forget));
    m_departures.push_back(Entities().Trees.Removed.Subscribe(forget));
    m_departures.push_back(Entities().GoldMines.Removed.Subscribe(forget));
}

AbstractBuffEffect* BuffController::Find(const ClientEntity& entity, const BuffType& buff) const {
    if (!HasBuffs(entity)) return nullptr;
    const Effects& effects = m_buffs.at(&entity);
    const auto found = std::ranges::find(effects, &buff, [](const auto& effect) { return &effect->Buff; });
    return found == effects.end() ? nullptr : found->get();
}

void BuffController::BuffOn(ClientEntity& entity, const BuffType& buff) {
    if (!Find(entity, buff)) {
        std::unique_ptr<AbstractBuffEffect> effect = AbstractBuffEffect::Make(entity, buff);
        m_buffs[&entity].push_back(std::move(effect));
    }
    ++Find(entity, buff)->Multiplier;
    UpdateIcons(entity);
}

void BuffController::BuffOff(ClientEntity& entity, const BuffType& buff) {
    AbstractBuffEffect* const effect = Find(entity, buff);
    if (!effect) {
        return HVLogger::Error("BuffEffectGroup.BuffOff::Method Invoked on entity that has not any buffs.",
                               {{CEParamNameI::EntityId, entity.Id()}});
    }
    if (--effect->Multiplier == 0) {
        Effects& effects = m_buffs.at(&entity);
        std::erase_if(effects, [effect](const auto& other) { return other.get() == effect; });
        if (effects.empty()) m_buffs.erase(&entity);
    }
    UpdateIcons(entity);
}

void BuffController::BuffClear(ClientUnit& unit) { m_buffs.erase(&unit); }

void BuffController::BuffShow(ClientUnit& unit, bool shown) {
    if (!HasBuffs(unit)) return;
    for (const auto& effect : m_buffs.at(&unit)) effect->SetShown(shown);
}

std::vector<const BuffType*> BuffController::GetBuffs(const ClientEntity& entity) const {
    std::vector<const BuffType*> buffs;
    if (!HasBuffs(entity)) return buffs;
    for (const auto& effect : m_buffs.at(&entity)) buffs.push_back(&effect->Buff);
    return buffs;
}

}  // namespace zarn::view
