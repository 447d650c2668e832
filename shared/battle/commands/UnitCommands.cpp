#include "shared/battle/commands/UnitCommands.h"

#include "shared/script/ScriptValues.h"

namespace zarn::inline battle {

RECORD(AICommUnitsMove, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5300,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Forced),
           FIELD(3, GraphicsTick),
           FIELD(4, ObjCategory),
           FIELD(5, ObjId),
           FIELD(6, ObjTypeId),
           FIELD(7, SameSpeed),
           FIELD(8, SenderTick),
           FIELD(9, ServerSequenceNumber),
           FIELD(10, SideId),
           FIELD(11, TakePosition),
           FIELD(12, Units),
           FIELD(13, X),
           FIELD(14, Y),
           TEXT("AICommUnitsMove{x=<X>, y=<Y>, obj_id=<ObjId>, obj_category=<ObjCategory>, "
                "obj_type_id=<ObjTypeId>, units=<Units>, forced=<Forced>, sameSpeed=<SameSpeed>, "
                "takePosition=<TakePosition>"),
           CHECKSUM_TEXT("UMo{x=<X>,y=<Y>,i=<ObjId>,c=<ObjCategory>,t=<ObjTypeId>,u=<Units>,f=<Forced>,"
                         "s=<SameSpeed:number>,p=<TakePosition:number>,t=<tick>}"),
       })

RECORD(AICommUnitsStop, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5301,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommUnitsStop{units=<Units>"),
           CHECKSUM_TEXT("USt{u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitsHoldPosition, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5304,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommUnitsHoldPosition{units=<Units>"),
           CHECKSUM_TEXT("UHP{u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitsSpec, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5302,
       {
           AICOMM_FIELDS(1),
           FIELD(6, State),
           FIELD(7, Units),
           TEXT("AICommUnitsSpec{units=<Units>, state=<State>"),
           CHECKSUM_TEXT("USp{u=<Units>,s=<State>,t=<tick>}"),
       })

RECORD(AICommUnitsPatrolTargeting, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5303,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           FIELD(7, X1),
           FIELD(8, X2),
           FIELD(9, Y1),
           FIELD(10, Y2),
           TEXT("AICommUnitsPatrolTargeting{x1=<X1>, y1=<Y1>, x2=<X2>, y2=<Y2>, units=<Units>"),
           CHECKSUM_TEXT("UPT{x1=<X1>,y1=<Y1>,x2=<X2>,y2=<Y2>,u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitsBombard, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5307,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommUnitsBombard{x=<X>, y=<Y>, units=<Units>"),
           CHECKSUM_TEXT("UBo{x=<X>,y=<Y>,u=<Units>,t=<tick>}"),
       })

RECORD(AICommFightersGuard, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5308,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommFightersGuard{units=<Units>"),
           CHECKSUM_TEXT("FiG{u=<Units>,t=<tick>}"),
       })

RECORD(AICommAircraftRebase, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5309,
       {
           FIELD(1, BuId),
           AICOMM_FIELDS(2),
           FIELD(7, Units),
           TEXT("AICommAircraftRebase{bu_id=<BuId>, units=<Units>"),
           CHECKSUM_TEXT("ARe{b=<BuId>,u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitBombersTargeting, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5306,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           FIELD(7, X1),
           FIELD(8, X2),
           FIELD(9, Y1),
           FIELD(10, Y2),
           TEXT("AICommUnitBombersTargeting{x1=<X1>, y1=<Y1>, x2=<X2>, y2=<Y2>, units=<Units>"),
           CHECKSUM_TEXT("BoT{x1=<X1>,y1=<Y1>,x2=<X2>,y2=<Y2>,u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitsPsionic, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5310,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommUnitsPsionic{x=<X>, y=<Y>, units=<Units>"),
       })

RECORD(AICommSquad, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5504,
       {
           FIELD(1, Area),
           AICOMM_FIELDS(2),
           FIELD(7, Units),
           TEXT("AICommSquad{area=<Area>, units=<Units>"),
       })

}  // namespace zarn::inline battle
