#include "server/game/Quests.h"

#include "server/game/Features.h"

namespace zarn::server {

void AdvanceQuests(GameServer& server, int accountId, const Deed& deed) {
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnDeed) feature.OnDeed(server, accountId, deed);
    }
}

}  // namespace zarn::server
