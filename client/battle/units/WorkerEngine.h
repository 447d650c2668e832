#pragma once

#include <functional>

#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/units/ClientUnitStates.h"

namespace zarn::view {

class ClientTree;

/// The rhythm of axe and hammer: a swing, its hit a little later, a pause. It goes on until the unit does
/// something else.
class WorkerEngine final : public AbstractUnitComponent,
                           public IUnitIdlingEngine,
                           public IUnitMovableEngine,
                           public IUnitDying {
 public:
    struct Rhythm {
        int HitDelayTick = 5, IterationDelayTick = 7;
    };
    Rhythm Harvest, Repair;

    void BeginHarvest(ClientTree& tree);
    void BeginRepair(bool isBuilding);
    void StopIterations() { StopAllRoutines(); }

    void ToIdle() override { StopIterations(); }
    void ToMove(bool, UnitMoveEnum) override { StopIterations(); }
    void ToDeath(ShellCategoryEnum) override { StopIterations(); }

 private:
    Routine Work(ClientAbilityType swing, Rhythm rhythm, std::function<void()> hit);
};

/// For a routine: waits until the views show that tick.
RoutineWait WaitForBattleTick(int tick);

}  // namespace zarn::view
