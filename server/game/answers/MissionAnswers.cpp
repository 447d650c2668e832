#include "server/battle/Outcome.h"
#include "server/game/GameServer.h"
#include "server/game/Profile.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

const AnswerTo<JoinToPveRequest> kJoinMission([](Player& player, JoinToPveRequest& request) {
    // What a client sends may be of its own making.
    const Ref<MissionDescription> mission = player.Known(request.Mission);
    if (!mission || !IsOpenTo(player.Account(), *mission))
        return Refusal<JoinToPveAnswer>(JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION);
    player.Server.Matching.Join(player, {mission}, FactionEnum::NONE);
    return New<JoinToPveAnswer>();
});

/// A mission that is won stays so, whatever comes of playing it again.
const Feature kMissions({.OnOutcome = [](GameServer& server, const Outcome& outcome) {
    if (outcome.Mission->MissionType != MissionTypeEnum::SINGLE_PLAYER || !outcome.HasWon) return;
    Map<Ref<MissionDescription>, int>& results =
        server.Accounts.Edit(outcome.AccountId).Missions->PveMissionsResult;
    const int* const before = results.Find(outcome.Mission);
    results.Set(outcome.Mission, std::max({1, outcome.Stars, before ? *before : 0}));
}});

}  // namespace
}  // namespace zarn::server
