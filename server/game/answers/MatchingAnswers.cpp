#include "server/game/Competitions.h"
#include "server/game/GameServer.h"
#include "server/game/Profile.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

/// Those among which chance decides.
std::vector<Ref<MissionDescription>> MissionsFor(const JoinToPvpRequest& request, const Content& content) {
    // A request for one against one names no configuration.
    const auto players =
        request.Players == MissionPlayersConfigEnum{} ? MissionPlayersConfigEnum::C1x1 : request.Players;
    std::vector<Ref<MissionDescription>> missions = content.All<MissionDescription>();
    std::erase_if(missions, [&](const Ref<MissionDescription>& mission) {
        return mission->MissionType != MissionTypeEnum::MULTI_PLAYER ||
               mission->MultiplayerMissionType != request.MissionType || mission->PlayersConfig != players;
    });
    return missions;
}

const AnswerTo<JoinToPvpRequest> kJoinPlayers([](Player& player, JoinToPvpRequest& request) {
    std::vector<Ref<MissionDescription>> missions = MissionsFor(request, player.Server.Rules);
    const bool hasFaction = request.FactionId == FactionEnum::LIGHT || request.FactionId == FactionEnum::DARK;
    if (missions.empty() || !hasFaction)
        return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_FORBIDDEN_OPERATION);
    if (request.MissionType == MultiplayerMissionTypeEnum::ADVENTURE &&
        !HasFinishedArenaTutorial(player.Account(), player.Server.Rules))
        return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_ARENA_TUTORIAL_NOT_COMPLETE);
    Appointment appointment;
    if (request.CompetitionId != 0) {
        const auto next =
            NextBattleOf(player.Server, player.AccountId, request.CompetitionId, request.FactionId);
        if (!next) return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_FORBIDDEN_OPERATION);
        appointment = {request.CompetitionId, *next};
    }
    player.Server.Matching.Join(player, std::move(missions), request.FactionId, appointment);
    return New<JoinToPvpAnswer>();
});

const AnswerTo<CancelJoinToPvpRequest> kCancelJoining([](Player& player, CancelJoinToPvpRequest&) {
    if (player.Server.Matching.Cancel(player)) return New<CancelJoinToPvpAnswer>();
    return Refusal<CancelJoinToPvpAnswer>(CancelJoinToPvpAnswer::STATUS_ALREADY_MATCHED);
});

}  // namespace
}  // namespace zarn::server
