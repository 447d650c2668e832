#include "shared/battle/commands/PurchaseCommands.h"

namespace zarn::inline battle {

RECORD(AICommBuyUnit, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5405,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           FIELD(7, UnType),
           FIELD(8, HeroSlot),
           TEXT("AICommBuyUnit{un_type=<UnType>, bu=<Bu>"),
           CHECKSUM_TEXT("BUn{u=<UnType>,b=<Bu>,t=<tick>}"),
       })

RECORD(AICommCancelBuyUnit, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5406,
       {
           FIELD(1, Bu),
           AICOMM_FIELDS(2),
           FIELD(7, UnType),
           TEXT("AICommCancelBuyUnit{un_type=<UnType>, bu=<Bu>"),
           CHECKSUM_TEXT("CBU{u=<UnType>,b=<Bu>,t=<tick>}"),
       })

RECORD(AICommAdventureUnitDrop, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5409,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, DeckPos),
           FIELD(3, GraphicsTick),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommAdventureUnitDrop{deckPos=<DeckPos>, x=<X>, y=<Y>"),
           CHECKSUM_TEXT("AUDr{dP=<DeckPos>,x=<X>,y=<Y>,t=<tick>}"),
       })

RECORD(AICommAdventureUnitDiscard, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5410,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, DeckPos),
           FIELD(3, GraphicsTick),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           TEXT("AICommAdventureUnitDiscard{deckPos=<DeckPos>"),
           CHECKSUM_TEXT("AUDi{dP=<DeckPos>,t=<tick>}"),
       })

RECORD(AICommArenaAssemblyPointSet, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5414,
       {
           AICOMM_FIELDS(1),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("AICommArenaAssemblyPointSet{x=<X>, y=<Y>"),
           CHECKSUM_TEXT("AAPS{x=<X>,y=<Y>,t=<tick>}"),
       })

}  // namespace zarn::inline battle
