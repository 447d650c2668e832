#pragma once
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/meta/rewards/UniversalRewardsRepository.h"
#include "platform/injection/Constructor.h"

namespace zarn {
class RichHintUIService;
}  // namespace zarn

namespace zarn::rewards {

/// Where a reward is shown. Of a chest that a battle may bring, less is told.
ENUM(CommonRewardSource, Other = 0, BattleReward = 1, Shop = 2)

/// The window that tells what may be in a chest.
class IChestPreview {
 public:
    virtual ~IChestPreview() = default;
    virtual void ShowChest(const UniversalRewardInfo& chest, CommonRewardSource source) = 0;
};

/// What happens when a player taps a reward to learn about it.
class UniversalRewardInfoShowUtil {
 public:
    struct Needs {
        std::shared_ptr<RewardItemDataFactory> Data;
        std::shared_ptr<UniversalRewardsRepository> UniversalRewards;
        std::shared_ptr<RichHintUIService> Hints;
        Optional<IChestPreview> ChestPreview;
    };

    explicit UniversalRewardInfoShowUtil(Needs needs) : m(std::move(needs)) {}

    void ShowInfoForProductItem(const Ref<ProductItem>& item, CommonRewardSource source,
                                LeagueIds leagues = {}) const;

 private:
    const Needs m;
};

}  // namespace zarn::rewards
