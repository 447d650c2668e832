#pragma once
#include <memory>
#include <vector>

#include "client/meta/rewards/RewardItemData.h"
#include "platform/values/Containers.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::rewards {

class UniversalRewardsRepository;

/// What is asked about.
struct ClientSpecificRewardData {
    ClientSpecificRewardData(ProductItemTypeEnum type, int typeId, int amount);
    explicit ClientSpecificRewardData(const ProductItem& item)
        : ClientSpecificRewardData(item.Type, item.TypeId, item.Amount) {}
    explicit ClientSpecificRewardData(Ref<ChestItem> item);

    ProductItemTypeEnum Type;
    int TypeId, Amount = 1;
    /// The amount as cards show it.
    std::string Count;
    /// A line of what may be in a chest.
    Ref<zarn::ChestItem> ChestItem;
};

/// Looks one kind of thing up in the rules and the player's account. It throws where they lack it.
class IRewardDataFinder {
 public:
    virtual ~IRewardDataFinder() = default;
    virtual ProductItemTypeEnum ProductItemType() const = 0;
    virtual RewardItemData GetRewardItemData(const ClientSpecificRewardData& reward) = 0;
};

/// The way from a reward in a message to what is shown of it. That never fails: bad data is logged and shows
/// as "Invalid data".
class RewardItemDataFactory {
 public:
    RewardItemDataFactory(const std::vector<std::shared_ptr<IRewardDataFinder>>& finders,
                          std::shared_ptr<UniversalRewardsRepository> universalRewards);

    RewardItemData GetRewardDataByProductItem(const Ref<ProductItem>& item) const;
    RewardItemData GetRewardItemDataByChestItem(const Ref<ChestItem>& item) const;
    RewardItemData GetRewardItemDataBySpecificRewardData(const ClientSpecificRewardData& reward) const;

 private:
    ClientSpecificRewardData CreateSpecificRewardDataFrom(const Ref<ProductItem>& item) const;

    Map<ProductItemTypeEnum, std::shared_ptr<IRewardDataFinder>> m_rewardDataFinders;
    const std::shared_ptr<UniversalRewardsRepository> m_universalRewardsRepository;
};

}  // namespace zarn::rewards
