#include "server/game/GameServer.h"
#include "server/game/Profile.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

const AnswerTo<JoinToPveRequest> kJoinMission([](Player& player, JoinToPveRequest& request) {
    // What a client sends may be of its own making.
    const auto mission =
        request.Mission ? player.Server.Rules.Find<MissionDescription>(request.Mission->Id) : nullptr;
    if (!mission || !IsOpenTo(*player.Account, *mission))
        return Refusal<JoinToPveAnswer>(JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION);
    player.Server.Matching.Join(player, mission, FactionEnum::NONE);
    return New<JoinToPveAnswer>();
});

}  // namespace
}  // namespace zarn::server
