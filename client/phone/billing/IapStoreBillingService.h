/*
 * Declares the service that is at once a billing service for the app and the listener of the
 * phone's store. The overrides are private because calls reach them through the two base classes:
 * requests through the Internal hooks, answers through the On... callbacks. The listener base is
 * private too, so only this class can pass itself to the store.
 */
#pragma once
#include "client/phone/billing/HVBillingService.h"
#include "platform/device/Store.h"

namespace zarn {

/// Sells through the phone's own store. A purchase stays open there until it is consumed here.
class IapStoreBillingService final : public HVBillingService, IStoreListener {
 public:
    using HVBillingService::HVBillingService;
    // Ends a running Fetch() or Restore(), whose code after the wait uses members of this object.
    ~IapStoreBillingService() override { m_life.Cancel(); }

    HVBillingServiceProvider BillingServiceProvider() const override {
        return HVBillingServiceProvider::IapStore;
    }
    bool IsBillingAvailable() const override { return IsBillingEnabled() && m_isBillingAvailable; }

    /// Throws HVException. Whether the receipt is genuine is the server's to say.
    static HVPurchase ParseReceipt(const StoreProduct& product);

 private:
    void InitializeInternal() override;
    void FetchAdditionalSkusInternal(const Skus& skus) override;
    void InitiatePurchaseInternal(const std::string& sku, const std::string& developerPayload,
                                  const StoreParameters&) override;
    void ConsumePurchaseInternal(const HVPurchase& purchase) override;
    void RestoreTransactionsInternal() override;

    void OnStoreStarted() override;
    void OnStoreFailed(StoreStartFailure reason, const std::string& message) override;
    bool OnPurchased(const StoreProduct& product) override;
    void OnPurchaseFailed(const StoreProduct& product, StorePurchaseFailure reason,
                          const std::string& message) override;

    Task<> Fetch(Skus skus);
    Task<> Restore();
    int AddNewProducts();
    void LogLoadResult() const;

    // Follows the store's last answer: true after OnStoreStarted(), false again after
    // OnStoreFailed().
    bool m_isBillingAvailable = false;
    CancellationTokenSource m_life;
};

}  // namespace zarn
