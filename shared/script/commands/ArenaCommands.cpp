#include "shared/script/commands/ArenaCommands.h"

#include "shared/script/ScriptValues.h"

namespace zarn::inline script {

RECORD(GAICommandAssemblyPointSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1191,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("GAICommandAssemblyPointSet{x=<X>, y=<Y>"),
       })

RECORD(GAICommandSpawnSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1190,
       {
           GAI_FIELDS(1),
           FIELD(5, Radius),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandSpawnSet{x=<X>, y=<Y>, radius=<Radius>"),
       })

RECORD(GAICommandArenaDiscardUnit, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1393,
       {
           FIELD(1, DeckPos),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandArenaDiscardUnit{deckPos=<DeckPos>"),
       })

RECORD(GAICommandArenaOrderUnitDrop, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1392,
       {
           FIELD(1, DeckPos),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("GAICommandArenaOrderUnitDrop{deckPos=<DeckPos>, x=<X>, y=<Y>"),
       })

RECORD(GAICommandArenaUnitDeckSlotsSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1404,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Units),
           TEXT("GAICommandArenaUnitDeckSlotsSet{units=<Units>"),
       })

RECORD(GAICommandTroopDropArena, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1192,
       {
           FIELD(1, Base),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, Units),
           TEXT("GAICommandTroopDropArena{base=<Base>, units=<Units>"),
       })

}  // namespace zarn::inline script
