#include "shared/script/commands/tutorial/BuildingConditions.h"

#include "shared/battle/buildings/Building.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/script/commands/Check.h"
#include "shared/script/commands/Execution.h"
#include "shared/utils/AbstractLogicLogger.h"

namespace zarn::inline script {

namespace {

constexpr int kHighestLevel = 4;

/// Absent when none is picked.
const Building* thePickedBuilding(const Battle& battle) {
    expectSingle(battle, pickedBuildings(battle));
    return firstPickedBuilding(battle);
}

}  // namespace

void GAICommandTutorialFinishConditionBuildingBuild::verifyFor(Battle& battle, BattleSide&) {
    Check::buildingType(battle, Check::learner(battle), TypeId);
}

void GAICommandTutorialFinishConditionBuildingBuild::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionBuildingBuild(TypeId, X, Y, W, H);
}

void GAICommandTutorialFinishConditionBuildingHealth::verifyFor(Battle&, BattleSide&) {
    Check::percent("health", Health);
}

void GAICommandTutorialFinishConditionBuildingHealth::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionBuildingHealth(thePickedBuilding(battle), Health);
    expectNoUnits(battle);
}

void GAICommandTutorialFinishConditionBuildingLevel::verifyFor(Battle&, BattleSide&) {
    Check::that(Level >= 0 && Level <= kHighestLevel, "level", Level);
}

void GAICommandTutorialFinishConditionBuildingLevel::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionBuildingLevel(thePickedBuilding(battle), Level);
    expectNoUnits(battle);
}

void GAICommandTutorialFinishConditionBuildingRepair::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionBuildingRepair(thePickedBuilding(battle));
    expectNoUnits(battle);
}

void GAICommandTutorialFinishConditionRallyPointSet::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionRallyPointSet(X, Y, W, H);
}

void GAICommandTutorialFinishConditionUnitOrdered::verifyFor(Battle& battle, BattleSide&) {
    Check::unitType(battle, Check::learner(battle), TypeId);
}

void GAICommandTutorialFinishConditionUnitOrdered::executeFor(Battle& battle, BattleSide&) {
    if (pickedBuildings(battle).IsEmpty()) {
        battle.Logger->error("Nothing picked buildings");
    } else {
        battle.CommandAdd->addCommandTutorialFinishConditionUnitOrdered(pickedBuildings(battle), TypeId);
    }
    expectNoUnits(battle);
}

void GAICommandTutorialFinishConditionBuyUnitCount::verifyFor(Battle& battle, BattleSide& side) {
    Check::that(BattleAct::getEntityOrNull(battle, side.UnTypes, UnitTypeId, side) != nullptr, "UnitTypeId",
                UnitTypeId);
}

void GAICommandTutorialFinishConditionBuyUnitCount::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTutorialFinishConditionBuyUnitCount(SpecifyType, UnitTypeId, Count);
}

RECORD(GAICommandTutorialFinishConditionBuildingBuild, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1353,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeId),
           FIELD(7, H),
           FIELD(8, W),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("GAICommandTutorialFinishConditionBuildingBuild{typeId=<TypeId>, x=<X>, y=<Y>, w=<W>, "
                "h=<H>"),
       })

RECORD(GAICommandTutorialFinishConditionBuildingHealth, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1354,
       {
           GAI_FIELDS(1),
           FIELD(5, Health),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialFinishConditionBuildingHealth{health=<Health>"),
       })

RECORD(GAICommandTutorialFinishConditionBuildingLevel, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1355,
       {
           GAI_FIELDS(1),
           FIELD(5, Level),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialFinishConditionBuildingLevel{level=<Level>"),
       })

RECORD(GAICommandTutorialFinishConditionBuildingRepair, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1356,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionRallyPointSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1375,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandTutorialFinishConditionRallyPointSet{, x=<X>, y=<Y>, w=<W>, h=<H>"),
       })

RECORD(GAICommandTutorialFinishConditionUnitOrdered, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1363,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeId),
           TEXT("GAICommandTutorialFinishConditionUnitOrdered{typeId=<TypeId>"),
       })

RECORD(GAICommandTutorialFinishConditionBuyUnitCount, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1368,
       {
           FIELD(1, Count),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, UnitTypeId),
           FIELD(8, SpecifyType),
           TEXT("GAICommandTutorialFinishConditionBuyUnitCount{specifyType=<SpecifyType>, "
                "unitTypeId=<UnitTypeId>, count=<Count>"),
       })

}  // namespace zarn::inline script
