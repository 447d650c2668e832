#pragma once
#include "client/gui/widgets/CostButton.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class AbstractManualLayout;
class ClientGoods;
class IHVBillingService;
struct HVSkuDetails;

/// What the phone's store says of a good and of its price before a discount; null where it says nothing.
struct StorePrices {
    StorePrices() = default;
    StorePrices(const IHVBillingService& store, const ClientGoods& goods);

    const HVSkuDetails *SkuDetails = nullptr, *OldSkuDetails = nullptr;
};

/// How the price of a good is shown.
struct GoodsPriceLook {
    /// In a popup the button is locked while the player cannot pay.
    bool IsForPopup = false;
    bool IsEnough = true;
    bool IsRealPurchaseEnabled = true;
    bool EnableShopBehavior = false;
    /// How many are bought at once. Of what the store sells it is always one.
    int Amount = 1;
};

struct DiscountViewArgs {
    CostCurrencyType CurrencyType{};
    int Cost = 0;
    int Discount = 0;  // in percent
};

namespace CostButtonViewUtils {

/// They have one price.
CostButtonArgs GetCostButtonArgsForGood(const ClientGoods& goods, const StorePrices& store,
                                        GoodsPriceLook look);
DiscountViewArgs GetDiscountArgsForGood(const ClientGoods& goods);

}  // namespace CostButtonViewUtils

/// Beside a cost button, on the same object: also says what the good cost before. Template
/// "Widgets/BuyButton".
class BuyButtonWithOldPrice final : public UIElement {
 public:
    using Goods = std::shared_ptr<ClientGoods>;

    CostButtonView& CostButton() const { return *Live(Object().GetComponent<CostButtonView>()); }
    /// The action takes the place of the former one.
    void SetUpButton(const Goods& goods, const StorePrices& store, GoodsPriceLook look,
                     std::function<void(const Goods&)> buyButtonAction);

 private:
    void FitPrices() const;

    Part<RectTransform> m_prices{this, "Prices"};
    Part<SceneObject> m_old{this, "Old"};
    Part<TextLabel> m_oldPriceText{this, "OldPrice"};
    NotCopied<Subscription> m_press;
};

/// A badge with a good's discount, hidden where there is none. Template "Widgets/Discount".
class DiscountView final : public UIElement {
 public:
    void SetDiscount(const DiscountViewArgs& args);
    /// Rounded to the nearest, halves to the even one.
    static int GetFullPriceWithoutDiscount(int currentPrice, int discount);
    void DataParts(DataFields& data);

 private:
    std::string TextOf(const DiscountViewArgs& args) const;

    Part<TextLabel> m_discountText{this, "Text"};
    LocalizationStringIds m_discountFormat{};
    /// Shows what the good costs without the discount, where that is game money.
    bool m_showsFullPrice = false;
};

}  // namespace zarn
