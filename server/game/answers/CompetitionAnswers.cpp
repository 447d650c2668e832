/*
 * Connects competitions to the server through objects registered at namespace level. One feature
 * calls RewardStages on a new day, puts the account's competitions into its configuration and
 * counts battle outcomes. Two answers serve clients: each looks up the stage by competition, index
 * and army, then returns either the rating of that stage or the progress of the asking player in
 * it.
 */
#include "server/game/Competitions.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/competitions/Competition.h"
#include "shared/protocol/competitions/CompetitionMessages.h"

namespace zarn::server {
namespace {

const Feature kCompetitions({
    .OnNewDay = [](GameServer& server, Account& account) { RewardStages(server, account.Id); },
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            configuration.AccountCompetitions = New<CompetitionConfiguration>();
            configuration.AccountCompetitions->ActiveCompetitions =
                CompetitionsFor(server, configuration.Account->Id);
        },
    .OnOutcome = &CountInCompetition,
});

const AnswerTo<CompetitionRatingsRequest> kRating([](Player& player, CompetitionRatingsRequest& request) {
    const auto stage = FindStage(player.Server, request.CompetitionId, request.StageIndex, request.Faction);
    // The three values come from the client and may match no stage. The stage is dereferenced
    // below, so the refusal has to come first.
    if (!stage) return Refusal<CompetitionRatingsAnswer>(CompetitionRatingsAnswer::STATUS_EXCEPTION);
    const auto answer = New<CompetitionRatingsAnswer>();
    answer->AccountRatingInfos = RatingOf(player.Server, *stage);
    return answer;
});

const AnswerTo<CompetitionStageInfoRequest> kProgress([](Player& player,
                                                         CompetitionStageInfoRequest& request) {
    const auto stage = FindStage(player.Server, request.CompetitionId, request.StageIndex, request.Faction);
    if (!stage) return Refusal<CompetitionStageInfoAnswer>(CompetitionStageInfoAnswer::STATUS_EXCEPTION);
    const auto answer = New<CompetitionStageInfoAnswer>();
    answer->StageProgress = ProgressOf(player.Server, player.AccountId, *stage);
    return answer;
});

}  // namespace
}  // namespace zarn::server
