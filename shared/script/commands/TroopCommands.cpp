/*
 * Defines the records for eight script commands that drop, move, evacuate, animate or order troops
 * to attack, or pass units and buildings from one side to another. The records are plain tables of
 * numbered members with a TEXT template; the one piece of logic is at the end, where PassCommand
 * extends the side tally that GAICommand keeps. That override relies on SideTo, the member which
 * both passing records list under number 9 beside the usual SideId.
 */
#include "shared/script/commands/TroopCommands.h"

#include "shared/script/ScriptValues.h"

namespace zarn::inline script {

// Two ways of numbering the common members meet in this file. This record uses GAI_FIELDS(2),
// which fills 2 to 5, so SideId is 6. The TroopCute and TroopMove records list Delay, Difficulty,
// Enabled and FractSwitch one by one, because other members sit between them: in TroopMove, Forced
// is 5, between Enabled at 4 and FractSwitch at 6. A block of four consecutive numbers can't
// express that, so don't fold those entries into GAI_FIELDS. A template needn't name every member
// either; Engageable has number 12 here but is absent from the text.
RECORD(GAICommandTroopDrop, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1158,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, Units),
           FIELD(8, X),
           FIELD(9, Y),
           FIELD(10, ChaseRadius),
           FIELD(11, Orient),
           FIELD(12, Engageable),
           TEXT("GAICommandTroopDrop{xy=[<X>,<Y>], chaseRadius=<ChaseRadius>, orient=<Orient>, "
                "base=<Base>, units=<Units>"),
       })

RECORD(GAICommandTroopCute, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1157,
       {
           FIELD(1, Base),
           FIELD(2, Caravan),
           FIELD(3, Delay),
           FIELD(4, Difficulty),
           FIELD(5, Dx),
           FIELD(6, Dy),
           FIELD(7, Enabled),
           FIELD(8, FractSwitch),
           FIELD(9, H),
           FIELD(10, Innerdelay),
           FIELD(11, Orient),
           FIELD(12, SideId),
           FIELD(13, Units),
           FIELD(14, W),
           FIELD(15, X),
           FIELD(16, Y),
           TEXT("GAICommandTroopCute{xy=[<X>,<Y>], wh=[<W>,<H>], dxy=[<Dx>,<Dy>], orient=<Orient>, "
                "base=<Base>, caravan=<Caravan>, innerdelay=<Innerdelay>, units=<Units>"),
       })

RECORD(GAICommandTroopMove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1160,
       {
           FIELD(1, Base),
           FIELD(2, Delay),
           FIELD(3, Difficulty),
           FIELD(4, Enabled),
           FIELD(5, Forced),
           FIELD(6, FractSwitch),
           FIELD(7, SideId),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandTroopMove{xy=[<X>,<Y>], forced=<Forced>, base=<Base>"),
       })

RECORD(GAICommandTroopAttack, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1186,
       {
           GAI_FIELDS(1),
           FIELD(5, PickIdToAttack),
           FIELD(6, SideId),
           TEXT("GAICommandTroopAttack{pickIdToAttack=<PickIdToAttack>"),
       })

RECORD(GAICommandTroopEvacuate, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1159,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, OwnData),
           FIELD(7, Remove),
           FIELD(8, SideId),
           FIELD(9, W),
           FIELD(10, X),
           FIELD(11, Y),
           TEXT("GAICommandTroopEvacuate{xy=[<X>,<Y>], wh=[<W>,<H>], remove=<Remove>, ownData=<OwnData>"),
       })

RECORD(GAICommandTroopPlayAnimation, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1188,
       {
           FIELD(1, AbilityType),
           FIELD(2, AnimationType),
           FIELD(3, DeathType),
           GAI_FIELDS(4),
           FIELD(8, IsMoving),
           FIELD(9, Multiplier),
           FIELD(10, SideId),
           FIELD(11, WeaponIndex),
           TEXT("GAICommandTroopPlayAnimation{animationType=<AnimationType>, isMoving=<IsMoving>, "
                "abilityType=<AbilityType>, deathType=<DeathType>, weaponIndex=<WeaponIndex>, "
                "multiplier=<Multiplier>"),
       })

RECORD(GAICommandPassUnits, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1144,
       {
           FIELD(1, BaseFrom),
           FIELD(2, BaseTo),
           GAI_FIELDS(3),
           FIELD(7, Picked),
           FIELD(8, SideId),
           FIELD(9, SideTo),
           TEXT("GAICommandPassUnits{base_from=<BaseFrom>, side_to=<SideTo>, base_to=<BaseTo>, "
                "picked=<Picked>"),
       })

RECORD(GAICommandPassBuildings, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1143,
       {
           FIELD(1, BaseFrom),
           FIELD(2, BaseTo),
           GAI_FIELDS(3),
           FIELD(7, Picked),
           FIELD(8, SideId),
           FIELD(9, SideTo),
           TEXT("GAICommandPassBuildings{base_from=<BaseFrom>, side_to=<SideTo>, base_to=<BaseTo>, "
                "picked=<Picked>"),
       })

void PassCommand::incrementSideMap(Map<int, int>& sidesMap) const {
    // The base tally has to run as well, since this override replaces it for passing commands.
    // Without this call, whatever GAICommand records for the command would be lost and only the
    // receiving side would be counted.
    GAICommand::incrementSideMap(sidesMap);
    // Adds to the entry instead of assigning it, so counts from the base call or from other
    // commands sharing the map survive. If the entry for SideTo holds 2 at this point, it ends as
    // 3.
    sidesMap[SideTo] += 1;
}

}  // namespace zarn::inline script
