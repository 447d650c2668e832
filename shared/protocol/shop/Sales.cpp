#include "shared/protocol/shop/Sales.h"

#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {

RECORD(SalePreset, SalePreset, "com.holmvik.zarn.entities", 48,
       {
           FIELD(1, CostReal),
           FIELD(2, CostType),
           FIELD(3, CostValue),
           FIELD(4, Desc),
           FIELD(5, Discount),
           FIELD(6, GiveItems),
           FIELD(7, Goods),
           FIELD(8, GroupId),
           FIELD(9, Icon),
           FIELD(11, Name),
           FIELD(12, TemplateName),
           FIELD(13, Products),
           FIELD(14, Profit),
           FIELD(15, Sku),
           FIELD(16, Visible),
           FIELD(17, Priority),
           FIELD(18, SaleId),
           FIELD(19, ProfitLevel),
           FIELD(20, YookassaName),
           TEXT("SalePreset{goods=<Goods:id>, name=<Name>, desc=<Desc>, groupId=<GroupId>, "
                "sku='<Sku>', costReal='<CostReal>', profit=<Profit>, discount=<Discount>, "
                "visible=<Visible>, costType=<CostType:id>, costValue=<CostValue>, "
                "products=<Products>, priority=<Priority>, saleId='<SaleId>', "
                "profitLevel=<ProfitLevel>, yookassaName='<YookassaName>'} <Entity>"),
       })

RECORD(SaleDaily, SalePreset, "com.holmvik.zarn.entities", 13002,
       {
           FIELD(1, CostReal),
           FIELD(2, CostType),
           FIELD(3, CostValue),
           FIELD(4, Desc),
           FIELD(5, Discount),
           FIELD(6, GiveItems),
           FIELD(7, Goods),
           FIELD(8, GroupId),
           FIELD(9, Icon),
           FIELD(10, Id),
           FIELD(11, Name),
           FIELD(12, TemplateName),
           FIELD(13, Priority),
           FIELD(14, Products),
           FIELD(15, Profit),
           FIELD(16, SaleId),
           FIELD(17, Sku),
           FIELD(18, Visible),
           FIELD(19, YookassaName),
           TEXT("SaleDaily{id=<Id>, goods=<Goods:id>, name=<Name>, desc=<Desc>, icon='<Icon>', "
                "groupId=<GroupId>, sku='<Sku>', templateName='<TemplateName>', "
                "costReal='<CostReal>', profit=<Profit>, discount=<Discount>, giveItems=<GiveItems>, "
                "visible=<Visible>, costType=<CostType>, costValue=<CostValue>, products=<Products>, "
                "priority=<Priority>, saleId='<SaleId>', yookassaName='<YookassaName>'}"),
       })

RECORD(DailyOffer, SalePreset, "com.holmvik.zarn.entities.sale", 2002,
       {
           FIELD(1, Id),
           FIELD(2, Preset),
           FIELD(3, PurchaseCount),
           FIELD(4, Sale),
           FIELD(5, OftenFreeChestUpdate),
           TEXT("DailyOffer{id=<Id>, sale=<Sale>, preset=<Preset>, purchaseCount=<PurchaseCount>, "
                "oftenFreeChestUpdate=<OftenFreeChestUpdate>}"),
       })

RECORD(Sale, Offer, "com.holmvik.zarn.entities", 1800,
       {
           FIELD(2, SaleId),
           FIELD(3, ClientSaleId),
           TEXT("Sale{saleId='<SaleId>'} <Entity>"),
       })

RECORD(SalePresetOfferData, Offer, "com.holmvik.zarn.entities", 12003,
       {
           FIELD(1, EndTime),
           FIELD(2, SalePreset),
           FIELD(3, PurchaseCountLeft),
           FIELD(4, MaxPurchaseCount),
           FIELD(5, EndlessByTime),
           TEXT("SalePresetOfferData{salePreset=<SalePreset>, endTime=<EndTime>, "
                "isEndlessByTime=<EndlessByTime>, purchaseCountLeft=<PurchaseCountLeft>, "
                "maxPurchaseCount=<MaxPurchaseCount>}"),
       })

namespace {

template <class T>
void SetIfMissing(T& value, const T& fallback) {
    if constexpr (requires { value.IsEmpty(); }) {
        if (value.IsEmpty()) value = fallback;
    } else {
        if (!value) value = fallback;
    }
}

}  // namespace

void SalePreset::init() {
    if (!Goods) return;
    const zarn::Goods& goods = *Goods;
    SetIfMissing(Name, goods.Name);
    SetIfMissing(Desc, goods.Desc);
    SetIfMissing(Icon, goods.Icon);
    SetIfMissing(GroupId, goods.GroupId);
    SetIfMissing(Sku, goods.Sku);
    SetIfMissing(TemplateName, goods.TemplateName);
    SetIfMissing(CostReal, goods.CostReal);
    SetIfMissing(Profit, goods.Profit);
    SetIfMissing(GiveItems, goods.GiveItems);
    SetIfMissing(Visible, goods.Visible);
    SetIfMissing(CostType, goods.CostType);
    SetIfMissing(CostValue, goods.CostValue);
    SetIfMissing(ProfitLevel, goods.ProfitLevel);
    SetIfMissing(YookassaName, goods.YookassaName);
}

}  // namespace zarn
