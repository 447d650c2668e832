#pragma once
#include <map>
#include <optional>
#include <string>

#include "core/logging/PackagesLogger.h"
#include "platform/values/Containers.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(HVBillingGameStore, GooglePlay, AppleAppStore, MacAppStore, AppGalleryStore)
ENUM(HVBillingItemType, Consumable, NonConsumable, Subscription)
ENUM(HVBillingStore, AppStore, GooglePlayStore, Xsolla = 3, AppGalleryStore, Unknown)
ENUM(HVBillingServiceProvider, IapStore, HuaweiBillingService, EmptyBillingService)
ENUM(HVInitializationFailureReason, Exception, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
/// Up to DuplicateTransaction they are the store's own, number for number.
ENUM(HVPurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
     SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Exception, Timeout, Unknown)
ENUM(HVPurchaseAdditionalInfoSource, LocalPrefs, ICloudKeyValue)

/// A product of the store, with its price for this player.
struct HVSkuDetails {
    Text Sku;
    HVBillingItemType ItemType{};
    Text Title, Description;
    Text Price;            // as it is shown, with the currency's sign
    float PriceValue = 0;  // may have been repaired
    Text CurrencyCode;
    Text OriginalPrice;
    float OriginalPriceValue = 0;

    bool IsValid() const { return !OriginalPrice.IsEmpty() && PriceValue != 0; }
    /// The number for a price label.
    std::string GetPriceValueForStore() const;
    /// "1.234,56 €" gives "1234.56"; empty without digits. What follows the first 20 characters is dropped.
    static std::string ParseOriginalPrice(std::string_view price);
    /// Some stores send no number, or cents for euros; the text is right.
    void CheckPricesAfterReceiveFromStore(const HVPackagesLoggerAdapter& logger);
    std::string ToString() const;

    void XmlParts(auto& xml) {
        xml.Element("Sku", Sku);
        xml.Element("ItemType", ItemType);
        xml.Element("Title", Title);
        xml.Element("Description", Description);
        xml.Element("Price", Price);
        xml.Element("PriceValue", PriceValue);
        xml.Element("CurrencyCode", CurrencyCode);
        xml.Element("OriginalPrice", OriginalPrice);
        xml.Element("OriginalPriceValue", OriginalPriceValue);
    }
};

/// The prices of the last run, shown until the store has answered.
struct HVStoreCache {
    static constexpr const char* XmlName = "HVStoreCache";
    List<HVSkuDetails> Skus{Present};

    void XmlParts(auto& xml) { xml.Items("Skus", "HVSkuDetails", Skus); }
};

/// What the shop has to remember of a purchase until the store delivers it.
using PurchaseContext = std::map<std::string, std::string>;

/// What the store has delivered.
struct HVPurchase {
    /// Makes a transaction id up where the store gives none.
    HVPurchase(std::string transactionId, Text orderId, std::string sku, HVBillingGameStore gameStore,
               std::string payload, Text signature);

    std::string TransactionId;
    Text OrderId;
    std::string Sku;
    HVBillingGameStore GameStore;
    std::string Payload;  // the receipt, which the server checks
    Text Signature;
    HVPurchaseAdditionalInfoSource AdditionalInfoSource{};
    std::optional<PurchaseContext> AdditionalInfo;

    std::string ToString() const { return fmt::format("{{TransactionId: {}, Sku: {}}}", TransactionId, Sku); }
};

struct HVPurchaseInfo {
    HVPurchase Purchase;
    HVSkuDetails SkuDetails;

    const std::string& TransactionId() const { return Purchase.TransactionId; }
    std::string ToString() const {
        return fmt::format("PurchaseInfo{{transactionId={}, purchase={}}}", TransactionId(),
                           Purchase.ToString());
    }
};

}  // namespace zarn
