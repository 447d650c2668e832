/*
 * Declares the billing that the client's code talks to, and the factory that makes the store's
 * service behind it. Queries and most commands go straight to the owned service, so no second copy
 * of products or purchases has to be kept in step. Only the start, the consuming of a purchase and
 * the handling of the service's events have code of their own. The Initialize without arguments
 * has to come first; it subscribes, waits for the configuration and then calls the overload that
 * takes products.
 */
#pragma once
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/phone/billing/BillingService.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/Disposable.h"

namespace zarn {

/// Chooses the store that the client sells through.
class HVBillingServiceFactory {
 public:
    std::unique_ptr<IHVBillingService> CreateService(
        std::shared_ptr<HVPackagesLoggerAdapter> logger,
        std::shared_ptr<HVBillingServiceConfiguration> configuration) const;
};

/// The billing of the client. It starts the store when the server has named the products, keeps their prices
/// for the next run, and reports how purchases go. Of its own events it raises only the three of a purchase.
class BillingDecorator : public IHVBillingService, public IInitializable, public DisposableWithCts {
 public:
    using Interfaces = Types<IHVBillingService>;
    // Names the saved contexts in the phone's preferences. With another name, contexts saved by an
    // earlier run would no longer be found for purchases that are still open.
    static constexpr const char* PURCHASE_ADDITIONAL_INFO_KEY_NAME = "PurchaseAdditionalInfo";
    // A context is already too old when its age reaches this many days exactly.
    static constexpr int PP_PURCHASE_AI_STORE_PERIOD_IN_DAYS_DEFAULT = 7;
    // Beyond this number the oldest contexts give way to the newest.
    static constexpr int PP_PURCHASE_AI_STORE_MAX_ITEMS_COUNT_DEFAULT = 50;

    // Gathers what the constructor takes, so the members can be filled by name and not by
    // position. The pointers are shared with other users.
    struct Needs {
        std::shared_ptr<UserConfigurationDataSource> MetaConfiguration;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<ClientPrefs> Prefs;
        std::shared_ptr<HVBillingServiceFactory> Factory;
        std::shared_ptr<HVBillingServiceConfiguration> Configuration;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
    };

    // The factory and its arguments are read from m, not from the parameter, which has been moved
    // from by then. This works because m is declared above m_service; members are built in the
    // order of their declaration.
    explicit BillingDecorator(Needs needs)
        : m(std::move(needs)), m_service(m.Factory->CreateService(m.Logger, m.Configuration)) {}
    // Does not start the store itself. That is left to the overload with products, once they are
    // known.
    void Initialize() override;
    void ConsumePurchase(HVPurchase purchase) override;

    HVBillingServiceProvider BillingServiceProvider() const override {
        return m_service->BillingServiceProvider();
    }
    bool IsInitialized() const override { return m_service->IsInitialized(); }
    bool IsBillingAvailable() const override { return m_service->IsBillingAvailable(); }
    HVBillingStore ActiveStore() const override { return m_service->ActiveStore(); }
    void SetExtendedLogs(bool isOn) override { m_service->SetExtendedLogs(isOn); }
    const Products& SkuDetailsMap() const override { return m_service->SkuDetailsMap(); }
    const HVSkuDetails* GetSkuDetails(const std::string& sku) const override {
        return m_service->GetSkuDetails(sku);
    }
    void SetAlternativeSku(std::map<std::string, std::string> alternatives) override {
        m_service->SetAlternativeSku(std::move(alternatives));
    }
    // Expects the text that OnNeedSaveSkuCache gave out earlier.
    void LoadSkuCache(std::string_view text) override { m_service->LoadSkuCache(text); }
    void Initialize(const Skus& skus) override { m_service->Initialize(skus); }
    void FetchAdditionalSkus(const Skus& skus) override { m_service->FetchAdditionalSkus(skus); }
    void InitiatePurchase(const std::string& sku, const std::string& developerPayload,
                          const PurchaseContext& additionalInfo, const StoreParameters& parameters) override {
        m_service->InitiatePurchase(sku, developerPayload, additionalInfo, parameters);
    }
    std::vector<HVPurchase> PeekNotConsumedPurchases() const override {
        return m_service->PeekNotConsumedPurchases();
    }
    void SetBillingResponseTimeout(int milliseconds) override {
        m_service->SetBillingResponseTimeout(milliseconds);
    }
    void SetPurchaseAdditionalInfoStores(ContextStores stores) override {
        m_service->SetPurchaseAdditionalInfoStores(std::move(stores));
    }
    std::optional<PurchaseContext> GetPurchaseAdditionalInfo(const std::string& sku) const override {
        return m_service->GetPurchaseAdditionalInfo(sku);
    }
    bool IsRestoreTransactionsAvailable() const override {
        return m_service->IsRestoreTransactionsAvailable();
    }
    void RestoreTransactions() override { m_service->RestoreTransactions(); }
    std::string GetInventoryString() const override { return m_service->GetInventoryString(); }
    ParamsPairList GetInfoValidateSku() const override { return m_service->GetInfoValidateSku(); }

 private:
    void ListenToService();
    void InitializeBilling();
    void ReportStart();
    void ReportFailedStart(HVInitializationFailureReason reason, const std::string& error);
    Task<> ReportInventory();
    Text SelectCurrencyCodes() const;

    const Needs m;
    // Set once in the constructor and const, so the forwarding methods use it without a test for
    // null.
    const std::unique_ptr<IHVBillingService> m_service;
    // Declared below the service and therefore destroyed before it, so the subscriptions are let
    // go while the service still exists.
    CompositeDisposable m_listening;
    // In milliseconds, and written just before the store is started; it has no meaning for
    // ReportStart before that.
    std::int64_t m_startInitTime = 0;
};

}  // namespace zarn
