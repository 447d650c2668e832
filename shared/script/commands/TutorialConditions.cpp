/*
 * Defines the records for twenty-eight script commands that describe when a tutorial step counts
 * as finished: a building built or repaired, units bought, selected or moved, an ability, boost or
 * scroll used, a window opened, and so on. The records hold only the parameters of a condition;
 * nothing here evaluates one. All of them use GAI_FIELDS for a four-number block and have a SideId
 * entry, and eleven carry nothing else, or no template, so the record name is what tells those
 * apart. The number after the package string is unique within the file but does not follow the
 * order of the records.
 */
#include "shared/script/commands/TutorialConditions.h"

namespace zarn::inline script {

// This is the smallest layout in the file: the block fills 1 to 4 and SideId is 5. Other records
// grow from it in two ways. A member placed before the block shifts it, as CheckIfGreater does in
// the units health record, where the block becomes 2 to 5, Percent 6 and SideId 7. Members placed
// after SideId leave it alone, as Count and ExactCountMatch do at 6 and 7 in the units selected
// record. That same pair is 7 and 8 in the unit group record, where GroupIndex comes first, so
// entries can't be copied between records without renumbering.
RECORD(GAICommandTutorialFinishConditionTrue, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1350,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionForced, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1371,
       {
           GAI_FIELDS(1),
           FIELD(5, GoToMarkup),
           FIELD(6, SideId),
           FIELD(7, TutorialId),
           TEXT("GAICommandTutorialFinishConditionForced{goToMarkup=<GoToMarkup>, tutorialId=<TutorialId>"),
       })

RECORD(GAICommandTutorialFinishConditionAICommand, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1403,
       {
           FIELD(1, AiCommandType),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialFinishConditionAICommand{aiCommandType=<AiCommandType>"),
       })

RECORD(GAICommandTutorialFinishConditionSendAIComm, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1351,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Type),
           TEXT("GAICommandTutorialFinishConditionSendAIComm{type=<Type>"),
       })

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

RECORD(GAICommandTutorialFinishConditionBoostApply, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1352,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeId),
           TEXT("GAICommandTutorialFinishConditionBoostApply{typeId=<TypeId>"),
       })

RECORD(GAICommandTutorialFinishConditionScrollApply, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1373,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeId),
           TEXT("GAICommandTutorialFinishConditionScrollApply{typeId=<TypeId>"),
       })

RECORD(GAICommandTutorialFinishConditionMining, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1359,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionDemining, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1358,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionSuperWeaponUnavailable, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1367,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionArenaUnitDiscard, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1400,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialFinishConditionClickIndicator, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1357,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Type),
           TEXT("GAICommandTutorialFinishConditionClickIndicator{type=<Type>"),
       })

RECORD(GAICommandTutorialFinishConditionObjectivesWindow, BattleLogic,
       "com.holmvik.zarn.entities.gai.gaicomm", 1360,
       {
           FIELD(1, Active),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialFinishConditionObjectivesWindow{active=<Active>"),
       })

}  // namespace zarn::inline script
