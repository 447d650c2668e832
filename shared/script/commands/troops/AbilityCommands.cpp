#include "shared/script/commands/troops/AbilityCommands.h"

#include <algorithm>

#include "shared/battle/combat/targets/TargetChoice.h"
#include "shared/battle/commands/AICommErrorCodes.h"
#include "shared/battle/flight/FlightAct.h"
#include "shared/battle/flight/FlightMap.h"
#include "shared/battle/heroes/Hero.h"
#include "shared/battle/orders/Destinations.h"
#include "shared/battle/orders/Selection.h"
#include "shared/battle/paths/Reservations.h"
#include "shared/battle/paths/Walking.h"
#include "shared/battle/powers/HeroAbilityOrders.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/units/UnitEnums.h"
#include "shared/battle/units/thinking/Siege.h"
#include "shared/battle/units/thinking/Tasks.h"
#include "shared/battle/workers/PeasantInfo.h"
#include "shared/battle/workers/Work.h"
#include "shared/script/commands/Check.h"
#include "shared/script/commands/Execution.h"
#include "shared/utils/AbstractLogicLogger.h"

namespace zarn::inline script {

namespace {

using Spec = UnitStateSpecType;

constexpr int kIntoSpecialState = Spec::SPEC_TO_SIEGE | Spec::SPEC_TO_SHIELD | Spec::SPEC_TO_FOG;
constexpr int kOutOfSpecialState = Spec::SPEC_FROM_SIEGE | Spec::SPEC_FROM_SHIELD | Spec::SPEC_FROM_FOG;

bool can(const Unit& unit, int spec) { return (unit.UnType->States[unit.State]->Spec & spec) != 0; }

bool changesState(const Unit& unit) { return (unit.Flag & UnitFlags::FLAG_SIEGE_MODE) != 0; }

void turnHome(Battle& battle, Unit& plane) {
    if (plane.State != Unit::PLANE_STATE_AIR || changesState(plane)) return;
    std::int8_t& mode = plane.FlightMap->FlightMode;
    if (mode != FlightMap::FLIGHT_MODE_MISSION && mode != FlightMap::FLIGHT_MODE_PATROL) return;
    plane.calcObjWithClose(nullptr);
    mode = FlightMap::FLIGHT_MODE_HOME;
    FlightAct::buildFlightMap(battle, plane);
}

void halt(Battle& battle, Unit& unit) {
    if (unit.Peasant) UnitAct::setPeasantTaskWait(battle, unit, *unit.Peasant);
    UnitAct::stopGroundUnit(battle, unit);
}

void stop(Battle& battle, Unit& unit) {
    if (unit.UnType->Plane() && unit.FighterFullOfFuel()) {
        turnHome(battle, unit);
    } else {
        halt(battle, unit);
        UnitAct::stopPeasantOnMineralWalk(battle, unit);
    }
    if (!UnitAct::liesLow(unit)) UnitAct::setUnTaskVisual(battle, unit, UnitTaskType::NONE);
}

void hold(Battle& battle, Unit& unit) {
    halt(battle, unit);
    UnitAct::setUnTaskVisual(battle, unit, UnitTaskType::HOLD_POSITION);
}

void changeState(Battle& battle, Unit& unit, int spec) {
    if (changesState(unit) || !can(unit, spec)) return;
    UnitAct::orderSiegeTransform(unit);
    PathAct::cleanPath(battle, unit, -1);
    unit.DestX = -1;
    unit.calcObjWithClose(nullptr);
    UnitAct::setUnObjXY(battle, unit, unit.X, unit.Y);
    UnitAct::setUnTask(battle, unit, TaskEnum::WAIT);
    unit.SiegeBlocked = true;
    UnitAct::removeUnitFromAttack(battle, unit);
    UnitAct::defendIfAlways(battle, unit, unit.X, unit.Y);
    UnitAct::setUnTaskVisual(battle, unit, UnitTaskType::NONE);
}

/// Has the unit hide, or hold its fire.
void fallQuiet(Battle& battle, Unit& unit, int spec, int task) {
    if (!can(unit, spec) || unit.TaskVisual == task) return;
    unit.Forced = 0;
    PathAct::cleanPath(battle, unit, -1);
    unit.calcObjWithClose(nullptr);
    UnitAct::setUnObjXY(battle, unit, unit.X, unit.Y);
    unit.DestX = -1;
    UnitAct::setUnTask(battle, unit, TaskEnum::WAIT);
    UnitAct::removeUnitFromAttack(battle, unit);
    UnitAct::setUnTaskVisual(battle, unit, task);
}

Ability* activeAbilityOf(const Unit& unit) {
    return unit.Hero ? unit.Hero->HeroAbilityActive.get() : nullptr;
}

const Unit* findPickedHero(const Battle& battle) {
    if (pickedUnits(battle).IsEmpty()) battle.Logger->error("No picked units");
    for (const Ref<Unit>& unit : pickedUnits(battle)) {
        if (unit && unit->Life >= 1 && activeAbilityOf(*unit)) return unit.get();
    }
    return nullptr;
}

}  // namespace

void GAICommandSpecMode::executeFor(Battle& battle, BattleSide&) {
    for (const Ref<Unit>& unit : pickedUnits(battle)) {
        const bool isInside = unit->Peasant && unit->Peasant->InSlot;
        if (unit->Life >= 1 && !isInside) order(battle, *unit);
    }
}

void GAICommandSpecMode::order(Battle& battle, Unit& unit) const {
    switch (Act) {
        case ACT_STOP:
            return stop(battle, unit);
        case ACT_DEFEND:
            if (battle.AlwaysDefend) stop(battle, unit);
            return;
        case ACT_HOLD:
            return hold(battle, unit);
        case ACT_SIEGE_TO:
            return changeState(battle, unit, kIntoSpecialState);
        case ACT_SIEGE_FROM:
            return changeState(battle, unit, kOutOfSpecialState);
        case ACT_HIDE:
            return fallQuiet(battle, unit, Spec::SPEC_HIDE, UnitTaskType::HIDE);
        case ACT_DONT_SHOOT:
            return fallQuiet(battle, unit, Spec::SPEC_DONT_SHOOT, UnitTaskType::DONT_SHOOT);
        case ACT_RESET_SPEED:
            return UnitAct::adjustUnSpeed(battle, unit, true);
    }
}

void GAICommandHeroAbilityActive::verifyVariablesSideless(Battle& battle) {
    Check::notNegative("unitId", UnitTypeId);
    Check::notNegative("x", X);
    Check::notNegative("y", Y);
    GAICommand::verifyVariablesSideless(battle);
}

void GAICommandHeroAbilityActive::execute(Battle& battle) {
    const Unit* hero = findPickedHero(battle);
    if (!hero) return battle.Logger->error("Could not find hero to activate ability");

    // The script may do what a player may not: use an ability that cools down, or that of another side's
    // hero.
    const int objection = ValidationActivateHeroAbilitySystem::process(battle, hero->Id, SideId);
    reportRefusal(battle, objection);
    if (objection == AICommErrorCodes::ERROR_INVALID_SIDE) return;
    reportRefusal(battle, ActivateHeroAbilitySystem::process(battle, X, Y, hero->Id, SideId));
}

void GAICommandResetActiveAbilityCooldown::executeFor(Battle& battle, BattleSide&) {
    for (const Ref<Unit>& unit : pickedUnits(battle)) {
        Ability* ability = activeAbilityOf(*unit);
        if (!ability) continue;
        if (ability->TickActive >= battle.GlobalTick) ability->TickActive = -1;
        ability->TickAvailable = std::min(ability->TickAvailable, battle.GlobalTick);
        battle.CommandAdd->addCommandHeroAbilityActiveResetCooldown(*unit);
    }
}

RECORD(GAICommandSpecMode, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1154,
       {
           FIELD(1, Act),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandSpecMode{act=<Act>"),
       })

RECORD(GAICommandHeroAbilityActive, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1383,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, UnitTypeId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandHeroAbilityActive{unitTypeId=<UnitTypeId>, x=<X>, y=<Y>"),
       })

RECORD(GAICommandResetActiveAbilityCooldown, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1187,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

}  // namespace zarn::inline script
