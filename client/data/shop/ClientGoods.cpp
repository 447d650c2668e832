/*
 * Turns goods, daily sales and offer presets into one client-side form that the shop can show and
 * sell. Each constructor takes the terms shared by its source and then adds what is particular to
 * it; an offer builds such an item for each of its presets. Whether something is sold out follows
 * from the count of purchases left, where -1 means no limit, and for offers also from a limit over
 * all their items.
 */
#include "client/data/shop/ClientGoods.h"

#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn {

/// What goods and sales have under the same names.
void ClientGoods::TakeTerms(const auto& source) {
    Products = CopyProducts(source.Products);
    Name = source.Name;
    Icon = source.Icon;
    TemplateName = source.TemplateName;
    Profit = source.Profit;
    VisibleInShop = source.Visible;
    CostType = source.CostType;
    CostValue = source.CostValue;
    RealCostValue = source.CostReal;
    Sku = source.Sku;
}

// The purchase count keeps its default, kEndless, so common goods do not sell out.
ClientGoods::ClientGoods(const Ref<Goods>& goods)
    : ClientGoodsType(zarn::ClientGoodsType::CommonGood),
      BaseEntity(goods),
      Description(goods->Desc),
      Order(goods->Order) {
    TakeTerms(*goods);
}

// BaseEntity stays null here, and SaleDaily identifies the item instead. Discount may read
// SaleDaily because the class declares SaleDaily first.
ClientGoods::ClientGoods(const DailyOffer& dailyOffer)
    : ClientGoodsType(zarn::ClientGoodsType::DailyOffer),
      SaleDaily(dailyOffer.Sale),
      Discount(SaleDaily->Discount),
      m_purchaseCountLeft(dailyOffer.PurchaseCount) {
    TakeTerms(*SaleDaily);
}

ClientGoods::ClientGoods(const SalePresetOfferData& data, int offerId)
    : ClientGoodsType(zarn::ClientGoodsType::SalePreset),
      BaseEntity(data.SalePreset),
      OfferId(offerId),
      Discount(data.SalePreset->Discount),
      EndData(data.EndTime),
      EndlessByTime(data.EndlessByTime),
      MaxPurchaseCount(data.MaxPurchaseCount),
      m_purchaseCountLeft(data.PurchaseCountLeft) {
    TakeTerms(*data.SalePreset);
    // The preset sets the current price and the goods behind it the old one: 50 against 80 gives
    // CostValue 50 and OldCostValue 80. The preset must have its goods, as they are read without a
    // check.
    const Goods& regular = *data.SalePreset->Goods;
    Order = regular.Order;
    OldCostValue = regular.CostValue;
    RealOldCostValue = regular.CostReal;
    OldSku = regular.Sku;
}

// Null for common goods and for daily offers.
Ref<SalePreset> ClientGoods::SalePreset() const {
    return boost::dynamic_pointer_cast<zarn::SalePreset>(BaseEntity);
}

std::string ClientGoods::Identifier() const {
    return fmt::format("{0}.Id={1}", SaleDaily ? "SaleDaily" : EnumText(ClientGoodsType),
                       SaleDaily ? SaleDaily->Id : BaseEntity->Id);
}

void ClientGoods::DecreasePurchasesIfFinite() {
    // Checked before counting down: one step below 0 is -1, which would turn a sold-out item into
    // an endless one.
    if (IsSoldOut()) throw HVException("ClientGoods::DecreasePurchasesIfFinite::Purchase count is already 0");
    if (!EndlessPurchaseCount()) m_purchaseCountLeft = m_purchaseCountLeft.Value() - 1;
}

// Needs exactly one product item. A bundle that holds the card among other things gives false, as
// does an item without products.
bool ClientGoods::NeedUpdate(int id) const {
    if (!Products || Products->ProductItems.Count() != 1) return false;
    const ProductItem& item = *Products->ProductItems[0];
    return (item.Type == ProductItemTypeEnum::CARD || item.Type == ProductItemTypeEnum::SCROLL) &&
           item.TypeId == id;
}

Ref<Products> ClientGoods::CopyProducts(const Ref<zarn::Products>& products) {
    return products ? New<zarn::Products>(products->ProductItems) : nullptr;
}

ClientOffer::ClientOffer(const Offer& offer)
    : Id(offer.Id),
      ClientOfferId(offer.ClientOfferId),
      BeginTime(offer.BeginTime),
      EndTime(offer.EndTime),
      MaxPurchaseCount(offer.MaxBuyCount) {
    for (const auto& preset : offer.SalePresetsOfferData)
        ClientGoods.push_back(std::make_shared<zarn::ClientGoods>(*preset, Id));
}

// Adds up what was bought of each limited item. One with 1 of 3 left and one with 2 of 2 left make
// 2 purchases, which exhausts an offer whose limit is 2. Endless items add nothing.
bool ClientOffer::IsSoldOutByOfferPurchaseCount() const {
    int purchases = 0;
    for (const auto& goods : ClientGoods) {
        if (!goods->EndlessPurchaseCount())
            purchases += goods->MaxPurchaseCount - goods->PurchaseCountLeft().Value();
    }
    return MaxPurchaseCount != 0 && purchases >= MaxPurchaseCount;
}

// Expired and sold-out items count alike, so a mix of both closes the offer. An offer without
// items is closed too.
bool ClientOffer::IsSoldOutByGoodsPurchaseCount(DateTime now) const {
    return std::ranges::all_of(
        ClientGoods, [now](const auto& goods) { return goods->IsExpired(now) || goods->IsSoldOut(); });
}

bool ClientOffer::HasAnyDiscount() const {
    return std::ranges::any_of(ClientGoods, [](const auto& goods) { return goods->Discount != 0; });
}

}  // namespace zarn
