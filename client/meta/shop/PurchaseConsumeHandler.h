#pragma once
#include <memory>
#include <string>

#include "client/phone/billing/BillingService.h"
#include "core/analytics/ClientEvents.h"
#include "core/logging/HVException.h"
#include "core/tasks/Disposable.h"
#include "platform/tasks/Task.h"

namespace zarn {
class AnalyticsAdaptersMediator;
class ClientGoods;
class PersistentMainReadyToActModel;
struct PurchaseAnswer;
class ShopDictionaryDataSource;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::shop {

/// What is bought for money, by its ids; 0 for none.
struct ShopPurchaseItem {
    explicit ShopPurchaseItem(const ClientGoods& goods);

    std::string Sku;
    int GoodsId, PresetId, SaleDailyId, OfferId;
};

/// The phone's store has not sold it, or the server does not believe that it has.
class HVNativeBillingException : public HVException {
 public:
    TYPE_NAME("HVNativeBillingException")

    HVNativeBillingException(HVPurchaseFailureReason reason, const std::string& message,
                             ParamsPairList parameters = {})
        : HVException(message, std::move(parameters)), FailureReason(reason), ErrorMessage(message) {}

    HVPurchaseFailureReason FailureReason;
    std::string ErrorMessage;
};

/// Buys in the phone's store. Whatever the store delivers goes to the server, which gives the player what it
/// is worth; only then is it closed in the store. What an earlier run has left open is taken up whenever the
/// player can act.
class PurchaseConsumeHandler final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<ShopDictionaryDataSource> Goods;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
    };

    explicit PurchaseConsumeHandler(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Ends when the server has confirmed the purchase. Throws HVNativeBillingException, and
    /// OperationCanceledException where the store takes too long: what it sells later is still the player's.
    Task<> PurchaseAsync(ShopPurchaseItem item, CancellationToken token);

 private:
    /// The purchase that somebody waits for; there is one at a time.
    struct InFlight {
        std::string Sku;
        TaskCompletionSource<> End;
    };

    void InitiatePurchase(const ShopPurchaseItem& item) const;
    void SendException(const ShopPurchaseItem& item, ClientEventBillingName name,
                       const std::string& message) const;
    void OnPurchaseFailed(HVPurchaseFailureReason reason, const std::string& error, const Text& sku);
    void OnAddNotConsumedPurchase(const HVPurchase& purchase);
    Task<> SendPurchaseRequestAndConsume(HVPurchase purchase, CancellationToken token);
    void HandlePurchaseAnswer(const PurchaseAnswer& answer, const HVPurchaseInfo& purchase) const;
    void SendSuccess(const PurchaseAnswer& answer, const HVPurchaseInfo& purchase) const;
    HVSkuDetails DetailsOf(const HVPurchase& purchase) const;
    Text GetRealPriceBySku(const std::string& sku) const;
    /// Null unless it is for that product.
    std::shared_ptr<InFlight> InFlightOf(std::string_view sku) const {
        return m_inFlight && m_inFlight->Sku == sku ? m_inFlight : nullptr;
    }

    const Needs m;
    std::shared_ptr<InFlight> m_inFlight;
};

}  // namespace zarn::shop
