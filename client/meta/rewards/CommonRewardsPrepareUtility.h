#pragma once
#include <memory>
#include <vector>

#include "client/meta/rewards/RewardItemDataFactory.h"

namespace zarn {
class PersistentCardsRepository;
}  // namespace zarn

namespace zarn::rewards {

struct LeagueIds;

/// A reward as a window presents it, with what the player will hold then.
struct CommonRewardData {
    Ref<zarn::ProductItem> ProductItem;
    zarn::rewards::RewardItemData RewardItemData;
    /// With this reward, and those that were counted before it.
    int CurrentAmount = 0;
    bool IsTalentSlot = false;

    /// Whether there is enough for the next level now.
    bool CanUpgrade() const {
        return RewardItemData.HasMaxValue.value_or(0) > 0 && CurrentAmount >= *RewardItemData.HasMaxValue;
    }
    /// "25/20"
    std::string GetAmountString() const;
    /// What stands before that: "You will have".
    std::string GetHint() const;
};

ENUM(AdditionalProductsType, None, Talents)

/// What comes on top of a reward.
struct AdditionalProducts {
    Ref<zarn::Products> Products;
    AdditionalProductsType Type{};
};

/// The order in which rewards are shown: money first, then what is rarer.
class ProductItemSortingComparer {
 public:
    explicit ProductItemSortingComparer(std::shared_ptr<PersistentCardsRepository> cards)
        : m_cards(std::move(cards)) {}

    /// Smaller keys come first.
    using Key = std::array<int, 6>;
    Key KeyOf(const ProductItem& item, const RewardItemData& data) const;

 private:
    const std::shared_ptr<PersistentCardsRepository> m_cards;
};

class CommonRewardsPrepareUtility {
 public:
    using Item = Ref<ProductItem>;
    struct Needs {
        std::shared_ptr<RewardItemDataFactory> Data;
        std::shared_ptr<UniversalRewardsRepository> UniversalRewards;
        std::shared_ptr<PersistentCardsRepository> Cards;
    };

    explicit CommonRewardsPrepareUtility(Needs needs) : m(std::move(needs)), m_order(m.Cards) {}

    /// Those that the filter lets through, in the order in which they are shown.
    std::vector<CommonRewardData> FillCommonRewardsData(
        const List<Item>& items, const IRewardVisualizationFilter& filter,
        const std::vector<AdditionalProducts>& additionalProducts = {}) const;

    CommonRewardData GetCommonRewardByProductItem(const Item& item) const;
    CommonRewardData GetCommonRewardByUniversalReward(const UniversalReward& reward, LeagueIds leagues) const;
    /// Counts the other rewards first.
    CommonRewardData GetCommonRewardConsideringExistingAmounts(
        const Item& item, const std::vector<CommonRewardData>& existingRewards) const;

    /// Bare products in the order in which rewards are shown.
    List<Item> Sort(const List<Item>& items) const;

 private:
    const Needs m;
    const ProductItemSortingComparer m_order;
};

}  // namespace zarn::rewards
