#include "server/game/GameServer.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

Ref<MissionDescription> MissionFor(const JoinToPvpRequest& request, const Content& content) {
    // A request for one against one names no configuration.
    const auto players =
        request.Players == MissionPlayersConfigEnum{} ? MissionPlayersConfigEnum::C1x1 : request.Players;
    for (const Ref<MissionDescription>& mission : content.All<MissionDescription>()) {
        const bool fits = mission->MissionType == MissionTypeEnum::MULTI_PLAYER &&
                          mission->MultiplayerMissionType == request.MissionType &&
                          mission->PlayersConfig == players;
        if (fits) return mission;
    }
    return nullptr;
}

const AnswerTo<JoinToPvpRequest> kJoinPlayers([](Player& player, JoinToPvpRequest& request) {
    const Ref<MissionDescription> mission = MissionFor(request, player.Server.Rules);
    if (!mission || (request.FactionId != FactionEnum::LIGHT && request.FactionId != FactionEnum::DARK)) {
        return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_FORBIDDEN_OPERATION);
    }
    player.Server.Matching.Join(player, mission, request.FactionId);
    return New<JoinToPvpAnswer>();
});

const AnswerTo<CancelJoinToPvpRequest> kCancel([](Player& player, CancelJoinToPvpRequest&) {
    if (player.Server.Matching.Cancel(player)) return New<CancelJoinToPvpAnswer>();
    return Refusal<CancelJoinToPvpAnswer>(CancelJoinToPvpAnswer::STATUS_ALREADY_MATCHED);
});

}  // namespace
}  // namespace zarn::server
