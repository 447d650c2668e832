#include "server/battle/Outcome.h"
#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "server/game/Profile.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/battle/BattleResultMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::server {
namespace {

/// Chapters may be for players of a certain division only. Missions outside of any are for all.
bool HasReachedChapterOf(const MissionDescription& mission, const Account& account, const Content& rules) {
    const int rating = StandingOf(account, mission.FactionEnum).Rating;
    return std::ranges::none_of(rules.All<Chapter>(), [&](const Ref<Chapter>& chapter) {
        return chapter->Missions.Contains(&const_cast<MissionDescription&>(mission)) &&
               rating < rules.Find<Division>(chapter->DivisionProxy->EntityId)->Rating;
    });
}

/// Whoever wants may measure a device.
bool MayPlay(Player& player, const MissionDescription& mission) {
    return mission.BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::TEST_FPS ||
           (IsOpenTo(player.Account(), mission) &&
            HasReachedChapterOf(mission, player.Account(), player.Server.Rules));
}

const AnswerTo<JoinToPveRequest> kJoinMission([](Player& player, JoinToPveRequest& request) {
    // What a client sends may be of its own making.
    const Ref<MissionDescription> mission = player.Known(request.Mission);
    if (!mission || !MayPlay(player, *mission))
        return Refusal<JoinToPveAnswer>(JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION);
    if (IsArenaTutorial(*mission) && HasWon(player.Account(), *mission))
        return Refusal<JoinToPveAnswer>(JoinToPveAnswer::STATUS_ARENA_TUTORIAL_ALREADY_COMPLETE);
    player.Server.Matching.Join(player, {mission}, FactionEnum::NONE);
    return New<JoinToPveAnswer>();
});

void TellWhatHasOpened(GameServer& server, int accountId, const Ref<MissionDescription>& won) {
    const auto news = New<SetAccountNewPveMissions>();
    for (const Ref<MissionDescription>& mission : server.Rules.All<MissionDescription>()) {
        if (mission->ReqMission.Contains(won) && IsOpenTo(server.Accounts.Get(accountId), *mission))
            news->NewMission.Add(mission);
    }
    if (!news->NewMission.IsEmpty()) server.Tell(accountId, news);
}

/// A mission that is won stays so, whatever comes of playing it again.
const Feature kMissions({.Packs = {FeaturePackEffectEnum::Academy},
                         .OnOutcome = [](GameServer& server, const Outcome& outcome) {
                             if (outcome.Mission->MissionType != MissionTypeEnum::SINGLE_PLAYER ||
                                 !outcome.HasWon)
                                 return;
                             Map<Ref<MissionDescription>, int>& results =
                                 server.Accounts.Edit(outcome.AccountId).Missions->PveMissionsResult;
                             const int* const before = results.Find(outcome.Mission);
                             const bool isFirstVictory = !before || *before == 0;
                             results.Set(outcome.Mission, std::max({1, outcome.Stars, before ? *before : 0}));
                             if (isFirstVictory)
                                 TellWhatHasOpened(server, outcome.AccountId, outcome.Mission);
                         }});

}  // namespace
}  // namespace zarn::server
