/*
 * The part of billing that does not depend on how a store is reached. It keeps the products, their
 * details, the open purchases and the flags of a running start or purchase, and hands the work on
 * to calls such as InitializeInternal and InitiatePurchaseInternal. The answers come back through
 * OnInitializedInternal, OnPurchaseFailedInternal and their like, which bring the state up to date
 * before they raise the public events. Purchases and additional products are accepted only after a
 * start that succeeded.
 */
#include "client/phone/billing/HVBillingService.h"

#include <fmt/ranges.h>

#include "client/phone/ParamNames.h"
#include "client/phone/billing/PurchaseContextStore.h"
#include "core/app/ApplicationUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "core/xml/XmlUtils.h"
#include "platform/device/Application.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

// The editor is ruled out first, so billing stays off there even when it runs as one of the two
// phone platforms.
bool HVBillingServiceConfiguration::IsBillingEnabled() const {
    return !ApplicationUtils::IsEditor() && (ApplicationUtils::IsIOS() || ApplicationUtils::IsAndroid());
}

bool HVBillingServiceConfiguration::IsRestoreTransactionsAvailable() const {
    return ApplicationUtils::IsNativeIOS();
}

DateTime HVBillingServiceConfiguration::ServerDateTimeNow() const { return TimeUtils::ServerDateTimeNow(); }

HVBillingStore HVBillingService::ActiveStore() const {
    if (ApplicationUtils::IsNativeIOS()) return HVBillingStore::AppStore;
    return ApplicationUtils::IsNativeAndroid() ? HVBillingStore::GooglePlayStore : HVBillingStore::Unknown;
}

// A call that is ignored leaves a warning but raises no event, so the caller must not wait for
// one. After a failed start both flags are down, and another call begins from the front.
void HVBillingService::Initialize(const Skus& skus) {
    const auto ignore = [this](std::string_view why) {
        m_logger->Warning(
            fmt::format("HVBillingService::Initialize() Billing initialization ignored: {}", why));
    };
    if (!IsBillingEnabled()) return ignore("Billing not enabled.");
    if (m_isInitialized) return ignore("Billing already initialized.");
    if (m_isInitializationProcessing) return ignore("Billing already in initialization process.");

    // Raised before the store is asked, because EndInitialization takes an answer only while it is
    // up and the answer may come from within the call.
    m_isInitializationProcessing = true;
    try {
        // A new attempt starts with empty lists, and the store delivers unfinished purchases
        // again. The details are not cleared, so prices from the cache can still be shown.
        m_skuList.clear();
        m_notConsumedPurchases.clear();
        m_logger->Info(
            fmt::format("HVBillingService::Initialize() Products: {}", fmt::join(AddToSkuList(skus), ", ")));
        InitializeInternal();
    } catch (const std::exception& failure) {
        m_logger->Exception(std::current_exception());
        // Takes the same way as a failure told by the store. If the store has already reported the
        // end of this start, the flag is down and no second event is raised.
        OnInitializeFailedInternal(HVInitializationFailureReason::Exception, failure.what());
    }
}

/// Gives those that are new.
HVBillingService::Skus HVBillingService::AddToSkuList(const Skus& skus) {
    // New products are added at the end, so everything from the old count onwards is the answer.
    // With a and b known, the list b, c, c adds c once and gives back only c.
    const std::ptrdiff_t known = std::ssize(m_skuList);
    for (const std::string& sku : skus) {
        if (std::ranges::find(m_skuList, sku) == m_skuList.end()) m_skuList.push_back(sku);
    }
    return {m_skuList.begin() + known, m_skuList.end()};
}

bool HVBillingService::EndInitialization() {
    // Lowers the flag and gives its old value, so of several answers to one start only the first
    // is taken. Both a success and a failure pass through here.
    if (std::exchange(m_isInitializationProcessing, false)) return true;
    m_logger->Warning("HVBillingService: The store tells of a start that nobody waits for.");
    return false;
}

void HVBillingService::OnInitializedInternal() {
    if (!EndInitialization()) return;
    m_pauses = Application::Current().PauseChanged.Subscribe(this, &HVBillingService::OnPauseChanged);
    m_logger->Info("HVBillingService::OnInitializedInternal() The store has started.");
    // Set before OnInitialized is raised, so that a handler can already buy or fetch products.
    m_isInitialized = true;
    SaveSkuCache();
    OnInitialized.Raise();
}

void HVBillingService::OnInitializeFailedInternal(HVInitializationFailureReason reason,
                                                  const std::string& error) {
    if (!EndInitialization()) return;
    m_logger->Warning("HVBillingService::OnInitializeFailedInternal() The store has not started.",
                      {{CEParamNameS::Error, reason}, {CEParamNameS::ErrorMessage, error}});
    OnInitializeFailed.Raise(reason, error);
}

void HVBillingService::FetchAdditionalSkus(const Skus& skus) {
    if (!m_isInitialized) {
        return m_logger->Error(
            "HVBillingService::FetchAdditionalSkus() Fetch additional sku is available only after "
            "initialization.");
    }
    if (skus.empty())
        return m_logger->Error("HVBillingService::FetchAdditionalSkus() Incorrect sku list for fetch.");
    // Only products not asked for before go to the store. If all are known, the call ends without
    // a request.
    const Skus added = AddToSkuList(skus);
    if (added.empty()) return m_logger->Info("HVBillingService::FetchAdditionalSkus() Nothing to fetch.");
    m_logger->Info("HVBillingService::FetchAdditionalSkus()", {{CEParamNameI::Count, added.size()}});
    FetchAdditionalSkusInternal(added);
}

// An alternative is looked up once and not followed further. With "a" mapped to "b", asking for
// "a" gives the details of "b", and if "b" is unknown there is no way back to those of "a".
const HVSkuDetails* HVBillingService::GetSkuDetails(const std::string& sku) const {
    if (sku.empty()) return nullptr;
    const auto alternative = m_alternativeSku.find(sku);
    return m_skuDetails.Find(alternative == m_alternativeSku.end() ? sku : alternative->second);
}

bool HVBillingService::HasCache() const {
    if (BillingServiceProvider() != HVBillingServiceProvider::EmptyBillingService) return true;
    m_logger->Info("HVBillingService: Without a store no products are cached.");
    return false;
}

void HVBillingService::SaveSkuCache() {
    // Without a listener the text would be built for nobody.
    if (!HasCache() || OnNeedSaveSkuCache.IsEmpty()) return;
    // Whatever is thrown here ends in the log. The cache is only a help for the next run, and
    // OnInitializedInternal has yet to raise OnInitialized after this call.
    try {
        m_logger->Info("HVBillingService::SaveSkuCache()", {{CEParamNameI::Count, m_skuDetails.Count()}});
        HVStoreCache cache;
        for (const auto& [sku, details] : m_skuDetails) cache.Skus.Add(details);
        OnNeedSaveSkuCache.Raise(XmlUtils::SerializeToString(cache));
    } catch (...) {
        m_logger->Exception("Failed to save sku to cache.", std::current_exception());
    }
}

void HVBillingService::LoadSkuCache(std::string_view serializedSkuCache) {
    if (!HasCache()) return;
    m_logger->Info("HVBillingService::LoadSkuCache()");
    // Nothing has been saved before the first start, so an empty text is no error.
    if (serializedSkuCache.empty()) return;
    try {
        // The whole text is read before the first product is added, so damaged text leaves the
        // details as they were. Products without a valid price are taken out afterwards.
        const auto cache = XmlUtils::DeserializeFromString<HVStoreCache>(serializedSkuCache);
        for (const HVSkuDetails& details : cache.Skus) m_skuDetails.Add(details.Sku.Str(), details);
        RemoveInvalidSkuDetails();
        m_logger->Info("HVBillingService::LoadSkuCache() Loaded.",
                       {{CEParamNameI::Count, m_skuDetails.Count()}});
    } catch (...) {
        m_logger->Exception("Failed to load sku from cache.", std::current_exception());
    }
}

void HVBillingService::RemoveInvalidSkuDetails() {
    // The names are gathered first and removed in a second loop, so that the map does not change
    // while it is being walked.
    Skus invalid;
    for (const auto& [sku, details] : m_skuDetails) {
        if (!details.IsValid()) invalid.push_back(sku);
    }
    if (invalid.empty()) return;
    for (const std::string& sku : invalid) m_skuDetails.Remove(sku);
    m_logger->Warning("HVBillingService: Products without a price are left out.",
                      {{CEParamNameI::Count, invalid.size()}});
}

void HVBillingService::InitiatePurchase(const std::string& sku, const std::string& developerPayload,
                                        const PurchaseContext& additionalInfo,
                                        const StoreParameters& storeCustomParameters) {
    const ParamsPairList product{{CEParamNameS::Sku, sku}};
    // Tested before anything is saved or raised. A refused call is therefore known only by its
    // exception, and OnPurchaseFailed stays silent.
    if (!IsBillingAvailable() || !m_isInitialized) {
        throw HVException(
            "HVBillingService::InitiatePurchase() Can't start purchasing sku: " + sku +
                (IsBillingAvailable() ? ": Billing is not initialized." : ": Billing is not available."),
            product);
    }
    m_logger->Info("HVBillingService::InitiatePurchase()", product);
    // Saved before the store is asked, so the context is there even if the application ends while
    // the store's window is open. The product is the key, as there is no transaction id yet.
    for (const auto& store : m_additionalInfoStores) store->SavePurchaseAdditionalInfo(sku, additionalInfo);
    try {
        OnPurchaseStart.Raise();
        // The flag and the wait come before the store's call, because an answer from within it has
        // to find them and end them. In the other order, a wait would begin for a purchase that is
        // already over.
        m_purchaseStarted = true;
        TaskUtils::HVForgetWithCancelling(StartPurchaseWaiter());
        InitiatePurchaseInternal(sku, developerPayload, storeCustomParameters);
    } catch (const std::exception& failure) {
        m_logger->Exception(std::current_exception());
        // The failure is told twice: to the listeners by the event, and to the caller by an
        // HVException that carries only the text of the first exception.
        OnPurchaseFailedInternal(HVPurchaseFailureReason::Exception, failure.what(), sku);
        throw HVException(failure.what());
    }
}

Task<> HVBillingService::StartPurchaseWaiter() {
    const CancellationToken token = m_purchaseWaiter.BeginAnew();
    // With a limit below 1 no timeout is raised, however long the store takes.
    if (m_billingResponseTimeout < 1) co_return;
    co_await Delay(std::chrono::milliseconds(m_billingResponseTimeout), token);
    // Raised directly and not through OnPurchaseFailedInternal, since this is no answer of the
    // store. The purchase itself is not given up, and a late one is still taken.
    OnPurchaseFailed.Raise(HVPurchaseFailureReason::Timeout, "Purchase timeout expired", Text());
}

/// The time that the player spends in the store's window does not count.
void HVBillingService::OnPauseChanged(bool isPaused) {
    // Leaving and returning both end the wait. On return it begins again with the full limit, so
    // 30 seconds spent before the pause are not counted.
    m_purchaseWaiter.End();
    if (!isPaused && m_purchaseStarted) TaskUtils::HVForgetWithCancelling(StartPurchaseWaiter());
}

// Goes by the transaction and not by the product, since one product can be bought more than once.
bool HVBillingService::IsNotConsumed(const HVPurchase& purchase) const {
    return std::ranges::count(m_notConsumedPurchases, purchase.TransactionId, &HVPurchase::TransactionId) > 0;
}

void HVBillingService::OnAddNotConsumedPurchaseInternal(HVPurchase purchase) {
    m_logger->Info("HVBillingService::OnAddNotConsumedPurchaseInternal()", ParametersOf(purchase));
    // Done before the test for a duplicate, because even a repeated delivery is an answer and must
    // stop the timeout.
    m_purchaseStarted = false;
    m_purchaseWaiter.End();
    if (IsNotConsumed(purchase)) {
        return m_logger->Error(
            "HVBillingService::OnAddNotConsumedPurchaseInternal() Duplicate consume purchase transactionId",
            ParametersOf(purchase));
    }
    // The first store that has a context for the product wins, and its source is noted with it. If
    // none has one, the purchase is delivered without a context.
    for (const auto& store : m_additionalInfoStores) {
        purchase.AdditionalInfo = store->GetPurchaseAdditionalInfo(purchase.Sku);
        if (!purchase.AdditionalInfo) continue;
        purchase.AdditionalInfoSource = store->AdditionalInfoSource();
        break;
    }
    // The purchase has to be in the list before the event, or a handler that consumes it at once
    // would be told that it is unknown. The handlers get the local copy, which stays valid when
    // the list changes.
    m_notConsumedPurchases.push_back(purchase);
    OnAddNotConsumedPurchase.Raise(purchase);
}

void HVBillingService::OnPurchaseFailedInternal(HVPurchaseFailureReason reason, const std::string& error,
                                                const Text& sku) {
    m_logger->Warning("HVBillingService::OnPurchaseFailedInternal()",
                      {{CEParamNameS::Error, reason}, {CEParamNameS::ErrorMessage, error}});
    // Cleared before the event, so that a handler may start another purchase. Clearing afterwards
    // would end the wait of that new one.
    m_purchaseStarted = false;
    m_purchaseWaiter.End();
    OnPurchaseFailed.Raise(reason, error, sku);
}

void HVBillingService::ConsumePurchase(HVPurchase purchase) {
    m_logger->Info("HVBillingService::ConsumePurchase() " + purchase.ToString(), ParametersOf(purchase));
    if (!IsNotConsumed(purchase)) {
        return m_logger->Error("HVBillingService::ConsumePurchase() Unknown consume purchase transactionId",
                               {{CEParamNameS::TransactionId, purchase.TransactionId}});
    }
    try {
        // The store comes first. If it throws, the purchase and its context both stay, and another
        // call can try again. The exception is logged and does not reach the caller.
        ConsumePurchaseInternal(purchase);
        std::erase_if(m_notConsumedPurchases, [&purchase](const HVPurchase& other) {
            return other.TransactionId == purchase.TransactionId;
        });
        for (const auto& store : m_additionalInfoStores) store->RemovePurchaseAdditionalInfo(purchase.Sku);
    } catch (...) {
        m_logger->Exception(std::current_exception(), ParametersOf(purchase));
    }
}

void HVBillingService::SetPurchaseAdditionalInfoStores(ContextStores stores) {
    // Replaces the earlier stores as a whole. Their order counts, as lookups take the first
    // context found.
    m_additionalInfoStores = std::move(stores);
    for (const auto& store : m_additionalInfoStores) {
        m_logger->Info("HVBillingService::SetPurchaseAdditionalInfoStores()",
                       {{CEParamNameS::Source, store->AdditionalInfoSource()}});
    }
}

std::optional<PurchaseContext> HVBillingService::GetPurchaseAdditionalInfo(const std::string& sku) const {
    for (const auto& store : m_additionalInfoStores) {
        if (auto context = store->GetPurchaseAdditionalInfo(sku)) return context;
    }
    return std::nullopt;
}

void HVBillingService::RestoreTransactions() {
    m_logger->Info("HVBillingService::RestoreTransactions()");
    RestoreTransactionsInternal();
}

// The counts cover everything, but the details stop after 50 products: with 60, the text says
// count=60 and lists 50. Open purchases are all listed.
std::string HVBillingService::GetInventoryString() const {
    constexpr int kMostProducts = 50;
    std::string text = fmt::format("{{purchaseMap[count={}]:{{", m_notConsumedPurchases.size());
    for (const HVPurchase& purchase : m_notConsumedPurchases)
        text += fmt::format(R"("{}":{{Sku={}}},)", purchase.TransactionId, purchase.Sku);
    text += fmt::format("}},skuMap[count={}]:{{", m_skuDetails.Count());
    for (int listed = 0; const auto& [sku, details] : m_skuDetails) {
        if (++listed > kMostProducts) break;
        text += fmt::format(R"("{}":{{{}}},)", sku, details.ToString());
    }
    return text + "}}";
}

// Gives the texts of the products that are not valid, and a summary that is there even when all
// are valid. One bad product among three reads "Skus count: 3, invalid skus count: 1".
ParamsPairList HVBillingService::GetInfoValidateSku() const {
    std::vector<std::string> invalid;
    for (const auto& [sku, details] : m_skuDetails) {
        if (!details.IsValid()) invalid.push_back(details.ToString());
    }
    return {{CEParamNameS::Args, fmt::format("{}", fmt::join(invalid, ", "))},
            {CEParamNameS::Error,
             fmt::format("Skus count: {}, invalid skus count: {}", m_skuDetails.Count(), invalid.size())}};
}

}  // namespace zarn
