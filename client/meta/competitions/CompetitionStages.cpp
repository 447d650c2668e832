#include "client/meta/competitions/CompetitionStages.h"

#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/competitions/CompetitionMessages.h"

namespace zarn::competitions {
namespace {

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

    const auto both = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await AskAbout<CompetitionRatingsRequest>(id, *m_messages, both.Token());
    Rankings rankings(answer->AccountRatingInfos.begin(), answer->AccountRatingInfos.end());
    std::ranges::stable_sort(rankings, {}, [](const auto& line) { return line->Position; });
    const ClientCompetitionStageState state = stage->CurrentState.Value();
    if (state != ClientCompetitionStageState::Active) m_cachedRankings[{id, state}] = rankings;
    co_return rankings;
}

Task<> CompetitionStagesService::SendCompetitionStageUpdateRequestAsync(StageId id, CancellationToken token) {
    const auto stage = StageOf(id);
    if (m_updated.contains({id, stage->CurrentState.Value()})) co_return;

    const auto both = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await AskAbout<CompetitionStageInfoRequest>(id, *m_messages, both.Token());
    const ClientCompetitionStageState state = stage->CurrentState.Value();
    if (state != ClientCompetitionStageState::Active) m_updated.insert({id, state});
    stage->UpdateStageProgress(*answer->StageProgress);
}

}  // namespace zarn::competitions
