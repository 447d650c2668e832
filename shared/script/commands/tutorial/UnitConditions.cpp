#include "shared/script/commands/tutorial/UnitConditions.h"

#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/script/commands/Check.h"
#include "shared/script/commands/Execution.h"

namespace zarn::inline script {

namespace {

constexpr int kGroupsOfAPlayer = 3;

}  // namespace

void GAICommandTutorialFinishConditionUnitsSelected::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitsSelected(pickedUnits(battle), Count,
                                                                          ExactCountMatch);
    }
    expectNoBuildings(battle);
}

void GAICommandTutorialFinishConditionUnitGroupSet::verifyFor(Battle&, BattleSide&) {
    Check::that(GroupIndex >= 1 && GroupIndex <= kGroupsOfAPlayer, "groupIndex", GroupIndex);
}

void GAICommandTutorialFinishConditionUnitGroupSet::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitGroupSet(GroupIndex, pickedUnits(battle),
                                                                         Count, ExactCountMatch);
    }
    expectNoBuildings(battle);
}

void GAICommandTutorialFinishConditionUnitsMoved::verifyFor(Battle& battle, BattleSide&) {
    Check::looseArea(battle, X, Y, W, H);
}

void GAICommandTutorialFinishConditionUnitsMoved::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitsMoved(pickedUnits(battle), X, Y, W, H);
    }
    expectNoBuildings(battle);
}

void GAICommandTutorialFinishConditionUnitsSpec::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionUnitsSpec(State);
}

void GAICommandTutorialFinishConditionUnitsHealth::execute(Battle& battle) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitsHealth(pickedUnits(battle), Percent,
                                                                        CheckIfGreater);
    }
}

void GAICommandTutorialFinishConditionUnitRepair::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionUnitsRepair(absentWhenEmpty(pickedUnits(battle)));
}

void GAICommandTutorialFinishConditionUnitBombersTargeting::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitBombersTargeting(pickedUnits(battle));
    }
    expectNoBuildings(battle);
}

void GAICommandTutorialFinishConditionHeroActiveAbility::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionHeroActiveAbility(pickedUnits(battle));
    }
    expectNoBuildings(battle);
}

void GAICommandTutorialFinishConditionHeroPassiveAbility::executeFor(Battle& battle, BattleSide&) {
    if (expectUnits(battle)) {
        battle.CommandAdd->addCommandTutorialFinishConditionHeroPassiveAbility(pickedUnits(battle));
    }
    expectNoBuildings(battle);
}

RECORD(GAICommandTutorialFinishConditionUnitsSelected, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1365,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Count),
           FIELD(7, ExactCountMatch),
       })

RECORD(GAICommandTutorialFinishConditionUnitGroupSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1362,
       {
           GAI_FIELDS(1),
           FIELD(5, GroupIndex),
           FIELD(6, SideId),
           FIELD(7, Count),
           FIELD(8, ExactCountMatch),
           TEXT("GAICommandTutorialFinishConditionUnitGroupSet{groupIndex=<GroupIndex>"),
       })

RECORD(GAICommandTutorialFinishConditionUnitsMoved, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1364,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandTutorialFinishConditionUnitsMoved{xy=[<X>,<Y>], wh=[<W>,<H>]"),
       })

RECORD(GAICommandTutorialFinishConditionUnitsSpec, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1366,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, State),
           TEXT("GAICommandTutorialFinishConditionUnitsSpec{state=<State>"),
       })

RECORD(GAICommandTutorialFinishConditionUnitsHealth, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1378,
       {
           FIELD(1, CheckIfGreater),
           GAI_FIELDS(2),
           FIELD(6, Percent),
           FIELD(7, SideId),
           TEXT("GAICommandTutorialFinishConditionUnitsHealth{percent=<Percent>, "
                "checkIfGreater=<CheckIfGreater>"),
       })

RECORD(GAICommandTutorialFinishConditionUnitRepair, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1380,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionUnitBombersTargeting, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1361,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionHeroActiveAbility, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1369,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionHeroPassiveAbility, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1370,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

}  // namespace zarn::inline script
