#include "shared/battle/commands/BuildingCommands.h"

namespace zarn::inline battle {

RECORD(AICommBuSet, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5400,
       {
           FIELD(1, Angle),
           FIELD(2, Boosted),
           FIELD(3, BuType),
           FIELD(4, ClientSequenceNumber),
           FIELD(5, GraphicsTick),
           FIELD(6, RequestId),
           FIELD(7, SenderTick),
           FIELD(8, ServerSequenceNumber),
           FIELD(9, SideId),
           FIELD(10, X),
           FIELD(11, Y),
           TEXT("AICommBuSet{bu_type=<BuType>, x=<X>, y=<Y>, angle=<Angle>, boosted=<Boosted>, "
                "request_id=<RequestId>"),
           CHECKSUM_TEXT("BSe{b=<BuType>,x=<X>,y=<Y>,a=<Angle>,b=<Boosted:number>,r=<RequestId>,t=<tick>}"),
       })

RECORD(AICommBuildingRemove, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5401,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           TEXT("AICommBuildingRemove{bu=<Bu>"),
           CHECKSUM_TEXT("BRm{,b=<Bu>,t=<tick>}"),
       })

RECORD(AICommBuildingRallyPoint, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5403,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommBuildingRallyPoint{x=<X>, y=<Y>, bu=<Bu>"),
           CHECKSUM_TEXT("BRP{x=<X>,y=<Y>,b=<Bu>,t=<tick>}"),
       })

RECORD(AICommBuildingUpgrade, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5404,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           TEXT("AICommBuildingUpgrade{bu=<Bu>"),
           CHECKSUM_TEXT("BUp{b=<Bu>,t=<tick>}"),
       })

RECORD(AICommBuildingUpgradeCancel, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5411,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           TEXT("AICommBuildingUpgradeCancel{bu=<Bu>"),
           CHECKSUM_TEXT("BUCa{b=<Bu>,t=<tick>}"),
       })

RECORD(AICommRepair, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5402,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           TEXT("AICommRepair{bu=<Bu>"),
           CHECKSUM_TEXT("Re{bu=<Bu>,t=<tick>}"),
       })

RECORD(AICommRepairCancel, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5412,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           TEXT("AICommRepairCancel{bu=<Bu>"),
           CHECKSUM_TEXT("RCa{bu=<Bu>,t=<tick>}"),
       })

RECORD(AICommUnitsRepair, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5407,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommUnitsRepair{units=<Units>"),
           CHECKSUM_TEXT("URe{u=<Units>,t=<tick>}"),
       })

RECORD(AICommUnitsRepairCancel, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5413,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommUnitsRepairCancel{units=<Units>"),
           CHECKSUM_TEXT("URCa{u=<Units>,t=<tick>}"),
       })

RECORD(AICommReturnResources, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5408,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           TEXT("AICommReturnResources{units=<Units>"),
           CHECKSUM_TEXT("ReRes{u=<Units>,t=<tick>}"),
       })

}  // namespace zarn::inline battle
