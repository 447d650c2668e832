#pragma once
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"

namespace zarn {
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::queue {
class ReactiveRewardsStorage;
}

namespace zarn::rewards {

class RewardHintView;

/// Presents rewards that the player has just got, one by one, over whatever is on the screen, and goes away
/// by itself. Chests are left out: those are opened, and the rest is presented after them.
class RewardHintUIService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<RewardHintView> View;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<CommonRewardsPool> Cards;
        std::shared_ptr<CommonRewardsPrepareUtility> Rewards;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
    };

    explicit RewardHintUIService(Needs needs) : m(std::move(needs)) {}

    // These end the hint that is there. What still waits for its turn is presented with them.

    void ShowRewardHint(const List<Ref<ProductItem>>& productItems);
    void ShowRewardHint(const List<Ref<UniversalReward>>& universalRewards, LeagueIds leagues);
    void ShowRewardHint(std::vector<CommonRewardData> rewards);

 private:
    void DisposeInternal() override { StopHint(); }
    void StopHint();
    void StopWhenThePlayerLeaves();
    Task<> WaitForQuiet(CancellationToken token) const;
    Task<> PresentWhatWaitsAsync(CancellationToken token);
    Task<> PresentAsync(const CommonRewardData& reward, CancellationToken token);

    const Needs m;
    Period m_hint;
    Subscription m_leaving;
    std::vector<CommonRewardData> m_waiting;
    Live<UIMainCommonRewardView> m_card;
};

void UseRewardHint(Container& scene);

}  // namespace zarn::rewards
