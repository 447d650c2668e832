/*
 * Connects the shared billing service with the phone's store, turning requests into store calls
 * and the store's answers into product details, purchases and failures. At start the path runs
 * from InitializeInternal() through OnStoreStarted() and AddNewProducts() to the base class;
 * products fetched later join through the same AddNewProducts(). A bought product goes through
 * OnPurchased() and ParseReceipt() to the unfinished purchases and is confirmed in the store by
 * ConsumePurchaseInternal(). Fetch() and Restore() run as tasks that end early when m_life is
 * cancelled.
 */
#include "client/phone/billing/IapStoreBillingService.h"

#include "client/phone/ParamNames.h"
#include "core/json/Json.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Phone.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

IStore& Store() { return Phone::Current().Store(); }

// Gives a pointer into the store's own list, or null if the id is not there. Use it at once, since
// it is good only while that list stays unchanged.
const StoreProduct* FindProduct(const std::string& sku) {
    const auto found = std::ranges::find(Store().Products(), sku, &StoreProduct::Id);
    return found == Store().Products().end() ? nullptr : &*found;
}

HVSkuDetails DetailsOf(const StoreProduct& product, const HVPackagesLoggerAdapter& logger) {
    // A float holds about seven significant digits, so 1234567.89 becomes 1234567.875. The price
    // as text comes from PriceText and is not affected.
    const auto price = static_cast<float>(product.Price);
    // A kind with no namesake in HVBillingItemType is taken as Consumable. Current and original
    // price are filled from the same store price, so they are equal before the check below.
    HVSkuDetails details{
        .Sku = product.Id,
        .ItemType =
            EnumFromName<HVBillingItemType>(EnumText(product.Kind)).value_or(HVBillingItemType::Consumable),
        .Title = product.Title,
        .Description = product.Description,
        .Price = product.PriceText,
        .PriceValue = price,
        .CurrencyCode = product.CurrencyCode,
        .OriginalPrice = product.PriceText,
        .OriginalPriceValue = price};
    details.CheckPricesAfterReceiveFromStore(logger);
    return details;
}

// A missing member and a null one both give an empty Text. A member of another type, such as a
// number, makes get() throw, which ParseReceipt() turns into an HVException.
Text MemberOrNone(const JSON& object, const char* name) {
    const auto found = object.find(name);
    return found == object.end() || found->is_null() ? Text() : Text(found->get<std::string>());
}

}  // namespace

void IapStoreBillingService::InitializeInternal() {
    AddExtendedLog("IapStoreBillingService::InitializeInternal()");
    // Passes this object as the listener, so the outcome arrives in OnStoreStarted() or
    // OnStoreFailed(). The wanted ids must be in m_skuList by now.
    Store().Start(m_skuList, *this);
}

void IapStoreBillingService::OnStoreStarted() {
    AddExtendedLog("IapStoreBillingService::OnStoreStarted()");
    // Set before OnInitializedInternal(), so that code reached from there already sees billing as
    // available.
    m_isBillingAvailable = true;
    // AddNewProducts() skips ids that are already known, so without the clearing, older entries
    // would keep their old prices. If the store lists nothing, the details held so far stay.
    if (!Store().Products().empty()) {
        m_skuDetails.Clear();
        AddNewProducts();
    }
    OnInitializedInternal();
}

void IapStoreBillingService::OnStoreFailed(StoreStartFailure reason, const std::string& message) {
    m_isBillingAvailable = false;
    // Reasons are matched by name. One that has no counterpart is reported as
    // PurchasingUnavailable, with the store's reason kept in the message.
    if (const auto known = EnumFromName<HVInitializationFailureReason>(EnumText(reason)))
        return OnInitializeFailedInternal(*known, message);
    OnInitializeFailedInternal(HVInitializationFailureReason::PurchasingUnavailable,
                               fmt::format("Unknown error type: {} Message: {}", reason, message));
}

/// Gives how many there were, valid or not.
int IapStoreBillingService::AddNewProducts() {
    // Counted before the invalid ones are removed. If the store lists five products, three are
    // known and one of the two new ones is invalid, the result is 2.
    int count = 0;
    for (const StoreProduct& product : Store().Products()) {
        if (m_skuDetails.Contains(product.Id)) continue;
        m_skuDetails.Add(product.Id, DetailsOf(product, *m_logger));
        ++count;
    }
    // Comes before the logging, so that a wanted product removed here is listed as missing and not
    // as loaded.
    RemoveInvalidSkuDetails();
    LogLoadResult();
    return count;
}

// Goes by the ids asked for, not by what the store sent. With a, b and c wanted and b absent, it
// logs two loaded products and one warning that names b.
void IapStoreBillingService::LogLoadResult() const {
    ParamsPairList missing;
    for (const std::string& sku : m_skuList) {
        if (const HVSkuDetails* details = m_skuDetails.Find(sku)) {
            m_logger->Info("IapStoreBillingService: Product loaded.",
                           {{CEParamNameS::Sku, sku},
                            {CEParamNameS::Price, details->Price},
                            {CEParamNameS::CurrencyCode, details->CurrencyCode}});
        } else {
            missing.Add(CEParamNameS::Sku, sku);
        }
    }
    if (!missing.empty())
        m_logger->Warning("IapStoreBillingService: Products that the store does not have:", missing);
}

void IapStoreBillingService::FetchAdditionalSkusInternal(const Skus& skus) {
    TaskUtils::HVForgetWithCancelling(Fetch(skus));
}

// Takes the ids by value because the coroutine can outlive the caller's reference; its frame then
// owns them across the wait.
Task<> IapStoreBillingService::Fetch(Skus skus) {
    try {
        co_await WithCancellation(Store().Fetch(std::move(skus)), m_life.Token());
    } catch (const OperationCanceledException&) {
        // Cancellation comes from the destructor, so this path leaves without touching a member or
        // logging a failure.
        co_return;
    } catch (const Exception& failure) {
        m_logger->Warning(
            fmt::format("IapStoreBillingService::Fetch() Failed. Reason: {}, Message: {}",
                        failure.ShortTypeName(), failure.what()),
            {{CEParamNameS::Error, failure.ShortTypeName()}, {CEParamNameS::ErrorMessage, failure.what()}});
        co_return;
    }
    AddExtendedLog("IapStoreBillingService::Fetch() Succeeded.");
    if (Store().Products().empty())
        co_return m_logger->Warning("IapStoreBillingService::Fetch() Nothing to fetch.");
    const int count = AddNewProducts();
    m_logger->Info("New products received", {{CEParamNameI::Count, count}});
    // The cache is written after the invalid entries are gone, and not at all when nothing new
    // came.
    if (count > 0) SaveSkuCache();
}

void IapStoreBillingService::InitiatePurchaseInternal(const std::string& sku,
                                                      const std::string& developerPayload,
                                                      const StoreParameters&) {
    // Looks in the store's list and not in m_skuDetails, which can still hold products from before
    // when the store listed none at start.
    const StoreProduct* product = FindProduct(sku);
    if (!product || !product->IsAvailable) {
        // The purchase ends by its timeout.
        return m_logger->Error(
            "Purchase fail. Not purchasing product, either is not found or is not available for "
            "purchase",
            {{CEParamNameS::Sku, sku}});
    }
    AddExtendedLog("IapStoreBillingService::InitiatePurchaseInternal()", {{CEParamNameS::Sku, sku}});
    // The result comes later through OnPurchased() or OnPurchaseFailed().
    Store().Buy(sku, developerPayload);
}

/// Never confirms, not even a receipt that cannot be read: the player has paid, and the store brings an open
/// purchase again or refunds it.
bool IapStoreBillingService::OnPurchased(const StoreProduct& product) {
    AddExtendedLog("IapStoreBillingService::OnPurchased()",
                   {{CEParamNameS::Sku, product.Id}, {CEParamNameS::TransactionId, product.TransactionId}});
    // Nothing thrown by the parsing or by the base class gets through to the store that called. A
    // purchase whose receipt fails to parse is logged and not added to the unfinished ones.
    try {
        HVPurchase purchase = ParseReceipt(product);
        m_logger->Info(
            fmt::format("IapStoreBillingService: {} was bought for {}", product.Id, product.PriceText));
        OnAddNotConsumedPurchaseInternal(std::move(purchase));
    } catch (...) {
        m_logger->Exception(std::current_exception(), {{CEParamNameS::Sku, product.Id}});
    }
    return false;
}

// Reads a receipt object with the members Store and Payload. For the two Apple stores the payload
// is passed on as it is, with order id and signature empty. For Google Play the payload is JSON
// text whose member "json" is again JSON text: one holding {"orderId":"A1"} gives the order id A1.
HVPurchase IapStoreBillingService::ParseReceipt(const StoreProduct& product) {
    using enum HVBillingGameStore;
    // With exceptions turned off, broken text gives a discarded value that is not an object, so it
    // ends in the same throw as valid JSON of another shape, such as [1].
    const JSON receipt = JSON::parse(product.Receipt, nullptr, false);
    if (!receipt.is_object()) throw HVException("Invalid receipt data.");
    try {
        const std::string storeName = receipt.at("Store"), payload = receipt.at("Payload");
        const auto store = EnumFromName<HVBillingGameStore>(storeName);
        // An unknown store name leaves the optional empty. It then equals neither Apple store and
        // differs from GooglePlay, so it reaches the throw below, and *store is read only after a
        // match.
        if (store == AppleAppStore || store == MacAppStore)
            return {product.TransactionId, "", product.Id, *store, payload, ""};
        if (store != GooglePlay) throw HVException("Store not supported: " + storeName);
        const JSON signedData = JSON::parse(payload);
        // Parsed only to find the order id. The payload goes on exactly as received, since a
        // signature holds for the exact text.
        const JSON order = JSON::parse(signedData.at("json").get<std::string>());
        return {product.TransactionId,
                MemberOrNone(order, "orderId"),
                product.Id,
                GooglePlay,
                payload,
                MemberOrNone(signedData, "signature")};
    } catch (const JSON::exception& failure) {
        // Missing members and wrong types end here, so callers meet one kind of exception for a
        // bad receipt.
        throw HVException(fmt::format("Cannot validate due to unhandled exception. ({})", failure.what()));
    }
}

void IapStoreBillingService::OnPurchaseFailed(const StoreProduct& product, StorePurchaseFailure reason,
                                              const std::string& message) {
    const auto known = EnumFromName<HVPurchaseFailureReason>(EnumText(reason));
    OnPurchaseFailedInternal(known.value_or(HVPurchaseFailureReason::Unknown), message, product.Id);
}

/// Also of a product that the store has stopped selling, or it would pay the money back.
void IapStoreBillingService::ConsumePurchaseInternal(const HVPurchase& purchase) {
    AddExtendedLog("IapStoreBillingService::ConsumePurchaseInternal()", ParametersOf(purchase));
    // Goes by product id alone and does not look the product up first, unlike buying.
    Store().Confirm(purchase.Sku);
}

void IapStoreBillingService::RestoreTransactionsInternal() {
    // If the store has not started or cannot restore, the call ends here and raises neither
    // restore event.
    if (m_isBillingAvailable && Store().CanRestorePurchases()) TaskUtils::HVForgetWithCancelling(Restore());
}

Task<> IapStoreBillingService::Restore() {
    try {
        co_await WithCancellation(Store().RestorePurchases(), m_life.Token());
    } catch (const OperationCanceledException&) {
        co_return;
    } catch (const std::exception& failure) {
        co_return OnRestoreTransactionsFailed.Raise(failure.what());
    }
    // Stands outside the try block, so an exception from a handler of this event is not reported
    // as a failed restore.
    OnRestoreTransactionsSucceeded.Raise();
}

}  // namespace zarn
