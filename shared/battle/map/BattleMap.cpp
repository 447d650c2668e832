#include "shared/battle/map/BattleMap.h"

namespace zarn::inline battle {

RECORD(BattleMap, BattleLogic, "com.holmvik.zarn.entities.battle", 79,
       {
           FIELD(1, Cells),
           FIELD(2, Crosscells),
           FIELD(3, HashH),
           FIELD(4, HashW),
           FIELD(5, HeightMax),
           FIELD(7, MapH),
           FIELD(8, MapW),
           FIELD(9, TickAttackMax),
           FIELD(10, TickAttackMin),
           FIELD(11, HillMask),
           FIELD(12, WalkableMapPath),
           TEXT("BattleMap{map_w=<MapW>, map_h=<MapH>, height_max=<HeightMax>, hash_h=<HashH>, "
                "hash_w=<HashW>, walkableMapPath=<WalkableMapPath>} <Entity>"),
       })

}  // namespace zarn::inline battle
