#pragma once
#include "shared/wire/records/Record.h"

// Goods that are sold on other terms than usual.

namespace zarn {

struct Currency;
struct Goods;
struct Products;

/// What all sales have in common. It is a part of a record: hold the record, not this.
struct ISale {
    Ref<zarn::Goods> Goods;        // that it is made of
    Ref<zarn::Products> Products;  // what the buyer gets
    Map<Ref<Entity>, int> GiveItems;
    Text SaleId;
    int Priority{};

    // The price
    Ref<Currency> CostType;
    int CostValue{};
    int Discount{};
    Text Sku;           // the product's id in the phone's store
    Text YookassaName;  // and with the payment provider of that name
    Text CostReal;      // shown where the store tells no price

    // In the shop
    int GroupId{};
    std::int8_t Visible{};
    int Profit{};
    int Name{};  // id of a text, like Desc
    int Desc{};
    Text Icon;
    Text TemplateName;  // of the view

    /// Whether it is sold for real money.
    bool Real() const { return !Sku.IsEmpty(); }
};

/// A sale out of the rule tables. It states where it differs from its goods.
struct SalePreset : Entity, ISale {
    RECORD_CLASS(SalePreset)
    int ProfitLevel{};

    /// Takes what is not set from the goods; 0 and empty count as not set.
    void init();
};

/// A sale that a player is offered for a day.
struct SaleDaily : IObject, ISale {
    RECORD_CLASS(SaleDaily)
    int Id{};
};

struct DailyOffer : IObject {
    RECORD_CLASS(DailyOffer)
    int Id{};
    Ref<SaleDaily> Sale;
    Ref<SalePreset> Preset;
    int PurchaseCount{};  // how often it can still be bought; -1 for always
    bool OftenFreeChestUpdate{};
};

/// The event to which offers belong.
struct Sale : Entity {
    RECORD_CLASS(Sale)
    Text SaleId;
    Text ClientSaleId;
};

/// A sale within an offer.
struct SalePresetOfferData : IObject {
    RECORD_CLASS(SalePresetOfferData)
    Ref<zarn::SalePreset> SalePreset;
    DateTime EndTime;
    bool EndlessByTime{};
    int PurchaseCountLeft = 1;  // -1 for always
    int MaxPurchaseCount{};
};

}  // namespace zarn
