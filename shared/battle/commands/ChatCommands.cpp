#include "shared/battle/commands/ChatCommands.h"

namespace zarn::inline battle {

RECORD(AICommChatMessageSend, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5540,
       {
           FIELD(1, CellX),
           FIELD(2, CellY),
           AICOMM_FIELDS(3),
           FIELD(8, StringId),
           FIELD(9, SubstringId),
           FIELD(10, Text),
           TEXT("AICommChatMessageSend{stringId=<StringId>, substringId=<SubstringId>, cellX=<CellX>, "
                "cellY=<CellY>, text='<Text>'"),
       })

RECORD(AICommMarkerPoint, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5751,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GraphicsTick),
           FIELD(3, MarkerId),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommMarkerPoint{x=<X>, y=<Y>, markerId=<MarkerId>"),
           CHECKSUM_TEXT("MP{x=<X>,y=<Y>,m=<MarkerId>,t=<tick>}"),
       })

}  // namespace zarn::inline battle
