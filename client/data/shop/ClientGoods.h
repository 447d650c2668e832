#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/reactive/ReactiveProperty.h"
#include "shared/wire/records/Record.h"

namespace zarn {

struct Currency;
struct DailyOffer;
struct Goods;
struct Offer;
struct Products;
struct SaleDaily;
struct SalePreset;
struct SalePresetOfferData;

ENUM(ClientGoodsType, Undefined, CommonGood, DailyOffer, SalePreset)

/// Something to buy, whichever of the three records it came from. Only the purchases that are left change.
class ClientGoods {
 public:
    static constexpr int kEndless = -1, kNoOffer = -1;

    explicit ClientGoods(const Ref<Goods>& goods);
    explicit ClientGoods(const DailyOffer& dailyOffer);
    ClientGoods(const SalePresetOfferData& salePresetOfferData, int offerId);

    zarn::ClientGoodsType ClientGoodsType{};
    Ref<Entity> BaseEntity;  // the goods or the preset
    Ref<zarn::SaleDaily> SaleDaily;
    int OfferId = kNoOffer;

    Ref<zarn::Products> Products;   // a list of its own
    int Name = 0, Description = 0;  // of localized texts
    Text Icon, TemplateName;
    int Profit = 0, Order = 0;
    std::int8_t VisibleInShop = 0;

    Ref<Currency> CostType;
    int CostValue = 0, Discount = 0;
    Text RealCostValue, Sku;

    // Only for presets.
    int OldCostValue = 0;
    Text RealOldCostValue, OldSku;
    DateTime EndData;
    bool EndlessByTime = false;
    int MaxPurchaseCount = 0;

    Ref<zarn::SalePreset> SalePreset() const;
    /// "SalePreset.Id=7"
    std::string Identifier() const;

    IReadOnlyReactiveProperty<int>& PurchaseCountLeft() const { return m_purchaseCountLeft; }
    bool IsSoldOut() const { return m_purchaseCountLeft.Value() == 0; }
    bool EndlessPurchaseCount() const { return m_purchaseCountLeft.Value() == kEndless; }
    /// Throws HVException where it is sold out.
    void DecreasePurchasesIfFinite();

    /// What is no preset has no end, and always counts as expired.
    bool IsExpired(DateTime timeNow) const { return timeNow >= EndData && !EndlessByTime; }
    /// Whether it gives nothing but that card or scroll.
    bool NeedUpdate(int id) const;

    static Ref<zarn::Products> CopyProducts(const Ref<zarn::Products>& products);

 private:
    void TakeTerms(const auto& source);

    ReactiveProperty<int> m_purchaseCountLeft{kEndless};
};

class ClientOffer {
 public:
    explicit ClientOffer(const Offer& offer);

    int Id;
    Text ClientOfferId;
    DateTime BeginTime, EndTime;
    std::vector<std::shared_ptr<zarn::ClientGoods>> ClientGoods;
    int MaxPurchaseCount;  // of all its goods together; 0 is no limit

    /// Whether it is still to be shown.
    bool NeedToSpawn(DateTime now) const { return !IsExpired(EndTime, now) && PurchasingEnabled(now); }
    static bool IsExpired(DateTime end, DateTime now) { return now >= end; }
    bool PurchasingEnabled(DateTime now) const {
        return !IsSoldOutByOfferPurchaseCount() && !IsSoldOutByGoodsPurchaseCount(now);
    }
    bool IsSoldOutByOfferPurchaseCount() const;
    bool IsSoldOutByGoodsPurchaseCount(DateTime now) const;
    bool HasAnyDiscount() const;
};

}  // namespace zarn
