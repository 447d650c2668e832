#include "server/game/Competitions.h"
#include "server/game/GameServer.h"
#include "server/game/Lobbies.h"
#include "server/game/TestersBattles.h"
#include "server/game/account/Campaign.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

/// Those among which chance decides.
std::vector<Ref<MissionDescription>> MissionsFor(const JoinToPvpRequest& request, const Content& content) {
    // A request for one against one names no configuration.
    const auto players =
        request.Players == MissionPlayersConfigEnum{} ? MissionPlayersConfigEnum::C1x1 : request.Players;
    return MissionsOf(content, request.MissionType, players);
}

/// Testers leave a place to a bot by a 0: "C1x0" stands for one against one.
MissionPlayersConfigEnum WithBotsAsPlayers(MissionPlayersConfigEnum players) {
    int filled = 0;
    for (int digits = static_cast<int>(players), unit = 1; digits > 0; digits /= 10, unit *= 10)
        filled += std::max(1, digits % 10) * unit;
    return static_cast<MissionPlayersConfigEnum>(filled);
}

/// None where it is no battle between players.
Ref<MissionDescription> MissionForTester(const Player& player, JoinToPvpRequest& request) {
    request.Players = WithBotsAsPlayers(request.Players);
    const auto missions = MissionsFor(request, player.Server.Rules);
    const Ref<MissionDescription> mission = request.Mission ? player.Known(request.Mission)
                                            : missions.empty()
                                                ? nullptr
                                                : missions[player.Server.Chance() % missions.size()];
    return mission && mission->MissionType == MissionTypeEnum::MULTI_PLAYER ? mission : nullptr;
}

const AnswerTo<JoinToPvpRequest> kJoinPlayers([](Player& player, JoinToPvpRequest& request) -> Ref<Message> {
    const auto forbidden = [] {
        return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_FORBIDDEN_OPERATION);
    };
    if (request.Mission || !request.GaiName.IsEmpty() ||
        request.Players != WithBotsAsPlayers(request.Players)) {
        const bool isArmy = request.FactionId == FactionEnum::LIGHT || request.FactionId == FactionEnum::DARK;
        const bool canBegin = isArmy && BeginForTester(player, MissionForTester(player, request),
                                                       request.FactionId, request.GaiName);
        return canBegin ? New<JoinToPvpAnswer>() : forbidden();
    }
    std::vector<Ref<MissionDescription>> missions = MissionsFor(request, player.Server.Rules);
    if (missions.empty() || !MayLead(player.Server, player.Account(), request.FactionId)) return forbidden();
    if (request.MissionType == MultiplayerMissionTypeEnum::ADVENTURE &&
        !HasFinishedArenaTutorial(player.Account(), player.Server.Rules))
        return Refusal<JoinToPvpAnswer>(JoinToPvpAnswer::STATUS_ARENA_TUTORIAL_NOT_COMPLETE);
    Appointment appointment;
    if (request.CompetitionId != 0) {
        const bool isDuel = request.MissionType == MultiplayerMissionTypeEnum::PVP &&
                            missions.front()->PlayersConfig == MissionPlayersConfigEnum::C1x1;
        const auto next =
            NextBattleOf(player.Server, player.AccountId, request.CompetitionId, request.FactionId);
        if (!isDuel || !next) return forbidden();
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
