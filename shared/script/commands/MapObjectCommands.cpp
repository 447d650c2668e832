#include "shared/script/commands/MapObjectCommands.h"

#include "shared/battle/world/IncrementCounterComponent.h"

namespace zarn::inline script {

RECORD(GAICommandBonusChest, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1102,
       {
           FIELD(1, Gold),
           GAI_FIELDS(2),
           FIELD(6, Model),
           FIELD(7, Occupation),
           FIELD(8, Radius),
           FIELD(9, SideId),
           FIELD(10, Type),
           FIELD(11, X),
           FIELD(12, Y),
           FIELD(13, Food),
           FIELD(14, Lumber),
           FIELD(15, Mana),
           FIELD(16, DoNotCreateIfExists),
           FIELD(17, Silver),
           FIELD(18, Jumps),
           FIELD(19, ResourceSetId),
           TEXT("GAICommandBonusChest{xy=[<X>,<Y>], type=<Type>, model=<Model>, amount=<Gold>, "
                "lumber=<Lumber>, mana=<Mana>, food=<Food>, silver=<Silver>, "
                "resourceSetId=<ResourceSetId>, radius=<Radius>, "
                "doNotCreateIfExists=<DoNotCreateIfExists>, occupation=<Occupation>"),
       })

RECORD(GAICommandSmartChest, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1405,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Enabled),
           FIELD(4, Food),
           FIELD(5, FractSwitch),
           FIELD(6, Gold),
           FIELD(7, Jumps),
           FIELD(8, Lumber),
           FIELD(9, Mana),
           FIELD(10, Model),
           FIELD(11, Occupation),
           FIELD(12, PreviewDurationTicks),
           FIELD(13, SideId),
           FIELD(14, Silver),
           FIELD(15, Type),
           FIELD(16, X),
           FIELD(17, Y),
           FIELD(18, ResourceSetId),
           TEXT("GAICommandSmartChest{xy=[<X>,<Y>], type=<Type>, model=<Model>, amount=<Gold>, "
                "lumber=<Lumber>, mana=<Mana>, food=<Food>, silver=<Silver>, "
                "resourceSetId=<ResourceSetId>, occupation=<Occupation>, "
                "previewDuration=<PreviewDurationTicks>"),
       })

RECORD(GAICommandCheckPoint, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1168,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, JumpSide1),
           FIELD(7, JumpSide2),
           FIELD(8, JumpSide3),
           FIELD(9, JumpSide4),
           FIELD(10, Model),
           FIELD(11, Occupation),
           FIELD(12, Radius),
           FIELD(13, SideId),
           FIELD(14, Time),
           FIELD(15, Type),
           FIELD(16, UnState),
           FIELD(17, X),
           FIELD(18, Y),
           TEXT("GAICommandCheckPoint{xy=[<X>,<Y>], type=<Type>, model=<Model>, time=<Time>, "
                "radius=<Radius>, occupation=<Occupation>, base=<Base>, unState=<UnState>, "
                "jumpSide=<JumpSide1>/<JumpSide2>/<JumpSide3>/<JumpSide4>"),
       })

RECORD(GAICommandFlag, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1122,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Sight),
           FIELD(7, Taken),
           FIELD(8, X),
           FIELD(9, Y),
           FIELD(10, TypeId),
           FIELD(11, Gold),
           FIELD(12, Interval),
           FIELD(13, Lumber),
           FIELD(14, IncrementCounters),
           FIELD(15, ResourceSetId),
           TEXT("GAICommandFlag{xy=[<X>,<Y>], typeId=<TypeId>, sight=<Sight>, taken=<Taken>, "
                "interval=<Interval>, gold=<Gold>, lumber=<Lumber>, resourceSetId=<ResourceSetId>"),
       })

RECORD(GAICommandMineField, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1140,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, TypeId),
           FIELD(8, W),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("GAICommandMineField{xy=[<X>,<Y>], wh=[<W>,<H>], typeId=<TypeId>"),
       })

RECORD(GAICommandGoldMine, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1177,
       {
           FIELD(1, Angle),
           GAI_FIELDS(2),
           FIELD(6, Resources),
           FIELD(7, SideId),
           FIELD(8, X),
           FIELD(9, Y),
           FIELD(10, ResourceSetId),
           TEXT("GAICommandGoldMine{xy=[<X>,<Y>], angle=<Angle>, resources=<Resources>, "
                "resourceSetId=<ResourceSetId>"),
       })

}  // namespace zarn::inline script
