/*
 * Puts reports, saved prices and a delayed start around the store's billing service. Initialize
 * first subscribes to the service and then waits for the configuration; when that is ready, its
 * products go either into a first start or into a fetch of additional ones. What the service
 * raises comes back here and is turned into billing events, log lines and a saved price cache, and
 * the events of a purchase are also raised again for the shop. Consuming goes through to the
 * service with a report before and after it.
 */
#include "client/phone/billing/BillingDecorator.h"

#include <fmt/ranges.h>

#include "client/phone/ParamNames.h"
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

void BillingDecorator::Initialize() {
    // Listening comes first, so that no answer of the service finds nobody there.
    // HVBillingService, for one, does not even build the price cache while OnNeedSaveSkuCache has
    // no listener.
    ListenToService();
    SetPurchaseAdditionalInfoStores({std::make_shared<HVPurchaseAdditionalInfoStoreLocalPrefs>(
        PURCHASE_ADDITIONAL_INFO_KEY_NAME, PP_PURCHASE_AI_STORE_PERIOD_IN_DAYS_DEFAULT,
        PP_PURCHASE_AI_STORE_MAX_ITEMS_COUNT_DEFAULT, m.Logger, m.Configuration)});
    SubscribeToAllDataReady([this] { InitializeBilling(); }, Cts.Token(), m.MetaConfiguration);
}

void BillingDecorator::ListenToService() {
    // Static, so the handlers below can use it without capturing it and it is still there when
    // they run, long after this method has returned.
    static constexpr std::string_view kHandlerFailed = "A handler of a purchase failed";
    m_service->OnInitialized.Add(this, &BillingDecorator::ReportStart);
    m_service->OnInitializeFailed.Add(this, &BillingDecorator::ReportFailedStart);
    m_listening +=
        m_service->OnPurchaseStart.Subscribe([this] { OnPurchaseStart.RaiseGuarded(kHandlerFailed); });
    m_listening += m_service->OnPurchaseFailed.Subscribe(
        [this](HVPurchaseFailureReason reason, const std::string& error, const Text& sku) {
            OnPurchaseFailed.RaiseGuarded(kHandlerFailed, reason, error, sku);
            m.Events->SendBillingEvent(PurchaseFailed, "[BillingDecorator] Purchase failed", error);
        });
    m_listening += m_service->OnAddNotConsumedPurchase.Subscribe([this](const HVPurchase& purchase) {
        m.Events->SendBillingEvent(NotConsumedPurchaseAdded, "", "", ParametersOf(purchase));
        OnAddNotConsumedPurchase.RaiseGuarded(kHandlerFailed, purchase);
    });
    m_listening += m_service->OnRestoreTransactionsSucceeded.Subscribe(
        [this] { m.Events->SendBillingEvent(RestoreTransactionSucceeded, "", ""); });
    m_listening += m_service->OnRestoreTransactionsFailed.Subscribe([this](const std::string& error) {
        m.Events->SendBillingEvent(RestoreTransactionFailed, "[BillingDecorator] Restore transaction failed",
                                   error);
    });
    // The text is kept as it comes, under the same key from which InitializeBilling reads it in
    // the next run.
    m_listening += m_service->OnNeedSaveSkuCache.Subscribe(
        [this](const std::string& cache) { m.Prefs->SetKey(PrefKeysS::StoreCache, cache); });
}

void BillingDecorator::InitializeBilling() {
    const auto& configuration = m.MetaConfiguration->MetaConfiguration();
    if (!configuration) return;
    Skus skus;
    for (const Text& sku : configuration->Sku) skus.push_back(sku.Str());
    // A started service only takes further products, because HVBillingService ignores a second
    // Initialize. Otherwise the saved prices are loaded, but only into an empty map, so that they
    // do not replace details that are already there.
    if (IsInitialized()) return FetchAdditionalSkus(skus);
    if (SkuDetailsMap().IsEmpty()) LoadSkuCache(m.Prefs->GetKey(PrefKeysS::StoreCache));
    // The clock has to be read before the call, since the service may answer from within it and
    // ReportStart would then subtract an old value.
    m_startInitTime = TimeUtils::GetMilliTicks();
    Initialize(skus);
}

void BillingDecorator::ReportStart() {
    // With a start at tick 12000 and an answer at tick 12350, the reported waiting time is 350 ms.
    const std::int64_t waited = TimeUtils::GetMilliTicks() - m_startInitTime;
    HVLogger::InfoFmt("[BillingDecorator] Billing initialized. Time: {} ms", waited);
    m.Events->SendBillingEvent(BillingSupported, "ok", "", {{CEParamNameI::WaitingTime, waited}});
    if (!IsDisposed()) TaskUtils::HVForgetWithCancelling(ReportInventory());
}

Task<> BillingDecorator::ReportInventory() {
    // Waiting for the end of the frame keeps the long inventory text out of the handler of
    // OnInitialized. The token lets the wait be given up.
    co_await EndOfFrame(Cts.Token());
    HVLogger::Info("[BillingDecorator] Inventory: " + GetInventoryString());
    m.Events->SendCommonEvent(ClientEventName::StoreBillingInfo,
                              {{CEParamNameS::CurrencyCode, SelectCurrencyCodes()}});
}

// Collects each currency once, in the order in which the products are met: EUR, USD, EUR gives
// "EUR,USD". Without products the text is empty. More than one currency is logged as an expected
// error, but the joined text is returned all the same.
Text BillingDecorator::SelectCurrencyCodes() const {
    std::vector<std::string> codes;
    for (const auto& [sku, details] : SkuDetailsMap()) {
        if (std::ranges::find(codes, details.CurrencyCode.Str()) == codes.end())
            codes.push_back(details.CurrencyCode.Str());
    }
    if (codes.empty()) return {};
    const std::string joined = fmt::format("{}", fmt::join(codes, ","));
    if (codes.size() > 1) {
        m.Logger->Error(
            "BillingDecorator::TrySelectCurrencyCodeFromFirstSKUDetails selected currencyCodes contains "
            "more than one value",
            /*isExpected=*/true, {{CEParamNameS::CurrencyCode, joined}});
    }
    return joined;
}

void BillingDecorator::ReportFailedStart(HVInitializationFailureReason reason, const std::string& error) {
    HVLogger::WarningFmt("[BillingDecorator] Billing initialization failed. Reason: {}, Error: {}", reason,
                         error);
    // Two reasons have a billing event of their own. Exception sends none, as the warning above
    // tells of it and HVBillingService has already logged the exception. A reason without a case
    // here is logged as an error.
    switch (reason) {
        case HVInitializationFailureReason::NoProductsAvailable:
            return m.Events->SendBillingEvent(
                QueryInventoryFailed,
                "[BillingDecorator] Billing initialization failed: Query inventory failed", error);
        case HVInitializationFailureReason::PurchasingUnavailable:
            return m.Events->SendBillingEvent(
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

// The attempt is reported before the service is asked. If the service throws, the failure is
// reported and the same exception goes on to the caller, so the report of success is reached only
// when the call has returned normally.
void BillingDecorator::ConsumePurchase(HVPurchase purchase) {
    m.Events->SendBillingEvent(TryConsumePurchase, "", "", ParametersOf(purchase));
    try {
        m_service->ConsumePurchase(purchase);
    } catch (const std::exception& failure) {
        m.Events->SendBillingEvent(ConsumePurchaseFailed, failure.what(), "", ParametersOf(purchase));
        throw;
    }
    m.Events->SendBillingEvent(ConsumePurchaseSucceeded, "", "", ParametersOf(purchase));
}

}  // namespace zarn
