#include "client/meta/talents/MilestoneElementResearchService.h"

#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::talents {

Task<> MilestoneElementResearchService::ResearchMilestoneElementAsync(int milestoneElementId,
                                                                      CancellationToken token) {
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto request = New<TalentUpgradeRequest>();
    request->MilestoneElementId = milestoneElementId;
    MessageHelper::ThrowIfNotConfirmed(*co_await m.Messages->Ask(request, linked.Token()));
    m.Researched->SetMilestoneElementResearched(milestoneElementId);
}

}  // namespace zarn::talents
