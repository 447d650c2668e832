#pragma once
#include "client/gui/widgets/ColorSchemes.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/meta/ads/AdsButtons.h"
#include "client/meta/ads/AdsRepository.h"
#include "client/meta/rewards/CommonRewardsPool.h"

namespace zarn::goods {

/// What the header of a cell says.
ENUM(HeaderTextSourceEnum, GoodsName, GoodsAmount, DailyChestName)

/// What a cell shows. ClientGoodsViewSetupHelper works it out.
struct ClientGoodsViewData {
    using Action = std::function<void(const std::shared_ptr<ClientGoods>&)>;

    std::shared_ptr<zarn::ClientGoods> ClientGoods;
    /// Its first product.
    Ref<zarn::ProductItem> ProductItem;
    rewards::RewardItemData RewardItemData;
    /// All that have a card.
    List<Ref<zarn::ProductItem>> Cards{Present};
    std::shared_ptr<const Sprite> Picture;

    StorePrices Store;
    GoodsPriceLook PriceLook;
    Action CostButtonClickAction, HintButtonClickAction;

    /// How much there is of it without the offer; empty for none.
    std::string OldAmount;
    /// "+50% value"; empty for none.
    std::string Profit;
    bool IsPremium = false, IsNew = false, IsCheatsAvailable = false;
};

/// The cards of what a good consists of, in a row.
class SpawnedRewardsRootView final : public View {
 public:
    /// Of more, only so many are shown, and the part "More"; 0 is no limit.
    int ActiveViewsLimit = 0;
    /// Where the cell itself shows the battle pass.
    bool ExcludesBattlePass = false;

    void SetUpProducts(const std::shared_ptr<rewards::CommonRewardsPool>& pool,
                       const List<Ref<ProductItem>>& items);
    /// Gives the cards back.
    void Clear();
    void DataParts(DataFields& data);

 private:
    Part<RectTransform> m_row{this, "Row"};
    OptionalPart<SceneObject> m_more{this, "More"};
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_cards;
    std::shared_ptr<rewards::CommonRewardsPool> m_pool;
};

/// The tile of something to buy, the same in the shop, in offers and among the sales of the day. A template
/// may leave out every part. Templates "Goods/Cell" and "Goods/Pack".
class ClientGoodsView final : public UIElement {
 public:
    /// The place among the others.
    int Priority = 0;

    void Setup(const ClientGoodsViewData& data, const std::shared_ptr<rewards::CommonRewardsPool>& rewards);
    /// Before the cell goes back to a pool or is destroyed.
    void Clear();

    // What changes while it is shown. How often it can still be bought is followed by itself.

    void UpdateTime(std::string_view timeLeft) const;
    void UpdateExpiredState(bool isExpired) const;
    void UpdateIsNewState(bool isNew) const;
    /// Of a good that costs an advertisement. After Setup there is none.
    void UpdateAdsSlot(ads::AdsAvailableState state) const;

    /// Whether it has a picture of the battle pass, beside the cards of all else.
    bool ShowsBattlePass() const { return m_rewards && m_rewards->ExcludesBattlePass; }
    /// Whether something comes on top of it.
    bool HasBonusPanel() const { return m_bonusPanel && m_bonusPanel->IsActiveSelf(); }

    void DataParts(DataFields& data);

 private:
    std::string HeaderOf(const ClientGoodsViewData& data) const;
    void ShowHeader(const ClientGoodsViewData& data) const;
    void ShowRarity(std::optional<RarityEnum> rarity) const;
    void ShowOrigin(const ClientGoodsViewData& data) const;
    void ShowOwned(const ClientGoodsViewData& data) const;
    void ShowPrice(const ClientGoodsViewData& data);
    void ShowBadges(const ClientGoodsViewData& data) const;
    void UpdateSoldOutState(const ClientGoods& goods) const;
    void SetSoldOut(bool isSoldOut) const;

    OptionalPart<TextLabel> m_header{this, "Header"}, m_crossedText{this, "OldAmount"};
    OptionalPart<Image> m_picture{this, "Picture"}, m_kind{this, "Kind"}, m_flag{this, "Flag"};
    OptionalPart<SceneObject> m_ownedPanel{this, "Owned"}, m_newPanel{this, "New"},
        m_profitPanel{this, "Profit"}, m_bonusPanel{this, "Bonus"};
    OptionalPart<TextLabel> m_owned{this, "OwnedText"}, m_profit{this, "ProfitText"}, m_left{this, "Left"};
    OptionalPart<TextLabel> m_debug{this, "Debug"};
    /// The signs that premium accounts get more of it.
    OptionalPart<SceneObject> m_premiumProfit{this, "PremiumProfit"},
        m_premiumSoldOut{this, "PremiumSoldOut"};
    OptionalPart<SceneObject> m_soldOut{this, "SoldOut"}, m_forSale{this, "ForSale"},
        m_expired{this, "Expired"};
    OptionalPart<TextLabel> m_soldOutText{this, "SoldOutText"};
    OptionalPart<TimerView> m_timer{this, "Timer"};
    OptionalPart<UIButton> m_hintArea{this, "HintArea"};
    OptionalPart<BuyButtonWithOldPrice> m_buyButton{this, "Buy"};
    OptionalPart<ads::AdsShopButton> m_adsButton{this, "Ads"};
    OptionalPart<SpawnedRewardsRootView> m_rewards{this, "Rewards"};

    std::optional<HeaderTextSourceEnum> m_headerTextSource;  // otherwise by the kind of product
    RarityColorScheme m_rarityColors;
    NotCopied<Subscription> m_hintPress, m_purchases;
};

}  // namespace zarn::goods
