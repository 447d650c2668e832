/*
 * Turns taps on goods into purchases, adverts, previews or hints. Buy splits by price: what costs
 * an advert goes to TryShowAds, the rest to the buying service. Explain chooses a window by group
 * and first product, and its chest window can end in the same purchase or advert. Each task runs
 * under the controller's own token or, for questions about daily offers, under one that is renewed
 * when the offers change.
 */
#include "client/meta/shop/ShopContentClickedController.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/ClientGoods.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"
#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::shop {

using Ids = LocalizationStringIds;
using enum ProductItemTypeEnum;

void ShopContentClickedController::Buy(const Goods& goods) const {
    if (GoodsUtils::IsPaidWith(*goods, Currency::ID_ADS)) return TryShowAds(*goods);
    BuyGoods(goods, !GoodsUtils::IsFree(*goods));
}

// Only the question depends on the offer still being there. A purchase without one runs under the
// controller's token, so new daily offers do not cancel it halfway.
void ShopContentClickedController::BuyGoods(const Goods& goods, bool withConfirmation) const {
    TaskUtils::HVForgetWithCancelling(withConfirmation
                                          ? m.Buying->BuyGoodsWithConfirmAsync(goods, WhileOffered(*goods))
                                          : m.Buying->BuyGoodsAsync(goods, Cts.Token()));
}

// SaleDaily decides: goods of the day get the token that CloseDailyPurchaseConfirmationWindow
// replaces, others one that lasts as long as the controller.
CancellationToken ShopContentClickedController::WhileOffered(const ClientGoods& goods) const {
    return goods.SaleDaily ? m_dailyOffers.Token() : Cts.Token();
}

/// The server gives the goods when the advert has been watched.
void ShopContentClickedController::TryShowAds(const ClientGoods& goods) const {
    std::optional<ads::ClientAdsInfo> info = m.Ads->GetAdsInfo(AdsType::DAILY_CHEST);
    if (!info) return;
    // Goods that cost an advert must have a SaleDaily, as its id tells which offer the advert pays
    // for.
    info->OptionalAdsId = goods.SaleDaily->Id;
    TaskUtils::HVForgetWithCancelling(m.Adverts->ShowAsync(*info, Cts.Token()));
}

void ShopContentClickedController::Explain(ShopGroupType group, const Goods& goods) const {
    if (goods->IsSoldOut()) return;
    // The first product alone decides, so the list must not be empty.
    const Ref<ProductItem>& product = goods->Products->ProductItems[0];
    // The group is asked before the product: a pack whose first product is a chest still opens the
    // offer's preview.
    if (group == ShopGroupType::Packs) {
        m.Screens->GoTo(
            {LocationType::OfferGoodsPreview, std::make_shared<OfferGoodsPreviewDataToGo>(goods)});
    } else if (group == ShopGroupType::Premium) {
        m.Screens->GoTo({LocationType::PremiumPreviewWindow});
    } else if (group == ShopGroupType::Chests || product->Type == CHEST) {
        TaskUtils::HVForgetWithCancelling(ShowChestAndBuy(goods));
    } else {
        m.Hints->ShowInfoForProductItem(product, rewards::CommonRewardSource::Shop);
    }
}

/// The button of the chest's window is the question.
Task<> ShopContentClickedController::ShowChestAndBuy(Goods goods) const {
    // The goods are taken by value, so this reference into them stays valid while the window is
    // open.
    const Ref<ProductItem>& product = goods->Products->ProductItems[0];
    const bool costsAdvert = GoodsUtils::IsPaidWith(*goods, Currency::ID_ADS);
    const bool isRealPurchaseEnabled = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
    rewards::UniversalChestPreviewWindowArgs window{.Chest = {product},
                                                    .Source = rewards::CommonRewardSource::Shop};
    // A universal reward is shown as the rewards behind it, any other product as itself.
    if (product->Type == UNIVERSAL_REWARD)
        window.Chest = m.UniversalRewards->GetSpecificRewardByUniversalRewardWithFullInformation(product);
    window.CostButton = costsAdvert
                            ? CostButtonArgs{.Options = CostButtonOptions::DisabledIfNotEnough,
                                             .ActionStringId = Ids::SHOP_GOODS_PRICE_ADS}
                            : CostButtonViewUtils::GetCostButtonArgsForGood(
                                  *goods, StorePrices(*m.Billing, *goods),
                                  {.IsForPopup = true,
                                   .IsEnough = m.Currencies->IsEnoughCurrency(*goods, isRealPurchaseEnabled),
                                   .IsRealPurchaseEnabled = isRealPurchaseEnabled,
                                   .EnableShopBehavior = true});
    // Any answer but Ok ends without a purchase.
    if (co_await m.Chests->RequestWindowShow(std::move(window), WhileOffered(*goods)) !=
        UIDialogWindowResult::Ok)
        co_return;
    // TryShowAds asks for the advert's info again, as it may have changed while the window was
    // open.
    if (costsAdvert) co_return TryShowAds(*goods);
    BuyGoods(goods, /*withConfirmation=*/false);
}

}  // namespace zarn::shop
