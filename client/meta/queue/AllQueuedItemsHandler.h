#pragma once
#include "client/meta/queue/QueueHandlers.h"
#include "core/tasks/Disposable.h"

namespace zarn::view {
class IGoToBattleConnector;
class MatchingStateModel;
}  // namespace zarn::view

namespace zarn::queue {

/// Gives the items to their handlers, in rounds: what comes during one waits for the next. Nothing comes up
/// while the player waits for a battle.
class AllQueuedItemsHandler final : public ITickable, public DisposableWithCts {
 public:
    AllQueuedItemsHandler(std::shared_ptr<ReactiveRewardsStorage> storage,
                          const std::vector<std::shared_ptr<IReactiveQueueItemHandler>>& handlers,
                          std::shared_ptr<view::MatchingStateModel> matching,
                          std::shared_ptr<view::IGoToBattleConnector> connector);
    void Tick() override;

 private:
    bool IsBattleAhead() const;
    Task<> HandleAllRewardsAsync(CancellationToken token);
    Task<> HandleAsync(std::shared_ptr<const ReactiveQueueItem> item, CancellationToken token);

    const std::shared_ptr<ReactiveRewardsStorage> m_storage;
    const std::shared_ptr<view::MatchingStateModel> m_matching;
    const std::shared_ptr<view::IGoToBattleConnector> m_connector;
    Map<ReactiveQueueItemType, std::shared_ptr<IReactiveQueueItemHandler>> m_handlers{Present};
};

}  // namespace zarn::queue
