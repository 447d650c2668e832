#include "shared/script/commands/troops/UnitCommands.h"

#include "shared/battle/buildings/Building.h"
#include "shared/battle/goals/Quest.h"
#include "shared/battle/map/BattleCell.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Dynamic.h"
#include "shared/battle/map/ObjectKinds.h"
#include "shared/battle/orders/MoveUnitsSystem.h"
#include "shared/battle/orders/UnitsBombardSystem.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/Versions.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/units/life/UnitLife.h"
#include "shared/battle/workers/GoldMine.h"
#include "shared/script/commands/Check.h"
#include "shared/script/commands/Execution.h"
#include "shared/utils/AbstractLogicLogger.h"

namespace zarn::inline script {

namespace {

/// The ids of the picked units, with 0 in the place of a dead one. Absent when none are picked.
Array<int> getUnitIds(const Battle& battle) {
    const List<Ref<Unit>>& units = pickedUnits(battle);
    if (units.IsEmpty()) {
        battle.Logger->error("No picked units");
        return {};
    }
    Array<int> ids(units.Count());
    for (int index = 0; index < units.Count(); ++index) {
        if (units[index] && units[index]->Life > 0) ids[index] = units[index]->Id;
    }
    return ids;
}

Dynamic* firstOf(const QuestDynamics* selection) {
    if (!selection) return nullptr;
    if (!selection->Units.IsEmpty()) return selection->Units[0].get();
    return selection->Buildings.IsEmpty() ? nullptr : selection->Buildings[0].get();
}

}  // namespace

void GAICommandUnitsMove::verifyVariablesSideless(Battle& battle) {
    Check::notNegative("targetPickId", TargetPickId);
    Check::cell(battle, X, Y);
    Check::notNegative("forced", Forced);
    GAICommand::verifyVariablesSideless(battle);
}

void GAICommandUnitsMove::executeFor(Battle& battle, BattleSide& side) {
    const Array<int> ids = getUnitIds(battle);
    if (!ids) return;
    Dynamic* target = tryGetTargetDynamic(battle);
    const int objId = target && target->Side ? target->SideId : -1;  // its side's id, as with every peer
    reportRefusal(battle, MoveUnitsSystem::process(battle, side, X, Y, target, objId, ids, Forced, SameSpeed,
                                                   TakePosition));
}

Dynamic* GAICommandUnitsMove::tryGetTargetDynamic(const Battle& battle) const {
    if (TargetPickId >= battle.QdList.Length()) {
        battle.Logger->error(fmt::format("Pick id is greater than picks count: = {}", TargetPickId));
        return nullptr;
    }
    if (TargetPickId > 0) return firstOf(keptSelection(battle, TargetPickId));
    if (!battle.Map->isCellWithinMap(X, Y)) return nullptr;

    const BattleCell& cell = battle.Map->cellAt(X, Y);
    if (SearchType == SEARCH_GOLD_MINE) return ObjectAs<GoldMine>(cell.Dynamic);
    return SearchType == SEARCH_TREE ? cell.Tree.get() : nullptr;
}

void GAICommandUnitsPatrol::verifyVariablesSideless(Battle& battle) {
    Check::column(battle, "x1", X1);
    Check::column(battle, "x2", X2);
    Check::row(battle, "y1", Y1);
    Check::notTooFew("y2", Y2);
    if (Y2 >= battle.Map->MapH) Check::refuse(fmt::format("Invalid (too much) y2= {}", Y2));
    GAICommand::verifyVariablesSideless(battle);
}

void GAICommandUnitsPatrol::executeFor(Battle& battle, BattleSide& side) {
    const Array<int> ids = getUnitIds(battle);
    if (!ids) return;
    reportRefusal(battle, MoveUnitsSystem::processPatrol(battle, side, middleOf(X1), middleOf(Y1),
                                                         middleOf(X2), middleOf(Y2), ids));
}

void GAICommandUnitsBombard::verifyVariablesSideless(Battle& battle) {
    Check::cell(battle, X, Y);
    GAICommand::verifyVariablesSideless(battle);
}

void GAICommandUnitsBombard::executeFor(Battle& battle, BattleSide& side) {
    const Array<int> ids = getUnitIds(battle);
    if (!ids) return;
    reportRefusal(battle, UnitsBombardSystem::process(battle, side, middleOf(X), middleOf(Y), ids));
}

void GAICommandUnitsRotate::verifyFor(Battle&, BattleSide&) { Check::orient(Orient); }

void GAICommandUnitsRotate::executeFor(Battle& battle, BattleSide&) {
    if (!Versions::scriptRotatesUnits(battle)) return;
    for (const Ref<Unit>& unit : pickedUnits(battle)) {
        if (!UnitAct::isUnitNotAlive(unit.get())) unit->OrientDest = Orient;
    }
}

void GAICommandUnitsStop::executeFor(Battle& battle, BattleSide& side) {
    const Array<int> ids = getUnitIds(battle);
    if (!ids) return;
    reportRefusal(battle, Hold ? MoveUnitsSystem::processHold(battle, side, ids)
                               : MoveUnitsSystem::processStop(battle, side, ids));
}

RECORD(GAICommandUnitsMove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1384,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Enabled),
           FIELD(4, Forced),
           FIELD(5, FractSwitch),
           FIELD(6, SameSpeed),
           FIELD(7, SearchType),
           FIELD(8, SideId),
           FIELD(9, TakePosition),
           FIELD(10, TargetPickId),
           FIELD(11, X),
           FIELD(12, Y),
           TEXT("GAICommandUnitsMove{, x=<X>, y=<Y>, searchType=<SearchType>, "
                "targetPickId=<TargetPickId>, forced=<Forced>, sameSpeed=<SameSpeed>, "
                "takePosition=<TakePosition>"),
       })

RECORD(GAICommandUnitsPatrol, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1385,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X1),
           FIELD(7, X2),
           FIELD(8, Y1),
           FIELD(9, Y2),
           TEXT("GAICommandUnitsPatrol{, x1=<X1>, y1=<Y1>, x2=<X2>, y2=<Y2>"),
       })

RECORD(GAICommandUnitsBombard, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1386,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("GAICommandUnitsBombard{, x=<X>, y=<Y>"),
       })

RECORD(GAICommandUnitsRotate, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1194,
       {
           GAI_FIELDS(1),
           FIELD(5, Orient),
           FIELD(6, SideId),
           TEXT("GAICommandUnitsRotate{orient=<Orient>"),
       })

RECORD(GAICommandUnitsStop, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1387,
       {
           GAI_FIELDS(1),
           FIELD(5, Hold),
           FIELD(6, SideId),
           TEXT("GAICommandUnitsStop{hold=<Hold>"),
       })

}  // namespace zarn::inline script
