/*
 * Defines the records for twelve script commands that give orders to units or change what they can
 * do: move, patrol, bombard, rotate, stop, switch mode, use or reset a hero ability, disable kinds
 * of movement, and buy a unit or cancel the purchase. Each record is a self-contained table of
 * numbered members, so the order of the records carries no dependency. Nine have a TEXT template;
 * the cooldown reset and the two movement-disabling records hold just the common block and SideId,
 * and have none.
 */
#include "shared/script/commands/UnitCommands.h"

namespace zarn::inline script {

// This is the one record in the file that lists Delay, Difficulty, Enabled and FractSwitch
// separately. Forced is 4, between Enabled at 3 and FractSwitch at 5, so the four don't form the
// unbroken run that GAI_FIELDS needs. In the patrol record the block fits, filling 1 to 4. Numbers
// and template order are independent there too: X1, X2, Y1, Y2 are 6 to 9, while the text pairs x1
// with y1 and x2 with y2. Renaming a member means changing both its FIELD entry and its
// placeholder in the template.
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

RECORD(GAICommandUnitAssaultMoveDisable, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1374,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandUnitForcedMoveDisable, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1165,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandBuyUnit, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1397,
       {
           GAI_FIELDS(1),
           FIELD(5, HeroSlot),
           FIELD(6, SideId),
           FIELD(7, UnitType),
           TEXT("GAICommandBuyUnit{, unitType=<UnitType>, heroSlot=<HeroSlot>"),
       })

RECORD(GAICommandCancelBuyUnit, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1390,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, UnitType),
           TEXT("GAICommandCancelBuyUnit{, unitType=<UnitType>"),
       })

}  // namespace zarn::inline script
