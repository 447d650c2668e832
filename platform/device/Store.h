#pragma once
#include <string>
#include <vector>

#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(StoreProductKind, Consumable, NonConsumable, Subscription)
ENUM(StoreStartFailure, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
ENUM(StorePurchaseFailure, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
     SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

struct StoreProduct {
    std::string Id;
    StoreProductKind Kind = StoreProductKind::Consumable;
    std::string Title, Description;
    std::string PriceText;  // as the store writes it for this player
    std::string CurrencyCode;
    double Price = 0;
    bool IsAvailable = true;
    std::string TransactionId, Receipt;  // of a purchase that is not confirmed yet
};

/// What the store tells. It calls on the main thread, and never from inside a call to the store.
class IStoreListener {
 public:
    virtual ~IStoreListener() = default;
    virtual void OnStoreStarted() = 0;
    virtual void OnStoreFailed(StoreStartFailure reason, const std::string& message) = 0;
    /// Comes again after every start until the purchase is confirmed. True confirms it at once.
    virtual bool OnPurchased(const StoreProduct& product) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, StorePurchaseFailure reason,
                                  const std::string& message) = 0;
};

/// The shop of the phone, where players pay with money.
class IStore {
 public:
    virtual ~IStore() = default;

    /// The listener must stay as long as the store.
    virtual void Start(std::vector<std::string> productIds, IStoreListener& listener) = 0;
    virtual const std::vector<StoreProduct>& Products() const = 0;
    /// Asks for more products; fails with the store's message.
    virtual Task<> Fetch(std::vector<std::string> productIds) = 0;
    virtual void Buy(const std::string& productId, const std::string& payload) = 0;
    virtual void Confirm(const std::string& productId) = 0;
    /// Only some stores know it; fails with the store's message.
    virtual bool CanRestorePurchases() const = 0;
    virtual Task<> RestorePurchases() = 0;
};

}  // namespace zarn
