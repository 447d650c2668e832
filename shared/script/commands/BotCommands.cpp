#include "shared/script/commands/BotCommands.h"

#include "shared/script/ScriptValues.h"

namespace zarn::inline script {

RECORD(GAICommandArmySet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1100,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, Interval),
           FIELD(7, SideId),
           FIELD(8, Units),
           TEXT("GAICommandArmySet{interval=<Interval>, base=<Base>, units=<Units>"),
       })

RECORD(GAICommandArmyConditional, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1172,
       {
           FIELD(1, Amount),
           FIELD(2, Base),
           GAI_FIELDS(3),
           FIELD(7, SideId),
           FIELD(8, Subtype),
           FIELD(9, Type),
           FIELD(10, Units),
           TEXT("GAICommandArmyConditional{base=<Base>, type=<Type>, subtype=<Subtype>, amount=<Amount>, "
                "units=<Units>"),
       })

RECORD(GAICommandAttackSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1101,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, Interval),
           FIELD(7, SideId),
           FIELD(8, Type),
           TEXT("GAICommandAttackSet{interval=<Interval>, base=<Base>, type=<Type>"),
       })

RECORD(GAICommandRoute, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1151,
       {
           FIELD(1, Base),
           FIELD(2, Coordinates),
           FIELD(3, Corners),
           GAI_FIELDS(4),
           FIELD(8, Ignore),
           FIELD(9, SideId),
           FIELD(10, Speed),
           FIELD(11, Trooped),
           FIELD(12, Type),
           TEXT("GAICommandRoute{base=<Base>, type=<Type>, speed=<Speed>, trooped=<Trooped>, "
                "ignore=<Ignore>, corners=<Corners>, coordinates=<Coordinates>"),
       })

RECORD(GAICommandGatherPoint, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1126,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandGatherPoint{xy=[<X>,<Y>], base=<Base>"),
       })

RECORD(GAICommandGatherArea, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1125,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, Subtype),
           FIELD(8, Type),
           FIELD(9, W),
           FIELD(10, X),
           FIELD(11, Y),
           TEXT("GAICommandGatherArea{xy=[<X>,<Y>], wh=[<W>,<H>], type=<Type>, subtype=<Subtype>"),
       })

RECORD(GAICommandSquadZone, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1155,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Dx),
           FIELD(4, Dy),
           FIELD(5, Enabled),
           FIELD(6, FractSwitch),
           FIELD(7, H),
           FIELD(8, Orient),
           FIELD(9, SideId),
           FIELD(10, Type),
           FIELD(11, W),
           FIELD(12, X),
           FIELD(13, Y),
           TEXT("GAICommandSquadZone{xy=[<X>,<Y>], wh=[<W>,<H>], dxy=[<Dx>,<Dy>], orient=<Orient>, "
                "type=<Type>"),
       })

RECORD(GAICommandDomination, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1120,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Domination),
           FIELD(4, Enabled),
           FIELD(5, FractSwitch),
           FIELD(6, Gomarkup),
           FIELD(7, SideId),
           TEXT("GAICommandDomination{domination=<Domination>, gomarkup=<Gomarkup>"),
       })

RECORD(GAICommandBotChestsCapture, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1379,
       {
           FIELD(1, BotChestsInteraction),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandBotChestsCapture{botChestsInteraction=<BotChestsInteraction>"),
       })

RECORD(GAICommandBotFlagCapture, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1407,
       {
           FIELD(1, BotFlagInteraction),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandBotFlagCapture{botFlagInteraction=<BotFlagInteraction>"),
       })

}  // namespace zarn::inline script
