#include "client/phone/billing/BillingDecorator.h"

#include <fmt/ranges.h>

#include "client/phone/billing/IapStoreBillingService.h"
#include "client/phone/billing/PurchaseContextStore.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {

using enum ClientEventBillingName;

std::unique_ptr<IHVBillingService> HVBillingServiceFactory::CreateService(
    std::shared_ptr<HVPackagesLoggerAdapter> logger,
    std::shared_ptr<HVBillingServiceConfiguration> configuration) const {
    logger->Info("HVBillingServiceFactory::CreateService() Creating IapStoreBillingService.");
    return std::make_unique<IapStoreBillingService>(std::move(logger), std::move(configuration));
}

BillingDecorator::BillingDecorator(std::shared_ptr<UserConfigurationDataSource> metaConfiguration,
                                   std::shared_ptr<IClientEventsService> events,
                                   std::shared_ptr<ClientPrefs> prefs,
                                   std::shared_ptr<HVBillingServiceFactory> factory,
                                   std::shared_ptr<HVBillingServiceConfiguration> configuration,
                                   std::shared_ptr<HVPackagesLoggerAdapter> logger)
    : m_metaConfiguration(std::move(metaConfiguration)),
      m_events(std::move(events)),
      m_prefs(std::move(prefs)),
      m_configuration(std::move(configuration)),
      m_logger(std::move(logger)),
      m_service(factory->CreateService(m_logger, m_configuration)) {}

void BillingDecorator::Initialize() {
    ListenToService();
    SetPurchaseAdditionalInfoStores({std::make_shared<HVPurchaseAdditionalInfoStoreLocalPrefs>(
        PURCHASE_ADDITIONAL_INFO_KEY_NAME, PP_PURCHASE_AI_STORE_PERIOD_IN_DAYS_DEFAULT,
        PP_PURCHASE_AI_STORE_MAX_ITEMS_COUNT_DEFAULT, m_logger, m_configuration)});
    SubscribeToAllDataReady([this] { InitializeBilling(); }, Cts.Token(), m_metaConfiguration);
}

void BillingDecorator::ListenToService() {
    static constexpr std::string_view kHandlerFailed = "A handler of a purchase failed";
    m_service->OnInitialized.Add(this, &BillingDecorator::ReportStart);
    m_service->OnInitializeFailed.Add(this, &BillingDecorator::ReportFailedStart);
    m_listening +=
        m_service->OnPurchaseStart.Subscribe([this] { OnPurchaseStart.RaiseGuarded(kHandlerFailed); });
    m_listening += m_service->OnPurchaseFailed.Subscribe(
        [this](HVPurchaseFailureReason reason, const std::string& error, const Text& sku) {
            OnPurchaseFailed.RaiseGuarded(kHandlerFailed, reason, error, sku);
            m_events->SendBillingEvent(PurchaseFailed, "[BillingDecorator] Purchase failed", error);
        });
    m_listening += m_service->OnAddNotConsumedPurchase.Subscribe([this](const HVPurchase& purchase) {
        m_events->SendBillingEvent(NotConsumedPurchaseAdded, "", "", ParametersOf(purchase));
        OnAddNotConsumedPurchase.RaiseGuarded(kHandlerFailed, purchase);
    });
    m_listening += m_service->OnRestoreTransactionsSucceeded.Subscribe(
        [this] { m_events->SendBillingEvent(RestoreTransactionSucceeded, "", ""); });
    m_listening += m_service->OnRestoreTransactionsFailed.Subscribe([this](const std::string& error) {
        m_events->SendBillingEvent(RestoreTransactionFailed, "[BillingDecorator] Restore transaction failed",
                                   error);
    });
    m_listening += m_service->OnNeedSaveSkuCache.Subscribe(
        [this](const std::string& cache) { m_prefs->SetKey(PrefKeysS::StoreCache, cache); });
}

void BillingDecorator::InitializeBilling() {
    const auto& configuration = m_metaConfiguration->MetaConfiguration();
    if (!configuration) return;
    Skus skus;
    for (const Text& sku : configuration->Sku) skus.push_back(sku.Str());
    if (IsInitialized()) return FetchAdditionalSkus(skus);
    if (SkuDetailsMap().IsEmpty()) LoadSkuCache(m_prefs->GetKey(PrefKeysS::StoreCache));
    m_startInitTime = TimeUtils::GetMilliTicks();
    Initialize(skus);
}

void BillingDecorator::ReportStart() {
    const std::int64_t waited = TimeUtils::GetMilliTicks() - m_startInitTime;
    HVLogger::InfoFmt("[BillingDecorator] Billing initialized. Time: {} ms", waited);
    m_events->SendBillingEvent(BillingSupported, "ok", "", {{CEParamNameI::WaitingTime, waited}});
    if (!IsDisposed()) TaskUtils::HVForgetWithCancelling(ReportInventory());
}

Task<> BillingDecorator::ReportInventory() {
    co_await EndOfFrame(Cts.Token());
    HVLogger::Info("[BillingDecorator] Inventory: " + GetInventoryString());
    m_events->SendCommonEvent(ClientEventName::StoreBillingInfo,
                              {{CEParamNameS::CurrencyCode, SelectCurrencyCodes()}});
}

Text BillingDecorator::SelectCurrencyCodes() const {
    std::vector<std::string> codes;
    for (const auto& [sku, details] : SkuDetailsMap()) {
        if (std::ranges::find(codes, details.CurrencyCode.Str()) == codes.end())
            codes.push_back(details.CurrencyCode.Str());
    }
    if (codes.empty()) return {};
    const std::string joined = fmt::format("{}", fmt::join(codes, ","));
    if (codes.size() > 1) {
        m_logger->Error(
            "BillingDecorator::TrySelectCurrencyCodeFromFirstSKUDetails selected currencyCodes contains "
            "more than one value",
            /*isExpected=*/true, {{CEParamNameS::CurrencyCode, joined}});
    }
    return joined;
}

void BillingDecorator::ReportFailedStart(HVInitializationFailureReason reason, const std::string& error) {
    HVLogger::WarningFmt("[BillingDecorator] Billing initialization failed. Reason: {}, Error: {}", reason,
                         error);
    switch (reason) {
        case HVInitializationFailureReason::NoProductsAvailable:
            return m_events->SendBillingEvent(
                QueryInventoryFailed,
                "[BillingDecorator] Billing initialization failed: Query inventory failed", error);
        case HVInitializationFailureReason::PurchasingUnavailable:
            return m_events->SendBillingEvent(
                BillingNotSupported,
                "[BillingDecorator] Billing initialization failed: Billing not supported", error);
        case HVInitializationFailureReason::Exception:
            return;
        default:
            HVLogger::Error(
                fmt::format("[BillingDecorator] Billing init failed. Reason: {}, error: {}", reason, error),
                std::string_view("Billing init failed"));
    }
}

void BillingDecorator::ConsumePurchase(HVPurchase purchase) {
    m_events->SendBillingEvent(TryConsumePurchase, "", "", ParametersOf(purchase));
    try {
        m_service->ConsumePurchase(purchase);
    } catch (const std::exception& failure) {
        m_events->SendBillingEvent(ConsumePurchaseFailed, failure.what(), "", ParametersOf(purchase));
        throw;
    }
    m_events->SendBillingEvent(ConsumePurchaseSucceeded, "", "", ParametersOf(purchase));
}

}  // namespace zarn
