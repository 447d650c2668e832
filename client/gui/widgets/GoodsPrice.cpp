/*
 * Turns a good and what the phone's store says of it into the arguments of a cost button and of a
 * discount badge, and shows both. A good is sorted as free, as sold for real money or as sold for
 * a game currency, and that choice decides where its price comes from. The button's view takes the
 * arguments once for the cost and again for the old price beside it. Prices travel as text, and an
 * empty old price means that there is none to show.
 */
#include "client/gui/widgets/GoodsPrice.h"

#include "client/data/ParamNames.h"
#include "client/data/shop/ClientGoods.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/layout/ManualLayout.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/Localization.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/logging/HVException.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using GUIUtils::WithDecimalMark;

const TemplateClass<BuyButtonWithOldPrice> kBuyButtonWithOldPrice;
const TemplateClass<DiscountView> kDiscountView;

/// The old price, where it is worth telling.
std::string OldPriceOf(const ClientGoods& goods) {
    // Zero stands for no old price, and one equal to the present price would announce a reduction
    // that is not there.
    const bool isWorthIt = goods.OldCostValue != 0 && goods.OldCostValue != goods.CostValue;
    return isWorthIt ? std::to_string(goods.OldCostValue) : "";
}

CostCurrencyInfo PriceInTheStore(const ClientGoods& goods, const StorePrices& store) {
    // Checked even when the store has already answered, so a good for real money without a Sku
    // cannot get a price at all.
    if (goods.Sku.IsEmpty()) throw HVException("Sku isNullOrEmpty", {{CEParamNameI::GoodsId, goods.Name}});
    CostCurrencyInfo price{.CurrencyType = CostCurrencyType::Real};
    if (store.SkuDetails) {
        price.Cost = WithDecimalMark(store.SkuDetails->GetPriceValueForStore());
        price.CurrencyCode = store.SkuDetails->CurrencyCode.Str();
        // Where both Skus are the same the old details would only repeat the present price, so
        // OldCost stays empty.
        if (store.OldSkuDetails && goods.OldSku != goods.Sku)
            price.OldCost = WithDecimalMark(store.OldSkuDetails->GetPriceValueForStore());
        return price;
    }
    // Until the store answers, the shop's own prices stand in.
    price.Cost = goods.RealCostValue.IsEmpty() ? std::to_string(goods.CostValue)
                                               : WithDecimalMark(goods.RealCostValue.Str());
    price.CurrencyCode = "USD";
    if (goods.RealOldCostValue.IsEmpty()) {
        price.OldCost = OldPriceOf(goods);
    } else if (goods.RealOldCostValue != goods.RealCostValue) {
        price.OldCost = WithDecimalMark(goods.RealOldCostValue.Str());
    }
    return price;
}

}  // namespace

StorePrices::StorePrices(const IHVBillingService& store, const ClientGoods& goods)
    : SkuDetails(store.GetSkuDetails(goods.Sku.Str())),
      OldSkuDetails(store.GetSkuDetails(goods.OldSku.Str())) {}

CostButtonArgs CostButtonViewUtils::GetCostButtonArgsForGood(const ClientGoods& goods,
                                                             const StorePrices& store, GoodsPriceLook look) {
    CostButtonArgs args{.EnableShopBehavior = look.EnableShopBehavior,
                        .IsAddSpaceBetweenNumberRanks = true,
                        .IsRealPurchaseEnabled = look.IsRealPurchaseEnabled};
    // Free goes first, since neither a Sku nor a CostType is then needed. A pure real product goes
    // to the store's price even when real purchases are switched off.
    if (GoodsUtils::IsFree(goods)) {
        args.Prices = {{.CurrencyType = CostCurrencyType::Free}};
    } else if ((GoodsUtils::IsForNativePurchase(goods) && look.IsRealPurchaseEnabled) ||
               GoodsUtils::IsPureRealProduct(goods)) {
        args.Prices = {PriceInTheStore(goods, store)};
    } else {
        const int currencyId = goods.CostType->Id;
        // CostType must be set by now. Three of a good that costs 70 are shown as "210". Outside a
        // popup the price counts as enough whatever IsEnough says, so neither the hint nor the
        // lock applies there.
        args.Prices = {{.CurrencyType = CurrencyUtils::GetCostTypeByCurrencyId(currencyId),
                        .Cost = std::to_string(look.Amount * goods.CostValue),
                        .OldCost = OldPriceOf(goods),
                        .Enough = look.IsEnough || !look.IsForPopup}};
        if (!args.Prices[0].Enough)
            args.Prices[0].NotEnoughHintStringId = HintUtils::GetStringForNotEnoughCurrencyHint(currencyId);
        if (look.IsForPopup) args.Options = CostButtonOptions::DisabledIfNotEnough;
    }
    return args;
}

DiscountViewArgs CostButtonViewUtils::GetDiscountArgsForGood(const ClientGoods& goods) {
    const auto type = GoodsUtils::IsFree(goods) ? CostCurrencyType::Free
                                                : CurrencyUtils::GetCostTypeByCurrencyId(goods.CostType->Id);
    return {type, goods.CostValue, goods.Discount};
}

void BuyButtonWithOldPrice::SetUpButton(const Goods& goods, const StorePrices& store, GoodsPriceLook look,
                                        std::function<void(const Goods&)> buyButtonAction) {
    // The subscription holds the good by shared pointer, so it lives as long as a press can come.
    // Assigning to m_press drops the former subscription; otherwise one press would buy twice
    // after a second set-up.
    m_press = CostButton().OnClick().Subscribe(
        [goods, buy = std::move(buyButtonAction)] { HVSafeInvoke(buy, goods); });
    const CostButtonArgs args = CostButtonViewUtils::GetCostButtonArgsForGood(*goods, store, look);
    CostButton().SetCost(args);
    m_oldPriceText->SetText(GUIUtils::AddSpaceBetweenNumberRanks(args.Prices.front().OldCost));
    m_old->SetActive(!args.Prices.front().OldCost.empty());
    // Last, because the width to fit depends on both texts and on whether the old price is shown.
    FitPrices();
}

void BuyButtonWithOldPrice::FitPrices() const {
    // The layout has to run first, or the width read below would be that of the former texts. With
    // 280 of room, prices 350 wide are scaled to 0.8; narrower ones keep their size and are never
    // enlarged.
    RecalculateLayoutsAround(m_prices->Object());
    const float room = RectOf(*this).Size().x - 2 * ThemeValue<float>("Gap"), width = m_prices->Size().x;
    m_prices->SetLocalScale(Vector3(width > room ? room / width : 1));
}

void DiscountView::DataParts(DataFields& data) {
    data("Format", m_discountFormat);
    data("ShowsFullPrice", m_showsFullPrice);
}

void DiscountView::SetDiscount(const DiscountViewArgs& args) {
    SetActive(args.Discount != 0);
    if (args.Discount != 0) m_discountText->SetText(TextOf(args));
}

std::string DiscountView::TextOf(const DiscountViewArgs& args) const {
    const bool isGameMoney =
        args.CurrencyType != CostCurrencyType::Real && args.CurrencyType != CostCurrencyType::Free;
    // Real money and free goods get the percentage even when the template asks for full prices.
    if (!m_showsFullPrice || !isGameMoney) return Localized(m_discountFormat, args.Discount);
    return fmt::format("{}<sprite name=\"{}\">", GetFullPriceWithoutDiscount(args.Cost, args.Discount),
                       CurrencyUtils::GetIconNameByCurrencyType(args.CurrencyType));
}

int DiscountView::GetFullPriceWithoutDiscount(int currentPrice, int discount) {
    // At 100 percent the divisor below would be zero, so the price is returned as it is. Otherwise
    // 70 at 30 percent gives 70 / 0.7, that is 100.
    if (discount >= 100) return currentPrice;
    return static_cast<int>(
        std::nearbyint(static_cast<float>(currentPrice) / (1 - static_cast<float>(discount) / 100)));
}

}  // namespace zarn
