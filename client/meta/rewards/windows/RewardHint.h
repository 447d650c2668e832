#pragma once
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "core/tasks/CtsUtils.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::rewards {

class RewardHintView;

/// Presents rewards that the player has just got, one by one, over whatever is on the screen, and goes away
/// by itself. Chests are left out: those are opened.
class RewardHintUIService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<RewardHintView> View;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<CommonRewardsPool> Cards;
        std::shared_ptr<CommonRewardsPrepareUtility> Rewards;
    };

    explicit RewardHintUIService(Needs needs) : m(std::move(needs)) {}

    // These end the hint that is there.

    void ShowRewardHint(const List<Ref<ProductItem>>& productItems);
    void ShowRewardHint(const List<Ref<UniversalReward>>& universalRewards, LeagueIds leagues);
    void ShowRewardHint(std::vector<CommonRewardData> rewards);

 private:
    void DisposeInternal() override { StopHint(); }
    void StopHint();
    void StopWhenThePlayerLeaves();
    Task<> PresentAsync(std::vector<CommonRewardData> rewards, CancellationToken token);
    Task<> PresentAsync(const CommonRewardData& reward, CancellationToken token);

    const Needs m;
    OptionalCts m_cts;
    Subscription m_leaving;
    Live<UIMainCommonRewardView> m_card;
};

void UseRewardHint(Container& scene);

}  // namespace zarn::rewards
