#pragma once
#include <memory>

#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "platform/tasks/Task.h"
#include "platform/values/Ref.h"
#include "shared/protocol/shop/ShopGroupType.h"

namespace zarn {
class ClientGoods;
class IHVBillingService;
class PersistentCurrencyRepository;
class PersistentFeatureToggleRepository;
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::ads {
class AdsRepository;
class ShowAdsUIService;
}  // namespace zarn::ads

namespace zarn::goods {
class IBuyGoodsUIService;
}

namespace zarn::rewards {
class UniversalChestPreviewUIService;
class UniversalRewardInfoShowUtil;
class UniversalRewardsRepository;
}  // namespace zarn::rewards

namespace zarn::shop {

/// What taps on the cells of the shop lead to.
class ShopContentClickedController final : public DisposableWithCts {
 public:
    using Goods = std::shared_ptr<ClientGoods>;
    struct Needs {
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<ads::ShowAdsUIService> Adverts;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<rewards::UniversalRewardInfoShowUtil> Hints;
        std::shared_ptr<rewards::UniversalRewardsRepository> UniversalRewards;
        std::shared_ptr<rewards::UniversalChestPreviewUIService> Chests;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit ShopContentClickedController(Needs needs) : m(std::move(needs)) { m_dailyOffers.BeginAnew(); }

    /// Asks first, unless it is free or costs an advert.
    void Buy(const Goods& goods) const;
    /// Shows what it is; nothing for what is sold out.
    void Explain(ShopGroupType group, const Goods& goods) const;
    /// New offers have come, so those of the old day cannot be bought any more.
    void CloseDailyPurchaseConfirmationWindow() { m_dailyOffers.BeginAnew(); }

 private:
    void BuyGoods(const Goods& goods, bool withConfirmation) const;
    /// For questions, which must not stay open when something else is offered.
    CancellationToken WhileOffered(const ClientGoods& goods) const;
    void TryShowAds(const ClientGoods& goods) const;
    Task<> ShowChestAndBuy(Goods goods) const;
    void DisposeInternal() override { m_dailyOffers.End(); }

    const Needs m;
    Period m_dailyOffers;
};

}  // namespace zarn::shop
