#include "shared/protocol/battle/BattleInfo.h"

namespace zarn {

RECORD(ServerInfo, CommonCore, "com.holmvik.zarn.entities.info", 5010,
       {
           FIELD(1, DeployNumber),
           FIELD(2, ImageNumber),
           TEXT("ServerInfo{deployNumber=<DeployNumber>, imageNumber=<ImageNumber>}"),
       })

}  // namespace zarn
