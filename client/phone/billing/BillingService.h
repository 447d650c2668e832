#pragma once
#include <memory>
#include <vector>

#include "client/phone/billing/StoreRecords.h"
#include "platform/reactive/Event.h"

namespace zarn {

class HVPurchaseAdditionalInfoStore;

/// The phone's store, as the shop sees it. A purchase goes like this:
///
/// `InitiatePurchase` opens the store's window. Later comes `OnPurchaseFailed` or `OnAddNotConsumedPurchase`;
/// the second may still follow a Timeout, and also comes unasked for what an earlier run left unfinished. The
/// shop reports the purchase to the server, and calls `ConsumePurchase` once the server has decided. Until
/// then it stays among `PeekNotConsumedPurchases`, and the store delivers it again at every start.
class IHVBillingService {
 public:
    using Skus = std::vector<std::string>;
    using Products = Map<std::string, HVSkuDetails>;
    using StoreParameters = std::map<std::string, std::string>;
    using ContextStores = std::vector<std::shared_ptr<HVPurchaseAdditionalInfoStore>>;

    virtual ~IHVBillingService() = default;

    Event<> OnInitialized, OnPurchaseStart, OnRestoreTransactionsSucceeded;
    Event<HVInitializationFailureReason, const std::string&> OnInitializeFailed;
    Event<const HVPurchase&> OnAddNotConsumedPurchase;
    /// With the error and the product, which is absent for a Timeout.
    Event<HVPurchaseFailureReason, const std::string&, const Text&> OnPurchaseFailed;
    Event<const std::string&> OnRestoreTransactionsFailed, OnNeedSaveSkuCache;

    virtual HVBillingServiceProvider BillingServiceProvider() const = 0;
    virtual bool IsInitialized() const = 0;
    virtual bool IsBillingAvailable() const = 0;
    virtual HVBillingStore ActiveStore() const = 0;
    virtual void SetExtendedLogs(bool isOn) = 0;

    virtual const Products& SkuDetailsMap() const = 0;
    /// Null for an unknown product. Good until the store next answers.
    virtual const HVSkuDetails* GetSkuDetails(const std::string& sku) const = 0;
    /// GetSkuDetails gives the details of the second product for the first.
    virtual void SetAlternativeSku(std::map<std::string, std::string> alternatives) = 0;
    virtual void LoadSkuCache(std::string_view serializedSkuCache) = 0;
    virtual void Initialize(const Skus& skus) = 0;
    virtual void FetchAdditionalSkus(const Skus& skus) = 0;

    /// Throws HVException where it cannot begin.
    virtual void InitiatePurchase(const std::string& sku, const std::string& developerPayload,
                                  const PurchaseContext& additionalInfo,
                                  const StoreParameters& storeCustomParameters) = 0;
    virtual std::vector<HVPurchase> PeekNotConsumedPurchases() const = 0;
    virtual void ConsumePurchase(HVPurchase purchase) = 0;
    /// Below 1 there is no limit.
    virtual void SetBillingResponseTimeout(int milliseconds) = 0;
    virtual void SetPurchaseAdditionalInfoStores(ContextStores stores) = 0;
    virtual std::optional<PurchaseContext> GetPurchaseAdditionalInfo(const std::string& sku) const = 0;

    virtual bool IsRestoreTransactionsAvailable() const = 0;
    virtual void RestoreTransactions() = 0;

    virtual std::string GetInventoryString() const = 0;
    virtual ParamsPairList GetInfoValidateSku() const = 0;
};

class HVBillingServiceConfiguration {
 public:
    virtual ~HVBillingServiceConfiguration() = default;
    virtual bool IsBillingEnabled() const;
    virtual bool IsRestoreTransactionsAvailable() const;
    virtual DateTime ServerDateTimeNow() const;
};

}  // namespace zarn
