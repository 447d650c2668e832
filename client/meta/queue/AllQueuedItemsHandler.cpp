/*
 * Works through the reward queue in rounds. A tick between rounds moves staged items into the
 * queue and, unless a battle is ahead, starts one coroutine that hands the items to their handlers
 * one by one until the queue is empty. While the storage reports that it is dequeuing, ticks do
 * nothing, so what is staged meanwhile waits for EndRound.
 */
#include "client/meta/queue/AllQueuedItemsHandler.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/ParamNames.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::queue {

AllQueuedItemsHandler::AllQueuedItemsHandler(
    std::shared_ptr<ReactiveRewardsStorage> storage,
    const std::vector<std::shared_ptr<IReactiveQueueItemHandler>>& handlers,
    std::shared_ptr<view::MatchingStateModel> matching, std::shared_ptr<view::IGoToBattleConnector> connector)
    : m_storage(std::move(storage)), m_matching(std::move(matching)), m_connector(std::move(connector)) {
    for (const auto& handler : handlers) m_handlers.Add(handler->Type, handler);
}

void AllQueuedItemsHandler::Tick() {
    if (m_storage->IsDequeuingNow().Value()) return;
    m_storage->EnqueueStaged();
    if (!m_storage->Queue().empty() && !IsBattleAhead())
        TaskUtils::HVForgetWithCancelling(HandleAllRewardsAsync(Cts.Token()));
}

bool AllQueuedItemsHandler::IsBattleAhead() const {
    return m_matching->CurrentMatchingParams.Value() || m_connector->IsGoingToBattle();
}

Task<> AllQueuedItemsHandler::HandleAllRewardsAsync(CancellationToken token) {
    while (!m_storage->Queue().empty()) {
        // The action run after the previous item may have started a battle, so the check in Tick
        // is not enough.
        co_await WaitWhile([this] { return IsBattleAhead(); }, token);
        co_await HandleAsync(m_storage->Dequeue(), token);
        // HandleAsync swallows a cancellation, so it is raised again here to leave the loop.
        token.ThrowIfCancellationRequested();
    }
    m_storage->EndRound();
}

Task<> AllQueuedItemsHandler::HandleAsync(std::shared_ptr<const ReactiveQueueItem> item,
                                          CancellationToken token) {
    const ParamsPairList details{{CEParamNameS::ReactiveRewardItem, item->ToString()}};
    const auto* const handler = m_handlers.Find(item->Type);
    if (!handler) {
        HVLogger::Error("AllQueuedItemsHandler.HandleAllRewardsAsync::Can not find reactive reward handler!",
                        details);
        co_return m_storage->EndHandling(/*hasFailed=*/true);
    }
    HVLogger::Info("AllQueuedItemsHandler.HandleAllRewardsAsync::Handle reward", details);
    IReactiveQueueItemHandler& showing = **handler;
    // A handler outlives its items: an action left behind by one that failed must not run after
    // this one.
    showing.ActionAfterItemHandling = nullptr;
    // Stays true through both catch blocks, so a cancelled item counts as failed too.
    bool hasFailed = true;
    try {
        co_await showing.HandleItemAsync(*item, token);
        hasFailed = false;
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
    m_storage->EndHandling(hasFailed);
    if (!hasFailed) HVSafeInvoke(std::exchange(showing.ActionAfterItemHandling, nullptr));
}

}  // namespace zarn::queue
