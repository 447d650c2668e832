#include "shared/protocol/shop/Offers.h"

#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn {

RECORD(Offer, Offer, "com.holmvik.zarn.entities", 12001,
       {
           FIELD(1, BeginTime),
           FIELD(2, EndTime),
           FIELD(3, Presets),
           FIELD(4, Sale),
           FIELD(5, ClientSaleId),
           FIELD(6, SalePresetsWithEndTime),
           FIELD(7, Id),
           FIELD(8, WindowId),
           FIELD(9, SalePresetsOfferData),
           FIELD(11, ClientOfferId),
           FIELD(12, EndlessOffer),
           FIELD(13, MaxBuyCount),
           TEXT("Offer{id=<Id>, endTime=<EndTime>, beginTime=<BeginTime>, "
                "salePresetsOfferData=<SalePresetsOfferData>, clientOfferId='<ClientOfferId>', "
                "isEndlessOffer=<EndlessOffer>, maxBuyCount=<MaxBuyCount>}"),
       })

RECORD(OfferAmount, Shop, "com.holmvik.zarn.offers", 2003,
       {
           FIELD(1, AmountMax),
           FIELD(2, AmountMin),
           FIELD(3, LeagueId),
           TEXT("OfferAmount{leagueId=<LeagueId>, amountMin=<AmountMin>, amountMax=<AmountMax>}"),
       })

RECORD(OfferDailySet, Shop, "com.holmvik.zarn.offers", 2004,
       {
           FIELD(1, Amount),
           FIELD(2, CurrencyId),
           FIELD(3, Prob),
           FIELD(4, Type),
           FIELD(5, TypeId),
           FIELD(6, OfferAmounts),
           FIELD(7, Off),
           FIELD(8, TemplateName),
           TEXT("OfferDailySet{type=<Type:enum>, typeId=<TypeId>, offerAmounts=<OfferAmounts>, "
                "prob=<Prob>, currencyId=<CurrencyId>, off=<Off>, templateName='<TemplateName>'}"),
       })

RECORD(OfferDailySlot, Shop, "com.holmvik.zarn.offers", 2005,
       {
           FIELD(1, PurchaseCount),
           FIELD(2, Sets),
           TEXT("OfferDailySlot{purchaseCount=<PurchaseCount>, sets=<Sets>}"),
       })

RECORD(Prices, Shop, "com.holmvik.zarn.offers", 2007,
       {
           FIELD(1, CurrencyId),
           FIELD(2, Price),
           TEXT("Prices{currencyId=<CurrencyId>, price=<Price>}"),
       })

RECORD(Tid, Shop, "com.holmvik.zarn.offers", 2008,
       {
           FIELD(1, Prices),
           FIELD(2, TypeId),
           TEXT("TypeId{typeId=<TypeId>, prices=<Prices>}"),
       })

RECORD(OfferPrices, Shop, "com.holmvik.zarn.offers", 2006,
       {
           FIELD(1, Type),
           FIELD(2, Tids),
           TEXT("OfferPrices{type=<Type:enum>, tids=<Tids>}"),
       })

}  // namespace zarn
