/*
 * Works out from an account's mission results and the rules what has been won and what is open,
 * and changes neither. HasWon judges a single mission, and the other questions about an account
 * are built on it. The arena's tutorial is told apart by its battle type alone.
 */
#include "server/game/account/Campaign.h"

#include "server/content/Content.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {

bool HasWon(const Account& account, const MissionDescription& mission) {
    // An entry of 0 is no victory: ConfigurationOf adds such entries for missions that are merely
    // open.
    const int* const result =
        account.Missions->PveMissionsResult.Find(&const_cast<MissionDescription&>(mission));
    return result && *result > 0;
}

// With an empty ReqMission all_of is true, so such a mission is open from the start.
bool IsOpenTo(const Account& account, const MissionDescription& mission) {
    return mission.MissionType == MissionTypeEnum::SINGLE_PLAYER &&
           std::ranges::all_of(mission.ReqMission, [&](const Ref<MissionDescription>& before) {
               return HasWon(account, *before);
           });
}

Map<int, int> LastVictoriesOf(const Account& account, FactionEnum faction, const Content& rules) {
    std::vector<Ref<Chapter>> chapters = rules.All<Chapter>();
    std::ranges::stable_sort(chapters, {}, &Chapter::Order);
    Map<int, int> won{Present};
    for (const Ref<Chapter>& chapter : chapters) {
        // Later missions in the list overwrite earlier ones: with 11 and 13 won out of 11, 12 and
        // 13, the chapter keeps 13. A chapter without a victory gets no entry.
        for (const Ref<MissionDescription>& mission : chapter->Missions) {
            if (chapter->FactionEnum == faction && HasWon(account, *mission))
                won.Set(chapter->Id, mission->Id);
        }
    }
    return won;
}

bool IsArenaTutorial(const MissionDescription& mission) {
    return mission.BattleType && mission.BattleType->Id == BattleType::ARENA_TUTORIAL;
}

bool HasFinishedArenaTutorial(const Account& account, const Content& rules) {
    std::vector<Ref<MissionDescription>> tutorials = rules.All<MissionDescription>();
    std::erase_if(tutorials, [](const auto& mission) { return !IsArenaTutorial(*mission); });
    // Winning one of several tutorials is enough.
    return tutorials.empty() ||
           std::ranges::any_of(tutorials, [&](const auto& mission) { return HasWon(account, *mission); });
}

}  // namespace zarn::server
