/*
 * Turns a good into a filled tile: copies a template into place, works out a ClientGoodsViewData
 * from the good and the injected services, and hands it to the view. CreateClientGoodsViewData
 * makes the decisions, and SetupClientGoodsView adds the click actions and the first time text.
 * Nothing here runs by itself, so UpdateTimeIfNotSoldOutOrMarkAsExpire has to be called with the
 * current time to keep countdown and expiry up to date.
 */
#include "client/meta/goods/ClientGoodsViewSetupHelper.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/goods/Installer.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/BuiltInResources.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::goods {
namespace {

using enum ProductItemTypeEnum;
using Ids = LocalizationStringIds;

/// Less than that is no profit to speak of.
constexpr int kLeastProfit = 2;

std::string ProfitOf(const ClientGoods& goods, const ProductItem& product,
                     const rewards::RewardItemData& data) {
    // The number is either the product's amount, read as a multiplier, or the good's percentage:
    // an amount of 3 gives the multiplier text with 3, a Profit of 50 the percent text with 50,
    // and 1 or 0 gives nothing.
    const int profit = data.AmountAsProfit ? product.Amount : goods.Profit;
    if (profit < kLeastProfit || goods.IsSoldOut()) return "";
    return Localized(data.AmountAsProfit ? Ids::PROFIT_MULTIPLIER : Ids::PROFIT_N_PERCENT, profit);
}

}  // namespace

ClientGoodsView& ClientGoodsViewSetupHelper::InstantiateClientGoodsView(std::string_view templateName,
                                                                        Transform& location) const {
    const Live original = BuiltInResources::Current().LoadTemplate(templateName);
    // The template must carry a ClientGoodsView, since the component of the copy is dereferenced
    // at once.
    return *Live(SceneObject::Copy(*original, {.Parent = &location}).GetComponent<ClientGoodsView>());
}

void ClientGoodsViewSetupHelper::SetupClientGoodsView(ClientGoodsView& view, const Goods& goods, Action onBuy,
                                                      Action onHint, GoodsMarks marks) const {
    ClientGoodsViewData data = CreateClientGoodsViewData(goods, marks);
    data.CostButtonClickAction = std::move(onBuy);
    data.HintButtonClickAction = std::move(onHint);
    view.Setup(data, m.Rewards);
    // Setup decides whether the timer is visible; this fills in only its text, even for a good
    // without an end.
    view.UpdateTime(m.Timer->FormatLocalizedRemainingTime(goods->EndData));
}

ClientGoodsViewData ClientGoodsViewSetupHelper::CreateClientGoodsViewData(const Goods& goods,
                                                                          GoodsMarks marks) const {
    // The good must have at least one product. The first one stands for the whole good in the
    // header, the profit and the picture.
    const Ref<ProductItem> product = goods->Products->ProductItems[0];
    const bool isRealPurchaseEnabled = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
    // A good paid with an advert counts as affordable without asking the currencies.
    const bool isEnough = GoodsUtils::IsPaidWith(*goods, Currency::ID_ADS) ||
                          m.Currencies->IsEnoughCurrency(*goods, isRealPurchaseEnabled);
    ClientGoodsViewData data{.ClientGoods = goods,
                             .ProductItem = product,
                             .RewardItemData = m.Data->GetRewardDataByProductItem(product),
                             .Store = StorePrices(*m.Store, *goods),
                             .PriceLook = {.IsEnough = isEnough,
                                           .IsRealPurchaseEnabled = isRealPurchaseEnabled,
                                           .EnableShopBehavior = true},
                             .IsPremium = marks.IsPremium,
                             .IsCheatsAvailable = m.Features->IsFeatureEnabled(CommonFeature::CHEATS)};
    // A mark given by the caller wins over the reward data, even when it says false.
    data.IsNew = marks.IsNew.value_or(data.RewardItemData.IsNew);
    data.Profit = ProfitOf(*goods, *product, data.RewardItemData);

    for (const Ref<ProductItem>& item : goods->Products->ProductItems) {
        // Feature packs get a card only if their reward data asks for one; other types get it
        // without that lookup.
        const bool hasCard =
            item->Type != FEATURE_PACK ||
            m.Data->GetRewardDataByProductItem(item).VisualizeMethod == rewards::RewardVisualizeMethod::Card;
        if (hasCard) data.Cards.Add(item);
    }

    // Cards, scrolls and daily sales show the product's own sprite. If it has none, or for other
    // goods, the good's icon is used.
    const bool showsProduct = product->Type == CARD || product->Type == SCROLL || goods->SaleDaily;
    data.Picture = showsProduct && data.RewardItemData.ShopSprite
                       ? data.RewardItemData.ShopSprite
                       : m.Sprites->GetShopSprite(goods->Icon.Str());
    if (const Ref<SalePreset> preset = goods->SalePreset()) {
        // The preset's first product tells the amount without the offer: 100 there against 150
        // here gives "100", and equal amounts leave the text empty, which hides the label.
        const int oldAmount = preset->Goods->Products->ProductItems[0]->Amount;
        if (oldAmount != product->Amount) data.OldAmount = std::to_string(oldAmount);
    }
    return data;
}

void ClientGoodsViewSetupHelper::UpdateTimeIfNotSoldOutOrMarkAsExpire(const ClientGoodsView& view,
                                                                      const ClientGoods& goods,
                                                                      DateTime timeNow) const {
    // Being sold out is checked before expiry, so a sold-out good is not marked as expired as
    // well. The mark set below stays until the view is set up again or told otherwise.
    if (goods.EndlessByTime || goods.IsSoldOut()) return;
    if (goods.IsExpired(timeNow)) return view.UpdateExpiredState(true);
    view.UpdateTime(m.Timer->FormatLocalizedRemainingTime(goods.EndData));
}

void UseGoods(Container& scene) { scene.Bind<ClientGoodsViewSetupHelper>(); }

}  // namespace zarn::goods
