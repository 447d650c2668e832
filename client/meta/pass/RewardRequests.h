#pragma once
#include "client/meta/pass/RewardWindows.h"

namespace zarn {
class BattlePassRepository;
class ClientRemoteParams;
class IBlockUIService;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}
namespace zarn::queue {
class ReactiveRewardsStorage;
}
namespace zarn::rewards {
class CommonRewardWindowUIService;
class RewardHintUIService;
class UniversalRewardsRepository;
}  // namespace zarn::rewards

namespace zarn::pass {

HV_EXCEPTION(BPIllegalRewardStateToReceiveException, HVException, "BPIllegalRewardStateToReceiveException");
HV_EXCEPTION(BPNoRewardsAvailableToReceiveException, HVException, "BPNoRewardsAvailableToReceiveException");

class NextChest;

/// Collects rewards of the season. Where a step offers several, the player chooses first.
class BPRequestRewardUIService final {
 public:
    struct Needs {
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<BPRewardSelectionWindowUILayer> Selection;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<IBlockUIService> Blocking;
        std::shared_ptr<rewards::CommonRewardWindowUIService> Window;
        std::shared_ptr<rewards::RewardHintUIService> Hint;
        std::shared_ptr<rewards::UniversalRewardsRepository> UniversalRewards;
        std::shared_ptr<ClientRemoteParams> RemoteParams;
    };

    explicit BPRequestRewardUIService(Needs needs) : m(std::move(needs)) {}

    /// When the player has got something.
    Event<> RewardTaken;

    /// Does nothing where the player closes the choice.
    Task<> RequestRewardAsync(PrizeStep step, CancellationToken token);
    /// All that wait. A failure may leave some of them taken.
    Task<> RequestAllRewardsAsync(CancellationToken token);

 private:
    /// The place is that of the chosen item.
    Task<> TakeAsync(PrizeStep step, int place, CancellationToken token);
    // These tell whether the player has got something.
    Task<bool> TakeStepByStepAsync(CancellationToken token);
    Task<bool> TakeTogetherAsync(CancellationToken token);
    Task<> ShowChestAsync(const NextChest& chest, PrizeStep step, CancellationToken token);
    bool IsChest(const Ref<ProductItem>& item) const;

    const Needs m;
};

void UseRewardRequests(Container& scene);

}  // namespace zarn::pass
