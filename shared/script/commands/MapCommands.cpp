#include "shared/script/commands/MapCommands.h"

namespace zarn::inline script {

RECORD(GAICommandFogOpener, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1123,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, Tick),
           FIELD(8, W),
           FIELD(9, X),
           FIELD(10, Y),
           FIELD(11, RevealUnitsInForest),
           FIELD(12, HideMapAfterFinish),
           TEXT("GAICommandFogOpener{xy=[<X>,<Y>], wh=[<W>,<H>], tick=<Tick>, "
                "revealUnitsInForest=<RevealUnitsInForest>, hideMapAfterFinish=<HideMapAfterFinish>"),
       })

RECORD(GAICommandFogOpenerRemove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1124,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("GAICommandFogOpenerRemove{xy=[<X>,<Y>]"),
       })

RECORD(GAICommandExplosion, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1121,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Weapon),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandExplosion{xy=[<X>,<Y>], weapon=<Weapon>"),
       })

RECORD(GAICommandNuclearStrike, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1163,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("GAICommandNuclearStrike{xy=[<X>,<Y>]"),
       })

RECORD(GAICommandSunSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1406,
       {
           FIELD(1, ColorCode),
           GAI_FIELDS(2),
           FIELD(6, LightIntensity),
           FIELD(7, MoveDuration),
           FIELD(8, RotationX),
           FIELD(9, RotationY),
           FIELD(10, RotationZ),
           FIELD(11, ShadowsStrength),
           FIELD(12, SideId),
           TEXT("GAICommandSunSet{, rotationX=<RotationX>, rotationY=<RotationY>, rotationZ=<RotationZ>, "
                "lightIntensity=<LightIntensity>, shadowsStrength=<ShadowsStrength>, "
                "colorCode=<ColorCode>, moveDuration=<MoveDuration>"),
       })

}  // namespace zarn::inline script
