/*
 * Hands events, purchases and the account id to the phone's attribution service. Initialize hooks
 * Connect to the application's start and to each return from a pause, and Connect also fetches the
 * installation id that the rest of the program reads. The sending methods are called by the
 * analytics mediator, which catches what they throw.
 */
#include "client/phone/analytics/AttributionAdapter.h"

#include "client/phone/ParamNames.h"
#include "client/phone/billing/StoreRecords.h"
#include "core/json/Json.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Phone.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

IAttribution& Attribution() { return Phone::Current().Attribution(); }

// The service takes one optional number with an event, so the first 32-bit value in the map's
// order is chosen. Texts and 64-bit values are passed over: GoldCount=5 beside a TransactionId
// gives "5", and a TransactionId alone gives none.
std::optional<std::string> FirstNumberOf(const AnalyticsParams& parameters) {
    for (const auto& [name, value] : parameters.Values()) {
        if (const auto* number = std::get_if<std::int32_t>(&value)) return std::to_string(*number);
    }
    return std::nullopt;
}

}  // namespace

void AttributionAdapter::Initialize() {
    m_applicationEventDispatcher->OnStartEvent.Add(this, &AttributionAdapter::Connect);
    m_applicationEventDispatcher->OnApplicationPauseEvent.Add(this, &AttributionAdapter::OnPause);
}

void AttributionAdapter::Connect() {
    m_logger->Info("AttributionAdapter::Connect");
    Attribution().Connect(m_keys->Attribution.Current());
    // Connecting is repeated after each pause, but an id once known is kept.
    if (m_installationId) return;
    m_installationId = Attribution().InstallationId();
    m_logger->Info("AttributionAdapter::Connect knows the installation",
                   {{CEParamNameS::AttributionId, m_installationId}});
}

void AttributionAdapter::SendCustomEvent(const std::string& eventName, const AnalyticsParams& parameters) {
    Attribution().SendEvent(eventName, FirstNumberOf(parameters));
    m_logger->Info("AttributionAdapter::SendCustomEvent " + eventName);
}

void AttributionAdapter::SendPurchaseEvent(const HVPurchaseInfo& purchaseInfo) {
    const auto& [purchase, details] = purchaseInfo;
    StoreTransaction transaction;
    transaction.ProductId = details.Sku.Str();
    transaction.CurrencyCode = details.CurrencyCode.Str();
    transaction.UnitPrice = details.PriceValue;
    // The two stores deliver the receipt differently. Apple's payload is the receipt itself, while
    // Google Play's is a JSON wrapper with the receipt inside. Purchases from other stores are not
    // reported.
    if (purchase.GameStore == HVBillingGameStore::AppleAppStore) {
        transaction.TransactionId = purchase.TransactionId;
        transaction.Receipt = purchase.Payload;
        Attribution().Report(transaction);
    } else if (purchase.GameStore == HVBillingGameStore::GooglePlay) {
        // Parsing without exceptions marks a broken payload as discarded, so it is logged here
        // instead of being thrown.
        const JSON payload = JSON::parse(purchase.Payload, nullptr, false);
        if (payload.is_discarded() || payload.is_null()) {
            m_logger->Error("AttributionAdapter::SendPurchaseEvent The store's details are missing",
                            {{CEParamNameS::Data, purchase.Payload}});
        } else {
            // This throws if the wrapper has no "json" member, and the purchase is then not
            // reported.
            transaction.Receipt = payload.at("json").get<std::string>();
            if (purchase.Signature) transaction.Signature = purchase.Signature.Str();
            Attribution().Report(transaction);
        }
    }
    m_logger->Info("AttributionAdapter::SendPurchaseEvent",
                   {{CEParamNameS::Sku, details.Sku}, {CEParamNameS::TransactionId, purchase.TransactionId}});
}

void AttributionAdapter::UpdateAccountId(int accountId) {
    Attribution().SetUserId(std::to_string(accountId));
    m_logger->Info(fmt::format("AttributionAdapter::UpdateAccountId with accountId {}", accountId));
}

void AttributionAdapter::GetAttributionInfo(std::function<void(const IAttribution::Info&)> callback) const {
    Attribution().RequestInfo(std::move(callback));
}

}  // namespace zarn
