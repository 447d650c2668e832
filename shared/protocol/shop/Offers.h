#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct Sale;
struct SalePreset;
struct SalePresetOfferData;
enum class ProductItemTypeEnum : int;

// How the servers' rules call the kinds of offers, and what brings one up. No record carries them.
ENUM(OfferTypeEnum, BaseOffer = 1, ModifyingOffer = 2, DailyOffer = 3)
ENUM(OfferTriggerEnum, ENTER_TO_META = 1, SPEND_HARD_CURRENCY = 2, GET_HARD_CURRENCY = 3, BUY_OFFER = 4,
     SHOW_SALE = 5, SPEND_CURRENCY = 6, GET_CURRENCY = 7, SHOW_OFFER = 9, QUEST_FINISHED = 10,
     SPEND_REAL = 11)

/// Sales that a player can buy for a time.
struct Offer : IObject {
    RECORD_CLASS(Offer)
    int Id{};
    DateTime BeginTime;
    DateTime EndTime;
    bool EndlessOffer{};
    int MaxBuyCount{};  // of all its sales together; 0 for no limit
    List<Ref<SalePresetOfferData>> SalePresetsOfferData;

    // How the client shows it
    Text ClientOfferId;
    Text ClientSaleId;
    Text WindowId;
    Ref<zarn::Sale> Sale;

    // Its sales in older forms
    List<Ref<SalePreset>> Presets;
    Map<Ref<SalePreset>, DateTime> SalePresetsWithEndTime;
};

// Out of these tables the server makes the offers of a day.

struct OfferAmount : IObject {
    RECORD_CLASS(OfferAmount)
    int LeagueId{};
    int AmountMin{};
    int AmountMax{};
};

/// Something that can stand in a slot.
struct OfferDailySet : IObject {
    RECORD_CLASS(OfferDailySet)
    ProductItemTypeEnum Type{};
    int TypeId{};
    int Amount{};
    List<Ref<OfferAmount>> OfferAmounts;  // by league
    int Prob{};
    bool Off{};
    int CurrencyId{};
    Text TemplateName;
};

struct OfferDailySlot : IObject {
    RECORD_CLASS(OfferDailySlot)
    int PurchaseCount{};
    List<Ref<OfferDailySet>> Sets;
};

struct Prices : IObject {
    RECORD_CLASS(Prices)
    int CurrencyId{};
    double Price{};
};

/// What one thing costs in each currency.
struct Tid : IObject {
    RECORD_CLASS(Tid)
    int TypeId{};
    List<Ref<zarn::Prices>> Prices;
};

/// What all things of one kind cost.
struct OfferPrices : IObject {
    RECORD_CLASS(OfferPrices)
    ProductItemTypeEnum Type{};
    List<Ref<Tid>> Tids;
};

}  // namespace zarn
