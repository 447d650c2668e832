#include "client/battle/units/WorkerEngine.h"

#include "client/battle/animation/UnitAnimation.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

RoutineWait WaitForBattleTick(int tick) {
    return RoutineWait::Until([tick] { return ClientBattleContext::CurrentTick() >= tick; });
}

void WorkerEngine::BeginHarvest(ClientTree& tree) {
    StopIterations();
    StartRoutine(Work(ClientAbilityType::HarvestLumber, Harvest, [this, &tree] {
        tree.Hit();
        Sounds().RaiseEventForUnit(SoundEventType::UnitHarvestHit, *m_owner);
    }));
}

void WorkerEngine::BeginRepair(bool isBuilding) {
    const auto sound = isBuilding ? SoundEventType::UnitRepairBuildingHit : SoundEventType::UnitRepairUnitHit;
    StopIterations();
    StartRoutine(Work(ClientAbilityType::Construction, Repair,
                      [this, sound] { Sounds().RaiseEventForUnit(sound, *m_owner); }));
}

Routine WorkerEngine::Work(ClientAbilityType swing, Rhythm rhythm, std::function<void()> hit) {
    for (;;) {
        m_owner->Animation().PlayAbility(swing);
        co_yield WaitForBattleTick(ClientBattleContext::CurrentTick() + rhythm.HitDelayTick);
        hit();
        co_yield WaitForBattleTick(ClientBattleContext::CurrentTick() + rhythm.IterationDelayTick);
    }
}

}  // namespace zarn::view
