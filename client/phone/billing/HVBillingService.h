/*
 * Keeps the state that the store services share and splits the work between a public interface and
 * hooks that a store overrides. Requests come in through the public methods, and the
 * store-specific part sits in the protected virtual functions ending in Internal, which do nothing
 * by default. A store reports back through the protected On...Internal functions and fills
 * m_skuDetails itself. The two small services at the end leave those hooks empty and differ in the
 * provider, availability and active store they give.
 */
#pragma once
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/phone/ParamNames.h"
#include "client/phone/billing/BillingService.h"
#include "core/tasks/Period.h"
#include "platform/tasks/Task.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

/// What all stores have in common: the products, the unfinished purchases, and the wait for an answer.
class HVBillingService : public IHVBillingService {
 public:
    // Both pointers have to be set, because they are const members and are used without a null
    // check for as long as the service lives.
    HVBillingService(std::shared_ptr<HVPackagesLoggerAdapter> logger,
                     std::shared_ptr<HVBillingServiceConfiguration> configuration)
        : m_logger(std::move(logger)), m_configuration(std::move(configuration)) {}

    bool IsInitialized() const override { return m_isInitialized; }
    HVBillingStore ActiveStore() const override;
    void SetExtendedLogs(bool isOn) override { m_isExtendedLogs = isOn; }

    // Gives the live map, not a copy. A store that starts with products clears and refills it, so
    // do not keep references to its entries across such calls.
    const Products& SkuDetailsMap() const override { return m_skuDetails; }
    const HVSkuDetails* GetSkuDetails(const std::string& sku) const override;
    void SetAlternativeSku(std::map<std::string, std::string> alternatives) override {
        m_alternativeSku = std::move(alternatives);
    }
    void LoadSkuCache(std::string_view serializedSkuCache) override;
    void Initialize(const Skus& skus) override;
    void FetchAdditionalSkus(const Skus& skus) override;

    void InitiatePurchase(const std::string& sku, const std::string& developerPayload,
                          const PurchaseContext& additionalInfo,
                          const StoreParameters& storeCustomParameters) override;
    // Returns a copy, so a caller can go through the result and consume purchases without the loop
    // depending on the member.
    std::vector<HVPurchase> PeekNotConsumedPurchases() const override { return m_notConsumedPurchases; }
    void ConsumePurchase(HVPurchase purchase) override;
    void SetBillingResponseTimeout(int milliseconds) override { m_billingResponseTimeout = milliseconds; }
    void SetPurchaseAdditionalInfoStores(ContextStores stores) override;
    std::optional<PurchaseContext> GetPurchaseAdditionalInfo(const std::string& sku) const override;

    // Asks the configuration alone. The store may still be unable to restore, which
    // IapStoreBillingService checks for itself in RestoreTransactionsInternal().
    bool IsRestoreTransactionsAvailable() const override {
        return m_configuration->IsRestoreTransactionsAvailable();
    }
    void RestoreTransactions() override;

    std::string GetInventoryString() const override;
    ParamsPairList GetInfoValidateSku() const override;

 protected:
    // What a store does; it answers later, through the functions below these.
    virtual void InitializeInternal() {}
    virtual void FetchAdditionalSkusInternal(const Skus&) {}
    virtual void InitiatePurchaseInternal(const std::string& /*sku*/, const std::string& /*developerPayload*/,
                                          const StoreParameters&) {}
    virtual void ConsumePurchaseInternal(const HVPurchase&) {}
    virtual void RestoreTransactionsInternal() {}

    // Call this after m_skuDetails is filled, as IapStoreBillingService does, so that the products
    // are in place when the service counts as initialized.
    void OnInitializedInternal();
    void OnInitializeFailedInternal(HVInitializationFailureReason reason, const std::string& error);
    void OnAddNotConsumedPurchaseInternal(HVPurchase purchase);
    void OnPurchaseFailedInternal(HVPurchaseFailureReason reason, const std::string& error, const Text& sku);

    bool IsBillingEnabled() const { return m_configuration->IsBillingEnabled(); }
    void SaveSkuCache();
    void RemoveInvalidSkuDetails();
    // The switch spares the logger call, not the building of the arguments: callers create the
    // message and the parameters even with extended logs off.
    void AddExtendedLog(const LogText& message, const ParamsPairList& parameters = {}) const {
        if (m_isExtendedLogs) m_logger->Info(message, parameters);
    }

    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    Products m_skuDetails{Present};
    // IapStoreBillingService hands this list to the store at start and later walks it to find what
    // is missing, so an id left out here is not reported as missing.
    Skus m_skuList;  // all that the store was asked for

 private:
    Skus AddToSkuList(const Skus& skus);
    bool HasCache() const;
    bool EndInitialization();
    bool IsNotConsumed(const HVPurchase& purchase) const;
    Task<> StartPurchaseWaiter();
    void OnPauseChanged(bool isPaused);

    const std::shared_ptr<HVBillingServiceConfiguration> m_configuration;
    std::vector<HVPurchase> m_notConsumedPurchases;
    std::map<std::string, std::string> m_alternativeSku;
    ContextStores m_additionalInfoStores;
    // In milliseconds, and in force until SetBillingResponseTimeout() replaces it.
    int m_billingResponseTimeout = ClientConfigurationStatic::BILLING_RESPONSE_TIMEOUT;
    Period m_purchaseWaiter;
    Subscription m_pauses;
    bool m_isInitialized = false, m_isInitializationProcessing = false;
    bool m_purchaseStarted = false;  // and the store has not answered, however late it is
    bool m_isExtendedLogs = false;
};

/// For a build without a store: nothing can be bought.
class HVEmptyBillingService final : public HVBillingService {
 public:
    using HVBillingService::HVBillingService;
    HVBillingServiceProvider BillingServiceProvider() const override {
        return HVBillingServiceProvider::EmptyBillingService;
    }
    // Fixed, whatever the configuration says, while IapStoreBillingService combines the setting
    // with the store's own answer.
    bool IsBillingAvailable() const override { return false; }
};

/// For a build for that store, where nothing is sold.
class HuaweiBillingService final : public HVBillingService {
 public:
    using HVBillingService::HVBillingService;
    HVBillingServiceProvider BillingServiceProvider() const override {
        return HVBillingServiceProvider::HuaweiBillingService;
    }
    bool IsBillingAvailable() const override { return false; }
    HVBillingStore ActiveStore() const override { return HVBillingStore::AppGalleryStore; }
};

/// The parameters that name a purchase in logs and events.
inline ParamsPairList ParametersOf(const HVPurchase& purchase) {
    // Holds just the two identifiers, which keeps the receipt's payload and signature out of the
    // log entries built from it.
    return {{CEParamNameS::TransactionId, purchase.TransactionId}, {CEParamNameS::Sku, purchase.Sku}};
}

}  // namespace zarn
