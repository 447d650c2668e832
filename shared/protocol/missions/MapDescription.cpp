#include "shared/protocol/missions/MapDescription.h"

#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

RECORD(MapDescription, Mission, "com.holmvik.zarn.entities.battle", 68,
       {
           FIELD(1, File),
           FIELD(2, Height),
           FIELD(4, Name),
           FIELD(5, Width),
           FIELD(6, Size),
           FIELD(7, Biom),
           TEXT("MapDescription{width=<Width>, height=<Height>, biom=<Biom>, size='<Size>', file='<File>', "
                "name='<Name>'} <Entity>"),
       })

RECORD(BattleMissionDescription, Mission, "com.holmvik.zarn.entities.battle", 1001,
       {
           FIELD(5, MissionDescription),
           FIELD(6, BattleId),
           TEXT("BattleMissionDescription{id=<BattleId>, missionDescription=<MissionDescription>}"),
       })

}  // namespace zarn
