/*
 * Defines the records for twelve script commands that deal with what a side has or may use:
 * resources, health, repair and training rates, boosts, scrolls, and which entities can be hired
 * or are available. The records are independent tables with no logic of their own, and they share
 * one layout: numbered members, a four-number block from GAI_FIELDS, a SideId entry and, in ten of
 * the twelve, a TEXT template. The number after the package string differs for every record in the
 * file, so a new record needs one that is not already taken here.
 */
#include "shared/script/commands/SideCommands.h"

#include "shared/battle/map/Coordinate.h"
#include "shared/script/ScriptValues.h"

namespace zarn::inline script {

// The number given to GAI_FIELDS depends on how many members come before it. Here none do, so the
// block is 1 to 4 and Gold is 5; in the boost record three do, so the block is 4 to 7 and SideId
// is 8. Putting a member in front of the block therefore moves everything after it. HeroEnergy and
// Mana follow SideId, so new entries needn't keep alphabetical order. Templates name members by
// name, so their order is free: this one puts mana before heroEnergy although Mana has the higher
// number. Where a template says Values:count, it asks for the count and not the contents.
RECORD(GAICommandGold, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1127,
       {
           GAI_FIELDS(1),
           FIELD(5, Gold),
           FIELD(6, Lumber),
           FIELD(7, SideId),
           FIELD(8, HeroEnergy),
           FIELD(9, Mana),
           TEXT("GAICommandGold{gold=<Gold>, lumber=<Lumber>, mana=<Mana>, heroEnergy=<HeroEnergy>"),
       })

RECORD(GAICommandRepair, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1388,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandRepairCancel, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1389,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandHealth, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1129,
       {
           GAI_FIELDS(1),
           FIELD(5, Health),
           FIELD(6, SideId),
           TEXT("GAICommandHealth{health=<Health>"),
       })

RECORD(GAICommandDamageReduce, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1180,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Values),
           TEXT("GAICommandDamageReduce{values=<Values:count>"),
       })

RECORD(GAICommandRepairAcceleration, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1381,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Value),
           TEXT("GAICommandRepairAcceleration{value=<Value>"),
       })

RECORD(GAICommandTrainAcceleration, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1182,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Values),
           TEXT("GAICommandTrainAcceleration{values=<Values:count>"),
       })

RECORD(GAICommandBoostAdd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1103,
       {
           FIELD(1, Activate),
           FIELD(2, BoostId),
           FIELD(3, Count),
           GAI_FIELDS(4),
           FIELD(8, SideId),
           TEXT("GAICommandBoostAdd{boost_id=<BoostId>, count=<Count>, activate=<Activate>"),
       })

RECORD(GAICommandScroll, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1183,
       {
           FIELD(1, Activate),
           FIELD(2, Count),
           GAI_FIELDS(3),
           FIELD(7, ScrollId),
           FIELD(8, SideId),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("GAICommandScroll{scrollId=<ScrollId>, count=<Count>, activate=<Activate>, x=<X>, y=<Y>"),
       })

RECORD(GAICommandSpendScroll, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1398,
       {
           GAI_FIELDS(1),
           FIELD(5, ScrollId),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandSpendScroll{, scrollId=<ScrollId>, x=<X>, y=<Y>"),
       })

RECORD(GAICommandSetEntitiesAvailability, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1408,
       {
           FIELD(1, Available),
           FIELD(2, BuildingTypes),
           GAI_FIELDS(3),
           FIELD(7, ScrollTypes),
           FIELD(8, SideId),
           FIELD(9, UnitTypes),
           FIELD(10, BuildingLevelTypes),
           TEXT("GAICommandSetEntitiesAvailability{available=<Available>"),
       })

RECORD(GAICommandSetUnitsHiringEnabled, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1376,
       {
           GAI_FIELDS(1),
           FIELD(5, HiringEnabled),
           FIELD(6, HiringType),
           FIELD(7, SideId),
           TEXT("GAICommandSetUnitsHiringEnabled{enabled=<HiringEnabled>, hiringType=<HiringType>"),
       })

}  // namespace zarn::inline script
