/*
 * Passes each analytics call on to the adapters, one after the other, through TellAll. The public
 * methods differ in the adapter method they call and in the details they give for the log if an
 * adapter throws. Events and purchases also check the thread and write a debug line before they
 * are sent.
 */
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"

#include "client/phone/ParamNames.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/phone/billing/StoreRecords.h"
#include "core/logging/DebugUtils.h"
#include "core/parameters/ParamNames.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

// Joins the values as name=value. Texts stand in quotes in either mode, numbers only on request: a
// GoldCount of 5 gives GoldCount=5, or GoldCount='5' with quotesNumbers.
std::string AnalyticsParams::ToString(bool quotesNumbers) const {
    std::string text;
    for (const auto& [name, value] : m_values) {
        const std::string shown = std::visit([](const auto& held) { return fmt::format("{}", held); }, value);
        const std::string_view quote = quotesNumbers || std::holds_alternative<std::string>(value) ? "'" : "";
        // The separator is left out while the text is still empty, so none stands before the first
        // pair. Argument 2, the quote, is used on both sides of the value.
        text += fmt::format("{0}{1}={2}{3}{2}", text.empty() ? "" : ", ", name, quote, shown);
    }
    return text;
}

void AnalyticsAdaptersMediator::TellAll(std::string_view operation, const ParamsPairList& details,
                                        const std::function<void(IAnalyticsAdapter&)>& tell) const {
    for (const auto& adapter : m_analyticsAdapters) {
        // The try stands inside the loop, so an adapter that throws does not keep the later ones
        // from being told.
        try {
            tell(*adapter);
        } catch (...) {
            // The adapter's type comes first in the log entry, as the operation and its details
            // are the same for the whole round.
            ParamsPairList parameters{{CEParamNameS::Class, adapter->TypeName()}};
            parameters.insert(parameters.end(), details.begin(), details.end());
            HVLogger::Exception(fmt::format("{}::mediator sent with an exception", operation), parameters,
                                std::current_exception());
        }
    }
}

void AnalyticsAdaptersMediator::UpdateAccountId(int accountId) const {
    TellAll("AnalyticsAdaptersMediator::UpdateAccountId", {{CEParamNameI::AccountId, accountId}},
            [&](IAnalyticsAdapter& adapter) { adapter.UpdateAccountId(accountId); });
}

void AnalyticsAdaptersMediator::UpdateBattleId(const std::string& battleId) const {
    TellAll("AnalyticsAdaptersMediator::UpdateBattleId", {{CEParamNameS::BattleId, battleId}},
            [&](IAnalyticsAdapter& adapter) { adapter.UpdateBattleId(battleId); });
}

void AnalyticsAdaptersMediator::UpdateSessionId(const std::string& sessionId) const {
    TellAll("AnalyticsAdaptersMediator::UpdateSessionId", {{CEParamNameS::SessionId, sessionId}},
            [&](IAnalyticsAdapter& adapter) { adapter.UpdateSessionId(sessionId); });
}

void AnalyticsAdaptersMediator::SendCustomEvent(AnalyticsEventType eventType,
                                                const AnalyticsParams& parameters) const {
    DebugUtils::AssertMainThread();
    // With no adapters, neither the name nor the parameter text is built and nothing is logged.
    if (m_analyticsAdapters.empty()) return;
    const std::string name = EnumText(eventType);
    HVLogger::DebugFmt("SendCustomAnalyticsEvent[{}]{}{}", name, parameters.Values().IsEmpty() ? "" : ": ",
                       parameters.ToString(/*quotesNumbers=*/true));
    // The adapters get the event's name as text, not its enum value, and it also identifies the
    // event if one throws.
    TellAll("AnalyticsAdaptersMediator.SendCustomEvent", {{CEParamNameS::EventType, name}},
            [&](IAnalyticsAdapter& adapter) { adapter.SendCustomEvent(name, parameters); });
}

void AnalyticsAdaptersMediator::SendPurchaseEvent(const HVPurchaseInfo& purchaseInfo) const {
    DebugUtils::AssertMainThread();
    if (m_analyticsAdapters.empty()) return;
    HVLogger::DebugFmt("SendPurchaseAnalyticsEvent: SKU={}, TransactionId={}", purchaseInfo.Purchase.Sku,
                       purchaseInfo.TransactionId());
    TellAll("AnalyticsAdaptersMediator.SendPurchaseEvent",
            {{CEParamNameS::Sku, purchaseInfo.SkuDetails.Sku},
             {CEParamNameS::TransactionId, purchaseInfo.TransactionId()}},
            [&](IAnalyticsAdapter& adapter) { adapter.SendPurchaseEvent(purchaseInfo); });
}

}  // namespace zarn
