#include "server/game/Quests.h"

#include "server/content/QuestConditions.h"
#include "server/game/Features.h"

namespace zarn::server {

void AdvanceQuests(GameServer& server, int accountId, const Deed& deed) {
    // What reads the content has to know of it, or refuses the quests.
    if (!IsDeed(deed.What)) throw ArgumentException(fmt::format("{} is missing among the deeds", deed.What));
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnDeed) feature.OnDeed(server, accountId, deed);
    }
}

}  // namespace zarn::server
