#include "client/meta/competitions/CompetitionStages.h"

#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/competitions/CompetitionMessages.h"

namespace zarn::competitions {
namespace {

/// An answer comes also when nobody waits for it any more, and must not pass for that of the next stage.
template <class Request>
Task<Ref<typename Request::Answer>> AskAbout(StageId id, net::IServerMessagesService& messages,
                                             CancellationToken token) {
    const auto request = New<Request>();
    request->CompetitionId = id.CompetitionId;
    request->Faction = id.Faction;
    request->StageIndex = id.StageIndex;
    const auto answer = co_await messages.Ask(request, token);
    MessageHelper::ThrowIfNotConfirmed<ServerNotConfirmedException>(*answer);
    co_return answer;
}

}  // namespace

auto CompetitionStagesService::GetRankingsForStage(StageId id, CancellationToken token) -> Task<Rankings> {
    const auto stage = StageOf(id);
    const auto cached = m_cachedRankings.find({id, stage->CurrentState.Value()});
    if (cached != m_cachedRankings.end()) co_return cached->second;

    const Subscription turn = co_await m_askingForRankings.Take(token);
    const auto answer = co_await AskAbout<CompetitionRatingsRequest>(id, *m_messages, Cts.Token());
    token.ThrowIfCancellationRequested();
    Rankings rankings(answer->AccountRatingInfos.begin(), answer->AccountRatingInfos.end());
    std::ranges::stable_sort(rankings, {}, [](const auto& line) { return line->Position; });
    const ClientCompetitionStageState state = stage->CurrentState.Value();
    if (state != ClientCompetitionStageState::Active) m_cachedRankings[{id, state}] = rankings;
    co_return rankings;
}

Task<> CompetitionStagesService::SendCompetitionStageUpdateRequestAsync(StageId id, CancellationToken token) {
    const auto stage = StageOf(id);
    if (m_updated.contains({id, stage->CurrentState.Value()})) co_return;

    const Subscription turn = co_await m_askingForProgress.Take(std::move(token));
    const auto answer = co_await AskAbout<CompetitionStageInfoRequest>(id, *m_messages, Cts.Token());
    const ClientCompetitionStageState state = stage->CurrentState.Value();
    if (state != ClientCompetitionStageState::Active) m_updated.insert({id, state});
    stage->UpdateStageProgress(*answer->StageProgress);
}

}  // namespace zarn::competitions
