#include "shared/script/commands/BuildingCommands.h"

namespace zarn::inline script {

RECORD(GAICommandBuilding, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1104,
       {
           FIELD(1, Angle),
           FIELD(2, Base),
           GAI_FIELDS(3),
           FIELD(7, Level),
           FIELD(8, SideId),
           FIELD(9, State),
           FIELD(10, TypeId),
           FIELD(11, X),
           FIELD(12, Y),
           FIELD(13, Snail),
           TEXT("GAICommandBuilding{xy=[<X>,<Y>], typeId=<TypeId>, level=<Level>, angle=<Angle>, "
                "base=<Base>, state=<State>"),
       })

RECORD(GAICommandBuildingNeutral, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1105,
       {
           FIELD(1, Angle),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, TypeId),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandBuildingNeutral{xy=[<X>,<Y>], typeId=<TypeId>, angle=<Angle>"),
       })

RECORD(GAICommandBuildingSetRestrict, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1106,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandBuildingSetRestrict{xy=[<X>,<Y>], wh=[<W>,<H>]"),
       })

RECORD(GAICommandBuildingHideFromList, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1174,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeIds),
           TEXT("GAICommandBuildingHideFromList{typeIds=<TypeIds>"),
       })

RECORD(GAICommandBuildingBuy, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1396,
       {
           FIELD(1, Angle),
           FIELD(2, Boosted),
           FIELD(3, BuType),
           GAI_FIELDS(4),
           FIELD(8, SideId),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("GAICommandBuildingBuy{, buType=<BuType>, x=<X>, y=<Y>, angle=<Angle>, boosted=<Boosted>"),
       })

RECORD(GAICommandBuildingUpgrade, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1395,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandBuildingUpgradeCancel, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1391,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandBuildingRemove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1394,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandEraseBuildings, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1409,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandConstruction, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1111,
       {
           FIELD(1, Angle),
           FIELD(2, Base),
           GAI_FIELDS(3),
           FIELD(7, Level),
           FIELD(8, SideId),
           FIELD(9, State),
           FIELD(10, Tick),
           FIELD(11, TypeId),
           FIELD(12, X),
           FIELD(13, Y),
           TEXT("GAICommandConstruction{xy=[<X>,<Y>], typeId=<TypeId>, level=<Level>, angle=<Angle>, "
                "base=<Base>, state=<State>, tick=<Tick>"),
       })

RECORD(GAICommandConstructionSchedule, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1112,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, Interval),
           FIELD(7, SideId),
           FIELD(8, State),
           FIELD(9, Tick),
           FIELD(10, DamageDelay),
           TEXT("GAICommandConstructionSchedule{base=<Base>, interval=<Interval>, state=<State>, "
                "tick=<Tick>, damageDelay=<DamageDelay>"),
       })

RECORD(GAICommandWall, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1166,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, H),
           FIELD(7, SideId),
           FIELD(8, TypeId),
           FIELD(9, W),
           FIELD(10, X),
           FIELD(11, Y),
           TEXT("GAICommandWall{xy=[<X>,<Y>], wh=[<W>,<H>], typeId=<TypeId>, base=<Base>"),
       })

}  // namespace zarn::inline script
